/*
 * Gathers the operation groups of the produce area into one array, `produceArea`; `satisfies`
 * checks the groups against `Operations` without widening them to it, so their own keys stay known
 * to importers.
 */
import type {Operations} from '../../request/operation'
import {fromFabricOperations} from './fromFabric'
import {orderDemandOperations} from './orderDemands'
import {planRecordOperations} from './planRecords'
import {planReportOperations} from './planReports'
import {planOperations} from './plans'
import {planPrintingOperations} from './printing'
import {usageOperations} from './usages'

export const produceArea = [
  orderDemandOperations,
  planOperations,
  fromFabricOperations,
  planRecordOperations,
  planReportOperations,
  usageOperations,
  planPrintingOperations,
] satisfies Operations[]
