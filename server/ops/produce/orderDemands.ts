import {permissionMap} from '@/core/permissionMap'
import type {Operations} from '../../request/operation'
import type {Books} from '../../store/books'
import {namesOf, pictured, telling} from '../../store/captions'
import {type Row, type Sql, sql} from '../../store/db'
import {fromInt, sum} from '../../store/num'
import {Refusal} from '../../store/refusal'
import {pictures, qty, report} from '../../store/report'
import type {Sent} from '../../store/sent'
import {list} from '../common'

const {shoporder} = permissionMap.workbench.order

/** The styles of which clients have ordered what no plan makes yet. */
export const waitingStyles = (factoryId: number): Sql => sql`
  (select localSpuId productId, sum(num) num from orderDemand
    where factoryId = ${factoryId} and flag = 0 and localSpuId > 0 group by localSpuId)`

/** Orders for a style of the client's own that nobody has matched with one of the factory's: how many styles these are. */
export const unmatchedStyles = ({db, who}: Books): number =>
  db.get(sql`select count(distinct clientId || ' ' || ifnull(partnerSpuCode, id)) n from orderDemand
    where factoryId = ${who.factoryId} and flag = 0 and localSpuId is null`)?.n

/** Whether the factory knows which of its styles is meant, and that style's picture. */
function addStyles<R extends Row>(demands: R[], books: Books) {
  const styles = books.referred('style', demands, 'localSpuId')
  return telling(demands, demand => {
    const style = styles.get(demand.localSpuId)
    return {
      spuLinkFlag: style ? 1 : 0,
      localSpuId: style?.id ?? 0,
      ...pictured(demand, 'matProductImgIds', style?.imgIds, books.who),
    }
  })
}

/** What waits of one style, by client. */
function clientsOf(sent: Sent, books: Books) {
  const {id} = books.find('style', sent.id('productId'))
  const byClient = Map.groupBy(books.where('orderDemand', {localSpuId: id, flag: 0}), demand => demand.clientId)
  const names = namesOf(books.db, 'client', byClient.keys())
  const rows = [...byClient].map(([clientId, demands]) => ({
    clientId,
    num: fromInt(sum(demands.map(demand => demand.num)), 4),
    products: demands.map(({id, localSpec1Id, localSpec2Id, num}) => ({
      spec1Id: localSpec1Id ?? 0,
      spec2Id: localSpec2Id ?? 0,
      num: fromInt(num, 4),
      orderDemandId: id,
    })),
    qzCaption: {clientId: names.get(clientId)},
  }))
  return {rows, total: rows.length}
}

/**
 * Says which goods a client means by his own; what else he waits for under the same names is that, too. What was linked
 * wrongly is linked anew by who has seen it: `seen` is the style, colour and size that his phone showed.
 */
function link(sent: Sent, books: Books) {
  const {id, flag, clientId, ...theirs} = books.find('orderDemand', sent.id('orderDemandId'))
  if (flag) throw new Refusal('订单已经下过生产计划，不能再关联', 'stale')
  const [localSpuId, localSpec1Id, localSpec2Id] = ['localSpuId', 'localSpec1Id', 'localSpec2Id'].map(key =>
    sent.id(key),
  )
  if (!localSpuId || !localSpec1Id || !localSpec2Id) throw new Refusal('请选择要关联的颜色尺码!')
  const isAsBefore =
    theirs.localSpuId === localSpuId && theirs.localSpec1Id === localSpec1Id && theirs.localSpec2Id === localSpec2Id
  const before = [theirs.localSpuId, theirs.localSpec1Id, theirs.localSpec2Id]
  if (theirs.localSpuId && !isAsBefore && sent.text('seen') !== before.join('_')) {
    const {label} = books.find('style', theirs.localSpuId)
    const names = namesOf(books.db, 'dict', [theirs.localSpec1Id ?? 0, theirs.localSpec2Id ?? 0])
    throw new Refusal(`刚刚已关联为 ${[label, ...names.values()].join(' ')}，请刷新后再试`, 'stale')
  }
  const {partnerSpuCode, partnerSpec1Name, partnerSpec2Name} = theirs
  const [wasSpuId, wasSpec1Id, wasSpec2Id] = before
  const alike = {
    ...{clientId, flag: 0, partnerSpuCode, partnerSpec1Name, partnerSpec2Name},
    ...{localSpuId: wasSpuId, localSpec1Id: wasSpec1Id, localSpec2Id: wasSpec2Id},
  }
  const others = partnerSpuCode ? books.where('orderDemand', alike).map(demand => demand.id) : []
  for (const demand of new Set([id, ...others])) {
    const mainBean = {id: demand, localSpuId, localSpec1Id, localSpec2Id}
    books.save('orderDemand', {mainBean}, {keepsAll: true})
  }
}

export const orderDemandOperations = {
  'qz-fact-erp-client-order-demand-list': list('orderDemand', {
    right: shoporder,
    also: ['spuLinkFlag'],
    open: sql`flag = 0`,
    where: sent =>
      sent.has('spuLinkFlag') ? [sent.is('spuLinkFlag') ? sql`localSpuId > 0` : sql`localSpuId is null`] : [],
    more: addStyles,
  }),
  'qz-fact-erp-client-order-demand-findProductList': {right: shoporder, run: clientsOf},
  'qz-fact-erp-client-sku-link-doSkuLinkByOrderDemand': {right: shoporder, run: link},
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
  'qz-fact-erp-client-order-demand-noLinkSpuCount': {
    right: shoporder,
    run: (_sent, books) => ({val: unmatchedStyles(books)}),
  },
} satisfies Operations
