import type {Books} from '../store/books'
import {type Row, sql} from '../store/db'
import {inYuan} from '../store/num'
import {addAddress} from './addresses'
import type {Layout} from './billSheet'

/** What a client sends back stands on a bill of its own name, and not as so much less than nothing. */
const isBack = ({totalNum}: Row) => totalNum < 0
const either = (leaving: string, back: string) => (bill: Row) => (isBack(bill) ? back : leaving)

function countBack(bill: Row, lines: Row[]) {
  if (!isBack(bill)) return
  for (const line of lines) Object.assign(line, {num: -line.num, ...(line.total && {total: -line.total})})
}

/** What is left to pay of an order, or to pay back, once something was paid or given up. */
function paidOf(order: Row, {db}: Books) {
  const {
    paid = 0,
    favor = 0,
    rest = 0,
  } = db.get(sql`select paid, favor, rest from invoice where id = ${order.id}`) ?? {}
  if (!paid && !favor) return []
  const open = rest < 0 || (!rest && isBack(order)) ? '应退' : '待收'
  const cents = {优惠: favor, [either('已收', '已退')(order)]: isBack(order) ? -paid : paid, [open]: Math.abs(rest)}
  return Object.entries(cents).flatMap(([name, cents]): [string, string][] =>
    cents || name === open ? [[name, inYuan(cents)]] : [],
  )
}

/** For the client: what the factory has noted for itself isn't on it. */
export const salesOrderLayout: Layout<'salesOrder'> = {
  title: either('客户订单', '客户退货单'),
  facts: {clientId: '客户', orderTime: '开单日期', plannedDeliveryDate: either('交货日期', '退货日期')},
  garments: {isPriced: true},
  more: countBack,
  sums: paidOf,
}

/** It travels with the goods, so prices are nobody's business. */
export const sharedDeliverLayout: Layout<'salesDeliver'> = {
  title: either('发货单', '退货单'),
  facts: {
    clientId: '客户',
    orderNos: '订单',
    billTime: either('发货时间', '退货时间'),
    phone: '联系电话',
    addressDetail: '收货地址',
  },
  garments: {isPriced: false},
  more(bill, lines, books) {
    countBack(bill, lines)
    if (!isBack(bill)) addAddress('client', bill, bill.clientId, books)
    bill.orderNos = [...new Set(lines.map(line => line.qzCaption.salesOrderId))].join('、')
  },
  sign: '收货人签字',
}
export const salesDeliverLayout: Layout<'salesDeliver'> = {
  ...sharedDeliverLayout,
  facts: {...sharedDeliverLayout.facts, invId: either('发货仓库', '入库仓库')},
}
