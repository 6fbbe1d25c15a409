import type {Operations} from '../../request/operation'
import {bundleOperations} from './bundles'
import {cutSheetOperations} from './cutSheets'
import {handlingOperations} from './handling'
import {priceOperations} from './prices'
import {wageOperations} from './wages'

export const cuttingArea = [
  cutSheetOperations,
  bundleOperations,
  handlingOperations,
  priceOperations,
  wageOperations,
] satisfies Operations[]
