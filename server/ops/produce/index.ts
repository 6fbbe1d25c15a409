import type {Operations} from '../../operation'
import {orderDemandOperations} from './orderDemands'
import {planRecordOperations} from './planRecords'
import {planOperations} from './plans'
import {usageOperations} from './usages'

export const produceArea = [
  orderDemandOperations,
  planOperations,
  planRecordOperations,
  usageOperations,
] satisfies Operations[]
