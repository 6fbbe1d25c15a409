/*
 * Ties the operations on fabric purchase bills to the common list, read, save and invalidate
 * handlers, each with the rights it asks for.
 */
import {permissionMap} from '@/core/permissionMap'
import type {Operations} from '../../operation'
import {getFull, invalidate, list, save} from '../common'

const {fabrics, fin} = permissionMap.workbench
const {purchaseSaleOrder, purchaseOrder, purchaseByOrder} = fabrics
const readers = [purchaseSaleOrder, purchaseOrder, purchaseByOrder, fin.finBill]

export const fabricPurchaseOperations = {
  'qz-fact-erp-fabric-pur-bill-list': list('fabricPurBill', {right: readers}),
  'qz-fact-erp-fabric-pur-bill-getFull': getFull('fabricPurBill', {
    right: readers,
    // The fabrics are fetched once for the whole bill, and their code, name and type put on each
    // line in place. A line whose fabric isn't found gets these three as undefined.
    more({details}, books) {
      const fabrics = books.referred('fabric', details, 'fabricId')
      for (const line of details) {
        const fabric = fabrics.get(line.fabricId)
        Object.assign(line, {fabricCode: fabric?.code, fabricName: fabric?.name, fabricType: fabric?.typeId})
      }
    },
  }),
  'qz-fact-erp-fabric-pur-bill-saveBill': save('fabricPurBill', {
    add: [purchaseSaleOrder.add, purchaseOrder.purin],
    update: purchaseSaleOrder.update,
  }),
  'qz-fact-erp-fabric-pur-bill-deleteBill': invalidate('fabricPurBill', purchaseSaleOrder.invaild),
} satisfies Operations
