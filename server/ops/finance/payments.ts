import {permissionMap} from '@/core/permissionMap'
import {invoiceOf, traderAccounts} from '../../ledger/settlement'
import type {Operations} from '../../request/operation'
import type {Books} from '../../store/books'
import {type Row, sql} from '../../store/db'
import {toInt} from '../../store/num'
import {Refusal} from '../../store/refusal'
import type {Sent} from '../../store/sent'
import {type FullOf, getFull, invalidate, list} from '../common'
import {daysOf, spread} from './lumpSum'

const {fin, order} = permissionMap.workbench
const {finBill, recPayBill, recBill, balanceAccount} = fin
const readers = [finBill, recPayBill]

/** Money for bills that were chosen: it comes to what their lines say. */
const chosen = (sent: Sent) => ({
  mainBean: {...sent.part('mainBean').fields, totalMoney: undefined, favorMoney: undefined},
  details: sent.fields.details as Row[],
})

/** The bank of whom the money goes to. The sheet for a lump sum sends the factory's own account under these names. */
const payeeBank = ({db}: Books, traderId: number): Row =>
  db.get(sql`select bankName, bankCard from provider where id = ${traderId}
    union all select bankName, bankCard from processingFactory where id = ${traderId}`) ?? {}

/**
 * A lump sum names no bill whose version could be old. What the user has seen settled tells instead whether somebody
 * else, or he himself before he lost an answer, has paid since.
 */
function refuseUnseen(sent: Sent, traderId: number, {db, who}: Books) {
  if (!sent.has('settledMoney')) return
  const account = db.get(
    sql`select paid + favor settled from ${traderAccounts(who.factoryId, traderId)} where id = ${traderId}`,
  )
  if (toInt(sent.text('settledMoney'), 2, '已结算金额') !== (account?.settled ?? 0))
    throw new Refusal('刚刚有新的付款，请刷新后再付款', 'stale')
}

function pay(sent: Sent, books: Books) {
  const header = sent.part('mainBean')
  if (sent.list('details').length) return books.save('providerPayBill', chosen(sent))
  const traderId = header.id('traderId')
  refuseUnseen(sent, traderId, books)
  // Nothing typed is 0, not what the lines come to: they may be paid from what was paid ahead.
  const [totalMoney, favorMoney] = [header.text('totalMoney') || '0', header.text('favorMoney') || '0']
  const details = spread(books, {
    traderId,
    total: toInt(totalMoney, 2, '付款金额'),
    favor: toInt(favorMoney, 2, '优惠金额'),
    days: daysOf(sent),
  })
  const mainBean = {...header.fields, totalMoney, favorMoney, ...payeeBank(books, traderId)}
  return books.save('providerPayBill', {mainBean, details})
}

function receive(sent: Sent, books: Books) {
  if (!sent.list('details').length) throw new Refusal('请选择需要结算的单据!')
  return books.save('clientPayBill', chosen(sent))
}

/** A client pays right after ordering. What he owes is the order's, whatever the screen still shows. */
function receiveForOrder(sent: Sent, books: Books) {
  const {id, ver} = books.bill(sent.id('orderId'))
  const invoice = invoiceOf(books.db, id)
  if (!invoice) throw new Refusal('订单不存在')
  if (sent.has('settlementMoney') && toInt(sent.text('settlementMoney'), 2, '应收金额') !== invoice.traded)
    throw new Refusal('订单金额刚刚被修改，请到应收单核对后结算', 'stale')
  // The screen knows of no earlier receipt: the same money may have been entered at the desk meanwhile.
  if (invoice.rest !== invoice.traded) throw new Refusal('订单刚刚已有收款，请到应收单核对后结算', 'stale')
  if (toInt(sent.text('payMoney') || 0, 2, '实付金额') <= 0) throw new Refusal('请先付款')
  const {payMoney, favorMoney, acctId} = sent.fields
  return books.save('clientPayBill', {
    mainBean: {traderId: invoice.owner, acctId},
    details: [{relBillId: id, relBillVer: ver, payMoney, favorMoney}],
  })
}

/** 直接付款 and 结算 are granted apart. */
function payingRight(sent: Sent) {
  if (daysOf(sent)) return finBill.balance
  return sent.list('details').length ? [finBill.pay, finBill.balance] : finBill.pay
}

export const paymentOperations = {
  'qz-fact-erp-fin-provider-pay-bill-saveFull': {right: payingRight, run: pay},
  'qz-fact-erp-fin-provider-pay-bill-list': list('providerPayBill', {
    // Of the tab beside this one, whose filter the app sends here too.
    also: ['billType'],
    right: readers,
    sum: ['totalMoney', 'favorMoney'],
  }),
  'qz-fact-erp-fin-provider-pay-bill-getFull': getFull('providerPayBill', {right: [...readers, balanceAccount]}),
  'qz-fact-erp-fin-provider-pay-bill-deleteBill': invalidate('providerPayBill', recPayBill.invalid),

  'qz-fact-erp-fin-client-pay-bill-saveFull': {right: recBill.add, run: receive},
  'qz-fact-erp-fin-client-pay-bill-save-by-salesOrder': {
    right: [recBill.add, order.saleOrder.add, order.saleOrder.update],
    run: receiveForOrder,
  },
  'qz-fact-erp-fin-client-pay-bill-list': list('clientPayBill', {right: recPayBill, sum: ['totalMoney', 'favorMoney']}),
  'qz-fact-erp-fin-client-pay-bill-getFull': getFull('clientPayBill', {
    right: [recPayBill, balanceAccount],
    more({details}) {
      // Receipts of earlier versions hold nothing where nothing was given up.
      for (const line of details) Object.assign(line, {orderNo: line.relBillNo, favorMoney: line.favorMoney ?? 0})
    },
  }) as FullOf<'clientPayBill', unknown, {orderNo: string}>,
  'qz-fact-erp-fin-client-pay-bill-deleteBill': invalidate('clientPayBill', recPayBill.invalid),
} satisfies Operations
