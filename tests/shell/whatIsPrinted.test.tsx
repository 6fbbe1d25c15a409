// @vitest-environment happy-dom
import {waitFor} from '@testing-library/react'
import {expect, test} from 'vitest'
import {BillType} from '@/core/enums'
import {useGlobalData} from '@/core/inject'
import {PrintStore} from '@/print/printStore'
import {contentOf} from '../../server/docs/bills'
import {published} from '../../server/docs/document'
import {sql} from '../../server/store/db'
import {openWeek, type Params, type ScreenName, type Week, walk} from './week'

/** A screen, what it is opened with, what is done there, and what then stands on the paper, line by line. */
type Printed = [screen: ScreenName, params: Params | undefined, steps: string, says: string]

/**
 * The bill type decides whether the row prints an order or a receipt, and of fabric or of
 * accessories.
 */
const purchases = (billType: BillType) => () => ({billType})

/**
 * Both ids are looked up when the screen is opened, once the week exists.
 */
const plan: Params = id => ({producePlanId: id('P'), productId: id('T')})

/**
 * Each line is looked for by itself, so a row may leave out parts of its paper, and the order of
 * lines is not checked. The numbers can be worked out: 31 pieces at 1.5 m are 46.5 m, and with 4
 * in a hundred on top 48.36 m. The cost sheet has the same 1.56 m for a piece, which at 4 m to the
 * kilogram and 20 a kilogram costs 7.80. In the statement 160 less 20 returned, 100 paid and 5 of
 * discount leaves 35. Of 11 pieces received only the 8 good ones are paid, 48 at 6 each.
 */
const papers: Printed[] = [
  [
    'FabricPurchaseListScreen',
    purchases(BillType.FabricPurchaseOrder),
    '更多 > 打印',
    `面料采购订货单 MD2705100002
    供应商 S 仓库 MW 采购日期 2027-05-10 预计到货 2027-05-12 采购人 厂长
    K K r色 kg 10 20 200.00
    K K b色 kg 5 20 100.00
    合计 kg 15 300.00`,
  ],
  [
    'FabricPurchaseListScreen',
    purchases(BillType.FabricPurchase),
    '更多 > 打印',
    `面料采购入库单 MR2705100001
    订货单 MD2705100002 仓库 MW 入库日期 2027-05-10
    K K r色 kg 6 20 120.00 24 m
    K K b色 kg 2 20 40.00 8 m
    合计 kg 8 160.00 32 m`,
  ],
  [
    'FabricPurchaseListScreen',
    purchases(BillType.AccessoriesPurchase),
    '更多 > 打印',
    `辅料采购入库单 FR2705100001
    Z Z black 15mm pack 4 9 36.00 400 piece`,
  ],
  ['FabricPurchaseListScreen', purchases(BillType.FabricPurchaseOrder), '更多 > 分享', '面料采购订货单 MD2705100002'],
  [
    'FabricPurchaseListScreen',
    purchases(BillType.AccessoriesPurchaseOrder),
    '更多 > 分享',
    `辅料采购订货单 FD2705100001
    供应商 X 仓库 ZW 采购日期 2027-05-10 预计到货 2027-05-12
    Z Z black 15mm pack 9 9 81.00`,
  ],
  [
    'InvOutRecordScreen',
    undefined,
    'LL2705100001 > 打印 > 确定',
    `面料发料单 LL2705100001
    生产计划 SC2705100002 款号 T 衫 加工厂 W 仓库 MW 录单人 厂长 时间 2027-05-10 09:00
    K K r色 m 13`,
  ],
  [
    'InvOutRecordScreen',
    undefined,
    '辅料 > LL2705100007 > 打印 > 确定',
    `辅料退料单 LL2705100007
    Z Z black 15mm piece 9`,
  ],
  [
    'DeliverRecordScreen',
    undefined,
    'C > 打印和分享 > 打印',
    `发货单 FH2705100001
    客户 C 订单 XS2705100001 发货时间 2027-05-10 09:00 发货仓库 GW
    R色 4 4`,
  ],
  [
    'OrderListScreen',
    undefined,
    'C > 分享',
    `客户订单 XS2705100001
    客户 C 开单日期 2027-05-10 交货日期 2027-05-13
    R色 6 6 80 480.00
    R色 7 7 50 350.00
    总数量 13件 总金额 ¥830 优惠 ¥20 已收 ¥300 待收 ¥510`,
  ],
  ...['打印', '打印PDF'].map(
    (way): Printed => [
      'ProcessOutSourceListScreen',
      undefined,
      `WW2705100001 > 打印 > ${way}`,
      `委外加工单 WW2705100001
      加工厂 F 工序 sewing 款号 T 衫 生产批次 SC2705100002 单价 ¥6 交货日期 2027-05-11 日期 2027-05-10
      R色 12 3 15`,
    ],
  ),
  [
    'ProcessOutSourceListScreen',
    () => ({isPurIn: true}),
    'WS2705100001 > 打印 > 确定',
    `委外接收单 WS2705100001
    加工厂 F 工序 sewing 款号 T 衫 生产批次 SC2705100002 单价 ¥6
    合格品 颜色 M色 合计 R色 8 8
    次品 颜色 L色 合计 R色 2 2
    残品 颜色 M色 合计 R色 1 1
    总数量 11件 加工费 ¥48`,
  ],
  [
    'ProductionPlanListScreen',
    undefined,
    '更多 > 计划单',
    `生产计划单 SC2705100002
    款号 T 款名 衫 交货日期 2027-05-13 下单时间 2027-05-10 09:00 下单人 厂长
    颜色 M色 L色 合计 R色 20 11 31 B色 7 7 合计 27 11 38
    K K r色 R色 1.5 48.36 m
    K K b色 B色 1.5 10.92 m
    1. cutting 2. sewing`,
  ],
  [
    'ProductionPlanListScreen',
    undefined,
    '更多 > 水洗唛 > 确定',
    `水洗唛 SC2705100002
    M色　R色 2000000010649 20
    L色　R色 2000000010656 11
    M色　B色 2000000010663 7`,
  ],
  [
    'PrintFenFaCardScreen',
    plan,
    '选择工序 > sewing > 选择加工厂 > F > 打印',
    `分发卡 SC2705100002
    M色　10件 R色 SC2705100002　第2扎 sewing：F 1
    L色　1件 R色 SC2705100002　第4扎 sewing：F 1
    M色　7件 B色 SC2705100002　第5扎 sewing：F 1`,
  ],
  [
    'MatManageScreen',
    undefined,
    '成本价 ¥7.80',
    `成本核算表 T
    销售价 ¥80
    K K r色 1.56 m 20 / kg 7.80`,
  ],
  [
    'CheckBillScreen',
    undefined,
    '往来请选择 > S > 结束日期2027-05-10 > 20日 > 确定 > 查看对账单',
    `往来单位 S 对账期间 2027-05-10 至 2027-05-20 期初余额 0.00 期末余额 35.00
    面料采购入库 MR2705100001 160.00 0.00 0.00 160.00
    面料采购退货 MR2705100003 -20.00 0.00 0.00 140.00
    付款单 FK2705100002 0.00 100.00 5.00 35.00`,
  ],
  // What was just saved.
  [
    'ProductionPlanListScreen',
    undefined,
    '更多 > 领料 > *加工厂请选择 > W > 数量/m=3 > 领料出库 > 确定',
    `面料发料单 LL2705100009
    K K r色 m 6
    K K b色 m 3`,
  ],
  [
    'ProductionPlanListScreen',
    undefined,
    'sewing > B色 M色 > 3 > 确认外发（3） > 确定 > 打印',
    '委外加工单 WW2705100006 工人 O 工序 sewing 款号 T 衫 生产批次 SC2705100002 单价 ¥3',
  ],
]

