import {permissionMap} from '@/core/permissionMap'
import {shareBill} from '../../docs/bills'
import {addStyles, type StyleFacts} from '../../figures/materialFacts'
import type {Operations} from '../../request/operation'
import type {Books} from '../../store/books'
import {addPictures} from '../../store/captions'
import {anyOf, type Row, sql} from '../../store/db'
import {Sent} from '../../store/sent'
import {type FullOf, getFull, invalidate, list, save} from '../common'

const {deliver} = permissionMap.workbench.deliver

/** The first picture of each style on a bill. */
function addStylePictures(bills: Row[], books: Books) {
  const styles = books.db.all(sql`select distinct line.billId, imgIds
    from salesDeliver_details line join style on style.id = productId
    where line.billId ${anyOf(bills.map(bill => bill.id))} and imgIds <> '' order by line.id`)
  const byBill = Map.groupBy(styles, style => style.billId)
  for (const bill of bills) {
    bill.matProductImgIds = (byBill.get(bill.id) ?? []).map(({imgIds}) => imgIds.split(',')[0]).join()
    if (bill.matProductImgIds) addPictures(bill, 'matProductImgIds', books.who)
  }
}

function addFacts(lines: Row[], books: Books) {
  addStyles(lines, books)
  const orders = books.referred('salesOrder', lines, 'salesOrderId')
  for (const line of lines) line.salesOrderNo = orders.get(line.salesOrderId)?.billNo ?? ''
}

const saving = save('salesDeliver', {add: deliver.deliver})

/**
 * What is exchanged leaves on one bill and comes back on another: on one they would come to nothing. What has come back may
 * leave again at once.
 */
function saveDelivery(sent: Sent, books: Books) {
  const isBack = (line: Sent) => Number(line.text('num')) < 0
  const [back, leaving] = [sent.list('details').filter(isBack), sent.list('details').filter(line => !isBack(line))]
  if (!back.length || !leaving.length) return saving.run(sent, books)
  const save = (details: Sent[]) =>
    saving.run(new Sent({...sent.fields, details: details.map(({fields}) => fields)}), books)
  save(back)
  return save(leaving)
}

export const deliveryOperations = {
  'qz-fact-erp-trade-sales-deliver-findBill': list('salesDeliver', {right: deliver, more: addStylePictures}),
  'qz-fact-erp-trade-sales-deliver-getFull': getFull('salesDeliver', {
    right: deliver,
    more: ({details}, books) => addFacts(details, books),
  }) as unknown as FullOf<
    'salesDeliver',
    unknown,
    StyleFacts & {salesOrderNo: string; productId: number; spec1Id: number; spec2Id: number}
  >,
  'qz-fact-erp-trade-sales-deliver-saveFull': {...saving, run: saveDelivery},
  'qz-fact-erp-trade-sales-deliver-deleteBill': invalidate('salesDeliver', deliver.invalid),
  'qz-fact-ero-trade-sales-deliver-share': {
    right: deliver,
    run: (sent, books) => ({share: shareBill(books, 'salesDeliver', sent.id('id')).share}),
  },
} satisfies Operations
