export {planStockIn} from './planStockIn'
export {processOutBill} from './processOutBill'
export {processReceiveBill} from './processReceiveBill'
export {repairIn, repairOut} from './repair'
