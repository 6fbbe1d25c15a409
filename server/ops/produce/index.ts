import type {Operations} from '../../operation'
import {orderDemandOperations} from './orderDemands'
import {planOperations} from './plans'

export const produceArea: Operations[] = [orderDemandOperations, planOperations]
