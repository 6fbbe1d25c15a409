import {ServerBillType} from '@/core/enums'
import {states} from '../../fixed/states'
import {deliveredOf, deliverState} from '../../ledger/deliveries'
import {invoiceOf} from '../../ledger/settlement'
import type {Books} from '../../store/books'
import type {Row} from '../../store/db'
import {code, day, money, pieces, price, qty, ref, text} from '../../store/fields'
import {bill, type ListsOf, type RecordOf} from '../../store/kind'
import {nameOfAny} from '../../store/names'
import {amountOf, fromInt, sum} from '../../store/num'
import {Refusal} from '../../store/refusal'
import {momentOf, today} from '../../time'
import {garmentCell} from '../material/cell'

/** What was sold comes back, whatever was disabled since. */
const isReturn = (_order: Row, {details = []}: Record<string, Row[]>) => details.every(line => line.num < 0)

/**
 * Garments that a client has ordered and owes from then on. Deliveries say what he has got of them. What he sends back is
 * an order of its own, below 0: he owes that much less, and its delivery brings the garments into stock.
 */
export const salesOrder = bill({
  title: '客户订单',
  type: ServerBillType.BILL_TYPE_SALES_ORDER,
  prefix: 'XS',
  ignores: ['srcType'],
  fields: {
    clientId: ref('client', {need: '客户', search: true, retired: isReturn}),
    orderTime: day({title: '开单日期', order: true}),
    plannedDeliveryDate: day({title: '计划交期', order: true}),
    remark: text({search: true}),
    totalNum: qty({computed: true, order: true, signed: true}),
    settlementMoney: money({computed: true, order: true, signed: true}),
    /** With `order` the index has it: open orders are few among many. */
    deliverFlag: code(states.deliverFlag, {computed: true, order: true}),
  },
  lines: {
    details: {
      productId: ref('style', {need: '款号', search: true, specs: ['spec1Id', 'spec2Id'], retired: isReturn}),
      ...garmentCell(),
      num: pieces({amount: '数量', signed: true}),
      price: price({title: '单价'}),
      total: money({computed: true, signed: true}),
    },
  },
})

salesOrder.rules = {
  work(order, {details}, books, old) {
    if (new Set(details.map(line => Math.sign(line.num))).size > 1)
      throw new Refusal('退货请单独开单，不能和销售开在一张订单里')
    for (const line of details) line.total = amountOf(line.num, line.price)
    order.totalNum = sum(details.map(line => line.num))
    order.settlementMoney = sum(details.map(line => line.total))
    order.orderTime ??= old?.orderTime ?? today()
    if (order.orderTime !== old?.orderTime) order.billTime = momentOf(order.orderTime)
    if (old) keepDone(order, details, books, old)
  },
  post: ({id, clientId, settlementMoney}) => ({
    money: [{account: 'traded', owner: clientId, forBill: id, cents: settlementMoney}],
  }),
}

type Line = ListsOf<'salesOrder'>['details'][number]

/**
 * What was delivered and received stays: the last piece, which will never come, can be taken off, and the order is done.
 */
function keepDone(order: RecordOf<'salesOrder'>, details: Line[], books: Books, old: RecordOf<'salesOrder'>) {
  const {db} = books
  const delivered = deliveredOf(db, [order.id])
  const {traded = 0, rest = 0} = invoiceOf(db, order.id) ?? {}
  if (order.clientId !== old.clientId && (delivered.size || traded !== rest))
    throw new Refusal('订单已发货或已收款，不能更换客户')
  const before = books.lines('salesOrder', 'details', order.id)
  for (const [id, num] of delivered) {
    const [line, was] = [details, before].map(lines => lines.find(line => line.id === id))
    const isSame = line && was && goods.every(field => line[field] === was[field])
    if (isSame && line.num * Math.sign(num) >= Math.abs(num)) continue
    throw new Refusal(
      `${nameOfAny(db, id)} ${num > 0 ? '已发货' : '已退货'}${fromInt(Math.abs(num), 4)}，订单数量不能更少`,
      'done',
    )
  }
  order.deliverFlag = deliverState(details, delivered)
}

const goods = ['productId', 'spec1Id', 'spec2Id'] as const
