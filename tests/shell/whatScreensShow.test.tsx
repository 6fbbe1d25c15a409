// @vitest-environment happy-dom
import {waitFor} from '@testing-library/react'
import {expect, test} from 'vitest'
import {isUnseen, onlyReads} from '@/core/api/operations/reads'
import {BillType} from '@/core/enums'
import {textOfPage} from './openScreens'
import {openWeek, type Params, type ScreenName, walk} from './week'

/**
 * A screen, what it is opened with, what is done there, and what can then be read, in each line what follows one
 * another.
 */
type Shown = [screen: ScreenName, params: Params | undefined, steps: string, shows: string]

/**
 * Builds the params for a trader's bills. The table is filled when the module loads, before any
 * week is open, so a row can't hold a real id. It holds a function instead, and `id` turns the
 * trader's letter into the id it has in the opened week. The same letter also serves as
 * `traderName`, which is why expected texts can begin with it, as in "S 总金额 ¥140". `traderType`
 * has to fit the trader: the rows here pass 2 with S and X, and 3 with F and G.
 */
const payables =
  (trader: string, traderType: number): Params =>
  id => ({vuzavadInfo: {traderId: id(trader), traderType, traderName: trader}})
/**
 * Shared by the plan detail rows. Like the other params it is looked up late, so it names the plan
 * P of whichever week its area has opened.
 */
const plan: Params = id => ({id: id('P')})
/**
 * This bundle is found by its `num` in the books, not by a letter through `id`. If no bundle has
 * 60,000, the optional chaining gives an undefined id instead of throwing, and the row then fails
 * on its missing text. Whoever changes that number in the week's data has to change it here too.
 */
const bundle: Params = (_id, books) => ({id: books.where('bundle', {num: 60_000})[0]?.id})
/**
 * One screen shows four different summaries of the same plan, and `key` chooses between them:
 * product, fabric, accessory or outSource in the rows below. Both ids are needed, that of the plan
 * P and that of its product T.
 */
const planSums =
  (key: string): Params =>
  id => ({producePlan: {id: id('P'), productId: id('T')}, titleItem: {key, title: ''}})
/**
 * With a bill's letter the params open that one bill, as the detail rows do with KO, K1 and Z1.
 * Without it the spread adds nothing, so there is no `id` key at all, not one that is undefined.
 * The list rows are opened that way, with just the type of bill.
 */
const purchases =
  (billType: BillType, bill?: string): Params =>
  id => ({billType, ...(bill && {id: id(bill)})})
/**
 * A span wide enough to hold the whole week, whose bills are dated around 2027-05-10. The detail
 * of the material sums gets its days from its params, so this row has to bring them along.
 */
const days = {billTimeGte: '2020-01-01', billTimeLte: '2099-01-01'}

/**
 * Each key is a test of its own, and its rows run from top to bottom in one week, so what a row
 * saves is there for those after it. Buying 3 kg for a plan comes before the list that shows order
 * MD2705100003 with 3kg and ¥60, at ¥20 a kilo; swapped, the list would lack it. Figures must also
 * agree between rows: supplier S has bills of ¥160 and -¥20, together ¥140, and less ¥100 paid and
 * ¥5 discount that leaves the ¥35 shown as unpaid. A new figure in the week therefore often
 * changes several rows.
 */
