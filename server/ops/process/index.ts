import type {Operations} from '../../operation'
import {planStockOperations} from './planStock'

export const processArea = [planStockOperations] satisfies Operations[]
