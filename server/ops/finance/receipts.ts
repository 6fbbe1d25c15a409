import {permissionMap} from '@/core/permissionMap'
import {invoiceOf, paidAhead} from '../../ledger/settlement'
import type {Operations} from '../../request/operation'
import type {Books} from '../../store/books'
import {telling} from '../../store/captions'
import type {Row} from '../../store/db'
import {Refusal} from '../../store/refusal'
import {Sent} from '../../store/sent'
import {getFull, invalidate, list} from '../common'
import {addAhead, chosen, refuseGivenUp, yuan} from './payments'

const {fin, order} = permissionMap.workbench
const {recPayBill, recBill, balanceAccount} = fin

/** Where the screen doesn't name what the client has paid ahead, all of it is used. */
function save(books: Books, header: Row & {traderId: number}, lines: Sent[], sent: Sent) {
  const {traderId} = header
  const unnamed = paidAhead(books.db, books.who.factoryId, traderId)
  const {header: sums, details} = chosen(books, sent, {traderId, lines, unnamed})
  return books.save('clientPayBill', {mainBean: {...header, ...sums}, details})
}

function receive(sent: Sent, books: Books) {
  const [header, lines] = [sent.part('mainBean'), sent.list('details')]
  if (!lines.length) throw new Refusal('请选择需要结算的单据!')
  refuseGivenUp(lines, books)
  return save(books, {...header.fields, traderId: header.id('traderId')}, lines, sent)
}

/** A client pays right after ordering. What he owes is the order's, whatever the screen still shows. */
function receiveForOrder(sent: Sent, books: Books) {
  const {id, ver} = books.bill(sent.id('orderId'))
  const invoice = invoiceOf(books.db, id)
  if (!invoice) throw new Refusal('订单不存在')
  const {owner: traderId, traded, rest} = invoice
  if (sent.has('settlementMoney') && yuan(sent, 'settlementMoney', '应收金额') !== traded)
    throw new Refusal('订单金额刚刚被修改，请到应收单核对后结算', 'stale')
  // The same money may have been entered at the desk meanwhile: the screen says what it knows to be open.
  const known = sent.has('restMoney') ? yuan(sent, 'restMoney', '待收金额') : traded
  if (rest !== known) throw new Refusal('订单刚刚已有收款，请到应收单核对后结算', 'stale')
  const {payMoney, favorMoney, acctId} = sent.fields
  // Without money the rest may be given up.
  const isSettled =
    yuan(sent, 'payMoney', '实付金额') ||
    yuan(sent, 'favorMoney', '优惠金额') ||
    paidAhead(books.db, books.who.factoryId, traderId)
  if (!isSettled) throw new Refusal('请先付款')
  return save(books, {traderId, acctId}, [new Sent({relBillId: id, relBillVer: ver, payMoney, favorMoney})], sent)
}

/**
 * Who may only enter orders takes money for them: to pay some out, or to give up all that is open, is the cashier's, and so
 * is whatever comes without money.
 */
function receivingRight(sent: Sent, books: Books) {
  const id = sent.id('orderId')
  const {rest = 0} = invoiceOf(books.db, id) ?? {}
  const isOther = !!rest && books.bill(id).kind !== 'salesOrder'
  const [pay, favor] = [yuan(sent, 'payMoney', '实付金额'), yuan(sent, 'favorMoney', '优惠金额')]
  const isGivenAway = favor > 0 && (favor >= rest || (!pay && !yuan(sent, 'aheadMoney', '预付款')))
  const isCashiers = isOther || rest < 0 || pay < 0 || isGivenAway
  return isCashiers ? recBill.add : [recBill.add, order.saleOrder.add, order.saleOrder.update]
}

export const receiptOperations = {
  'qz-fact-erp-fin-client-pay-bill-saveFull': {right: recBill.add, run: receive},
  'qz-fact-erp-fin-client-pay-bill-save-by-salesOrder': {
    right: receivingRight,
    run: receiveForOrder,
  },
  'qz-fact-erp-fin-client-pay-bill-list': list('clientPayBill', {right: recPayBill, sum: ['totalMoney', 'favorMoney']}),
  'qz-fact-erp-fin-client-pay-bill-getFull': getFull('clientPayBill', {
    right: [recPayBill, balanceAccount],
    more(data) {
      const {mainBean, details} = addAhead(data)
      return {mainBean, details: telling(details, ({relBillNo}) => ({orderNo: relBillNo}))}
    },
  }),
  'qz-fact-erp-fin-client-pay-bill-deleteBill': invalidate('clientPayBill', recPayBill.invalid),
} satisfies Operations
