import {yuan} from '@/core/numberUtil'
import type {Books} from '../store/books'
import {type Row, sql} from '../store/db'
import {fromInt} from '../store/num'
import {addAddress} from './addresses'
import type {Layout} from './billSheet'

/** What is left to pay of an order, once something was paid or given up. */
function paidOf({id}: Row, {db}: Books) {
  const {paid = 0, favor = 0, rest = 0} = db.get(sql`select paid, favor, rest from invoice where id = ${id}`) ?? {}
  const cents = {优惠: favor, 已收: paid, 待收: rest}
  if (!paid && !favor) return []
  return Object.entries(cents).flatMap(([name, cents]): [string, string][] =>
    cents || name === '待收' ? [[name, yuan(fromInt(cents, 2))]] : [],
  )
}

/** For the client: what the factory has noted for itself isn't on it. */
export const salesOrderLayout: Layout<'salesOrder'> = {
  facts: {clientId: '客户', orderTime: '开单日期', plannedDeliveryDate: '交货日期'},
  garments: {isPriced: true},
  sums: paidOf,
}

/** It travels with the goods, so prices are nobody's business. */
export const sharedDeliverLayout: Layout<'salesDeliver'> = {
  facts: {clientId: '客户', orderNos: '订单', billTime: '发货时间', phone: '联系电话', addressDetail: '收货地址'},
  garments: {isPriced: false},
  more(bill, lines, books) {
    addAddress('client', bill, bill.clientId, books)
    bill.orderNos = [...new Set(lines.map(line => line.qzCaption.salesOrderId))].join('、')
  },
  sign: '收货人签字',
}
export const salesDeliverLayout: Layout<'salesDeliver'> = {
  ...sharedDeliverLayout,
  facts: {...sharedDeliverLayout.facts, invId: '发货仓库'},
}