const areas: Record<string, Shown[]> = {
  'what is added to a bill that has some of it already': [
    [
      'AddOrderScreen',
      undefined,
      '选择款式 > U > 数量=3 > 确认 > U',
      '颜色 尺码 库存 已有 增加 小计 R色 M色 22 3 总数 0',
    ],
    [
      'FabricProcessListScreen',
      undefined,
      '新增出库 > 选择面料 > K > 数量/m=5 > 添加 > K',
      '已有 b色 5m ，这里填要增加的数量',
    ],
    ['ProductPurInScreen', undefined, '选择款号 > U > 数量=4 > 确认 > U', '待入库 库存 已有 增加 R色 M色 1 19 4 确认'],
  ],
  'what is owed and paid': [
    [
      'FinBillScreen',
      undefined,
      '',
      `F 总金额 ¥59 已付金额 ¥30 未付金额 ¥29
      G 总金额 ¥80 已付金额 ¥200 未付金额 -¥120`,
    ],
    [
      'FinBillDetailScreen',
      payables('S', 2),
      '',
      `S 总金额 ¥140 已付金额 ¥100 优惠 ¥5 未付金额 ¥35
      面料采购退货 批次 MR2705100003 总额 -¥20 已付 ¥0 未付 -¥20 操作时间 27-05-10
      面料采购入库 批次 MR2705100001 总额 ¥160 已付 ¥100 优惠 ¥5 未付 ¥55 操作时间 27-05-10`,
    ],
    [
      'FinBillDetailScreen',
      payables('S', 2),
      '付款',
      '付款金额 ¥100 优惠金额 ¥5 单据详情 批次 FK2705100002 付款金额 ¥100 优惠 ¥5',
    ],
    ['FinBillDetailScreen', payables('S', 2), '结算', '的全部单据 总金额 ¥140 已付 ¥100 优惠 ¥5 未付 ¥35 确认结算'],
    ['FinBillDetailScreen', payables('G', 3), '更多 > 账款调整', '现在未付 -¥120 调整后未付 -¥120'],
    [
      'FinBillDetailScreen',
      payables('X', 2),
      '辅料采购入库',
      '入库详情 单据详情 数量 4 pack 金额 ¥36 入库批次 FR2705100001',
    ],
    [
      'FinBillDetailScreen',
      payables('X', 2),
      '成衣采购入库',
      '入库详情 单据详情 数量 12 件 批次 CG2705100002 供应商 X',
    ],
    ['FinBillDetailScreen', payables('F', 3), '委外接收', '委外接收单详情 单据详情 合格品 8 件 次品 2 件 残品 1 件'],
    [
      'FinBillDetailScreen',
      payables('F', 3),
      'TZ2705100001',
      '调整单详情 作废 单据详情 调整金额 ¥11 账款调整 批次 TZ2705100001',
    ],
    [
      'FinBillDetailScreen',
      payables('X', 2),
      '更多 > 直接付款 > *账户请选择 > A > 本次付款=600 > 确认付款',
      '本次付款¥600，未付只有¥585。多出的¥15将作为预付款',
    ],
    ['PayBillScreen', undefined, '', '批次 FK2705100004 收款方 G 付款金额 ¥200 优惠 ¥0 付款日期 2027-05-10'],
    [
      'PayBillScreen',
      undefined,
      'S',
      `付款金额 ¥100 优惠 ¥5 批次 FK2705100002 收款方 S 付款账户 A
      批次 MR2705100001 源单类型 面料采购入库 应付金额 ¥160 已付金额 ¥100 优惠 ¥5`,
    ],
    [
      'PayBillScreen',
      () => ({isRecBill: true}),
      '',
      '批次 SK2705100002 收款方 C 收款金额 ¥300 优惠 ¥20 付款日期 2027-05-10',
    ],
    ['PayBillScreen', () => ({isRecBill: true}), 'C', '批次 XS2705100001 应收金额/优惠 ¥830 / ¥20 已收金额 ¥300'],
    [
      'ReceiveBillScreen',
      undefined,
      '',
      `批次 XS2705100002 客户 D 应收金额 ¥270 优惠 ¥0 已收金额 ¥0 待收 ¥270
      批次 XS2705100001 客户 C 应收金额 ¥830 优惠 ¥20 已收金额 ¥300 待收 ¥510
      应收 ¥1,100 已收 ¥300 待收 ¥780 优惠 ¥20`,
    ],
    ['BalanceAccountScreen', undefined, '', 'A 现金 1 余额 ¥970'],
    [
      'BalanceAccountFlowScreen',
      undefined,
      '',
      'F 现金-A 05-10 09:00 -¥30 S 现金-A 05-10 09:00 -¥100 C 现金-A 05-10 09:00 ¥300',
    ],
    [
      'BalanceAccountFlowScreen',
      undefined,
      'S',
      '付款单详情 单据详情 付款金额 ¥100 优惠 ¥5 批次 FK2705100002 收款方 S',
    ],
    ['BalanceAccountFlowScreen', undefined, 'C', '收款单详情 单据详情 收款金额 ¥300'],
    ['PrepaymentListScreen', undefined, '', 'C 金额 ¥77 日期 2027-05-10'],
  ],

  'what is bought': [
    [
      'FabricPurchaseListScreen',
      purchases(BillType.FabricPurchaseOrder),
      '',
      '批次 MD2705100002 供应商 S 采购数 15kg 采购金额 ¥300 预计到货 2027-05-12 入库数 8kg',
    ],
    [
      'FabricPurchaseListScreen',
      purchases(BillType.AccessoriesPurchaseOrder),
      '',
      '批次 FD2705100001 供应商 X 采购数 9pack 采购金额 ¥81 预计到货 2027-05-12 入库数 4pack',
    ],
    [
      'FabricPurchaseListScreen',
      purchases(BillType.FabricPurchase),
      '',
      `批次 MR2705100004 供应商 X 入库数 3kg 金额 ¥63 入库日期 2027-05-10
      批次 MR2705100003 供应商 S 入库数 -1kg 金额 -¥20 入库日期 2027-05-10 操作时间 2027-05-10 09:00 返厂`,
    ],
    [
      'FabricPurchaseDetailScreen',
      purchases(BillType.FabricPurchaseOrder, 'KO'),
      '',
      `数量 15 kg 金额 ¥300 采购批次 MD2705100002 预计到货 2027-05-12 供应商 S 仓库 MW
      色号 采购/kg 单价 小计 已入库/kg r色 10 20 200 6 b色 5 20 100 2`,
    ],
    [
      'FabricPurchaseDetailScreen',
      purchases(BillType.FabricPurchaseOrder, 'KO'),
      '入库',
      '入库批次 MR2705100001 入库数 8',
    ],
    [
      'FabricPurchaseDetailScreen',
      purchases(BillType.FabricPurchase, 'K1'),
      '',
      '色号 采购/kg 入库/m 单价 小计 r色 6 24 20 120 b色 2 8 20 40',
    ],
    [
      'FabricPurchaseDetailScreen',
      purchases(BillType.AccessoriesPurchase, 'Z1'),
      '',
      '颜色 规格 采购/pack 入库/piece 单价 小计 black 15mm 4 400 9 36',
    ],
    [
      'FabricPurchaseListScreen',
      purchases(BillType.FabricPurchaseOrder),
      '更多 > 入库',
      '合计: ¥140 色号 单价 采购数/kg 入库数/m 小计 删除 r色 16 80 b色 12 60',
    ],
    [
      'FabricPurchaseListScreen',
      purchases(BillType.FabricPurchase),
      '按明细',
      'K S r色 入库数/金额 24m / ¥120 MR2705100001 K| K S b色 入库数/金额 8m / ¥40',
    ],
    ['ProductPurInListScreen', undefined, '', '批次 CG2705100002 供应商 X 入库数 12 金额 ¥360 日期 2027-05-10'],
    [
      'ProductPurInListScreen',
      undefined,
      'X',
      '共1款 总数12 选择款号 U 裤 颜色 尺码 单价 数量 小计 操作 R色 M色 360 保存',
    ],
    ['ProductionPlanListScreen', undefined, '更多 > 采面料 > 选择供应商 > S > 取消 > 数量/kg=3 > 确认', '操作成功'],
    [
      'FabricPurchaseListScreen',
      purchases(BillType.FabricPurchaseOrder),
      '',
      '批次 MD2705100003 供应商 S 采购数 3kg 采购金额 ¥60',
    ],
  ],

  'what is sold': [
    [
      'OrderListScreen',
      undefined,
      '',
      'C 订单批次 XS2705100001 交货日期 2027-05-13 应收金额 ¥830 待收 ¥510 总数 13 已发 4',
    ],
    ['OrderListScreen', undefined, '筛选', '时间范围 未完成的不限时间 今天 昨天 近7天 近30天'],
    ['OrderListScreen', undefined, '筛选 > 近30天', '时间范围 今天 昨天 近7天 近30天'],
    [
      'OrderListScreen',
      undefined,
      'C',
      `应收金额 ¥830 优惠 ¥20 已收金额 ¥300 待收 ¥510 C 订单批次 XS2705100001 交货日期 2027-05-13 总数/已发 13 / 4
      T 衫 销售价 ¥80 6 件 小计 ¥480
      U 裤 销售价 ¥50 7 件 小计 ¥350 颜色 尺码 数量 小计 R色 M色 7 350`,
    ],
    ['DeliverScreen', undefined, '', 'T 衫 下单 9 / 已发 4 / 未发 5 U 裤 下单 7 / 已发 0 / 未发 7'],
    ['DeliverScreen', undefined, '按客户', 'D 下单 3 / 已发 0 / 未发 3 C 下单 13 / 已发 4 / 未发 9'],
    ['DeliverRecordScreen', undefined, '', 'C 发货批次 FH2705100001 发货 4 发货日期 2027-05-10'],
    ['DeliverRecordScreen', undefined, 'C', '总数 4 件 C 发货批次 FH2705100001 发货日期 2027-05-10 发货仓库 GW'],
    ['ShopOrderScreen', undefined, '', '客户 D 颜色 尺码 下单日期 数量4 客户 C 颜色 尺码 下单日期 数量13'],
    ['OrderByProductScreen', undefined, 'T', 'T 衫 待下单 17 选择客户 C 13 D 4'],
  ],

  'what is in stock': [
    [
      'CurInvScreen',
      id => ({id: id('K')}),
      '',
      `库存 49 m 待入库 7 kg
      MW 总数 49 m 色号 库存/m 待入库/kg r色 6 4 b色 43 3`,
    ],
    [
      'CurInvScreen',
      id => ({id: id('K')}),
      '流水',
      '面料采购入库 05-10 09:00 12 m 面料采购退货 05-10 09:00 -4 m 面料采购入库 05-10 09:00 32 m',
    ],
    ['FabricCurInvScreen', id => ({id: id('K')}), '', '单位 kg 价格 ¥ 20'],
    ['AccessoriesCurInvScreen', id => ({id: id('Z')}), '', '颜色 规格 库存 待入库 black 15mm 329 5'],
    ['ProductInvScreen', undefined, '', 'U 裤 库存 22 T 衫 库存 11'],
    ['ProductInvScreen', undefined, '次品库', 'T 衫 库存 1 没有更多了'],
    ['ProductInvScreen', undefined, '残品库', 'T 衫 库存 4 没有更多了'],
    ['ProductInvScreen', undefined, '次品库 > 按SPU显示 > 按SKU显示', 'GW 总数 1 尺 码表 M色 L色 R色 1 B色'],
    ['ProductInvScreen', undefined, '残品库 > 按SPU显示 > 按SKU显示', 'GW 总数 4 尺 码表 M色 L色 R色 B色 4'],
    ['ProductInvScreen', undefined, 'T', 'GW 总数 7 尺 码表 M色 L色 R色 5 2 B色 HW 总数 4 尺 码表 M色 L色 R色 4'],
    ['InvOutRecordScreen', undefined, '', '批次 LL2705100001 生产批次 SC2705100002 款号 T 衫 物料 K 总数 13m'],
    ['InvOutRecordScreen', undefined, '辅料', '批次 LL2705100007 生产批次 SC2705100002 款号 T 衫 物料 Z 总数 9piece'],
    ['InvOutRecordScreen', undefined, 'LL2705100001', '状态 发料 加工厂 W 仓库 MW'],
    ['FabricProcessListScreen', undefined, '入库 > HW', '数量 3 出库批次 CR2705100001 仓库 HW'],
  ],

  'what is made': [
    ['ProductionPlanListScreen', undefined, '', '生产批次 SC2705100002 T 衫 下单 38 完成 23 预计交期'],
    ['ProductionPlanListScreen', undefined, '更多', 'T 衫 SC2705100002 完成 入库 退料 领料'],
    [
      'ProductionPlanDetailScreen',
      plan,
      '',
      `下单 38 入库 23 待入 15 面料 查看详情 领料 20 m 退料 1 m 辅料 查看详情 领料 80 piece 退料 9 piece
      sewing 22 接收 18 待入 5`,
    ],
    ['ProductionPlanDetailScreen', plan, '下单', '下单明细 T · SC2705100002 总数 38 尺 码表 M色 L色 R色 20 11 B色 7'],
    ['ProductionPlanDetailScreen', plan, '领料', '领料明细 T · SC2705100002 名称 颜色 数量 Z Z black 15mm 80piece'],
    [
      'ProductionPlanDetailScreen',
      plan,
      '接收',
      '接收明细 T · SC2705100002 sewing 总数 18 尺 码表 M色 L色 R色 9 4 B色 5',
    ],
    ['ProductionPlanDetailScreen', plan, '入库', '入库明细 T · SC2705100002 总数 23 尺 码表 M色 L色 R色 13 6 B色 4'],
    [
      'ProductionPlanDetailScreen',
      plan,
      '进度',
      '采购/入库15 / 8 kg 辅料采购 采购/入库9 / 4 pack 领面料 发料/补料/退料18 / 2 / 1 m 领辅料 发料/补料/退料80 / 0 / 9 piece',
    ],
    [
      'ProductionPlanDetailScreen',
      plan,
      '#下单',
      `下单数/完成 38 / 23 尺 码表 M色 L色 R色 20 / 13 11 / 6 B色 7 / 4
      序号 日期 客户 下单 2 05-10 已作废 800 1 05-10 38`,
    ],
    [
      'ProductionPlanDetailScreen',
      plan,
      '#外发',
      'WW2705100001 加工厂 F 单价 ¥6 交货日期 2027-05-11 数量 15 操作人 厂长',
    ],
    ['ProductionPlanDetailScreen', plan, '#接收', '接收批次 WS2705100002 加工厂 G 单价 ¥7 数量 5 操作人 厂长'],
    [
      'ProductionPlanDetailScreen',
      plan,
      '#面料',
      `预估 59.28 m 发料 18 m 补料 2 m 退料 1 m
      批次 LL2705100002 加工厂 W 数量 2m 操作人 厂长 操作时间 2027-05-10 09:00 补料`,
    ],
    ['ProductionPlanDetailScreen', plan, '#辅料', '批次 LL2705100007 加工厂 F 数量 9piece'],
    ['ProductionPlanDetailScreen', plan, '#入库', '入库批次 SR2705100002 合格品 / 次品 / 残品 13 / 6 / 4'],
    ['ProductionPlanSumDetailScreen', planSums('product'), '', '日期 下单 入库 05-10 38 23'],
    ['ProductionPlanSumDetailScreen', planSums('fabric'), '', '加工厂 实用 领料 退料 F 0 5m 0 W 28.5m 15m 1m'],
    ['ProductionPlanSumDetailScreen', planSums('accessory'), '', '加工厂 实用 领料 退料 F 0 80piece 9piece'],
    ['ProductionPlanSumDetailScreen', planSums('outSource'), '', 'sewing F 15 11 4 G 4 5 0 O 3 2 1'],
    ['CutSheetsScreen', undefined, '', 'T 衫 生产批次 SC2705100002 预裁 / 已裁 38 / 16'],
    ['CutSheetsScreen', undefined, 'SC2705100002', 'M色 L色 R色 20 / 12 11 / 4 B色 7 / 0'],
    [
      'CutSheetsScreen',
      undefined,
      'SC2705100002 > 裁床',
      `床次 3 包数 1 件数 4 操作人 厂长 操作时间 2027-05-10 09:00 床次 2 包数 2 件数 12
      床次 1 包数 1 件数 400 操作人 厂长 操作时间 2027-05-10 09:00 已作废`,
    ],
    ['CutSheetPackScreen', undefined, '3-1', 'T · SC2705100002 · 3-1 打菲票 作废交包 轨迹'],
    ['ProcessTrackScreen', bundle, '', '包号2-1 R色/M色/6 2027-05-10 09:00 N 【cutting交包】'],
    ['CutSheetPackScreen', undefined, '', 'T 2-1 SC2705100002 5 sewing 已完成 R色/M色 5 1 N'],
    [
      'MatProcessPriceScreen',
      undefined,
      'T > 价格=0.7 > *开始时间请选择 > 确定 > 保存 > 确认修改',
      'T 衫 cutting ¥ 0.50 sewing ¥ 0.70',
    ],
    [
      'WorkerSalaryScreen',
      undefined,
      '',
      '总件数 16 计件金额 ¥10.50 工资明细 序号 姓名 件数 金额 1 N 11 ¥5.50 2 O 5 ¥5',
    ],
    ['WorkerSalaryScreen', undefined, 'N > 按款', '款号 工序 工价 件数 金额 T cutting 0.5 11 ¥5.50'],
    [
      'ProcessOutSourceListScreen',
      undefined,
      '',
      '委外批次 WW2705100001 T 衫 工序 sewing 委外 15 预计交期 2027-05-11 加工厂/工人 F',
    ],
    [
      'ProcessOutSourceListScreen',
      undefined,
      'WW2705100001',
      '数量 15 件 待入 4 件 单价 ¥6 外发批次 WW2705100001 加工厂 F',
    ],
    [
      'ProcessOutSourceListScreen',
      undefined,
      'WW2705100001 > 接收记录',
      '入库批次 WS2705100001 合格品 / 次品 / 残品 8 / 2 / 1',
    ],
    [
      'ProcessOutSourceListScreen',
      () => ({isPurIn: true}),
      '',
      '委外批次 WS2705100001 T 衫 工序 sewing 接收数量 11 加工厂/工人 F',
    ],
    ['WattingForPurInScreen', undefined, 'U', '生产数 3 件 入库数 2 件 外发批次 WF2705100001'],
    [
      'WattingForPurInScreen',
      undefined,
      'U > 新增入库记录 > R色 M色 > 9 > 8 > 完成 > 保存',
      '比待入的多 R色 M色 多97件 确认入库吗',
    ],
    [
      'ProductionPlanListScreen',
      undefined,
      '更多 > 入库 > R色 M色 > 9 > 8 > 完成 > 成品仓库请选择 > HW > 残品1 > 残品仓库请选择 > GW > 确认入库',
      '比待入的多 R色 M色 多93件 确认入库吗',
    ],
    ['DefectiveRepairListScreen', undefined, '', '批次 FC2705100002 加工厂 F 仓库 GW 数量 5'],
    ['DefectiveRepairStatisticScreen', undefined, '', '返修 归还 剩余 F T 衫 5 2 3'],
  ],

  'what the statistics say': [
    [
      'StatisticsScreen',
      undefined,
      '',
      `下单量 89 合格量 20 次品量 6 残品量 4
      下单量 89 已入库 30 待入库 59 工序外发 外发量 34 接收量 27`,
    ],
    ['StatisticsScreen', undefined, '加工厂统计', '外发 接收 待入 F T 衫 15 11 4 G U 裤 12 9 3 T 衫 4 5 0'],
    ['ProductPlanSumScreen', undefined, '', '下单量 合格品 次品 残品 1 U 裤 51 7 0 0 2 T 衫 38 13 6 4'],
    ['MatSumScreen', undefined, '', '下单量 已入库 待入库 1 U 裤 51 7 44 2 T 衫 38 23 15'],
    [
      'MatSumDetailScreen',
      id => ({goodsItem: {productId: id('T')}, ...days}),
      '',
      '已收 待收 sewing F 15 11 4 G 4 5 0',
    ],
    [
      'FabricSumScreen',
      undefined,
      '',
      '采购量 15 kg 入库量 40 m 生产用量 19 m 面料采购排名 排名 面料 采购量 入库量 生产用量 1 K K（m） 15kg 40 19',
    ],
    ['ProcessOutScreen', undefined, '', '外发量 接收量 1 G 16 14 2 F 15 11 3 O 3 2'],
    [
      'DashBoardScreen',
      undefined,
      'sewing',
      'sewing 外发/接收: 34 / 27 加工厂 款式 外发数 接收数 F T 衫 15 11 G U 裤 12 9',
    ],
    [
      'DashBoardScreen',
      undefined,
      'G',
      'G 外发/接收: 16 / 14 款式 工序 外发数 接收数 U 裤 sewing 12 9 T 衫 sewing 4 5',
    ],
    ['DashBoardScreen', undefined, 'U', '生产/入库: 51 / 7 尺 码表 M色 R色 51 / 7'],
    [
      'DashBoardScreen',
      undefined,
      '损耗 > T',
      `SC2705100002 2027-05-10 衫 T 领料数/用料数 19m / 28.5m
      W 面料 领料数 用料数 损耗 损耗率 K K（m） 14 28.5`,
    ],
  ],
}

