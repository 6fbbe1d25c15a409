import {permissionMap} from '@/core/permissionMap'
import {codesOf} from '../functions'

const {homePage, workbench, dashboard, statistics, mine} = permissionMap
const {basic, order, process, selfProduce, production} = workbench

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
      workbench.inv,
      workbench.fabrics.purchaseSaleOrder,
      workbench.fabrics.purchaseByOrder,
      workbench.accessorieser.purchaseSaleOrder,
      workbench.accessorieser.purchaseByOrder,
      order.productPurIn,
      order.pickingout,
      order.wattingForPurin,
      production,
    ],
    [workbench.purchase, workbench.provider.supplier, mine.storehouse],
  ),
  裁床师傅: codesOf([selfProduce.cutSheet], [selfProduce.pack, homePage.stock.fabric]),
}
