export {openProcessBill} from './process-bill'
export {stockIn} from './stock-in'
export {takeMaterial} from './taking'
