export {shopLink} from './shopLink'
