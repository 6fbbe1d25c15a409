export {disCard} from './disCard'
export {orderDemand} from './orderDemand'
export {planRecord} from './planRecord'
export {producePlan} from './producePlan'
