/*
 * Defines the starting roles of a factory as lists of permission codes. Branches and single
 * entries are picked out of the shared permission map, two small helpers gather those around
 * purchase orders, and codesOf turns two lists for a role into its codes. The two lists are
 * separate arguments, so moving an entry from one to the other changes what is passed for it.
 */
import {permissionMap} from '@/core/permissionMap'
import {codesOf} from '../people/functions'

/**
 * These names are keys of the permission map, odd spellings such as accessorieser and invaild
 * included, and must match it letter for letter.
 */
const {homePage, workbench, dashboard, statistics, mine} = permissionMap
const {basic, order, process, selfProduce, production, fabrics, accessorieser, fin} = workbench

/**
 * What taking in ordered material needs: the purchase order and its purin. Unlike ordering, it
 * doesn't list update, invaild or end.
 */
const receiving = ({purchaseOrder}: typeof workbench.fabrics | typeof workbench.accessorieser) => [
  purchaseOrder,
  purchaseOrder.purin,
]

/** An order of material, by who buys it for a plan. */
const ordering = ({purchaseOrder}: typeof fabrics | typeof accessorieser) => {
  // Fabrics and accessories share these keys, so one helper serves both and 生产经理 gets the same
  // entries for either.
  const {update, invaild, end} = purchaseOrder
  return [purchaseOrder, update, invaild, end]
}

/**
 * What each may do. A new factory copies these: whoever may make something also sees it, and can correct it. Only the
 * general manager sees what the factory owes and owns.
 */
export const rolesWithCodes = {
  生产经理: codesOf(
    [
      homePage,
      dashboard,
      statistics,
      process,
      selfProduce,
      production,
      order.productorder,
      order.pickingout,
      order.wattingForPurin,
      workbench.provider.processingFactor,
      basic.colorManger,
      basic.sizeManger,
      basic.sizeGroup,
      mine.worker,
    ],
    [
      workbench.goods,
      workbench.purchase,
      basic.matCode,
      basic.fabric,
      basic.accessories,
      ...ordering(fabrics),
      ...ordering(accessorieser),
    ],
  ),
  仓库管理员: codesOf(
    [
      homePage.stock,
      homePage.produce.purin,
      homePage.produce.back,
      homePage.produce.take,
      workbench.inv,
      workbench.fabrics.purchaseSaleOrder,
      workbench.fabrics.purchaseByOrder,
      workbench.accessorieser.purchaseSaleOrder,
      workbench.accessorieser.purchaseByOrder,
      order.productPurIn,
      order.pickingout,
      order.wattingForPurin,
      production,
      process.processOutSourcePurin,
      workbench.deliver,
    ],
    [
      workbench.sale,
      workbench.purchase,
      ...receiving(workbench.fabrics),
      ...receiving(workbench.accessorieser),
      workbench.provider.supplier,
      mine.storehouse,
    ],
  ),
  业务员: codesOf(
    [
      homePage.stock.clothing,
      order.saleOrder,
      order.shoporder,
      workbench.deliver,
      workbench.provider.client,
      fin.recPayBill,
    ],
    [workbench.sale, workbench.goods, basic.matCode, order.productorder.update, order.productorder.invaild],
  ),
  裁床师傅: codesOf([selfProduce.cutSheet], [selfProduce.pack, homePage.stock.fabric]),
}
