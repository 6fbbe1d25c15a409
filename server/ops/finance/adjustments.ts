/*
 * Records what clients pay in advance and corrections to the balance of a trader. Entering either
 * one first asks `refuseNewer` whether somebody else has entered the same meanwhile, and `seen` is
 * dropped before anything is stored. Rights on corrections depend on the trader concerned, those
 * on receipts do not.
 */
import {permissionMap} from '@/core/permissionMap'
import type {Operations} from '../../request/operation'
import type {Books} from '../../store/books'
import {sql} from '../../store/db'
import {Sent} from '../../store/sent'
import {addMaker, get, invalidate, list, save} from '../common'
import {refuseNewer} from './newer'
import {accountReaders, isSeen, onAccount, readerOf} from './traders'

const {finBill, prepayment} = permissionMap.workbench.fin

/** The form sends no version: it never shows a receipt that somebody else could change meanwhile. */
function saveReceipt(sent: Sent, books: Books) {
  const {seen: _seen, ...fields} = sent.fields
  const id = sent.id('id')
  if (!id) {
    // Has to end in a condition, because `refuseNewer` appends its own with `and`.
    const his = sql`advanceReceipt where clientId = ${sent.id('clientId')}`
    refuseNewer(sent, books, his, '刚刚有人录入了这个客户的预付款，请核对后再保存')
  }
  // The stored version stands in for the one the form lacks; a new receipt has none.
  const ver = id ? books.find('advanceReceipt', id).ver : undefined
  return books.save('advanceReceipt', {mainBean: {ver, ...fields}})
}

const adjusting = save('balanceAdjust', {
  add: (header, books) => onAccount(finBill.adjust, header.id('traderId'), books),
  update: finBill.adjust,
})

/**
 * The check comes before the save, and for changes too. The common save then gets a new `Sent`
 * without `seen`.
 */
function adjust(sent: Sent, books: Books) {
  const {seen: _seen, ...fields} = sent.fields
  const his = sql`balanceAdjust where traderId = ${sent.id('traderId')}`
  refuseNewer(sent, books, his, '刚刚有人调整过这个往来单位的账款，请核对后再调整')
  return adjusting.run(new Sent(fields), books)
}

const receipt = get('advanceReceipt', {right: prepayment})

/**
 * Spreading `adjusting` keeps its rights while `run` is replaced.
 */
export const adjustmentOperations = {
  'qz-fact-erp-fin-trader-balance-adjust-save': {...adjusting, run: adjust} as typeof adjusting,
  'qz-fact-erp-fin-trader-balance-adjust-list': list('balanceAdjust', {
    right: accountReaders,
    where: (_sent, books) => [isSeen(sql`traderId`, books)],
    more: addMaker('staffId'),
  }),
  'qz-fact-erp-fin-trader-balance-adjust-get': get('balanceAdjust', {
    // The request names only the entry, so that is loaded first to learn whose account it touches.
    right: (sent, books) => readerOf(books.find('balanceAdjust', sent.id('id')).traderId, books),
    more: addMaker('staffId'),
  }),
  'qz-fact-erp-fin-trader-balance-adjust-delete': invalidate('balanceAdjust', ({traderId}, books) =>
    onAccount(finBill.invalidAdjust, traderId, books),
  ),

  'qz-fact-erp-advance-receipt-bill-list': list('advanceReceipt', {right: prepayment}),
  /** A new form asks too, without an id: there is nothing to answer then. */
  'qz-fact-erp-advance-receipt-bill-get': {
    ...receipt,
    run: (sent, books) => (sent.id('id') ? receipt.run(sent, books) : undefined),
  },
  'qz-fact-erp-advance-receipt-bill-saveBill': {
    // The same test as in `saveReceipt`: without an id it is a new receipt.
    right: sent => (sent.id('id') ? prepayment.update : prepayment.add),
    run: saveReceipt,
  },
  'qz-fact-erp-advance-receipt-bill-deleteBill': invalidate('advanceReceipt', prepayment.invaild),
} satisfies Operations
