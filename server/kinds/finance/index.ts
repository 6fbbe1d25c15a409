export {finAccount} from './finAccount'
export {providerPayBill} from './providerPayBill'
