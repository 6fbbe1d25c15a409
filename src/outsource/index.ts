export {openProcessBill} from './process-bill'
export {stockIn} from './stock-in'
