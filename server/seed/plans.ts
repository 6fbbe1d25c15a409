/*
 * Enters the production plans of the example and then the orders from clients' shops. A plan is
 * saved with one line for each colour and size, and its state decides how far it goes: a new one
 * stays as saved, a void one is deleted, and the others are made effective, may deliver goods into
 * stock and may be finished. Styles, clients, staff and warehouses are looked up by name or code
 * and must exist. Later parts work on the plans left in production.
 */
import {DictCodes} from '@/core/enums'
import {now, today} from '../time'
import type {Example} from './example'

type ExamplePlan = {
  style: string
  client: string
  /** Days from today. */
  made: number
  /**
   * Counted from today like made, so a negative number is a date already past.
   */
  due: number
  urgency?: 1 | 2 | 3
  remark?: string
  /** Of each size, by colour. */
  nums: Record<string, number[]>
  /** What of it has come into stock. */
  delivered?: number
  /**
   * Without a state the plan is made effective and stays in production.
   */
  state?: 'new' | 'finished' | 'void'
}

/**
 * The numbers in nums follow the order of the style's sizes, and a 0 keeps the place of a size
 * that isn't made. Leaving the 0 out would shift all later numbers to the wrong size.
 */
const plans: ExamplePlan[] = [
  {
    style: 'QZ7501',
    client: '上海简木品牌管理',
    made: -46,
    due: -12,
    nums: {深花灰: [40, 60, 60, 30], 黑色: [40, 80, 80, 40]},
    delivered: 1,
    state: 'finished',
  },
  {
    style: 'WY7202',
    client: '成都荷花池 暖衣阁',
    made: -30,
    due: 4,
    nums: {藏青: [50, 50, 50, 50]},
    state: 'void',
    remark: '客户取消',
  },
  {
    style: 'MS7103',
    client: '杭州云裳服饰',
    made: -26,
    due: -3,
    urgency: 3,
    nums: {黑色: [80, 120, 120, 60], 酒红: [40, 60, 60, 30]},
    delivered: 0.6,
    remark: '尾数请尽快，客户在催',
  },
  {
    style: 'CS7301',
    client: '北京动批 北风男装',
    made: -18,
    due: 16,
    nums: {本白: [0, 60, 90, 90, 60, 30], 雾霾蓝: [0, 40, 60, 60, 40, 20]},
  },
  {
    style: 'TZ7601',
    client: '童趣小屋',
    made: -14,
    due: 9,
    nums: {姜黄: [60, 80, 80, 60, 40], 雾霾蓝: [60, 80, 80, 60, 40]},
    remark: '抽绳改为隐藏式',
  },
  {
    style: 'WJ7701',
    client: '上海简木品牌管理',
    made: -12,
    due: 0,
    urgency: 2,
    nums: {米杏: [200], 焦糖: [150], 藏青: [150]},
    delivered: 0.5,
  },
  {
    style: 'MS7101',
    client: '杭州云裳服饰',
    made: -6,
    due: 18,
    urgency: 2,
    nums: {雾霾蓝: [60, 100, 100, 60], 米杏: [60, 100, 100, 60], 深花灰: [30, 50, 50, 30]},
  },
  {
    style: 'KZ7401',
    client: '北京动批 北风男装',
    made: -2,
    due: 26,
    nums: {藏青: [20, 60, 80, 80, 40, 20], 黑色: [20, 60, 80, 80, 40, 20]},
    state: 'new',
  },
  {
    style: 'WY7201',
    client: '成都荷花池 暖衣阁',
    made: -1,
    due: 12,
    nums: {军绿: [30, 60, 80, 60, 30, 0], 黑色: [30, 60, 80, 60, 30, 0]},
    remark: '胸前印花按确认样',
  },
]

