import type {ApiKey} from '@/core/api/operations'
import type {Operations} from '../request/operation'
import {basedataArea} from './basedata'
import {cuttingArea} from './cutting'
import {financeArea} from './finance'
import {inventoryArea} from './inventory'
import {materialArea} from './material'
import {mineArea} from './mine'
import {partnerArea} from './partner'
import {processArea} from './process'
import {produceArea} from './produce'
import {purchaseArea} from './purchase'
import {salesArea} from './sales'
import {shellArea} from './shell'
import {statisticsArea} from './statistics'

const areas = [
  shellArea,
  mineArea,
  basedataArea,
  partnerArea,
  materialArea,
  produceArea,
  processArea,
  cuttingArea,
  purchaseArea,
  inventoryArea,
  salesArea,
  financeArea,
  statisticsArea,
]

/** All that this server can do. An operation may stand in one table only; the compiler names one that none has. */
export const operations: Operations = {} satisfies Record<Lacking, never>
for (const table of areas.flat())
  for (const [key, operation] of Object.entries(table)) {
    if (Object.hasOwn(operations, key)) throw new Error(`${key} is built twice`)
    Object.assign(operations, {[key]: operation})
  }

type In<Tables, Key> = Tables extends {[K in Key & string]: infer O} ? O : never
/** An operation by its name, for the app's compiler. */
export type OperationOf<Key> = In<(typeof areas)[number][number], Key>
type Lacking = {[Key in ApiKey]: [OperationOf<Key>] extends [never] ? Key : never}[ApiKey]
