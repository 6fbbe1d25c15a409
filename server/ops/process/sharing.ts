import {permissionMap} from '@/core/permissionMap'
import type {Sheet} from '../../docs/document'
import {publish} from '../../docs/document'
import {shareCard} from '../../docs/shareCard'
import {outBillSheet, receiveBillSheet} from '../../docs/workSheets'
import {cardOf} from '../../outside/miniProgram'
import {anyFunction, type Operations, type SignedIn} from '../../request/operation'
import type {Books} from '../../store/books'
import {namesOf} from '../../store/captions'
import {Refusal} from '../../store/refusal'
import type {Sent} from '../../store/sent'
import {print, programOf} from '../shell/printing'

const {process, order} = permissionMap.workbench

/** The factory reads its order on a page that asks for no login, and signs for it there. */
function share(sent: Sent, books: Books) {
  const {id, flag, shareWord, processVuzavadId} = books.find('processOutBill', sent.id('id'))
  if (flag < 0) throw new Refusal('委外加工单已作废，不能分享')
  const sheet = outBillSheet(books, id)
  const webPageUrl = `${books.who.address}work/${id}/${shareWord}`
  const to = namesOf(books.db, 'processor', [processVuzavadId]).get(processVuzavadId)
  books.house.outbox.add({kind: '分享', title: `${sheet.title} ${sheet.no}`, to, url: webPageUrl})
  return {...cardOf(webPageUrl), extProps: {coverHtml: shareCard(sheet, books.who)}}
}

/** For whoever sees the bill: without its price where he doesn't see that. */
const printing = (
  table: 'processOutBill' | 'processReceiveBill',
  sheetOf: (books: Books, id: number) => Sheet,
): SignedIn => ({
  right: anyFunction,
  run(sent, books) {
    const program = programOf(sent, books)
    const {id, flag} = books.find(table, sent.id('billId'))
    if (flag < 0) throw new Refusal('单据已作废，不能打印')
    const sheet = sheetOf(books, id)
    print(books, program, `${sheet.title} ${sheet.no}`, publish(books, sheet))
  },
})

const printOut = printing('processOutBill', outBillSheet)

export const sharingOperations = {
  'qz-fact-erp-process-out-bill-shareBillParams': {right: [process.processOutSource, order.productorder], run: share},
  'qz-fact-erp-trade-printProcessOutBill': printOut,
  'qz-fact-erp-process-out-bill-printPDF': printOut,
  'qz-fact-erp-trade-printProcessReceiveBill': printing('processReceiveBill', receiveBillSheet),
} satisfies Operations
