/*
 * Lists, shows, saves and invalidates fabric purchase bills by configuring the common operations
 * for `fabricPurBill`. Only the full view has a step of its own, which adds code, name and type of
 * the fabric to each line.
 */
import {permissionMap} from '@/core/permissionMap'
import type {Operations} from '../operation'
import {anyOf, type Row, sql} from '../store/db'
import {getFull, invalidate, list, save} from './common'

const {fabrics, fin} = permissionMap.workbench
const {purchaseSaleOrder, purchaseOrder, purchaseByOrder} = fabrics
const readers = [purchaseSaleOrder, purchaseOrder, purchaseByOrder, fin.finBill]

export const fabricPurchaseOperations = {
  'qz-fact-erp-fabric-pur-bill-list': list('fabricPurBill', {right: readers}),
  'qz-fact-erp-fabric-pur-bill-getFull': getFull('fabricPurBill', {
    right: readers,
    more({details}, {db}) {
      const ids = details.map((line: Row) => line.fabricId)
      // One query serves all lines, and lines of the same fabric share its entry.
      const fabrics = new Map(
        db
          .all(sql`select id, code, name, typeId from fabric where id ${anyOf(ids)}`)
          .map(fabric => [fabric.id, fabric]),
      )
      for (const line of details) {
        const {code, name, typeId} = fabrics.get(line.fabricId) ?? {}
        // The lines are changed in place, as `more` returns nothing. A fabric that is not found
        // leaves the three fields undefined.
        Object.assign(line, {fabricCode: code, fabricName: name, fabricType: typeId})
      }
    },
  }),
  'qz-fact-erp-fabric-pur-bill-saveBill': save('fabricPurBill', {
    add: [purchaseSaleOrder.add, purchaseOrder.purin],
    update: purchaseSaleOrder.update,
  }),
  'qz-fact-erp-fabric-pur-bill-deleteBill': invalidate('fabricPurBill', purchaseSaleOrder.invaild),
} satisfies Operations
