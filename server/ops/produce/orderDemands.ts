import {permissionMap} from '@/core/permissionMap'
import type {Operations} from '../../operation'
import {type Sql, sql} from '../../store/db'
import {pictures, qty, report} from '../../store/report'

const {shoporder} = permissionMap.workbench.order

/** The styles of which clients have ordered what no plan makes yet. */
export const waitingStyles = (factoryId: number): Sql => sql`
  (select localSpuId productId, sum(num) num from orderDemand
    where factoryId = ${factoryId} and flag = 0 and localSpuId > 0 group by localSpuId)`

export const orderDemandOperations = {
  'qz-fact-erp-client-order-demand-listBySpu': {
    right: shoporder,
    run: (sent, books) =>
      report(books, sent, {
        columns: {
          productId: sql`productId`,
          productCode: sql`code`,
          productName: sql`name`,
          matProductImgIds: pictures`imgIds`,
          num: qty`num`,
        },
        from: sql`${waitingStyles(books.who.factoryId)} join style on style.id = productId`,
        search: [sql`code`, sql`name`],
        order: sql`num desc, productId`,
      }),
  },
  /** Orders for a style of the client's own that nobody has matched with one of the factory's. */
  'qz-fact-erp-client-order-demand-noLinkSpuCount': {
    right: shoporder,
    run: (_sent, {db, who}) => ({
      val: db.get(sql`select count(distinct partnerSpuCode) n from orderDemand
        where factoryId = ${who.factoryId} and flag = 0 and localSpuId is null`)?.n,
    }),
  },
} satisfies Operations
