import {permissionMap} from '@/core/permissionMap'
import {shareBill} from '../../docs/bills'
import {addStyles} from '../../figures/materialFacts'
import {accountTypes} from '../../kinds/finance/finAccount'
import {deliveredOf, type Kept, keptBy, lastDelivery} from '../../ledger/deliveries'
import {invoiceOf, owedInAll, paidAhead} from '../../ledger/settlement'
import type {Operations} from '../../request/operation'
import type {Books} from '../../store/books'
import {telling} from '../../store/captions'
import {anyOf, type Row, sql} from '../../store/db'
import type {ListsOf} from '../../store/kind'
import {nameOfAny} from '../../store/names'
import {fromInt, sum} from '../../store/num'
import {lineOfEach, Question, Refusal} from '../../store/refusal'
import type {Sent} from '../../store/sent'
import {alongWith} from '../../time'
import {getFull, invalidate, list, save} from '../common'

const {order, fin} = permissionMap.workbench
const {saleOrder} = order
const {deliver} = permissionMap.workbench.deliver.deliver
export const orderReaders = [saleOrder, fin.recBill]

/** How much of each order was delivered, what is still to be paid. It can be changed as long as it is valid. */
function addFacts<R extends Row>(orders: R[], {db}: Books) {
  const ids = anyOf(orders.map(order => order.id))
  const invoices = db.all(sql`select id, rest from invoice where id ${ids}`)
  const sent = db.all(sql`select forBill, sum(num) num from progress
    where forBill ${ids} and step = 'delivered' group by forBill`)
  const [money, nums] = [
    new Map(invoices.map(row => [row.id, row.rest])),
    new Map(sent.map(row => [row.forBill, row.num])),
  ]
  return telling(orders, ({id, flag, billNo}) => ({
    orderNo: billNo as string,
    sendNum: fromInt(nums.get(id) ?? 0, 4),
    restMoney: fromInt(money.get(id) ?? 0, 2),
    editable: flag > 0 ? 1 : 0,
  }))
}

/** What the client owes and has paid. Its fields replace the order's of the same name on the screen. */
function receivableOf({id: orderId = 0, clientId}: Row, {db, who}: Books) {
  const money = db.get(sql`select traded, paid, favor, rest from invoice where id = ${orderId}`)
  const payments = db.all(sql`select acctId, payMode, payMoney, ifnull(aheadMoney, 0) aheadMoney
    from clientPayBill_details line join clientPayBill pay on pay.id = billId
    where relBillId = ${orderId} and pay.flag > 0 and payMoney <> 0 order by pay.id`)
  const names: Record<number, string> = accountTypes
  return {
    settlementMoney: fromInt(money?.traded ?? 0, 2),
    paidMoney: fromInt(money?.paid ?? 0, 2),
    favorMoney: fromInt(money?.favor ?? 0, 2),
    restMoney: fromInt(money?.rest ?? 0, 2),
    /** What the client has paid for no order yet. */
    aheadMoney: fromInt(paidAhead(db, who.factoryId, clientId ?? 0), 2),
    /** No more than he owes in all: he may have sent something back. What he owes beside this is told on 应收 alone. */
    owedMoney: fromInt(Math.min(money?.rest ?? 0, owedInAll(db, who.factoryId, clientId ?? 0)), 2),
    // Money that was paid ahead came in some other way, at some other time.
    payDetails: payments.flatMap(({acctId, payMode, payMoney, aheadMoney}) =>
      [
        {payModeName: acctId ? names[payMode] : '抵扣', payMoney: fromInt(payMoney - aheadMoney, 2)},
        {payModeName: '预付', payMoney: fromInt(aheadMoney, 2)},
      ].filter(({payMoney}) => payMoney),
    ),
  }
}

/** Not all delivered, or not all paid. */
const unfinished = sql`(flag > 0 and (deliverFlag in (0, 1) or id in (select id from invoice where rest <> 0)))`

const saving = save('salesOrder', {add: saleOrder.add, update: saleOrder.update})

