import {permissionMap} from '@/core/permissionMap'
import type {Operations} from '../../request/operation'
import type {Books} from '../../store/books'
import type {Sent} from '../../store/sent'
import {addMaker, get, invalidate, list, save} from '../common'

const {finBill, prepayment} = permissionMap.workbench.fin

/** The form sends no version: it never shows a receipt that somebody else could change meanwhile. */
function saveReceipt(sent: Sent, books: Books) {
  const id = sent.id('id')
  const ver = id ? books.find('advanceReceipt', id).ver : undefined
  return books.save('advanceReceipt', {mainBean: {ver, ...sent.fields}})
}

const receipt = get('advanceReceipt', {right: prepayment})

export const adjustmentOperations = {
  'qz-fact-erp-fin-trader-balance-adjust-save': save('balanceAdjust', {add: finBill.adjust}),
  'qz-fact-erp-fin-trader-balance-adjust-list': list('balanceAdjust', {right: finBill, more: addMaker('staffId')}),
  'qz-fact-erp-fin-trader-balance-adjust-get': get('balanceAdjust', {right: finBill, more: addMaker('staffId')}),
  'qz-fact-erp-fin-trader-balance-adjust-delete': invalidate('balanceAdjust', finBill.invalidAdjust),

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
