import type {Operations} from '../../operation'
import {orderDemandOperations} from './orderDemands'
import {planRecordOperations} from './planRecords'
import {planReportOperations} from './planReports'
import {planOperations} from './plans'
import {usageOperations} from './usages'

export const produceArea = [
  orderDemandOperations,
  planOperations,
  planRecordOperations,
  planReportOperations,
  usageOperations,
] satisfies Operations[]
