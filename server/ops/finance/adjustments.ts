import {permissionMap} from '@/core/permissionMap'
import type {Operations} from '../../request/operation'
import type {Books} from '../../store/books'
import {sql} from '../../store/db'
import {toInt} from '../../store/num'
import {Refusal} from '../../store/refusal'
import {Sent} from '../../store/sent'
import {addMaker, get, invalidate, list, type Maker, type OneOf, save} from '../common'
import {accountOf} from './payments'
import {accountReaders, isSeen, onAccount, readerOf} from './traders'

const {finBill, prepayment} = permissionMap.workbench.fin

/** The form sends no version: it never shows a receipt that somebody else could change meanwhile. */
function saveReceipt(sent: Sent, books: Books) {
  const {seen: _seen, ...fields} = sent.fields
  const id = sent.id('id')
  if (!id) refuseUnseen(sent, books)
  const ver = id ? books.find('advanceReceipt', id).ver : undefined
  return books.save('advanceReceipt', {mainBean: {ver, ...fields}})
}

/** `seen` is the last advance that was there when the form was opened: the same money may have been entered since. */
function refuseUnseen(sent: Sent, {db}: Books) {
  const since = sent.has('seen') && sql`clientId = ${sent.id('clientId')} and id > ${sent.id('seen')} and flag > 0`
  if (since && db.get(sql`select 1 from advanceReceipt where ${since}`))
    throw new Refusal('刚刚有人录入了这个客户的预付款，请核对后再保存', 'stale')
}

const adjusting = save('balanceAdjust', {add: finBill.adjust})

/** Beside the amount stood what is owed: somebody else may have deducted or added the same since. */
function adjust(sent: Sent, books: Books) {
  const {owedMoney, ...fields} = sent.fields
  if (sent.has('owedMoney')) {
    const moved = accountOf(books, sent.id('traderId')).owed - toInt(sent.text('owedMoney'), 2, '未付金额')
    const change = toInt(sent.text('money') || 0, 2, '调整金额')
    if (moved * change > 0) throw new Refusal('账款刚刚有变动，请刷新后再调整', 'stale')
  }
  return adjusting.run(new Sent(fields), books)
}

const receipt = get('advanceReceipt', {right: prepayment})

export const adjustmentOperations = {
  'qz-fact-erp-fin-trader-balance-adjust-save': {
    ...adjusting,
    right: onAccount(finBill.adjust),
    run: adjust,
  } as typeof adjusting,
  'qz-fact-erp-fin-trader-balance-adjust-list': list('balanceAdjust', {
    right: accountReaders,
    where: (_sent, books) => [isSeen(sql`traderId`, books)],
    more: addMaker('staffId'),
  }),
  'qz-fact-erp-fin-trader-balance-adjust-get': get('balanceAdjust', {
    right: readerOf,
    more: addMaker('staffId'),
  }) as OneOf<'balanceAdjust', Maker<'staffId'>>,
  'qz-fact-erp-fin-trader-balance-adjust-delete': {
    ...invalidate('balanceAdjust', finBill.invalidAdjust),
    right: onAccount(finBill.invalidAdjust),
  },

  'qz-fact-erp-advance-receipt-bill-list': list('advanceReceipt', {right: prepayment}),
  /** A new form asks too, without an id: there is nothing to answer then. */
  'qz-fact-erp-advance-receipt-bill-get': {
    ...receipt,
    run: (sent, books) => (sent.id('id') ? receipt.run(sent, books) : undefined),
  },
  'qz-fact-erp-advance-receipt-bill-saveBill': {
    right: sent => (sent.id('id') ? prepayment.update : prepayment.add),
    run: saveReceipt,
  },
  'qz-fact-erp-advance-receipt-bill-deleteBill': invalidate('advanceReceipt', prepayment.invaild),
} satisfies Operations
