import type {Operations} from '../../operation'
import {outBillOperations} from './outBills'
import {planStockOperations} from './planStock'
import {receiveBillOperations} from './receiveBills'

export const processArea = [outBillOperations, receiveBillOperations, planStockOperations] satisfies Operations[]