/** Whoever takes back more than a client has got, or what he never bought, is asked once. */
function askAboutReturn(id: number, before: OrderLine[], books: Books) {
  const known = books.sure
  if (!known) return
  const lines = books.lines('salesOrder', 'details', id).filter(line => line.num < 0 && !known.includes(line.productId))
  const styleIds = [...new Set(lines.map(line => line.productId))]
  const namedIn = (lines: OrderLine[], cell: Kept) =>
    sum(lines.map(line => (cellFields.every(field => line[field] === cell[field]) ? -line.num : 0)))
  const {clientId} = books.find('salesOrder', id)
  const more = keptBy(books, clientId, styleIds).filter(
    cell => cell.back > cell.sent && namedIn(lines, cell) > namedIn(before, cell),
  )
  const [first] = more
  if (!first) return
  const named = lineOfEach(more, ({productId, spec1Id, spec2Id, sent, back}) => {
    const goods = [productId, spec1Id, spec2Id].map(id => nameOfAny(books.db, id)).join(' ')
    return `${goods} 已发${fromInt(sent, 4)}，退货共${fromInt(back, 4)}`
  })
  throw new Question(['退货比发给客户的多：', ...named].join('\n'), {
    ids: styleIds,
    first: {id: first.productId, billNo: '', type: 'return'},
  })
}

type OrderLine = ListsOf<'salesOrder'>['details'][number]
const cellFields = ['productId', 'spec1Id', 'spec2Id'] as const

/** With `autoDeliver` the garments leave at once, all of them, or nothing is saved. */
function saveOrder(sent: Sent, books: Books) {
  if (sent.is('autoDeliver') && !books.who.may(deliver)) throw new Refusal('您没有发货的权限，请联系管理员', 'no_right')
  const header = sent.part('mainBean')
  const stored = books.where('salesOrder', {id: header.id('id'), clientId: header.id('clientId')})
  // Another client has sent back nothing of it yet.
  const before = stored.flatMap(({id}) => books.lines('salesOrder', 'details', id))
  const saved = saving.run(sent, books) as {id: number}
  askAboutReturn(saved.id, before, books)
  const {id, clientId, settlementMoney, orderTime} = books.find('salesOrder', saved.id)
  if (sent.is('autoDeliver')) {
    if (!sent.has('deliverInvId')) throw new Refusal('请选择发货仓库')
    const lines = books.lines('salesOrder', 'details', id)
    const salesOrderVer = books.db.get(sql`select ${lastDelivery(sql`${id}`)} last`)?.last
    books.enter('salesDeliver', {
      mainBean: {clientId, invId: sent.id('deliverInvId'), billTime: alongWith(orderTime)},
      details: lines.map(line => ({salesOrderDetId: line.id, salesOrderVer, num: line.num})),
    })
  }
  // What the settlement begins with.
  return {
    ...saved,
    settlementMoney: fromInt(settlementMoney, 2),
    restMoney: fromInt(invoiceOf(books.db, id)?.rest ?? 0, 2),
    aheadMoney: fromInt(paidAhead(books.db, books.who.factoryId, clientId), 2),
  }
}

/**
 * What a client last paid for one of these styles: of what was given up on that order, each piece has its share. At that
 * it is taken back.
 */
function lastPrice(sent: Sent, {db, who}: Books) {
  const last = db.get(sql`select price, traded, favor from salesOrder_details line
      join salesOrder orders on orders.id = line.billId join invoice on invoice.id = orders.id
    where productId = ${sent.id('productId')} and clientId = ${sent.id('clientId')} and num > 0 and flag > 0
      and orders.factoryId = ${who.factoryId} order by billTime desc, line.id desc limit 1`)
  if (!last) return null
  const {price, traded, favor} = last
  return {price: fromInt(traded > 0 ? Math.round((price * (traded - favor)) / traded) : (price ?? 0), 4)}
}

export const orderOperations = {
  'qz-fact-erp-trade-sales-order-findBill': list('salesOrder', {
    right: orderReaders,
    open: unfinished,
    more: addFacts,
  }),
  'qz-fact-erp-trade-sales-order-getFull': getFull('salesOrder', {
    right: orderReaders,
    more({mainBean, details}, books) {
      const delivered = deliveredOf(books.db, [mainBean.id ?? 0])
      return {
        mainBean: addFacts([mainBean], books)[0],
        details: telling(addStyles(details, books), ({id, num}) => {
          const sendNum = fromInt(delivered.get(id) ?? 0, 4)
          return {sendNum, restNum: Math.sign(num) * Math.max((num - sendNum) * Math.sign(num), 0)}
        }),
        receivableBean: receivableOf(mainBean, books),
      }
    },
  }),
  'qz-fact-erp-trade-sales-order-saveFull': {...saving, run: saveOrder},
  'qz-fact-erp-trade-sales-order-getLastPrice': {right: orderReaders, run: lastPrice},
  'qz-fact-erp-trade-sales-order-deleteBill': invalidate('salesOrder', saleOrder.invaild),
  /** The client reads the order on a page that asks for no login. */
  'qz-fact-erp-trade-sales-order-shareOrder': {
    right: saleOrder,
    run: (sent, books) => ({share: shareBill(books, 'salesOrder', sent.id('id')).share}),
  },
} satisfies Operations