// `Object.entries` gives pairs of name and rows. Vitest spreads each pair over the arguments and
// puts the first into the title through `%s`, so a failing area is reported by its name.
test.each(Object.entries(areas))('%s', async (_area, shown) => {
  // Opened once for an area and not once for a row, because later rows rely on what earlier ones
  // saved. Areas open their own, so a row that needs a change made elsewhere has to stand in the
  // same area as that change.
  const week = await openWeek()
  for (const [screen, params, steps, shows] of shown) {
    // Emptied in place, since `sent` belongs to the week, which goes on adding requests to this
    // very array; assigning a new array here would not clear the old one for whoever else holds
    // it. From here on it has just this row's requests, which the check for changes at the end of
    // the loop depends on.
    week.sent.length = 0
    // The rows go one at a time, each awaited before the next. They share one document and one
    // week, so two at once would read each other's page.
    await walk(week, screen, params, steps)
    // Multi-line expectations are template literals that carry the indentation of the source,
    // which the page text doesn't have, so it is trimmed off. A one-line row becomes a list of
    // one.
    const lines = shows.split('\n').map(line => line.trim())
    // A function, so that each retry reads the page again. Every line has to be found in one
    // unbroken piece, while the order of the lines among themselves isn't checked. Two figures
    // that must stand next to each other therefore belong in the same line, and a line break is
    // the way to skip text between them.
    const missing = () => lines.filter(line => !textOfPage().includes(line))
    // Screens fill in after their requests are answered, so the text is awaited for up to three
    // seconds. On a timeout the bare list of missing lines would say little, so the `catch` swaps
    // that error for a comparison of the whole page with the first line still missing, labelled
    // with the screen and its steps. As `expect.soft` doesn't throw, the remaining rows still run
    // and report their own failures, though the test as a whole fails.
    await waitFor(() => expect(missing()).toEqual([]), {timeout: 3000}).catch(() =>
      expect.soft(textOfPage(), `${screen} ${steps}`).toContain(missing()[0]),
    )
    // A screen is loaded anew after each change: were its own loading one, it would never end.
    const changes = week.sent.map(({apiKey}) => apiKey).filter(apiKey => !onlyReads(apiKey) && !isUnseen(apiKey))
    // Rows with steps are left out, as their steps may well save something. A request counts as a
    // change when it neither just reads nor is listed as unseen. This comes after the wait for the
    // text, so that the requests made while loading are already in `sent`; checked right after
    // opening, the list could still be too short to prove anything.
    if (!steps) expect.soft(changes, screen).toEqual([])
  }
})
