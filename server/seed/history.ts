/*
 * Replays eight finished orders, each through the whole course of sale, plan, cloth, processes,
 * stock, delivery and payment. A run is entered completely before the next one, with its steps
 * dated by days since it began. The ids of order and plan tie the steps together, and each step
 * relies on those before it. The last run stops before payment, so that something remains owed.
 */
import type {Row} from '../store/db'
import {inThePast, now, today} from '../time'
import type {Example} from './example'

type Run = {
  style: string
  /**
   * Must name an existing client, as style must an existing style: id throws otherwise.
   */
  client: string
  /** Days ago, and how many of each colour in each size. */
  begun: number
  /**
   * Pieces for one pair of colour and size, not for the order: 20 in three colours and four sizes
   * makes 240.
   */
  each: number
  price: number
  /** One after the other. */
  processes: [process: string, to: string, price: number][]
  /** What of it is not paid yet. */
  owed?: true
}

const [knitters, sewers, house] = ['大朗毛织加工厂', '新塘车缝加工部', '本厂二车间']
const sewn = (price: number): Run['processes'] => [
  ['裁剪', house, 0.6],
  ['车缝', sewers, price],
  ['包装', house, 0.5],
]
const knitted = (price: number): Run['processes'] => [
  ['横机织片', knitters, price],
  ['套口', knitters, 3],
  ['包装', house, 0.5],
]

/**
 * Oldest first, and the owed run last: payDebts pays whatever is open up to its day, so a later
 * run could settle what this one should leave. A paid run has to begin at least 22 days ago, or
 * its last payment would lie in the future.
 */
const runs: Run[] = [
  {style: 'WY7202', client: '成都荷花池 暖衣阁', begun: 60, each: 20, price: 72, processes: sewn(7.2)},
  {style: 'MS7102', client: '杭州云裳服饰', begun: 56, each: 12, price: 158, processes: knitted(9.8)},
  {style: 'CS7302', client: '北京动批 北风男装', begun: 51, each: 10, price: 79, processes: sewn(8.8)},
  {style: 'TZ7601', client: '童趣小屋', begun: 46, each: 15, price: 58, processes: sewn(6.8)},
  {style: 'MS7104', client: '上海简木品牌管理', begun: 41, each: 14, price: 96, processes: knitted(7.5)},
  {style: 'KZ7401', client: '北京动批 北风男装', begun: 36, each: 9, price: 88, processes: sewn(9.2)},
  {style: 'WY7201', client: '成都荷花池 暖衣阁', begun: 31, each: 12, price: 76, processes: sewn(7.2)},
  {style: 'QZ7501', client: '上海简木品牌管理', begun: 26, each: 16, price: 88, processes: knitted(8.2), owed: true},
]

/** Two months of orders that were made, delivered and mostly paid. What is bought for them is used up. */
export function exampleHistory(example: Example) {
  for (const run of runs) make(example, run)
}

function make(example: Example, run: Run) {
  const {ask, save, id} = example
  const {style, client, begun, each, price, processes, owed} = run
  // Turns days since the beginning into days ago: for a run begun 60 days ago, after(14) works 46
  // days ago.
  const after = <T>(days: number, work: () => T) => inThePast(begun - days, work)
  const {product} = ask('qz-fact-erp-mat-product-getFull', {id: id('style', style)})
  // The product keeps its colours and sizes as ids joined by commas.
  const [colors, sizes] = [product.spec1Ids, product.spec2Ids].map((ids: string) => ids.split(','))
  const cells: Row[] = (colors ?? []).flatMap(spec1Id => (sizes ?? []).map(spec2Id => ({spec1Id, spec2Id, num: each})))
  const [clientId, invId] = [id('client', client), id('inventory', '成品仓')]
  const lines = cells.map(cell => ({...cell, productId: product.id}))

  const [orderId, planId] = after(0, () => [
    save('qz-fact-erp-trade-sales-order-saveFull', {
      mainBean: {clientId, orderTime: today(), plannedDeliveryDate: today(16)},
      details: lines.map(line => ({...line, price})),
    }),
    save('qz-fact-erp-produce-plan-saveFull', {
      producePlan: {productId: product.id, clientId, plannedDeliveryDate: today(14), billTime: now()},
      products: cells,
    }),
  ])
  after(1, () => {
    ask('qz-fact-erp-produce-plan-makeEffective', {id: planId})
    // The cloth goes to whoever has the first process: the knitters for knitted styles, the own
    // workshop for sewn ones.
    buyFabric(example, planId, processes[0]?.[1] ?? house)
  })
  // Three processes go out on days 3, 6 and 9 and return on 5, 8 and 11, before the goods are
  // stocked on day 14. A fifth process would go out on day 15, after that.
  processes.forEach((step, place) => {
    after(3 + 3 * place, () => sendOut(example, planId, cells, step))
    after(5 + 3 * place, () => receive(example, planId, cells, step))
  })
  after(14, () => {
    save('qz-fact-erp-trade-inv-produce-plan-saveFull', {
      mainBean: {producePlanId: planId, recorderId: id('staff', '周建军')},
      details: lines.map(line => ({...line, producePlanId: planId, invId, qualityFlag: 1})),
    })
    // Comes once the pieces are in stock, in the same step.
    ask('qz-fact-erp-produce-plan-finish', {id: planId})
  })
  after(15, () => deliver(example, orderId, clientId, invId))
  // Leaves both the client's debt and this run's suppliers unpaid.
  if (owed) return
  const acctId = id('finAccount', '基本户')
  // Asks for the order again after the delivery and pays its settlementMoney in one sum.
  after(20, () => {
    const {settlementMoney} = ask('qz-fact-erp-trade-sales-order-getFull', {id: orderId}).receivableBean
    save('qz-fact-erp-fin-client-pay-bill-save-by-salesOrder', {orderId, payMoney: settlementMoney, acctId})
  })
  after(22, () => payDebts(example, acctId))
}

