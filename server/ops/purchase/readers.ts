import {permissionMap} from '@/core/permissionMap'
import type {Material} from '../../fixed/goods'
import type {Right} from '../../request/operation'

const {fabrics, accessorieser, fin} = permissionMap.workbench
const {fabricPuchase, accessoriesPurchase} = permissionMap.homePage.produce

/** Whoever buys for a plan. */
export const planBuyer: Record<Material, Right> = {fabric: fabricPuchase, accessories: accessoriesPurchase}

const readersOf = ({purchaseOrder, purchaseSaleOrder, purchaseByOrder}: typeof fabrics, forPlan: Right) => ({
  orders: [purchaseOrder, purchaseByOrder, forPlan],
  bills: [purchaseSaleOrder, purchaseOrder, purchaseByOrder, fin.finBill],
})

/** Who may read what was ordered and what came in, and so print it. */
export const readers = {
  fabric: readersOf(fabrics, planBuyer.fabric),
  accessories: readersOf(accessorieser, planBuyer.accessories),
} satisfies Record<Material, unknown>
