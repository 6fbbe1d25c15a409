import {ServerBillType} from '@/core/enums'
import {states} from '../../fixed/states'
import {invoiceOf} from '../../ledger/settlement'
import type {Books} from '../../store/books'
import {code, day, money, pieces, price, qty, ref, text} from '../../store/fields'
import {bill, type RecordOf} from '../../store/kind'
import {amountOf, sum} from '../../store/num'
import {Refusal} from '../../store/refusal'
import {momentOf, today} from '../../time'
import {garmentCell} from '../material/cell'

/** Garments that a client has ordered and owes from then on. Deliveries say what he has got of them. */
export const salesOrder = bill({
  title: '客户订单',
  type: ServerBillType.BILL_TYPE_SALES_ORDER,
  prefix: 'XS',
  ignores: ['srcType'],
  fields: {
    clientId: ref('client', {need: '客户', search: true}),
    orderTime: day({title: '开单日期', order: true}),
    plannedDeliveryDate: day({title: '计划交期', order: true}),
    remark: text({search: true}),
    totalNum: qty({computed: true, order: true}),
    settlementMoney: money({computed: true, order: true}),
    /** With `order` the index has it: open orders are few among many. */
    deliverFlag: code(states.deliverFlag, {computed: true, order: true}),
  },
  lines: {
    details: {
      productId: ref('style', {need: '款号', specs: ['spec1Id', 'spec2Id']}),
      ...garmentCell(),
      num: pieces({amount: '数量'}),
      price: price({title: '单价'}),
      total: money({computed: true}),
    },
  },
})

salesOrder.rules = {
  work(order, {details}, books, old) {
    if (old && !isEditable(old, books)) throw new Refusal('订单已发货或已收款，不能修改', 'closed')
    for (const line of details) line.total = amountOf(line.num, line.price)
    order.totalNum = sum(details.map(line => line.num))
    order.settlementMoney = sum(details.map(line => line.total))
    order.orderTime ??= old?.orderTime ?? today()
    if (order.orderTime !== old?.orderTime) order.billTime = momentOf(order.orderTime)
  },
  post: ({id, clientId, settlementMoney}) => ({
    money: [{account: 'traded', owner: clientId, forBill: id, cents: settlementMoney}],
  }),
}

/** As long as nothing was delivered and nothing received. */
export function isEditable({id, deliverFlag}: Pick<RecordOf<'salesOrder'>, 'id' | 'deliverFlag'>, {db}: Books) {
  const {traded = 0, rest = 0} = invoiceOf(db, id) ?? {}
  return !deliverFlag && traded === rest
}
