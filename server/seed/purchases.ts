/*
 * Enters two tables of purchases through the same calls for fabrics and for accessories. Purchases
 * made outright become a bill at once; orders are saved first and, where something has arrived,
 * read back so that a receiving bill can point to them. Suppliers, warehouses, the buyer and the
 * materials are looked up by name, so they must have been seeded before. Dates are counted in days
 * from today, which keeps the examples recent whenever the seed runs.
 */
import {DictCodes} from '@/core/enums'
import type {Row} from '../store/db'
import {today} from '../time'
import type {Example} from './example'

/** A fabric's colour number, or an accessory's measure and colour. */
type FabricLine = [fabric: string, color: string, num: number, price: number]
type AccessoryLine = [accessory: string, spec: string, color: string, num: number, price: number]

type Purchase = {
  supplier: string
  warehouse: string
  daysAgo: number
  remark?: string
  fabrics?: FabricLine[]
  accessories?: AccessoryLine[]
}
/** In how many days it is due, and what has come of each line so many days ago. */
type Order = Purchase & {due: number; received?: {daysAgo: number; nums: number[]}}

const [yarns, cloths] = ['张家港润丰毛纺', '绍兴柯桥锦绣纺织']

const purchases: Purchase[] = [
  {
    supplier: yarns,
    warehouse: '纱线仓',
    daysAgo: 16,
    fabrics: [
      ['26支美丽诺羊毛纱', 'W20雾蓝', 86.5, 138],
      ['26支美丽诺羊毛纱', 'W05燕麦', 120, 138],
      ['26支美丽诺羊毛纱', 'W31炭灰', 64.2, 142],
    ],
  },
  {
    supplier: '温州恒丰辅料',
    warehouse: '辅料仓',
    daysAgo: 15,
    accessories: [
      ['织唛主标', '20×60mm', '黑色', 3000, 0.15],
      ['吊牌含挂绳', '45×90mm', '配色', 2500, 0.35],
      ['自粘包装袋', '30×40cm', '本白', 2500, 0.28],
      ['树脂四眼扣', '12mm', '本白', 9000, 0.08],
      ['树脂四眼扣', '18mm', '配色', 1200, 0.14],
    ],
  },
  {
    supplier: cloths,
    warehouse: '面料仓',
    daysAgo: 9,
    fabrics: [
      ['32支精梳棉毛圈布', '142#军绿', 460, 23.5],
      ['32支精梳棉毛圈布', '103#黑', 380, 23.5],
      ['32支精梳棉罗纹', '142#军绿', 52, 28],
    ],
  },
  {supplier: cloths, warehouse: '面料仓', daysAgo: 2, fabrics: [['32支精梳棉毛圈布', '126#花灰', 295.5, 23.8]]},
  {
    supplier: cloths,
    warehouse: '面料仓',
    daysAgo: 1,
    remark: '有色差，退回',
    fabrics: [['32支精梳棉毛圈布', '126#花灰', -18, 23.8]],
  },
]

/**
 * A negative due is a delivery date already past: -12 on an order of 20 days ago means it was due
 * 8 days after ordering. The numbers in received.nums belong to the lines by position, so both
 * lists must keep the same order and length.
 */
const orders: Order[] = [
  {
    supplier: yarns,
    warehouse: '纱线仓',
    daysAgo: 20,
    due: -12,
    fabrics: [
      ['28支包芯纱', 'W33黑', 96, 46],
      ['28支包芯纱', 'W28酒红', 52, 46],
    ],
    received: {daysAgo: 13, nums: [96, 52]},
  },
  {
    supplier: cloths,
    warehouse: '面料仓',
    daysAgo: 10,
    due: 3,
    remark: '余数随下一车',
    fabrics: [
      ['40支牛津纺', 'N01白', 620, 16.8],
      ['40支牛津纺', 'N07雾蓝', 410, 16.8],
    ],
    received: {daysAgo: 3, nums: [620, 150]},
  },
  {
    supplier: cloths,
    warehouse: '面料仓',
    daysAgo: 1,
    due: 9,
    fabrics: [
      ['21支弹力斜纹布', 'N12藏青', 430, 19.5],
      ['21支弹力斜纹布', 'N15黑', 430, 19.5],
    ],
  },
  {
    supplier: '义乌诚达拉链',
    warehouse: '辅料仓',
    daysAgo: 8,
    due: -2,
    accessories: [
      ['3号隐形拉链', '3号 20cm', '黑色', 650, 0.9],
      ['5号尼龙拉链', '5号 60cm', '黑色', 400, 2.6],
    ],
  },
]

/** What was bought of fabrics and accessories, what was ordered, and what has come of that. */
export function examplePurchases(example: Example) {
  const {ask, save, id} = example
  // The sign of daysAgo is turned here, so the tables hold positive numbers for the past. The
  // receipt of an order calls this again with its own daysAgo to get a later purTime.
  const headerOf = ({supplier, warehouse, daysAgo, remark}: Purchase) => ({
    providerId: id('provider', supplier),
    invId: id('inventory', warehouse),
    buyerId: id('staff', '周建军'),
    purTime: today(-daysAgo),
    remark,
  })
  for (const purchase of purchases) {
    // A bill line carries its quantity twice, as num and as originalNum. Order lines go without
    // the second.
    const details = linesOf(purchase, example).map(line => ({...line, originalNum: line.num}))
    save(`qz-fact-erp-${kindOf(purchase)}-pur-bill-saveBill`, {mainBean: headerOf(purchase), details})
  }
  for (const order of orders) {
    const header = {...headerOf(order), deliveryDate: today(order.due)}
    const kind = kindOf(order)
    const lines = linesOf(order, example)
    const orderId = save(`qz-fact-erp-${kind}-pur-order-saveBill`, {mainBean: header, details: lines})
    // An order without received stays as it was placed, with no bill against it.
    if (!order.received) continue
    const {daysAgo, nums} = order.received
    // The receipt needs the order's ver and the ids of its saved lines, which the save doesn't
    // return. Lines are then matched by index, so details must come back in the order they were
    // sent. The second order shows a part delivery: 620 of 620 and 150 of 410.
    const {mainBean, details}: Row = ask(`qz-fact-erp-${kind}-pur-order-getFull`, {id: orderId})
    save(`qz-fact-erp-${kind}-pur-bill-saveBill`, {
      mainBean: {...headerOf({...order, daysAgo}), relBillId: orderId, relBillVer: mainBean.ver},
      details: lines.map((line, i) => ({...line, relBillDetId: details[i].id, num: nums[i], originalNum: nums[i]})),
    })
  }
}

/**
 * The presence of fabrics alone decides which endpoints are used, so an entry should hold one kind
 * of material. An empty fabrics list would still count as fabric.
 */
const kindOf = ({fabrics}: Purchase) => (fabrics ? 'fabric' : 'accessories')

/**
 * Either list may be absent and then adds no lines. A fabric's colour is looked up with id in the
 * dictionary, while an accessory's measure and colour go through entry with their own dictionary
 * codes.
 */
const linesOf = ({fabrics = [], accessories = []}: Purchase, {id, entry}: Example): Row[] => [
  ...fabrics.map(([fabric, color, num, price]) => ({
    fabricId: id('fabric', fabric),
    colorId: id('dict', color),
    num,
    price,
  })),
  ...accessories.map(([accessory, spec, color, num, price]) => ({
    accessoriesId: id('accessories', accessory),
    spec1Id: entry(DictCodes.AccessoriesSpec, spec),
    spec2Id: entry(DictCodes.AccessoriesColor, color),
    num,
    price,
  })),
]
