// @vitest-environment happy-dom
import {expect, test} from 'vitest'
import {BillType} from '@/core/enums'
import {useGlobalData} from '@/core/inject'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {cells} from '../server/life'
import {rowsWithActions} from './openScreens'
import {openWeek, type Params, type ScreenName, walk} from './week'

const {accessorieser, deliver, fabrics, fin, inv, order, process, selfProduce} = permissionMap.workbench
const purchases = (billType: BillType) => () => ({billType})
const payables: Params = id => ({vuzavadInfo: {traderId: id('F'), traderType: 3, traderName: 'F'}})

/** A list, the way to it, and the one right without which none of its bills can be made void there. */
const lists: [screen: ScreenName, params: Params | undefined, steps: string, right: {id: string}][] = [
  ['FabricPurchaseListScreen', purchases(BillType.FabricPurchaseOrder), '', fabrics.purchaseOrder.invaild],
  ['FabricPurchaseListScreen', purchases(BillType.FabricPurchase), '', fabrics.purchaseSaleOrder.invaild],
  ['FabricPurchaseListScreen', purchases(BillType.AccessoriesPurchaseOrder), '', accessorieser.purchaseOrder.invaild],
  ['FabricPurchaseListScreen', purchases(BillType.AccessoriesPurchase), '', accessorieser.purchaseSaleOrder.invaild],
  [
    'FabricPurchaseDetailScreen',
    id => ({billType: BillType.FabricPurchaseOrder, id: id('KO')}),
    '入库',
    fabrics.purchaseSaleOrder.invaild,
  ],
  ['ProductPurInListScreen', undefined, '', order.productPurIn.invaild],
  ['InvOutRecordScreen', undefined, '', order.pickingout.invaild],
  ['FabricProcessListScreen', undefined, '入库', inv.invInOut.in.invaild],
  [
    'FabricProcessListScreen',
    undefined,
    '新增出库 > 选择面料 > K > 数量/m=5 > 添加 > 完成 > 确认出库',
    inv.invInOut.out.invaild,
  ],
  ['InvAdjustListScreen', undefined, '', inv.invAdjust.invaild],
  ['MoveoutListScreen', undefined, '', inv.moveout.invaild],
  ['ProductionPlanListScreen', undefined, '', order.productorder.invaild],
  ['CutSheetsScreen', undefined, 'SC2705100002 > 裁床', selfProduce.cutSheet.invalid],
  ['ProcessOutSourceListScreen', undefined, '', process.processOutSource.invaild],
  ['ProcessOutSourceListScreen', () => ({isPurIn: true}), '', process.processOutSourcePurin.invaild],
  ['ProcessOutSourceListScreen', undefined, 'WW2705100001 > 接收记录', process.processOutSourcePurin.invaild],
  ['WattingForPurInScreen', undefined, '', order.wattingForPurin.invaild],
  ['DefectiveRepairListScreen', undefined, '', inv.repair.out.invaild],
  ['DefectiveRepairListScreen', undefined, '入库', inv.repair.in.invaild],
  ['OrderListScreen', undefined, '', order.saleOrder.invaild],
  ['DeliverRecordScreen', undefined, '', deliver.deliver.invalid],
  ['FinBillDetailScreen', payables, '', fin.finBill.invalidAdjust],
  ['FinBillDetailScreen', payables, '付款', fin.recPayBill.invalid],
  ['PayBillScreen', undefined, '', fin.recPayBill.invalid],
  ['PrepaymentListScreen', undefined, '', fin.prepayment.invaild],
]

test('who may not make a bill void isn’t offered it', async () => {
  const week = await openWeek()
  const {ask, id} = week
  // Of these there are none in that week.
  const move = {matType: 3, moveType: 1, fromInvId: id('GW'), targetInvId: id('HW')}
  ask('inv-move-out-saveFull', {jsonParam: {mainBean: move, details: cells(week, {RM: 1}, {matId: id('U')})}})
  const cloth = {matId: id('K'), spec1Id: id('b'), expectInvNum: 40}
  ask('inv-adjust-saveFull', {jsonParam: {mainBean: {matType: 1, invId: id('MW')}, details: [cloth]}})
  const rights = useGlobalData(PermissionSvc)
  const all = rights.permissionIds
  for (const [screen, params, steps, right] of lists) {
    const about = `${screen} ${steps} ${right.id}`
    rights.permissionIds = all
    await walk(week, screen, params, steps)
    const bills = () => rowsWithActions().length
    await expect.poll(bills, {message: about, timeout: 3000}).toBeGreaterThan(0)
    rights.permissionIds = all.filter(id => id !== right.id)
    await expect.poll(bills, {message: about, timeout: 3000}).toBe(0)
  }
})
