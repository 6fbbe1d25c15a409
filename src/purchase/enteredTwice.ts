import {appNavigation} from '@/component/screens/screen/appNavigation'
import {BillType} from '@/core/enums'
import {useGlobalData} from '@/core/inject'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import type {Asked} from '@/core/request/errors'

const {fabrics, accessorieser} = permissionMap.workbench
const kinds = {
  fabric: {
    rights: fabrics.purchaseOrder,
    bill: BillType.FabricPurchase,
    order: BillType.FabricPurchaseOrder,
    receipt: BillType.FabricPurchaseOrderPurin,
  },
  accessories: {
    rights: accessorieser.purchaseOrder,
    bill: BillType.AccessoriesPurchase,
    order: BillType.AccessoriesPurchaseOrder,
    receipt: BillType.AccessoriesPurchaseOrderPurin,
  },
}

/**
 * To the bill that has the supplier's number already, or to the receipt of the order that awaits these goods. That goes
 * on with what was typed for them: `handOver` takes it out of the form, where it could be saved once more.
 */
export function wayToEntered(
  {first: {id, billNo, type, skus = []}}: Asked,
  isFabric: boolean,
  handOver?: (skus: string[]) => object,
) {
  const {rights, ...types} = kinds[isFabric ? 'fabric' : 'accessories']
  const may = (right: {id: string}) => useGlobalData(PermissionSvc).hasPermission(right.id)
  const isOrder = type === 'order'
  if (isOrder && may(rights.purin))
    return {
      title: `从 ${billNo} 入库`,
      ends: true,
      open: () => appNavigation.push('FabricPurchaseScreen', {id, billType: types.receipt, typed: handOver?.(skus)}),
    }
  // Not everybody who takes goods in sees what was ordered.
  if (isOrder && !may(rights)) return
  const billType = isOrder ? types.order : types.bill
  return {title: `查看 ${billNo}`, open: () => appNavigation.push('FabricPurchaseDetailScreen', {id, billType})}
}