/** All that the plan needs comes, and goes on to whoever begins. */
function buyFabric({ask, id}: Example, producePlanId: number, to: string) {
  const {fabrics, fabricInventory}: Row = ask('qz-fact-erp-produce-plan-getFull', {id: producePlanId, partBit: 4})
  const bySupplier = Map.groupBy(fabrics as Row[], ({fabricProviderId}) => fabricProviderId)
  // One purchase for each supplier. The dosage is divided by the conversion rate and rounded up:
  // 100 at a rate of 3.2 gives 31.25, so 32 are bought. A rate that is missing, zero or no number
  // counts as 1.
  const trades = [...bySupplier].map(([providerId, needs]) => ({
    mainBean: {providerId, srcType: 1, producePlanId, invId: fabricInventory.id, deliveryDate: today()},
    details: needs.map(({fabricId, colorId, stdDosage, purPrice, stockConversionRate}) => ({
      fabricId,
      colorId,
      num: Math.ceil(stdDosage / (Number(stockConversionRate) || 1)),
      price: purPrice,
    })),
  }))
  // A plan without fabrics makes no trades, and then nothing is asked for.
  if (trades.length)
    ask('qz-fact-erp-fabric-pur-order-batchSave', {
      jsonParam: {
        trades,
        ...{autoWarehousing: 1, autoTakenOut: 1, purInDate: today(), takenOutType: '0'},
        processingVuzavadId: id('processingFactory', to),
      },
    })
}

/**
 * Shared by the bills for sending and receiving, so that both name the same plan, process, factory
 * and price. It reads now(), so call it within after.
 */
const workOf = ({id}: Example, producePlanId: number, [process, to, price]: Run['processes'][number]) => ({
  ...{producePlanId, price, processId: id('process', process)},
  processVuzavadId: id('processingFactory', to),
  billTime: now(),
})

function sendOut(example: Example, planId: number, cells: Row[], step: Run['processes'][number]) {
  const mainBean = {...workOf(example, planId, step), deliveryDate: today(3)}
  example.save('qz-fact-erp-process-out-bill-saveFull', {mainBean, details: cells})
}

/**
 * All that was sent returns, and as good: the cells are those of sendOut, with qualityFlag 1
 * added.
 */
function receive(example: Example, planId: number, cells: Row[], step: Run['processes'][number]) {
  const details = cells.map(cell => ({...cell, qualityFlag: 1}))
  example.save('qz-fact-erp-process-receive-bill-saveFull', {mainBean: workOf(example, planId, step), details})
}

function deliver({ask, save}: Example, orderId: number, clientId: number, invId: number) {
  // Read for the ids of the order's lines, which save doesn't answer. The full number of each line
  // is delivered.
  const {details}: Row = ask('qz-fact-erp-trade-sales-order-getFull', {id: orderId})
  save('qz-fact-erp-trade-sales-deliver-saveFull', {
    mainBean: {clientId, invId, billTime: now()},
    details: details.map(({id: salesOrderDetId, num}: Row) => ({salesOrderDetId, salesOrderVer: 0, num})),
  })
}

/** Whatever suppliers and factories have sent a bill for by then. */
function payDebts({ask, save}: Example, acctId: number) {
  // Not limited to the run at hand: bills left open by earlier runs are paid as well. Those with
  // nothing left to pay drop out.
  const open: Row[] = ask('qz-fact-erp-fin-provider-payable-invoice', {
    ...{flag: 1, pageSize: 0, billTimeLte: today()},
  }).rows.filter(({restMoney}: Row) => restMoney > 0)
  // One payment for each trader, with a detail for each bill: two bills with 300 and 200 left make
  // one payment of two details, and both are settled in full.
  for (const [traderId, bills] of Map.groupBy(open, bill => bill.traderId))
    save('qz-fact-erp-fin-provider-pay-bill-saveFull', {
      mainBean: {traderId, acctId, billTime: now()},
      details: bills.map(({id, ver, restMoney}) => ({relBillId: id, relBillVer: ver, payMoney: restMoney})),
    })
}
