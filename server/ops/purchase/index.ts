/*
 * Puts together the operations for buying fabric and accessories: orders, purchase-ins, their
 * lists and last prices. One function makes the set for a material from its tables and
 * permissions, and wraps the common save in the checks that belong before or around it. Fabric
 * gets more on top: a check of air gaps, and the purchase of several orders at once, whose rights
 * depend on the request. The tables at the end tie the handlers to operation names.
 */
import {permissionMap} from '@/core/permissionMap'
import type {Material} from '../../fixed/goods'
import {refuseWideGap} from '../../kinds/material/units'
import {billTable, orderTable} from '../../kinds/purchase/goods'
import type {Operations, Right} from '../../request/operation'
import type {Books} from '../../store/books'
import {toInt} from '../../store/num'
import type {Saved} from '../../store/save'
import type {Sent} from '../../store/sent'
import {invalidate, save} from '../common'
import {batchPurchase} from './batchPurchase'
import {detailList} from './detailList'
import {unlessTwice} from './enteredTwice'
import {billList, fullBill, fullOrder, orderList} from './facts'
import {lastPricesOf, lastPricesOfSeveral} from './lastPrices'
import {finishOrder, refuseBought, shareOrder} from './orders'
import {planBuyer, readers} from './readers'

const {fabrics, accessorieser} = permissionMap.workbench
const {fabricPuchase, take} = permissionMap.homePage.produce

/** Fabric and accessories are bought alike, each by its own people. */
function purchasing<M extends Material>(material: M, {purchaseOrder, purchaseSaleOrder}: typeof fabrics) {
  const forPlan = planBuyer[material]
  const orders = {right: readers[material].orders}
  const bills = {right: readers[material].bills}
  // Last prices, of orders and of purchase-ins alike, are open to holders of purchaseSaleOrder
  // besides the readers of orders.
  const buyers = {right: [...orders.right, purchaseSaleOrder]}
  // The right to add depends on the header: an order that names a plan may also be made by the
  // plan's buyer, one without a plan only with purchaseOrder.add.
  const saving = save(orderTable(material), {
    add: header => (header.id('producePlanId') ? [purchaseOrder.add, forPlan] : purchaseOrder.add),
    update: [purchaseOrder.update, purchaseOrder.add],
  })
  // To change a fabric bill takes the right to update; for accessories the right to add will do as
  // well.
  const receiving = save(billTable(material), {
    // Whoever receives what was ordered makes no debts of his own.
    add: header => (header.id('relBillId') ? [purchaseSaleOrder.add, purchaseOrder.purin] : purchaseSaleOrder.add),
    update: material === 'fabric' ? purchaseSaleOrder.update : [purchaseSaleOrder.update, purchaseSaleOrder.add],
  })
  return {
    orderList: orderList(material, orders),
    fullOrder: fullOrder(material, orders),
    saveOrder: {
      ...saving,
      run(sent, books) {
        const header = sent.part('mainBean')
        const lines = sent.list('details')
        // Only a new order passes through refuseBought, and does so before it is saved. A header
        // with an id is a change and goes straight to saving.
        if (!header.has('id')) refuseBought(header, material, {planId: header.id('producePlanId'), lines}, books)
        return saving.run(sent, books)
      },
    } satisfies typeof saving,
    voidOrder: invalidate(orderTable(material), purchaseOrder.invaild),
    finishOrder: finishOrder(material, {right: purchaseOrder.end}),
    shareOrder: shareOrder(material, orders),
    orderPrices: lastPricesOf(material, 'order', buyers),
    billList: billList(material, bills),
    detailList: detailList(material, bills),
    fullBill: fullBill(material, bills),
    saveBill: {
      ...receiving,
      // With an id, unlessTwice reads the bill before the callback changes it, so that it can tell
      // what is new. Without one it also looks for the same goods received that day.
      run: (sent, books) =>
        unlessTwice({material, id: sent.part('mainBean').id('id')}, books, () => {
          const answer = receiving.run(sent, books) as Saved
          return {answer, billIds: [answer.id]}
        }),
    } satisfies typeof receiving,
    voidBill: invalidate(billTable(material), purchaseSaleOrder.invaild),
    billPrices: lastPricesOf(material, 'bill', buyers),
  }
}

