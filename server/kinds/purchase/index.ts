export {fabricPurBill} from './fabricPurBill'
