/*
 * Builds the sheet of a bill and publishes it, as a PDF for whoever prints it or as a page for a
 * partner. `sheets` finds the function that lays out a table's bills. `publishBill` and
 * `shareBill` answer with a sheet built at once, but store only a link that names the bill.
 * `contentOf` builds the sheet again from that link, so it shows the bill as it is by then. The
 * link also says for whom: a `reader` when printed, a `partner` when shared.
 */
import {isSentBack} from '../kinds/purchase/purchaseIn'
import {outsideAddress} from '../outside/outsideAddress'
import {readerOf, serverOf} from '../people/sessions'
import type {House} from '../request/operation'
import {Books} from '../store/books'
import type {Row} from '../store/db'
import type {Table} from '../store/kind'
import {Refusal} from '../store/refusal'
import {billSheet, type Layout, type LineLayout} from './billSheet'
import {type BillLink, type Document, type Published, publish, type Sheet} from './document'
import {accessoriesIssueLayout, fabricIssueLayout, garmentPurBillLayout} from './inventoryLayouts'
import {planSheet} from './planSheet'
import {
  accessoriesPurBillLayout,
  accessoriesPurOrderLayout,
  fabricPurBillLayout,
  fabricPurOrderLayout,
  sentBack,
} from './purchaseLayouts'
import {salesDeliverLayout, salesOrderLayout, sharedDeliverLayout} from './salesLayouts'
import {outBillSheet, receiveBillSheet} from './workSheets'

type SheetOf = (books: Books, id: number, isShared: boolean) => Sheet

/**
 * Without a layout of its own for sharing, a bill looks the same to the partner as in print. Only
 * `salesDeliver` has two.
 */
const laidOut =
  <T extends Table>(table: T, layout: Layout<T>, shared = layout): SheetOf =>
  (books, id, isShared) =>
    billSheet(books, table, id, isShared ? shared : layout)

/**
 * Whether goods were bought or sent back is looked up each time the sheet is built, so the title
 * follows the bill even behind an older link.
 */
const purchase =
  <T extends 'fabricPurBill' | 'accessoriesPurBill'>(table: T, layout: LineLayout<T>, returned: string): SheetOf =>
  (books, id) =>
    billSheet(books, table, id, isSentBack(books.find(table, id)) ? sentBack(layout, returned) : layout)

/** The bills that are printed or shared, each under the name of its table. */
const sheets = {
  fabricPurOrder: laidOut('fabricPurOrder', fabricPurOrderLayout),
  accessoriesPurOrder: laidOut('accessoriesPurOrder', accessoriesPurOrderLayout),
  fabricPurBill: purchase('fabricPurBill', fabricPurBillLayout, '面料采购退货单'),
  accessoriesPurBill: purchase('accessoriesPurBill', accessoriesPurBillLayout, '辅料采购退货单'),
  materialIssue: (books, id) => {
    // Only type 1 gets the fabric layout; any other value is printed as accessories.
    const {matType} = books.find('materialIssue', id)
    return billSheet(books, 'materialIssue', id, matType === 1 ? fabricIssueLayout : accessoriesIssueLayout)
  },
  garmentPurBill: laidOut('garmentPurBill', garmentPurBillLayout),
  salesOrder: laidOut('salesOrder', salesOrderLayout),
  salesDeliver: laidOut('salesDeliver', salesDeliverLayout, sharedDeliverLayout),
  processOutBill: outBillSheet,
  processReceiveBill: receiveBillSheet,
  producePlan: planSheet,
} satisfies Partial<Record<Table, SheetOf>>

export type BillName = keyof typeof sheets

/** For whom a bill is that can be shared. */
const partners = {
  fabricPurOrder: 'providerId',
  accessoriesPurOrder: 'providerId',
  salesOrder: 'clientId',
  salesDeliver: 'clientId',
  processOutBill: 'processVuzavadId',
} satisfies Partial<Record<BillName, string>>

export type SharedBill = keyof typeof partners

/**
 * The cast only quiets the type check: for a bill missing from `partners`, such as `producePlan`,
 * this gives undefined. Callers ask only about shared bills.
 */
const partnerOf = (bill: BillName, row: Row): number => row[partners[bill as SharedBill]]

/** Answers where whoever prints it finds the bill as a PDF. */
export function publishBill(books: Books, bill: BillName, id: number) {
  // Built before anything is stored, so a bill that can't be laid out leaves no document behind.
  const sheet = sheets[bill](books, id, false)
  return {sheet, url: publish(books, {kind: 'bill', bill, id, reader: books.who.userId})}
}

/** What is shared of a bill: the address of a page that fits a phone, and what is said beside the link. */
export function shareBill(books: Books, bill: SharedBill, id: number) {
  const {mainBean} = books.get(bill, books.find(bill, id).id)
  const sheet = sheets[bill](books, id, true)
  // Has to come before `publish` and the outbox, or a void bill would leave a link and a message.
  if (sheet.isVoid) throw new Refusal(`${sheet.title}已作废，不能分享`)
  const to: string = (mainBean.qzCaption as Row)[partners[bill]]
  const address = outsideAddress(books.who)
  // `publish` takes the start of the link from `who.address`, so a second `Books` carries the
  // address that is reached from outside. The caller's own stays as it was.
  const outside = new Books(books.house, {...books.who, address})
  // Without its ending the address leads to the page for phones: '…/document/ab12.pdf' becomes
  // '…/document/ab12'.
  const url = publish(outside, {kind: 'bill', bill, id, partner: partnerOf(bill, mainBean)}).replace(/\.pdf$/, '')
  books.house.outbox.add({kind: '分享', title: `${sheet.title} ${sheet.no}`, to, url})
  return {sheet, share: {url, title: `${sheet.company} ${sheet.title}`, desc: `${to} ${sheet.no}`}}
}

/** Nothing where the bill has gone to another than whom it was shared with. */
function sheetNow(house: House, {bill, id, partner, reader}: BillLink, factoryId: number): Sheet | undefined {
  // A printed bill is read with the rights of who printed it. A shared one has no reader, so the
  // server itself reads it for the factory.
  const books = new Books(house, reader ? readerOf(house.db, factoryId, reader) : serverOf(factoryId))
  // Shared with client 7 and since moved to client 9, the bill no longer matches and the link
  // shows nothing. A printed one has no partner and skips this check.
  const isHis = !partner || partnerOf(bill, books.find(bill, id)) === partner
  return isHis ? sheets[bill](books, id, !!partner) : undefined
}

/** What a published document says now. */
export const contentOf = (house: House, {document, factoryId}: Published): Exclude<Document, BillLink> | undefined =>
  document.kind === 'bill' ? sheetNow(house, document, factoryId) : document