/** Who orders for a plan; what comes into stock or goes to a factory at once is further work of its own. */
function buyingAtOnce(sent: Sent, {who}: Books): Right[] {
  // One trade without a plan is enough to shut out the plan's buyer. With no trades at all this is
  // true, and batchPurchase then refuses the empty request itself.
  const isForPlan = sent.list('trades').every(trade => trade.part('mainBean').id('producePlanId'))
  const buyers = [fabrics.purchaseOrder.add, ...(isForPlan ? [fabricPuchase] : [])]
  // Taking out comes first: with both switches set, take is the only right asked for beyond that
  // to buy.
  const further = sent.is('autoTakenOut') ? take : sent.is('autoWarehousing') && fabrics.purchaseOrder.purin
  // One right of a list is enough, so two that are both needed can't stand in it together. Whoever
  // may buy is therefore asked for the further right alone. Whoever may not gets the list of
  // buyers' rights, of which he has none.
  return further && buyers.some(who.may) ? [further] : buyers
}

const fabric = purchasing('fabric', fabrics)
/** Only who buys what a plan lacks may say that rolls hold more than they should. */
const saveFabricBill = {
  ...fabric.saveBill,
  run(sent, books) {
    // Read before saving, while the stored lines still hold their earlier gaps. A new line has no
    // entry here, so undefined is passed for it.
    const before = new Map(
      books.lines('fabricPurBill', 'details', sent.part('mainBean').id('id')).map(line => [line.id, line.airGap]),
    )
    // A gap left empty counts as 0. All lines go through the check before the bill is saved.
    for (const line of sent.list('details'))
      refuseWideGap(toInt(line.text('airGap') || 0, 6, '空差'), before.get(line.id('id')))
    return fabric.saveBill.run(sent, books)
  },
} satisfies typeof fabric.saveBill
const accessories = purchasing('accessories', accessorieser)

/**
 * Buying at once and the prices of several suppliers exist for fabric only. The bill is saved
 * through saveFabricBill; fabric.saveBill in its place would skip the check of air gaps.
 */
const fabricOperations = {
  'qz-fact-erp-fabric-pur-order-list': fabric.orderList,
  'qz-fact-erp-fabric-pur-order-getFull': fabric.fullOrder,
  'qz-fact-erp-fabric-pur-order-saveBill': fabric.saveOrder,
  'qz-fact-erp-fabric-pur-order-deleteBill': fabric.voidOrder,
  'qz-fact-erp-fabric-pur-order-terminalBill': fabric.finishOrder,
  'qz-fact-erp-fabric-pur-order-sharePurOrder': fabric.shareOrder,
  'qz-fact-erp-fabric-pur-order-getBatchLastPrice': fabric.orderPrices,
  'qz-fact-erp-fabric-pur-order-getProvidersBatchLastPrice': lastPricesOfSeveral({
    right: [fabrics.purchaseOrder, fabricPuchase],
  }),
  'qz-fact-erp-fabric-pur-order-batchSave': {
    right: buyingAtOnce,
    run: batchPurchase,
  },
  'qz-fact-erp-fabric-pur-bill-list': fabric.billList,
  'qz-fact-erp-fabric-pur-bill-detail-list': fabric.detailList,
  'qz-fact-erp-fabric-pur-bill-getFull': fabric.fullBill,
  'qz-fact-erp-fabric-pur-bill-saveBill': saveFabricBill,
  'qz-fact-erp-fabric-pur-bill-deleteBill': fabric.voidBill,
  'qz-fact-erp-fabric-pur-bill-detail-getBatchLastPrice': fabric.billPrices,
} satisfies Operations

const accessoriesOperations = {
  'qz-fact-erp-accessories-pur-order-list': accessories.orderList,
  'qz-fact-erp-accessories-pur-order-getFull': accessories.fullOrder,
  'qz-fact-erp-accessories-pur-order-saveBill': accessories.saveOrder,
  'qz-fact-erp-accessories-pur-order-deleteBill': accessories.voidOrder,
  'qz-fact-erp-accessories-pur-order-terminalBill': accessories.finishOrder,
  'qz-fact-erp-accessories-pur-order-sharePurOrder': accessories.shareOrder,
  'qz-fact-erp-accessories-pur-order-getBatchLastPrice': accessories.orderPrices,
  'qz-fact-erp-accessories-pur-bill-list': accessories.billList,
  'qz-fact-erp-accessories-pur-bill-detail-list': accessories.detailList,
  'qz-fact-erp-accessories-pur-bill-getFull': accessories.fullBill,
  'qz-fact-erp-accessories-pur-bill-saveBill': accessories.saveBill,
  'qz-fact-erp-accessories-pur-bill-deleteBill': accessories.voidBill,
  'qz-fact-erp-accessories-pur-bill-detail-getBatchLastPrice': accessories.billPrices,
} satisfies Operations

export const purchaseArea = [fabricOperations, accessoriesOperations] satisfies Operations[]
