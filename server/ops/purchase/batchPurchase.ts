/*
 * Buys fabric for a plan in one request: an order per trade and, where asked for, its receipt and
 * the issue to a factory. Each step builds on what the last one stored: the receipt names the
 * order's id, version and line ids, and the issue reads the receipt's lines back. All of it runs
 * inside the callback of unlessTwice, which then compares the new receipts with deliveries entered
 * before.
 */
import {fabric} from '../../kinds/inventory/goods'
import {issued, toppedUp} from '../../kinds/inventory/materialIssue'
import type {Books} from '../../store/books'
import {Refusal} from '../../store/refusal'
import type {Sent} from '../../store/sent'
import {alongWith} from '../../time'
import {unlessTwice} from './enteredTwice'
import {refuseBought} from './orders'

/**
 * What a plan still lacks: an order to each fabric's supplier. With `autoWarehousing` the fabric is already there, and
 * each order is received in full at once; with `autoTakenOut` it also goes on to whoever works with it.
 */
export function batchPurchase(sent: Sent, books: Books) {
  const trades = sent.list('trades')
  const [first] = trades
  if (!first) throw new Refusal('空单无法保存!')
  const lines = trades.flatMap(trade => trade.list('details'))
  // The plan is read from the first trade alone, while the lines of all trades are checked
  // together, before anything is saved.
  refuseBought(sent, 'fabric', {planId: first.part('mainBean').id('producePlanId'), lines}, books)
  // With hasOrdered a supplier's number that is already in use is asked about even if its bill
  // names another order: the orders made here are new, so they would differ every time.
  return unlessTwice({material: 'fabric', hasOrdered: true}, books, () => {
    const billIds: number[] = []
    const ids = trades.map(trade => {
      const order = buy(trade, sent, books)
      // Only what is in stock can be issued, so autoTakenOut alone brings about a receipt as well.
      if (!sent.is('autoWarehousing') && !sent.is('autoTakenOut')) return order.id
      const received = receive(trade, order, sent, books)
      billIds.push(received)
      if (sent.is('autoTakenOut')) issue(received, trade.part('mainBean').id('producePlanId'), sent, books)
      return order.id
    })
    // The answer names the orders. Where nothing was received billIds is empty, and unlessTwice
    // asks nothing.
    return {answer: {ids}, billIds}
  })
}

type Saved = {id: number; ver: number}

function buy(trade: Sent, sent: Sent, books: Books): Saved {
  const header = trade.part('mainBean').fields
  return books.save('fabricPurOrder', {
    mainBean: {...header, id: undefined, purTime: header.purTime ?? sent.fields.purInDate},
    details: trade
      .list('details')
      .map(({fields: {fabricId, colorId, num, price}}) => ({fabricId, colorId, num, price})),
  })
}

function receive(trade: Sent, order: Saved, sent: Sent, books: Books): number {
  const header = trade.part('mainBean').fields
  // Lines are matched by position: the second detail gets the id of ordered[1]. So buy must keep
  // the details in order and drop none.
  const ordered = books.lines('fabricPurOrder', 'details', order.id)
  return books.save('fabricPurBill', {
    mainBean: {
      providerId: header.providerId,
      buyerId: books.who.userId,
      invId: header.invId,
      partnerBillNo: trade.fields.partnerPurBillNo,
      purTime: sent.fields.purInDate,
      relBillId: order.id,
      relBillVer: order.ver,
    },
    details: trade.list('details').map(({fields: {fabricId, colorId, num, price, ...line}}, i) => ({
      fabricId,
      colorId,
      price,
      originalNum: num,
      stockConversionRate: line.stockConversionRate,
      airGap: line.airGap,
      batchNo: line.purBillBatchNo,
      relBillDetId: ordered[i]?.id,
    })),
  }).id
}

/** All that has just come into stock, in its unit and batches. */
function issue(receivedId: number, producePlanId: number, sent: Sent, books: Books) {
  if (!sent.has('processingVuzavadId')) throw new Refusal('请选择领料加工厂')
  const {invId} = books.find('fabricPurBill', receivedId)
  // Here num is the quantity stored with the receipt, not the originalNum that was sent.
  books.enter('materialIssue', {
    mainBean: {
      matType: fabric,
      invInoutType: sent.is('takenOutType') ? toppedUp : issued,
      producePlanId,
      providerId: sent.id('processingVuzavadId'),
      invId,
      billTime: alongWith(sent.text('purInDate')),
    },
    details: books
      .lines('fabricPurBill', 'details', receivedId)
      .map(({fabricId, colorId, num, batchNo}) => ({matId: fabricId, spec1Id: colorId, num, batchNo})),
  })
}
