// @vitest-environment happy-dom
import {expect, test} from 'vitest'
import {BillType} from '@/core/enums'
import {booked, marks} from '../server/life'
import {openWeek, type Params, type ScreenName, walk} from './week'

/** A screen, what it is opened with, what is done there, and what that books, as `booked` has it. */
type Booked = [screen: ScreenName, params: Params | undefined, steps: string, books: string]

/**
 * The trader's id is looked up when walk opens the screen, because the week does not exist yet
 * when this table is built. The rows pass type 2 with X and type 3 with G and F.
 */
const payables =
  (traderName: string, traderType: number): Params =>
  id => ({vuzavadInfo: {traderId: id(traderName), traderType, traderName}})
/**
 * One list screen serves several kinds of purchase, and the bill type picks which one a row works
 * on.
 */
const purchases = (billType: BillType) => () => ({billType})
/**
 * Turns PayBillScreen to money received: making a bill void there takes 300 out of the cash,
 * whereas without this flag it brings 100 back.
 */
const receipts = () => ({isRecBill: true})

/**
 * Each area starts from a fresh week, but its rows build on one another, so moving or adding one
 * can change the numbers of those after it. The adjustment of K b to 40 books -16 because 56 are
 * there by then, after +12, -5 and +6 from rows above. Amounts follow from the bills: in the first
 * row the 100 paid is split into 36, 63 and 1, and the 9 of discount go to the same bill as that
 * 1. Receiving the 5 packs left of Z books 500 pieces and a debt of 45.
 */
