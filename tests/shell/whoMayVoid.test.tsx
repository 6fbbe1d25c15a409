// @vitest-environment happy-dom
import {expect, test} from 'vitest'
import {BillType} from '@/core/enums'
import {useGlobalData} from '@/core/inject'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {cells} from '../server/life'
import {rowsWithActions, textOfPage} from './openScreens'
import {openWeek, type Params, type ScreenName, walk} from './week'

const {accessorieser, deliver, fabrics, fin, inv, order, process, selfProduce} = permissionMap.workbench
/**
 * Needs no id from the week, as the lists open by type of bill alone. The detail row below writes
 * out its own params because it has to name order KO as well.
 */
const purchases = (billType: BillType) => () => ({billType})
/**
 * Trader F has to have both an adjustment and a payment in the week, because the same params serve
 * the bills and, after 付款, the payments, and each of the two lists must show at least one row with
 * actions.
 */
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

// Each list is seen twice without being reopened: first with all rights, when some rows must have
// actions, then with one right taken away, when none may. A list that offers another action on its
// rows would not drop to zero, so the right named must be the one on which all its row actions
// hang.
test('who may not make a bill void isn’t offered it', async () => {
  const week = await openWeek()
  const {ask, id} = week
  // Of these there are none in that week.
  const move = {matType: 3, moveType: 1, fromInvId: id('GW'), targetInvId: id('HW')}
  // Moves one U in R and M from GW to HW. Without such a bill the list of moves would stay empty,
  // and the wait for more than zero rows could never succeed.
  ask('inv-move-out-saveFull', {jsonParam: {mainBean: move, details: cells(week, {RM: 1}, {matId: id('U')})}})
  const cloth = {matId: id('K'), spec1Id: id('b'), expectInvNum: 40}
  // Gives the list of adjustments its row. The count of 40 differs from the 43 m of colour b that
  // the stock screen shows in MW for this week, so there is something to adjust.
  ask('inv-adjust-saveFull', {jsonParam: {mainBean: {matType: 1, invId: id('MW')}, details: [cloth]}})
  const rights = useGlobalData(PermissionSvc)
  // Kept as the full set. The lines below always filter from it into a new array and never change
  // it, so a right that was taken away can be given back.
  const all = rights.permissionIds
  for (const [screen, params, steps, right] of lists) {
    const about = `${screen} ${steps} ${right.id}`
    // Has to come before the walk: the previous round ended with a right missing, and both the way
    // to this list and its rows need the full set.
    rights.permissionIds = all
    await walk(week, screen, params, steps)
    // Counted anew at each poll, since the rows arrive after the walk and vanish after the change
    // of rights.
    const bills = () => rowsWithActions().length
    // Proves that there was something to take away. Without this, an empty or still loading list
    // would satisfy the zero below for the wrong reason.
    await expect.poll(bills, {message: about, timeout: 3000}).toBeGreaterThan(0)
    // The screen stays open here, so it must follow a change of rights by itself. The `id` in the
    // filter is that of a right and hides the week's `id` lookup.
    rights.permissionIds = all.filter(id => id !== right.id)
    await expect.poll(bills, {message: about, timeout: 3000}).toBe(0)
  }
})

const {produce} = permissionMap.homePage
const orders = {
  fabric: purchases(BillType.FabricPurchaseOrder),
  accessories: purchases(BillType.AccessoriesPurchaseOrder),
}

