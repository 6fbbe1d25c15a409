import {permissionMap} from '@/core/permissionMap'
import type {Operations} from '../../operation'
import {Sent} from '../../sent'
import {type FullOf, getFull, invalidate, list, save} from '../common'
import {addStyles, type StyleFacts} from '../material/facts'

const {order, fin} = permissionMap.workbench
const {productPurIn, wattingForPurin} = order
const rightsFor = ({relBillId}: {relBillId?: number | null}) => (relBillId ? wattingForPurin : productPurIn)
const readers = [productPurIn, wattingForPurin, fin.finBill]

const saving = save('garmentPurBill', {
  add: header => rightsFor({relBillId: header.id('relBillId')}).add,
  update: bill => (bill.relBillId ? wattingForPurin.add : productPurIn.update),
})

export const garmentPurchaseOperations = {
  'qz-fact-erp-mat-product-pur-bill-list': list('garmentPurBill', {right: readers}),
  'qz-fact-erp-mat-product-pur-bill-getFull': getFull('garmentPurBill', {
    right: readers,
    more: ({details}, books) => addStyles(details, books),
  }) as unknown as FullOf<'garmentPurBill', unknown, StyleFacts>,
  'qz-fact-erp-mat-product-pur-bill-saveFull': {
    ...saving,
    /** Where garments were awaited, the same person is sent under another name. */
    run(sent, books) {
      const {warehousingId, ...header} = sent.part('mainBean').fields
      const mainBean = {...header, recorderId: header.recorderId ?? warehousingId}
      return saving.run(new Sent({...sent.fields, mainBean}), books)
    },
  },
  'qz-fact-erp-mat-product-pur-bill-deleteBill': invalidate('garmentPurBill', bill => rightsFor(bill).invaild),
} satisfies Operations
