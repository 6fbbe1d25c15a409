import type {Operations} from '../../operation'
import {outBillOperations} from './outBills'
import {processReportOperations} from './planReports'
import {planStockOperations} from './planStock'
import {receiveBillOperations} from './receiveBills'
import {repairOperations} from './repairs'

export const processArea = [
  outBillOperations,
  receiveBillOperations,
  processReportOperations,
  planStockOperations,
  repairOperations,
] satisfies Operations[]
