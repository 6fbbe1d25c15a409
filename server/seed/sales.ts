/*
 * Enters sales orders and, depending on the optional fields of each entry, a delivery and a
 * payment against them. The order is saved first because both later steps need its id, and the
 * delivery also needs the ids of its lines. Clients, styles, the warehouse and the account must
 * exist already.
 */
import type {Row} from '../store/db'
import {now, today} from '../time'
import type {Example} from './example'
import {garment} from './stock'

type Sale = {
  client: string
  style: string
  price: number
  daysAgo: number
  /** Days from today. */
  due: number
  /** Of each size, by colour. */
  nums: Record<string, number[]>
  /** Which part has left already, and what was paid. */
  delivered?: number
  /**
   * A sum of money, not a share like delivered. For CS7302 it covers the whole order: 24 pieces at
   * 79 make 1896.
   */
  paid?: number
  /** It left at once. */
  atOnce?: true
}

const sales: Sale[] = [
  {
    client: '上海简木品牌管理',
    style: 'QZ7501',
    price: 88,
    daysAgo: 10,
    due: -6,
    nums: {黑色: [20, 40, 40, 20], 深花灰: [20, 30, 30, 10]},
    delivered: 1,
    paid: 12000,
  },
  {
    client: '杭州云裳服饰',
    style: 'MS7103',
    price: 96,
    daysAgo: 5,
    due: 2,
    nums: {黑色: [40, 60, 60, 30], 酒红: [20, 30, 30, 15]},
    delivered: 0.5,
  },
  {client: '成都荷花池 暖衣阁', style: 'WJ7701', price: 45, daysAgo: 2, due: 4, nums: {焦糖: [60], 藏青: [40]}},
  {
    client: '北京动批 北风男装',
    style: 'CS7302',
    price: 79,
    daysAgo: 1,
    due: -1,
    nums: {军绿: [0, 4, 8, 8, 4]},
    atOnce: true,
    paid: 1896,
  },
]

/** What clients have ordered, got and paid. */
export function exampleSales(example: Example) {
  const {ask, save, id} = example
  const [invId, acctId] = [id('inventory', '成品仓'), id('finAccount', '基本户')]
  for (const {client, style, price, daysAgo, due, nums, delivered, paid, atOnce} of sales) {
    const clientId = id('client', client)
    // Colours become one flat list of lines; a size with quantity 0 gets none, so 军绿 with [0, 4,
    // 8, 8, 4] gives four lines.
    const lines = Object.entries(nums).flatMap(([color, quantities]) => garment(example, style, color, quantities))
    const orderId = save('qz-fact-erp-trade-sales-order-saveFull', {
      mainBean: {clientId, orderTime: today(-daysAgo), plannedDeliveryDate: today(due)},
      details: lines.map(line => ({...line, price})),
      ...(atOnce && {autoDeliver: '1', deliverInvId: invId}),
    })
    const {details}: Row = ask('qz-fact-erp-trade-sales-order-getFull', {id: orderId})
    // Goods leave one day after the order, hence 1 - daysAgo. The share applies line by line and
    // is rounded: half of 15 is 7.5 and becomes 8. An entry with atOnce has no delivered, so it
    // isn't delivered a second time here.
    if (delivered)
      save('qz-fact-erp-trade-sales-deliver-saveFull', {
        mainBean: {clientId, invId, billTime: now(1 - daysAgo)},
        details: details.map(({id: salesOrderDetId, num}: Row) => ({
          salesOrderDetId,
          salesOrderVer: 0,
          num: Math.round(num * delivered),
        })),
      })
    if (paid) save('qz-fact-erp-fin-client-pay-bill-save-by-salesOrder', {orderId, payMoney: paid, acctId})
  }
}
