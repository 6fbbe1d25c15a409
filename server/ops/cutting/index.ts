/*
 * Gathers the operation tables of the cutting area into one array; `satisfies` checks each against
 * `Operations` and still keeps its own exact type.
 */
import type {Operations} from '../../request/operation'
import {bundleOperations} from './bundles'
import {cutSheetOperations} from './cutSheets'
import {handlingOperations} from './handling'
import {lastStepOperations} from './lastStep'
import {priceOperations} from './prices'
import {scanOperations} from './scannedAgain'
import {wageOperations} from './wages'

export const cuttingArea = [
  cutSheetOperations,
  bundleOperations,
  handlingOperations,
  lastStepOperations,
  scanOperations,
  priceOperations,
  wageOperations,
] satisfies Operations[]
