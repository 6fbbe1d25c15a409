import {appNavigation} from '@/component/screens/screen/appNavigation'
import {MaterialType} from '@/core/enums'
import {useGlobalData} from '@/core/inject'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import type {Asked} from '@/core/request/errors'
import {boughtAs} from './kinds'

const {fabrics, accessorieser} = permissionMap.workbench

/**
 * To the bill that has the supplier's number already, or to the receipt of the order that awaits these goods. That goes
 * on with what was typed for them: `handOver` takes it out of the form, where it could be saved once more.
 */
export function wayToEntered(
  {first: {id, billNo, type, skus = []}}: Asked,
  materialType: MaterialType,
  handOver?: (skus: string[]) => object,
) {
  if (type !== 'order' && type !== 'bill') return
  const types = boughtAs(materialType)
  const {purchaseOrder, purchaseSaleOrder} = materialType === MaterialType.Fabric ? fabrics : accessorieser
  const may = (right: {id: string}) => useGlobalData(PermissionSvc).hasPermission(right.id)
  const isOrder = type === 'order'
  if (isOrder && may(purchaseOrder.purin))
    return {
      title: `从 ${billNo} 入库`,
      ends: true,
      open: () => appNavigation.push('FabricPurchaseScreen', {id, billType: types.receipt, typed: handOver?.(skus)}),
    }
  // Not everybody who takes goods in sees what was ordered, nor who buys for plans what came in.
  if (!may(purchaseOrder) && (isOrder || !may(purchaseSaleOrder))) return
  const billType = isOrder ? types.order : types.bill
  return {title: `查看 ${billNo}`, open: () => appNavigation.push('FabricPurchaseDetailScreen', {id, billType})}
}