/** What is offered after these steps, and the one right without which it isn't. */
const offers: [screen: ScreenName, params: Params | undefined, steps: string, rights: Record<string, {id: string}>][] =
  [
    [
      'FinBillDetailScreen',
      payables,
      '更多',
      {结算: fin.finBill.balance, 直接付款: fin.finBill.pay, 账款调整: fin.finBill.adjust},
    ],
    [
      'FabricPurchaseListScreen',
      orders.fabric,
      '更多',
      {结束: fabrics.purchaseOrder.end, 入库: fabrics.purchaseOrder.purin, 编辑: fabrics.purchaseOrder.add},
    ],
    [
      'FabricPurchaseListScreen',
      orders.fabric,
      '更多 > 编辑 > 备注=1 > 更多',
      {作废: fabrics.purchaseOrder.invaild, 终结: fabrics.purchaseOrder.end},
    ],
    [
      'FabricPurchaseListScreen',
      orders.accessories,
      '更多',
      {
        结束: accessorieser.purchaseOrder.end,
        入库: accessorieser.purchaseOrder.purin,
        编辑: accessorieser.purchaseOrder.add,
      },
    ],
    ['FabricPurchaseListScreen', purchases(BillType.FabricPurchase), '更多', {编辑: fabrics.purchaseSaleOrder.update}],
    [
      'FabricPurchaseListScreen',
      purchases(BillType.AccessoriesPurchase),
      '更多',
      {编辑: accessorieser.purchaseSaleOrder.add},
    ],
    [
      'ProductionPlanListScreen',
      undefined,
      '更多',
      {
        ...{完成: produce.finish, 入库: produce.purin, 退料: produce.back, 领料: produce.take, 编辑: produce.edit},
        ...{采面料: produce.fabricPuchase, 采辅料: produce.accessoriesPurchase, 补单: produce.replenish},
      },
    ],
  ]

// For each screen, all titles must be offered with full rights. Then one right at a time is
// missing, and exactly its title must be gone. Two titles hanging on the same right, or a title
// bound to the wrong one, would show up as a difference from `others`.
test('what somebody may not do isn’t offered to him, and only that', async () => {
  const week = await openWeek()
  const rights = useGlobalData(PermissionSvc)
  const all = rights.permissionIds
  for (const [screen, params, steps, needed] of offers) {
    const titles = Object.keys(needed)
    // Searches the whole body, so a menu drawn outside its screen is found too. Texts are compared
    // whole, so 入库 isn't taken from within a longer label. The result follows the order of
    // `titles`, not that of the page, which lets `toEqual` compare the lists directly.
    const offered = () => {
      const texts = new Set(
        [...document.body.querySelectorAll('[role=button], [role=menuitem]')].map(element => element.textContent),
      )
      return titles.filter(title => texts.has(title))
    }
    await walk(week, screen, params, steps)
    await expect.poll(offered, {message: `${screen} ${steps}`, timeout: 3000}).toEqual(titles)
    for (const [title, right] of Object.entries(needed)) {
      // Filtered from `all`, so the right removed in the previous round is back and just one is
      // missing at a time.
      rights.permissionIds = all.filter(id => id !== right.id)
      const others = titles.filter(other => other !== title)
      // The walk starts over, because a menu already open isn't what is being checked. The steps
      // must not need the right that is missing: the row that goes through 编辑 names just the
      // rights to void and to end. With a single title the menu itself should be gone, so its
      // button can't be pressed and the screen is merely opened.
      await walk(week, screen, params, others.length ? steps : '')
      // Where it was all that a row can do, there is no menu any more.
      if (!others.length) {
        // Waits for a batch number such as MR2705100004. Before the rows are there, a missing menu
        // button would prove nothing.
        await expect.poll(textOfPage, {message: screen}).toMatch(/批次 [A-Z]{2}\d+/)
        // `steps` serves as the label of the button, which works as long as rows with one title
        // have a single step, here 更多.
        expect(document.querySelector(`[aria-label="${steps}"]`), screen).toBeNull()
      }
      await expect.poll(offered, {message: `${screen} ${title}`, timeout: 3000}).toEqual(others)
    }
    // The last round left a right out, and the next screen is first walked with all of them.
    rights.permissionIds = all
  }
})

test('who may see a screen but nothing on it reads that, not that there is nothing', async () => {
  const week = await openWeek()
  const rights = useGlobalData(PermissionSvc)
  const cases: [ScreenName, {id: string}][] = [
    ['FabricProcessListScreen', inv.invInOut],
    ['DefectiveRepairListScreen', inv.repair],
    ['StatisticsScreen', permissionMap.statistics.statistics],
  ]
  for (const [screen, {id}] of cases) {
    // Just the right to the screen itself, none of those nested beneath it in the map, such as
    // `inv.invInOut.in.invaild`.
    rights.permissionIds = [id]
    await walk(week, screen, undefined, '')
    await expect.poll(textOfPage, {message: screen, timeout: 3000}).toContain('请联系管理员')
    // Read once, without polling, which is sound because the hint to ask an administrator has
    // already appeared by then.
    expect(textOfPage(), screen).not.toMatch(/没有.*单|暂无数据/)
  }
})
