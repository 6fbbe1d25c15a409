export {ProductTypeKey} from './garment-stock/productInvStore'
export {invInoutTypeName} from './issue/kinds'
export {onlyWarehouse} from './kinds'
