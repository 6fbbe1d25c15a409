/*
 * Takes in garments that were bought, and tells what each supplier last asked for them. A bill
 * with a relBillId is one that was awaited, and that decides the rights: rightsFor picks them for
 * adding and voiding, readersOfGarmentBill for reading one bill, and the list narrows its rows to
 * match. Saving goes through the shared save, after the header has been brought to one form.
 */
import {permissionMap} from '@/core/permissionMap'
import {addStyles} from '../../figures/materialFacts'
import type {Operations} from '../../request/operation'
import type {Books} from '../../store/books'
import {anyOf, sql} from '../../store/db'
import {fromInt} from '../../store/num'
import {Sent} from '../../store/sent'
import {getFull, invalidate, list, save} from '../common'

const {order, fin} = permissionMap.workbench
const {productPurIn, wattingForPurin} = order
const rightsFor = ({relBillId}: {relBillId?: number | null}) => (relBillId ? wattingForPurin : productPurIn)
/** Who may know from whom garments were bought, and for how much. */
const buyers = [productPurIn, fin.finBill]

/** Those that were awaited, from nobody who is owed for them, are also for who takes them in. */
export const readersOfGarmentBill = (id: number, books: Books) =>
  books.where('garmentPurBill', {id})[0]?.relBillId ? [...buyers, wattingForPurin] : buyers

/**
 * Only adding depends on relBillId. A change takes productPurIn.update even where the bill was
 * awaited.
 */
const saving = save('garmentPurBill', {
  add: header => rightsFor({relBillId: header.id('relBillId')}).add,
  update: productPurIn.update,
})

/** What a supplier asked last for each garment, by colour and size. */
function lastPrices(sent: Sent, {db, who}: Books) {
  // With a single max() SQLite takes the bare price from the row that holds the maximum, so
  // dropping that column would leave any price of the group. The id breaks ties within one time,
  // padded because text is compared: '9' would beat '10', but '…09' doesn't beat '…10'.
  const found = db.all(sql`select productId, spec1Id, spec2Id, price, max(bill.billTime || printf('%016d', line.id))
    from garmentPurBill_details line join garmentPurBill bill on bill.id = line.billId
    where productId ${anyOf(sent.ids('productIds'))} and price > 0 and flag > 0
      and +bill.factoryId = ${who.factoryId} and +providerId = ${sent.id('providerId')}
    group by productId, spec1Id, spec2Id`)
  const rows = [...Map.groupBy(found, ({productId}) => productId)].map(([productId, lines]) => ({
    productId,
    details: lines.map(({spec1Id, spec2Id, price}) => ({spec1Id, spec2Id, price: fromInt(price, 4)})),
  }))
  // Prices are whole ten-thousandths in the store, so 125000 goes out as 12.5. The total counts
  // garments, not prices.
  return {rows, total: rows.length}
}

export const garmentPurchaseOperations = {
  'qz-fact-erp-mat-product-pur-bill-detail-getBatchLastPrice': {
    right: productPurIn,
    run: lastPrices,
  },
  'qz-fact-erp-mat-product-pur-bill-list': list('garmentPurBill', {
    right: [...buyers, wattingForPurin],
    where: (_sent, {who}) => (buyers.some(who.may) ? [] : [sql`relBillId > 0`]),
  }),
  'qz-fact-erp-mat-product-pur-bill-getFull': getFull('garmentPurBill', {
    right: (sent, books) => readersOfGarmentBill(sent.id('id'), books),
    more: ({details}, books) => ({details: addStyles(details, books)}),
  }),
  'qz-fact-erp-mat-product-pur-bill-saveFull': {
    ...saving,
    /** Where garments were awaited, the same person is sent under another name. */
    run(sent, books) {
      // warehousingId is taken out of the header in any case, and fills recorderId only where that
      // is null or absent.
      const {warehousingId, ...header} = sent.part('mainBean').fields
      const mainBean = {...header, recorderId: header.recorderId ?? warehousingId}
      return saving.run(new Sent({...sent.fields, mainBean}), books)
    },
  },
  'qz-fact-erp-mat-product-pur-bill-deleteBill': invalidate('garmentPurBill', bill => rightsFor(bill).invaild),
} satisfies Operations
