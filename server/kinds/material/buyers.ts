import {permissionMap} from '@/core/permissionMap'
import {sensitive} from '../../people/functions'

const {basic, fabrics, accessorieser, order, process, production, fin} = permissionMap.workbench
const {fabricPuchase, accessoriesPurchase, transmit} = permissionMap.homePage.produce

/** Who sees what material costs: whoever enters, buys or pays it, and to whom costs are shown. Others see only which. */
export const buyers = [
  sensitive.costPrice,
  basic.fabric.add,
  basic.fabric.update,
  basic.accessories.add,
  basic.accessories.update,
  fabrics,
  accessorieser,
  fabricPuchase,
  accessoriesPurchase,
  fin.finBill,
]

/** Who sees what was agreed with a factory or worker: whoever gives work away, takes it back or pays it. */
export const outsourcers = [
  process.processOutSource,
  process.processOutSourcePurin,
  production.scanPurIn,
  transmit,
  fin.finBill,
  fin.workerSalary,
]

/** Who sees what the work on a garment costs: also whoever plans, or keeps styles and their prices. */
export const employers = [
  sensitive.costPrice,
  basic.matCode,
  basic.matCode.add,
  basic.matCode.update,
  order.productorder,
  order.productorder.add,
  order.shoporder.transformPlan,
  ...outsourcers,
  fin.matProcessPrice,
]
