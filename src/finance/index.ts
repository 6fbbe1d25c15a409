export {accountRow} from './accounts/accountRow'
