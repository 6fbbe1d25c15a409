import {ServerBillType} from '@/core/enums'
import {airGapOf} from '@/core/material/arithmetic'
import {type ConversionSettings as Settings, stockQuantity, type Units} from '@/core/material/units'
import {numberUtil} from '@/core/numberUtil'
import type {Material} from '../../fixed/goods'
import {receiptState, receivedOf} from '../../ledger/purchases'
import type {Books} from '../../store/books'
import {type Row, sql} from '../../store/db'
import {code, day, int, money, price, qty, rate, ref, text} from '../../store/fields'
import type {ListsOf, RecordOf, Rules} from '../../store/kind'
import {amountOf, fromInt, sum, toInt} from '../../store/num'
import {Refusal} from '../../store/refusal'
import {momentOf, today} from '../../time'
import {keepBatches} from '../inventory/goods'
import {conversionSettings, unitsOf} from '../material/units'
import {planFor} from '../produce/planState'
import {
  billTable,
  isOwed,
  isReturn,
  isSameSku,
  matIdOf,
  orderTable,
  type RulesOf,
  skuOf,
  unitTypes,
  usualWarehouse,
  warehouseTypes,
} from './goods'
import {areInOtherUnit, finished, refuseOtherUnit, refuseWithoutRate} from './order'

const [direct, forPlan, forOrder, returned] = [0, 1, 2, 4]

export const isSentBack = (bill: {srcType?: number | null}) => bill.srcType === returned

const {accDiv, toFixed} = numberUtil

/** Goods of a supplier come into a warehouse, for an order or without one; below zero they go back to him. */
export const purchaseInFields = (material: Material) => ({
  providerId: ref('provider', {need: '供应商', search: true, retired: isOwed}),
  partnerBillNo: text({search: true}),
  buyerId: ref('staff', {title: '采购人', retired: isOwed}),
  invId: ref('inventory', {need: '仓库', of: warehouseTypes[material], retired: isReturn}),
  purTime: day({title: '入库日期', order: true}),
  remark: text({search: true}),
  srcType: code({0: '直接入库', 1: '按生产计划', 2: '按订货单', 4: '返厂'}, {title: '来源', once: true}),
  relBillVer: int({once: true}),
  producePlanId: ref('producePlan', {title: '生产计划', search: true, once: true}),
  totalNum: qty({unit: 'purchase', computed: true, order: true, signed: true}),
  totalSum: money({computed: true, order: true, signed: true}),
})

export const purchaseInLine = (material: Material) => ({
  /** What is added to the stock, in its unit; `originalNum` and `price` are in the purchase unit. */
  num: qty({amount: '数量', signed: true}),
  originalNum: qty({unit: 'purchase', amount: '采购数量', signed: true}),
  originalNumUnitId: ref('dict', {of: unitTypes[material], title: '单位', retired: true}),
  stockConversionRate: rate({title: '换算率'}),
  airGap: rate({title: '空差'}),
  price: price({title: '单价'}),
  stockPrice: price({computed: true}),
  batchNo: text(),
  remark: text(),
  total: money({computed: true, signed: true}),
})

type Bill = RecordOf<'fabricPurBill'>

export function purchaseInRules(material: Material, types: {bought: number; returned: number}) {
  const [table, orders] = [billTable(material), orderTable(material)]
  const rules: RulesOf<'fabricPurBill'> = {
    type: bill => (isSentBack(bill) ? types.returned : types.bought),
    start: books => ({invId: usualWarehouse(books, table, warehouseTypes[material])}),
    work(bill, {details}, books, old) {
      if (!old) linkNew(bill, orders, books)
      const before = new Map(books.lines(table, 'details', bill.id).map(line => [line.id, line]))
      if (bill.relBillId) joinOrder(material, bill.relBillId, details, before, books)
      else for (const line of details) line.relBillDetId = null
      reckon(material, bill, details, before, books)

      bill.totalNum = sum(details.map(line => line.originalNum))
      bill.totalSum = sum(details.map(line => line.total))
      const goesBack = bill.totalSum < 0 || (!bill.totalSum && bill.totalNum < 0)
      if (goesBack || bill.srcType === returned) bill.srcType = goesBack ? returned : direct
      bill.purTime ??= old?.purTime ?? today()
      if (bill.purTime !== old?.purTime) bill.billTime = momentOf(bill.purTime)
    },
    post: ({id, invId, providerId, relBillId, totalSum}, {details}) => ({
      stock: details.map(line => ({...skuOf(material, line), batchNo: line.batchNo, holder: invId, num: line.num})),
      money: [{account: 'traded', owner: providerId, forBill: id, cents: totalSum}],
      progress: details.flatMap(({relBillDetId: part, originalNum: num}) =>
        relBillId ? [{forBill: relBillId, step: 'received', part, num}] : [],
      ),
    }),
    // Whoever still sees the order as it was can't receive the same goods once more.
    after({relBillId}, _lines, books) {
      if (!relBillId) return
      const {receiptFlag} = books.find(orders, relBillId)
      const [ordered, received] = [books.lines(orders, 'details', relBillId), receivedOf(books.db, [relBillId])]
      const open = ordered.filter(({id, num}) => (received.get(id) ?? 0) < num)
      const isOver = receiptFlag === finished || (open.length > 0 && areInOtherUnit(books, material, open))
      books.touch(relBillId, {receiptFlag: isOver ? finished : receiptState(ordered, received)})
    },
  }
  return rules as Rules<any, any>
}

type Line = ListsOf<'fabricPurBill'>['details'][number]

