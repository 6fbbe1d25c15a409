export {orderDemand} from './orderDemand'
export {producePlan} from './producePlan'
