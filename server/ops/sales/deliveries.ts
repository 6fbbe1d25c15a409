/*
 * Lists, reads, saves, invalidates and shares the bills on which garments go to clients or come
 * back. Lists are given style pictures, and a bill read in full gets style facts and the order
 * number on its lines. Saving goes through `saveDelivery`, which may make two bills of one request
 * before the common `saving` stores them.
 */
import {permissionMap} from '@/core/permissionMap'
import {shareBill} from '../../docs/bills'
import {addStyles} from '../../figures/materialFacts'
import type {Operations} from '../../request/operation'
import type {Books} from '../../store/books'
import {pictured, telling} from '../../store/captions'
import {anyOf, type Row, sql} from '../../store/db'
import type {FullAnswered} from '../../store/kind'
import {Sent} from '../../store/sent'
import {getFull, invalidate, list, save} from '../common'

const {deliver} = permissionMap.workbench.deliver

/** The first picture of each style on a bill. */
function addStylePictures<R extends Row>(bills: R[], books: Books) {
  // Sorted by line id, so the pictures follow the order of the lines; styles without a picture are
  // left out here.
  const styles = books.db.all(sql`select distinct line.billId, imgIds
    from salesDeliver_details line join style on style.id = productId
    where line.billId ${anyOf(bills.map(bill => bill.id))} and imgIds <> '' order by line.id`)
  const byBill = Map.groupBy(styles, style => style.billId)
  return telling(bills, bill => {
    // `imgIds` is a list with commas: styles with '12,15' and '31,40' give '12,31'. A bill without
    // pictures gets an empty text.
    const first = (byBill.get(bill.id) ?? []).map(({imgIds}) => imgIds.split(',')[0])
    return pictured(bill, 'matProductImgIds', first.join(), books.who)
  })
}

/**
 * A line that belongs to no order looks up id 0 and is told with an empty order number.
 */
function addFacts(lines: FullAnswered<'salesDeliver'>['details'], books: Books) {
  const orders = books.referred('salesOrder', lines, 'salesOrderId')
  return telling(addStyles(lines, books), ({salesOrderId = 0, productId = 0, spec1Id = 0, spec2Id = 0}) => ({
    ...{productId, spec1Id, spec2Id},
    salesOrderNo: orders.get(salesOrderId)?.billNo ?? '',
  }))
}

const saving = save('salesDeliver', {add: deliver.deliver})

/**
 * What is exchanged leaves on one bill and comes back on another: on one they would come to nothing. What has come back may
 * leave again at once.
 */
function saveDelivery(sent: Sent, books: Books) {
  // Zero, or a text that is no number, is not below zero and so counts as leaving.
  const isBack = (line: Sent) => Number(line.text('num')) < 0
  const [back, leaving] = [sent.list('details').filter(isBack), sent.list('details').filter(line => !isBack(line))]
  if (!back.length || !leaving.length) return saving.run(sent, books)
  // Lines of 5, -2 and 3 become one bill with -2 and another with 5 and 3; all other fields are
  // the same on both.
  const save = (details: Sent[]) =>
    saving.run(new Sent({...sent.fields, details: details.map(({fields}) => fields)}), books)
  // A refusal here stops the second save. The caller is told only of the leaving bill.
  save(back)
  return save(leaving)
}

export const deliveryOperations = {
  'qz-fact-erp-trade-sales-deliver-findBill': list('salesDeliver', {right: deliver, more: addStylePictures}),
  'qz-fact-erp-trade-sales-deliver-getFull': getFull('salesDeliver', {
    right: deliver,
    more: ({details}, books) => ({details: addFacts(details, books)}),
  }),
  'qz-fact-erp-trade-sales-deliver-saveFull': {...saving, run: saveDelivery},
  'qz-fact-erp-trade-sales-deliver-deleteBill': invalidate('salesDeliver', deliver.invalid),
  'qz-fact-ero-trade-sales-deliver-share': {
    right: deliver,
    run: (sent, books) => ({share: shareBill(books, 'salesDeliver', sent.id('id')).share}),
  },
} satisfies Operations
