export {planStockIn} from './planStockIn'