/** Where the goods belong: to an order as its reader saw it, to a plan, or to nothing. */
function linkNew(bill: Bill, orders: 'fabricPurOrder', books: Books) {
  if (!bill.relBillId) {
    if (bill.producePlanId) planFor(books, bill.producePlanId, ServerBillType.BILL_TYPE_FABRIC_PUR_BILL)
    bill.srcType = bill.producePlanId ? forPlan : direct
    return
  }
  const order = books.find(orders, bill.relBillId)
  if (order.receiptFlag === finished) throw new Refusal(`订货单${order.billNo}已终结，到货请另开入库单`, 'closed')
  if (bill.relBillVer !== order.ver) throw new Refusal('数据已被修改，请刷新后再试', 'stale')
  bill.srcType = forOrder
  bill.producePlanId = order.producePlanId
}

/**
 * Each line serves an order's line of the same goods. Where the order has several of them, one that was split off to
 * another batch goes on with the next that still awaits some.
 */
function joinOrder(material: Material, orderId: number, lines: Line[], before: Map<number, Line>, books: Books) {
  const ordered = books.lines(orderTable(material), 'details', orderId)
  const received = receivedOf(books.db, [orderId])
  const open = new Map(ordered.map(({id, num}) => [id, num - (received.get(id) ?? 0)]))
  const take = (id: number | null, num: number) => id && open.set(id, (open.get(id) ?? 0) - num)
  for (const {relBillDetId, originalNum} of before.values()) take(relBillDetId, -originalNum)
  for (const line of lines) {
    const fitting = ordered.filter(other => isSameSku(material, line, other))
    const meant = fitting.find(other => other.id === line.relBillDetId) ?? fitting[0]
    if (!meant) throw new Refusal('订货单里没有这些货品，请另开入库单')
    const isAwaited = ({id}: {id: number}) => (open.get(id) ?? 0) > 0
    const served = before.has(line.id) || isAwaited(meant) ? meant : (fitting.find(isAwaited) ?? meant)
    line.relBillDetId = served.id
    take(served.id, line.originalNum || line.num)
  }
}

/** A roll goes back at the air gap at which it came, unless another is typed. */
function takeGaps({providerId}: Bill, lines: Line[], before: Map<number, Line>, {db}: Books) {
  for (const line of lines) {
    if ((line.originalNum || line.num) >= 0 || line.airGap !== null || before.has(line.id)) continue
    const {fabricId, colorId, batchNo} = line
    const received =
      db.get<Line>(sql`select airGap from fabricPurBill_details line join fabricPurBill bill on bill.id = billId
      where fabricId = ${fabricId} and colorId is ${colorId} and ifnull(batchNo, '') = ${batchNo ?? ''} and num > 0 and flag > 0
      order by providerId = ${providerId} desc, billId desc limit 1`)
    if (received) line.airGap = received.airGap ?? 0
  }
}

/** What lines add to the stock, and what they cost. */
function reckon(material: Material, bill: Bill, lines: Line[], before: Map<number, Line>, books: Books) {
  refuseWithoutRate(
    books,
    material,
    lines.filter(line => !before.has(line.id)),
  )
  const settings = conversionSettings(books)
  const records = books.referred(material, lines, `${material}Id`)
  keepBatches(books, lines, [...before.values()], material === 'fabric')
  if (material === 'fabric') takeGaps(bill, lines, before, books)
  for (const line of lines) {
    const old = before.get(line.id)
    line.originalNum ||= line.num
    const record: Row = records.get(matIdOf(material, line)) ?? {}
    const units = unitsOf(material, record, {...settings, accessories: isBoughtUnit(line, record, settings)})
    if (old && isSameSku(material, line, old)) keepConverted(line, old, units)
    else {
      refuseOtherUnit(books, line, record, [units.purchaseUnit, record.numUnitIds])
      convert(line, units, record.airGap)
    }
    line.total = amountOf(line.originalNum, line.price)
    line.stockPrice = line.num ? toInt(toFixed(accDiv(fromInt(line.total, 2), fromInt(line.num, 4)), 3), 4) : 0
  }
}

/** A phone that has not heard yet of a changed setting still counts accessories in the other unit: it names it. */
const isBoughtUnit = (
  {originalNumUnitId: named}: Line,
  {numUnitIds, purchaseNumUnitId}: Row,
  {accessories}: Settings,
) => (named && purchaseNumUnitId ? named !== numUnitIds : accessories)

const gapOf = ({airGap}: Line) => airGapOf(fromInt(airGap ?? 0, 6))

const stockOf = (line: Line, units: Pick<Units, 'isConverted' | 'rate'>) =>
  toInt(stockQuantity(fromInt(line.originalNum, 4), units, gapOf(line)), 4, '入库数量')

/** The material's own rate counts: a phone that has not heard yet that units are converted sends 1. */
function convert(line: Line, {isConverted, rate, purchaseUnit}: Units, usualGap: number | null) {
  line.originalNumUnitId ??= Number(purchaseUnit) || null
  line.stockConversionRate = toInt(isConverted ? rate : 1, 6, '换算率')
  // 0 was typed: then all of it is cloth.
  line.airGap = isConverted ? (line.airGap ?? (usualGap || null)) : null
  line.num = stockOf(line, {isConverted, rate})
}

/** What is there stays in the unit and at the rate that it came in by, whatever the factory has set since. */
function keepConverted(line: Line, old: Line, {isConverted}: Units) {
  const {num, originalNumUnitId, stockConversionRate} = old
  Object.assign(line, {num, originalNumUnitId, stockConversionRate})
  const rate = stockConversionRate ? fromInt(stockConversionRate, 6) : 1
  const wasConverted = isConverted || rate !== 1 || gapOf(old) !== 100
  if (!wasConverted) line.airGap = null
  if (line.originalNum !== old.originalNum || gapOf(line) !== gapOf(old))
    line.num = stockOf(line, {rate, isConverted: wasConverted})
}