/** The newest paper, as one text. */
function lastPaper({house, db}: Week) {
  // Before the first print there is no document, and the empty token stands in for its own.
  const found = published(db, db.get(sql`select token from document order by at desc limit 1`)?.token ?? '')
  const paper = found && contentOf(house, found)
  // An empty text contains none of the expected lines, so the test goes on waiting instead of
  // failing on a missing paper.
  if (!paper) return ''
  // Labels have neither facts nor tables, so their words are gathered in another way.
  if (paper.kind === 'labels') {
    // Marks and steps may be absent and then count as empty lists. The number of copies comes
    // last, as in the 20, 11 and 7 of the wash labels.
    const words = paper.labels.flatMap(({marks = [], lines, steps = [], barcode, copies}) => [
      ...[...marks, ...lines, ...steps, barcode, copies],
    ])
    return [paper.title, ...words].filter(Boolean).join(' ')
  }
  const {title, no, facts, tables, sums = []} = paper
  // A fact without a value goes together with its name, so a name is not left standing alone in
  // the text.
  const said = facts.filter(([, value]) => value)
  // Title, head, rows and total follow one another cell by cell, so an expected line can run
  // through a whole row or from a head into its figures.
  const cells = tables.flatMap(({title, head, rows, total = []}) => [title, ...head, ...rows.flat(), ...total])
  // Empty cells are dropped before joining, which leaves one space between words; an expected line
  // has to be written the same way.
  return [title, no, ...said.flat(), ...cells, ...sums.flat()].filter(Boolean).join(' ')
}

// All rows share one week. Bill numbers count on, so a row that saves something, like the
// LL2705100009 near the end, depends on what was saved before it.
test('each print brings the paper of its bill', async () => {
  // The paper is shown as well, in a frame: nobody reads it there.
  const {settings} = (window as any).happyDOM
  // The frame gets an empty page, so no request for the paper leaves the test.
  const beforeAsyncRequest = async ({window}: any) => new window.Response('')
  Object.assign(settings, {enableIframePageLoading: true})
  Object.assign(settings.fetch, {interceptor: {beforeAsyncRequest}})
  const week = await openWeek()
  const config = {connectTypeId: 4, params: {proxyId: '8'}}
  const {id} = week.books.save('printConfig', {mainBean: config})
  // The same printer, under the id that the books gave it, is put into the app's store, so the
  // server and the app know one and the same configuration.
  Object.assign(useGlobalData(PrintStore), {printerConfigs: [{id, ...config}]})
  // The row for the distribution cards chooses sewing and then F, so F is given that process
  // before the walks begin.
  week.books.change('processingFactory', week.id('F'), {processIds: `${week.id('sewing')}`})
  for (const [screen, params, steps, says] of papers) {
    await walk(week, screen, params, steps)
    // The expected texts are indented in the source, hence the trim. The newest paper is read
    // again for each line, so a paper that comes late is still found.
    const missing = () => says.split('\n').filter(line => !lastPaper(week).includes(line.trim()))
    // After three seconds the catch turns the timeout into a soft failure that shows the paper and
    // the first line it lacks. The test fails in the end, but the remaining rows are still tried.
    await waitFor(() => expect(missing()).toEqual([]), {timeout: 3000}).catch(() =>
      expect.soft(lastPaper(week), `${screen} ${steps}`).toContain(missing()[0]?.trim()),
    )
  }
})
