import type {Operations} from '../../operation'
import {orderDemandOperations} from './orderDemands'
import {planRecordOperations} from './planRecords'
import {planOperations} from './plans'

export const produceArea = [orderDemandOperations, planOperations, planRecordOperations] satisfies Operations[]
