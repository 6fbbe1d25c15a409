/*
 * Answers requests to share an outsourcing bill as a card and to print outsourcing and receiving
 * bills.
 */
import {permissionMap} from '@/core/permissionMap'
import {shareBill} from '../../docs/bills'
import {shareCard} from '../../docs/shareCard'
import {cardOf} from '../../outside/miniProgram'
import {anyFunction, type Operations} from '../../request/operation'
import type {Books} from '../../store/books'
import type {Sent} from '../../store/sent'
import {printBill} from '../shell/printing'

const {process, order} = permissionMap.workbench

/** The factory reads its order on a page that asks for no login, and signs for it there. */
function share(sent: Sent, books: Books) {
  const {sheet, share} = shareBill(books, 'processOutBill', sent.id('id'))
  // One call of shareBill gives both the sheet and the link, so the cover is drawn from the same
  // bill that the card opens.
  return {...cardOf(share.url), extProps: {coverHtml: shareCard(sheet, books.who)}}
}

/**
 * Two operation names lead to this one, so they print alike.
 */
const printOut = printBill('processOutBill', anyFunction)

export const sharingOperations = {
  'qz-fact-erp-process-out-bill-shareBillParams': {right: [process.processOutSource, order.productorder], run: share},
  'qz-fact-erp-trade-printProcessOutBill': printOut,
  'qz-fact-erp-process-out-bill-printPDF': printOut,
  'qz-fact-erp-trade-printProcessReceiveBill': printBill('processReceiveBill', anyFunction),
} satisfies Operations
