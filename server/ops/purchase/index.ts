import type {Operations} from '../../operation'
import {fabricPurchaseOperations} from './fabricPurchase'

export const purchaseArea: Operations[] = [fabricPurchaseOperations]
