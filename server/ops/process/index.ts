import type {Operations} from '../../operation'
import {outBillOperations} from './outBills'
import {processReportOperations} from './planReports'
import {planStockOperations} from './planStock'
import {receiveBillOperations} from './receiveBills'

export const processArea = [
  outBillOperations,
  receiveBillOperations,
  processReportOperations,
  planStockOperations,
] satisfies Operations[]
