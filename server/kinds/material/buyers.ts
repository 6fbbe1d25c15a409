import {permissionMap} from '@/core/permissionMap'
import {sensitive} from '../../functions'

const {basic, fabrics, accessorieser, fin} = permissionMap.workbench
const {fabricPuchase, accessoriesPurchase} = permissionMap.homePage.produce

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