export function examplePlans(example: Example) {
  const {ask, save, id, entry} = example
  for (const {style, client, made, due, urgency = 1, remark, nums, delivered, state} of plans) {
    const {product} = ask('qz-fact-erp-mat-product-getFull', {id: id('style', style)})
    // The order of these ids is what the positions in nums refer to.
    const sizes: string[] = product.spec2Ids.split(',')
    // Zeros are dropped only after their position has been used. For CS7301 the first colour has
    // 0, 60, 90, 90, 60, 30, which gives five lines, and the 60 still gets the second size.
    // Filtering beforehand would give it the first.
    const products = Object.entries(nums).flatMap(([color, quantities]) =>
      quantities.flatMap((num, i) => (num ? {spec1Id: entry(DictCodes.Color, color), spec2Id: sizes[i], num} : [])),
    )
    const planId = save('qz-fact-erp-produce-plan-saveFull', {
      producePlan: {
        productId: product.id,
        clientId: id('client', client),
        plannedDeliveryDate: today(due),
        billTime: now(made),
        urgencyFlag: urgency,
        remark,
      },
      products,
    })
    if (state === 'void') ask('qz-fact-erp-produce-plan-delete', {id: planId})
    // Neither kind may go further: everything below applies to effective plans only.
    if (state === 'new' || state === 'void') continue
    ask('qz-fact-erp-produce-plan-makeEffective', {id: planId})
    // The operation above is given no date, so the effective time is set directly in the books to
    // the day the plan was made.
    example.books.change('producePlan', planId, {effectiveTime: now(made)})
    // The share is applied to each line and rounded. For WJ7701, 0.5 of 200, 150 and 150 brings
    // 100, 75 and 75 into stock. Colour and size are carried over from the plan's line.
    if (delivered)
      save('qz-fact-erp-trade-inv-produce-plan-saveFull', {
        mainBean: {producePlanId: planId, recorderId: id('staff', '周建军')},
        details: products.map(line => ({
          ...line,
          num: Math.round(line.num * delivered),
          producePlanId: planId,
          productId: product.id,
          invId: id('inventory', '成品仓'),
          qualityFlag: 1,
        })),
      })
    // Finishing comes last, after the goods are in stock.
    if (state === 'finished') ask('qz-fact-erp-produce-plan-finish', {id: planId})
  }
  clientOrders(example)
}

/**
 * Here too the numbers follow the order of the style's sizes.
 */
const orders: [style: string, client: string, color: string, nums: number[]][] = [
  ['MS7102', '杭州云裳服饰', '焦糖', [20, 30, 30, 20]],
  ['MS7102', '上海简木品牌管理', '黑色', [15, 25, 25, 10]],
  ['MS7104', '上海简木品牌管理', '姜黄', [10, 20, 20, 10]],
]

/** What a shop calls by its own names, and nobody here has matched with a style yet. */
const unknown = {
  client: '童趣小屋',
  partnerSpuCode: 'TQ-2088',
  partnerSpuName: '奶油色卫衣',
  sizes: {110: 12, 120: 18, 130: 10},
}

/** As they come from the clients' shops: no screen of the factory enters them. */
function clientOrders({ask, id, entry, books}: Example) {
  for (const [style, client, color, nums] of orders) {
    // With wrapper the answer also has the captions in qzCaption, which are needed because a
    // shop's order names sizes in words.
    const {product} = ask('qz-fact-erp-mat-product-getFull', {id: id('style', style), wrapper: true})
    // Ids and captions are parallel lists: the same position means the same size in both.
    const [sizeIds, sizes]: string[][] = [product.spec2Ids.split(','), product.qzCaption.spec2Ids.split(',')]
    nums.forEach((num, i) => {
      // Each size becomes a record of its own. It holds the shop's names beside the ids of the
      // factory's own style, colour and size, and so counts as matched.
      books.save('orderDemand', {
        mainBean: {
          clientId: id('client', client),
          num,
          partnerOrderDate: today(-3),
          partnerSpuCode: style,
          partnerSpuName: product.name,
          partnerSpec1Name: color,
          partnerSpec2Name: sizes?.[i],
          localSpuId: product.id,
          localSpec1Id: entry(DictCodes.Color, color),
          localSpec2Id: sizeIds?.[i],
        },
      })
    })
  }
  // What remains in goods is the shop's code and name for the style. No local ids are set, which
  // leaves these orders unmatched.
  const {client, sizes, ...goods} = unknown
  // The size keys are whole numbers, so they come as text in rising order however they are
  // written: 110, 120, 130.
  for (const [partnerSpec2Name, num] of Object.entries(sizes))
    books.save('orderDemand', {
      mainBean: {
        ...goods,
        clientId: id('client', client),
        partnerSpec1Name: '奶油',
        partnerSpec2Name,
        num,
        partnerOrderDate: today(-1),
      },
    })
}
