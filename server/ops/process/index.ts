import type {Operations} from '../../operation'
import {awaitingOperations} from './awaiting'
import {outBillOperations} from './outBills'
import {processReportOperations} from './planReports'
import {planStockOperations} from './planStock'
import {receiveBillOperations} from './receiveBills'
import {repairOperations} from './repairs'

export const processArea = [
  outBillOperations,
  awaitingOperations,
  receiveBillOperations,
  processReportOperations,
  planStockOperations,
  repairOperations,
] satisfies Operations[]
