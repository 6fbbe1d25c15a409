import {appNavigation} from '@/component/screens/screen/appNavigation'
import {BillType} from '@/core/enums'
import {useGlobalData} from '@/core/inject'
import {PermissionSvc} from '@/core/permissionSvc'
import type {Asked} from '@/core/request/errors'
import {purchaseKind} from './kinds'

/** To the bill that has the supplier's number already, or to the receipt of the order that awaits these goods. */
export function wayToEntered({first: {id, billNo, type}}: Asked, isFabric: boolean) {
  const {FabricPurchase, FabricPurchaseOrder, FabricPurchaseOrderPurin} = BillType
  const {AccessoriesPurchase, AccessoriesPurchaseOrder, AccessoriesPurchaseOrderPurin} = BillType
  const [bill, order, receipt] = isFabric
    ? [FabricPurchase, FabricPurchaseOrder, FabricPurchaseOrderPurin]
    : [AccessoriesPurchase, AccessoriesPurchaseOrder, AccessoriesPurchaseOrderPurin]
  const mayReceive = useGlobalData(PermissionSvc).hasPermission(purchaseKind(order).document.rights.purin?.id ?? '')
  if (type === 'order' && mayReceive)
    return {
      title: `从 ${billNo} 入库`,
      open: () => appNavigation.push('FabricPurchaseScreen', {id, billType: receipt}),
    }
  return {
    title: `查看 ${billNo}`,
    open: () => appNavigation.push('FabricPurchaseDetailScreen', {id, billType: type === 'order' ? order : bill}),
  }
}