const areas: Record<string, Booked[]> = {
  'money that is paid and received': [
    // The oldest bills of these days first.
    [
      'FinBillDetailScreen',
      payables('X', 2),
      '结算 > *账户请选择 > A > 本次付款=100 > 优惠=9 > 确认结算',
      'cash A -100 | favor X U1 +9 | paid X K3 +63 | paid X U1 +1 | paid X Z1 +36',
    ],
    ['FinBillDetailScreen', payables('X', 2), '更多 > 账款调整 > 调整金额=12 > 确认调整', 'traded X ? +12'],
    [
      'FinBillDetailScreen',
      payables('G', 3),
      '更多 > 直接付款 > *账户请选择 > A > 本次付款=30 > 确认付款 > 确定',
      'cash A -30 | paid G +30',
    ],
    // What C has paid ahead goes through the account now.
    [
      'ReceiveBillScreen',
      undefined,
      '结算 > 选择 > 结算 > *账户请选择 > A > 结算',
      'cash A +510 | paid C -77 | paid C C1 +510',
    ],
    ['PrepaymentScreen', undefined, '*客户请选择 > D > 金额=25 > 保存', 'paid D +25'],
  ],

  'goods that come in and go out': [
    [
      'FabricPurchaseListScreen',
      purchases(BillType.FabricPurchaseOrder),
      '更多 > 入库 > 保存',
      'K b MW +12 | K r MW +16 | received KO ? +4 | received KO ? +3 | traded S ? +140',
    ],
    [
      'FabricPurchaseListScreen',
      purchases(BillType.AccessoriesPurchaseOrder),
      '更多 > 入库 > 保存',
      'Z 15mmblack ZW +500 | received ZO ? +5 | traded X ? +45',
    ],
    // Bought for cloth that was spoilt, and handed over at once.
    [
      'ProductionPlanListScreen',
      undefined,
      '更多 > 采面料 > 采购+领料 > 补料 > *领料加工厂请选择 > W > 选择供应商 > S > 取消 > 采购数/kg=2 > 单价=20 > 确认',
      'K b W +8 | received ? ? +2 | toppedUp P K b W +8 | traded S ? +40',
    ],
    ['ProductPurInListScreen', undefined, 'X > 数量=8 > 保存', 'U RM GW -4 | traded X U1 -120'],
    ['DeliverScreen', undefined, '按客户 > C > *发货仓库请选择 > GW > 确认发货(2)', 'T RM GW -2 | delivered C1 ? +2'],
    ['FabricProcessListScreen', undefined, '新增出库 > 选择面料 > K > 数量/m=5 > 添加 > 完成 > 确认出库', 'K b MW -5'],
    [
      'FabricProcessListScreen',
      undefined,
      '入库 > 新增入库 > 选择面料 > K > 数量/m=6 > 添加 > 完成 > 确认入库',
      'K b MW +6',
    ],
    ['InvAdjustListScreen', undefined, '新增调整 > 面料 > K > 确认 > 调整后=40 > 确认调整', 'K b MW -16'],
    [
      'FabricPurchaseListScreen',
      purchases(BillType.AccessoriesPurchase),
      '更多操作 > 作废 > 确定',
      'Z 15mmblack ZW -400 | received ZO ? -4 | traded X Z1 -36',
    ],
    ['AddOrderScreen', undefined, '*客户请选择 > D > 选择款式 > U > 数量=3 > 确认 > 完成 > 保存', 'traded D ? +150'],
  ],

  'what is made': [
    [
      'ProductionPlanListScreen',
      undefined,
      '更多 > 领料 > *加工厂请选择 > W > 数量/m=3 > 领料出库',
      'K b MW -3 | K b W +3 | K r MW -6 | K r W +6 | issued P K b W +3 | issued P K r W +6',
    ],
    [
      'ProductionPlanListScreen',
      undefined,
      '更多 > 退料 > *加工厂请选择 > W > 数量=2 > 退料入库',
      'K b MW +2 | K b W -2 | returned P K b W +2',
    ],
    [
      'ProductionPlanListScreen',
      undefined,
      'sewing > B色 M色 > 3 > 确认外发（3） > 确定',
      'begun P sewing BM +3 | sent P sewing BM O +3',
    ],
    [
      'ProductionPlanListScreen',
      undefined,
      'sewing > 接收 > F > 确认接收',
      'received P sewing RL F +1 | received P sewing RM F +3 | traded F ? +24',
    ],
    [
      'ProductionPlanListScreen',
      undefined,
      '更多 > 入库 > 成品仓库请选择 > HW > 残品1 > 残品仓库请选择 > GW > 确认入库',
      'T BM HW +3 | T RL HW +5 | T RM HW +5 | T RM q3 GW +1 | early P BM +2 | early P RL +4 | early P RM +3 | stockedIn P BM +3 | stockedIn P RL +5 | stockedIn P RM +5 | stockedIn P RM q3 +1',
    ],
    ['ProductionPlanListScreen', undefined, '更多 > 补单 > R色 L色 > 1 > 2 > 完成 > 保存', 'ordered P RL +12'],
    ['OrderByProductScreen', undefined, 'T > C > 确认生成计划单 > 保存', 'ordered ? RM +13'],
    [
      'WattingForPurInScreen',
      undefined,
      'U > 新增入库记录 > 保存',
      'U RM GW +1 | stockedIn ? RM +1 | stockedIn Q RM +1',
    ],
    [
      'ProduceBatchPurInScreen',
      undefined,
      '选择款式 > U > 确认 > 完成 > 确认入库',
      'U RM GW +43 | early Q RM +39 | stockedIn Q RM +43',
    ],
    ['CutSheetsScreen', undefined, '更多 > 裁床 > M色 > R色 > 层数=4 > 包数=2 > 保存', 'begun P RM +8 | cut P RM +8'],
  ],

  'what is made void': [
    ['FinBillDetailScreen', payables('F', 3), '更多操作 > 作废 > 确定', 'traded F F2 -11'],
    ['PayBillScreen', undefined, '更多操作 > 作废 > 确定', 'cash A +100 | favor S K1 -5 | paid S K1 -100'],
    ['PayBillScreen', receipts, '更多操作 > 作废 > 确定', 'cash A -300 | favor C C1 -20 | paid C C1 -300'],
    ['PrepaymentListScreen', undefined, '更多操作 > 作废 > 确定', 'paid C -77'],
    ['ProductPurInListScreen', undefined, '更多操作 > 作废 > 确定', 'U RM GW -12 | traded X U1 -360'],
    ['DeliverRecordScreen', undefined, '更多操作 > 作废 > 确定', 'T RM GW +4 | delivered C1 ? -4'],
    ['OrderListScreen', undefined, '更多操作 > 作废 > 确定', 'traded C C1 -830'],
    ['InvOutRecordScreen', undefined, '更多操作 > 作废 > 确定', 'K r MW +13 | K r W -13 | issued P K r W -13'],
    ['FabricProcessListScreen', undefined, '入库 > 更多操作 > 作废 > 确定', 'U RM HW -3'],
    ['DefectiveRepairListScreen', undefined, '入库 > 更多操作 > 作废 > 确定', 'T RL GW -2 | T RL q2 F +2'],
    ['DefectiveRepairListScreen', undefined, '更多操作 > 作废 > 确定', 'T RL q2 F -5 | T RL q2 GW +5'],
    ['FinBillDetailScreen', payables('F', 3), '付款 > 更多操作 > 作废 > 确定', 'cash A +30 | paid F F1 -30'],
  ],
}

// One test per area, named by its key. The areas share no books, so each can run alone, whereas
// the rows within one cannot.
test.each(Object.entries(areas))('%s', async (_area, all) => {
  // Opened once, outside the loop, which is what lets a later row find what an earlier one has
  // booked.
  const week = await openWeek()
  // The rows go strictly one after another, since walk clears the screen of the row before and all
  // of them write to the same books.
  for (const [screen, params, steps, books] of all) {
    // Taken anew before each row, so that only what this row books is compared and not the sum of
    // all rows so far.
    const before = marks(week)
    // This ends when the last step is done on the screen, which may be before the books have
    // changed; hence the polling below.
    await walk(week, screen, params, steps)
    // A bill that is new has no name yet, nor has a line.
    const now = () => booked(week, before).join(' | ').replace(/\?\d+/g, '?')
    // Reads the books again until the text matches or three seconds are over. The whole text has
    // to be equal, so a booking too many fails as well as one that is missing, and so does another
    // order. The message names the screen and its steps, because all rows of an area share one
    // test.
    await expect.poll(now, {message: `${screen} ${steps}`, timeout: 3000}).toBe(books)
  }
})
