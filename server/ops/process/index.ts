/*
 * Gathers the operation tables of this folder into one array and adds no behaviour; `satisfies`
 * checks each table against `Operations` while keeping its exact type.
 */
import type {Operations} from '../../request/operation'
import {awaitingOperations} from './awaiting'
import {outBillOperations} from './outBills'
import {processReportOperations} from './planReports'
import {planStockOperations} from './planStock'
import {receiveBillOperations} from './receiveBills'
import {repairOperations} from './repairs'
import {sharingOperations} from './sharing'

export const processArea = [
  outBillOperations,
  awaitingOperations,
  receiveBillOperations,
  processReportOperations,
  planStockOperations,
  repairOperations,
  sharingOperations,
] satisfies Operations[]
