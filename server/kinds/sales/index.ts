export {salesDeliver} from './salesDeliver'
export {salesOrder} from './salesOrder'
