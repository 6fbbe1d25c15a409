export {planStockIn} from './planStockIn'
export {processOutBill} from './processOutBill'
export {processReceiveBill} from './processReceiveBill'
