import {ServerBillType} from '@/core/enums'
import type {Material} from '../../fixed/goods'
import {states} from '../../fixed/states'
import {receiptState, receivedOf} from '../../ledger/purchases'
import type {Books} from '../../store/books'
import type {Row} from '../../store/db'
import {code, day, files, money, price, qty, ref, text} from '../../store/fields'
import type {Rules} from '../../store/kind'
import {amountOf, sum} from '../../store/num'
import {Refusal} from '../../store/refusal'
import {momentOf, today} from '../../time'
import {conversionSettings, unitsOf} from '../material/units'
import {planFor} from '../produce/planState'
import {
  type GoodsLine,
  isSameSku,
  matIdOf,
  orderTable,
  type RulesOf,
  unitTypes,
  usualWarehouse,
  warehouseTypes,
} from './goods'

export const finished = 3

/** What was ordered from a supplier. It books nothing itself: purchase-ins say what has come of it. */
export const orderFields = (material: Material) => ({
  providerId: ref('provider', {need: '供应商', search: true}),
  buyerId: ref('staff', {title: '采购人'}),
  invId: ref('inventory', {need: '仓库', of: warehouseTypes[material]}),
  deliveryDate: day({title: '预计到货日期', order: true}),
  purTime: day({title: '采购日期', order: true}),
  remark: text({search: true}),
  srcType: code({0: '直接采购', 1: '按生产计划'}, {title: '来源', once: true}),
  producePlanId: ref('producePlan', {title: '生产计划', search: true, once: true}),
  attachmentDocId: files(),
  totalNum: qty({computed: true, order: true}),
  totalSum: money({computed: true, order: true}),
  /** With `order` the index has it: open orders are few among many. */
  receiptFlag: code(states.receiptFlag, {computed: true, order: true}),
})

export const orderLine = (material: Material) => ({
  num: qty({amount: '采购数量'}),
  /** Of the quantity and the price, as they were ordered: the material may be bought in another one some day. */
  originalNumUnitId: ref('dict', {of: unitTypes[material], title: '单位', retired: true}),
  price: price({title: '单价'}),
  remark: text(),
  total: money({computed: true}),
})

export function orderRules(material: Material) {
  const table = orderTable(material)
  const rules: RulesOf<'fabricPurOrder'> = {
    start: books => ({invId: usualWarehouse(books, table, warehouseTypes[material])}),
    work(order, {details}, books, old) {
      if (!old && order.producePlanId) {
        planFor(books, order.producePlanId, ServerBillType.BILL_TYPE_FABRIC_PUR_ORDER)
        // Whoever buys what a plan lacks is rarely asked who he is.
        order.buyerId ??= books.who.userId || null
      }
      refuseWithoutRate(books, material, details)
      keepUnits(books, material, details, books.lines(table, 'details', order.id))
      for (const line of details) line.total = amountOf(line.num, line.price)
      order.totalNum = sum(details.map(line => line.num))
      order.totalSum = sum(details.map(line => line.total))
      order.purTime ??= old?.purTime ?? today()
      if (order.purTime !== old?.purTime) order.billTime = momentOf(order.purTime)
      if (!old) return

      const stored = books.lines(table, 'details', order.id)
      if (order.receiptFlag === finished) refuseMore(details, stored)
      const received = receivedOf(books.db, [order.id])
      if (received.size && order.providerId !== old.providerId)
        throw new Refusal('订货单已有入库，不能更换供应商', 'done')
      for (const before of stored) {
        const line = details.find(line => line.id === before.id)
        if (line && received.get(line.id) && !isSameSku(material, line, before))
          throw new Refusal('已入库的明细不能换成别的货品，请删除后重新添加')
      }
      if (order.receiptFlag !== finished) order.receiptFlag = receiptState(details, received)
    },
  }
  return rules as Rules<any, any>
}

/** Nothing more comes of an ended order: a higher quantity would be waited for in vain. */
function refuseMore(lines: OrderLine[], before: OrderLine[]) {
  const old = new Map(before.map(line => [line.id, line.num]))
  if (lines.some(({id, num}) => num > (old.get(id) ?? 0)))
    throw new Refusal(`这张订货单已终结，不会再到货，数量不能增加。${anotherOrder}`, 'closed')
}
type OrderLine = {id: number; num: number}
const anotherOrder = '请另下一张订货单'

type UnitLine = GoodsLine & {num: number; originalNumUnitId: number | null}

/**
 * What stands on a bill stays in its unit. A new line is in today's: a phone that has not heard of a change still shows
 * the other one, and ten packs would become ten buttons.
 */
function keepUnits(books: Books, material: Material, lines: UnitLine[], before: UnitLine[]) {
  const settings = conversionSettings(books)
  const records = books.referred(material, lines, `${material}Id`)
  const old = new Map(before.map(line => [line.id, line]))
  for (const line of lines) {
    const stored = old.get(line.id)
    const record: Row = records.get(matIdOf(material, line)) ?? {}
    const unit = Number(unitsOf(material, record, settings).purchaseUnit ?? 0) || null
    if (stored && isSameSku(material, line, stored)) {
      line.originalNumUnitId = stored.originalNumUnitId
      // What then comes would be counted in today's.
      if (line.num > stored.num && unit && (line.originalNumUnitId ?? unit) !== unit)
        throw new Refusal(
          `“${record.name}”现在按${books.find('dict', unit).codeName}采购，这张订货单上的数量不能增加。${anotherOrder}`,
          'settings',
        )
    } else refuseOtherUnit(books, line, record, [unit])
    line.originalNumUnitId ??= unit
  }
}

/**
 * A receipt from before a unit was changed may be made void: what was ordered in that unit doesn't come any more, and ten
 * packs aren't ten buttons on their way. Other goods of the order may still come.
 */
export function areInOtherUnit(books: Books, material: Material, lines: UnitLine[]): boolean {
  const settings = conversionSettings(books)
  const records = books.referred(material, lines, `${material}Id`)
  return lines.every(line => {
    const {purchaseUnit} = unitsOf(material, records.get(matIdOf(material, line)) ?? {}, settings)
    return !!line.originalNumUnitId && !!Number(purchaseUnit) && line.originalNumUnitId !== Number(purchaseUnit)
  })
}

/** A quantity in a unit in which the material isn't bought any more says nothing. */
export function refuseOtherUnit(books: Books, {originalNumUnitId: named}: UnitLine, record: Row, units: unknown[]) {
  const known = units.filter(Boolean).map(Number)
  if (!named || !known.length || known.includes(named)) return
  const [unit = 0] = known
  throw new Refusal(
    `“${record.name}”现在按${books.find('dict', unit).codeName}采购，请删除这条明细后重新添加`,
    'settings',
  )
}

const noRate = {fabric: '请先维护该面料单位的换算关系', accessories: '请先维护该辅料单位的换算关系'}

/** What is bought in one unit and kept in another can't be bought until somebody has said how they convert. */
export function refuseWithoutRate(books: Books, material: Material, lines: GoodsLine[]) {
  const settings = conversionSettings(books)
  if (!settings[material]) return
  const records = books.referred(material, lines, `${material}Id`)
  for (const line of lines) {
    const record = records.get(matIdOf(material, line)) ?? {}
    if (unitsOf(material, record, settings).rate === undefined) throw new Refusal(noRate[material], 'settings')
  }
}
