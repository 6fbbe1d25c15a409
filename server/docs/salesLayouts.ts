import type {Books} from '../store/books'
import type {Row} from '../store/db'
import {Sent} from '../store/sent'
import type {Layout} from './billSheet'

/** For the client: what the factory has noted for itself isn't on it. */
export const salesOrderLayout: Layout<'salesOrder'> = {
  facts: {clientId: '客户', orderTime: '开单日期', plannedDeliveryDate: '交货日期'},
  garments: {isPriced: true},
}

/** Whoever drives must find him. */
function addAddress(bill: Row, _lines: Row[], books: Books) {
  const [client = {}] = books.answer('client', [books.find('client', bill.clientId)], new Sent({}))
  Object.assign(bill, {phone: client.phone, addressDetail: client.addressDetail})
}

/** It travels with the goods, so prices are nobody's business. */
export const sharedDeliverLayout: Layout<'salesDeliver'> = {
  facts: {clientId: '客户', billTime: '发货时间', phone: '联系电话', addressDetail: '收货地址'},
  garments: {isPriced: false},
  more: addAddress,
  sign: '收货人签字',
}
export const salesDeliverLayout: Layout<'salesDeliver'> = {
  ...sharedDeliverLayout,
  facts: {...sharedDeliverLayout.facts, invId: '发货仓库'},
}
