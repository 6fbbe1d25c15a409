import {permissionMap} from '@/core/permissionMap'
import {codesOf} from '../people/functions'

const {homePage, workbench, dashboard, statistics, mine} = permissionMap
const {basic, order, process, selfProduce, production} = workbench

const receiving = ({purchaseOrder}: typeof workbench.fabrics | typeof workbench.accessorieser) => [
  purchaseOrder,
  purchaseOrder.purin,
]

/** What each may do. Only the general manager sees money. */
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
    [workbench.goods, basic.matCode, basic.fabric, basic.accessories],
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
    [homePage.stock.clothing, order.saleOrder, order.shoporder, workbench.deliver, workbench.provider.client],
    [workbench.sale, workbench.goods, basic.matCode],
  ),
  裁床师傅: codesOf([selfProduce.cutSheet], [selfProduce.pack, homePage.stock.fabric]),
}
