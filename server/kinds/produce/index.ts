export {orderDemand} from './orderDemand'
export {planRecord} from './planRecord'
export {producePlan} from './producePlan'
