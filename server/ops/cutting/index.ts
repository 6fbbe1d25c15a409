import type {Operations} from '../../request/operation'
import {bundleOperations} from './bundles'
import {cutSheetOperations} from './cutSheets'
import {handlingOperations} from './handling'
import {lastStepOperations} from './lastStep'
import {priceOperations} from './prices'
import {wageOperations} from './wages'

export const cuttingArea = [
  cutSheetOperations,
  bundleOperations,
  handlingOperations,
  lastStepOperations,
  priceOperations,
  wageOperations,
] satisfies Operations[]
