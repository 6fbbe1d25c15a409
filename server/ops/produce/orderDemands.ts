import {permissionMap} from '@/core/permissionMap'
import type {Operations} from '../../operation'
import {addPictures} from '../../store/captions'
import {contains, type Sql, sql} from '../../store/db'
import {report} from '../../store/report'

const {shoporder} = permissionMap.workbench.order

/** The styles of which clients have ordered what no plan makes yet. */
export const waitingStyles = (factoryId: number): Sql => sql`
  (select localSpuId productId, sum(num) num from orderDemand
    where factoryId = ${factoryId} and flag = 0 and localSpuId > 0 group by localSpuId)`

export const orderDemandOperations = {
  'qz-fact-erp-client-order-demand-listBySpu': {
    right: shoporder,
    run(sent, {db, who}) {
      const token = sent.text('searchToken')
      const answer = report(db, sent, {
        columns: sql`productId, code productCode, name productName, imgIds matProductImgIds, num`,
        from: sql`${waitingStyles(who.factoryId)} join style on style.id = productId`,
        where: token ? [sql`(code ${contains(token)} or name ${contains(token)})`] : [],
        order: sql`num desc, productId`,
        qty: ['num'],
      })
      for (const row of answer.rows) if (row.matProductImgIds) addPictures(row, 'matProductImgIds', who)
      return answer
    },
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
