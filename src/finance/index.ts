export {accountRow} from './accounts/accountRow'
export {passedOver} from './passedOver'
