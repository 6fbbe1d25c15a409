/*
 * Plays one large order from sale to partial delivery, seen from today as still under way. The
 * order and its plan come first, then cloth, cutting and four processes, then stock, a delivery
 * and a repair. The steps share the plan's id and the same lines of colour and size, and take
 * shrinking shares of their numbers. Calls must keep the order of their dates, since later bills
 * build on earlier ones.
 */
import type {Row} from '../store/db'
import {inThePast, now, today} from '../time'
import type {Example} from './example'
import {garment} from './stock'

const style = '24AW-WY7201-A1'
const client = '北京动批 北风男装'
const [printers, sewers, house] = ['鸿运印花厂', '新塘车缝加工部', '本厂二车间']

/**
 * Together 440 pieces. Keep the numbers to multiples of ten, for cut divides them into bundles of
 * ten.
 */
const nums: Record<string, number[]> = {
  军绿拼白: [30, 50, 50, 30],
  军绿拼黑: [30, 50, 50, 30],
  深咖啡色拼驼色: [20, 40, 40, 20],
}

/**
 * Set as the style's own process prices, apart from those that the factories get below: 车缝 is 7.2
 * here and 12.35 there.
 */
const wages = {裁剪: 0.5, 车缝: 7.2, 整烫: 0.6, 包装: 0.4}

/** With names as long as those of real orders from abroad: screens have to show them whole. */
export function exportOrder(example: Example) {
  const {ask, save, id} = example
  const lines = Object.entries(nums).flatMap(([color, quantities]) => garment(example, style, color, quantities))
  // Rounds line by line, so small shares are uneven: 0.02 of 30 gives 1, but of 20 gives 0, and
  // that line stays in with num 0.
  const shareOf = (share: number, more: Row = {}): Row[] =>
    lines.map(({spec1Id, spec2Id, num}) => ({...more, spec1Id, spec2Id, num: Math.round(num * share)}))
  const [productId, clientId, invId] = [id('style', style), id('client', client), id('inventory', '成品仓')]

  const [orderId, producePlanId] = inThePast(21, () => {
    const orderId = save('qz-fact-erp-trade-sales-order-saveFull', {
      mainBean: {clientId, orderTime: today(), plannedDeliveryDate: today(51)},
      details: lines.map(line => ({...line, price: 88.75})),
    })
    const planId = save('qz-fact-erp-produce-plan-saveFull', {
      producePlan: {productId, clientId, plannedDeliveryDate: today(46), billTime: now()},
      products: shareOf(1),
    })
    ask('qz-fact-erp-produce-plan-makeEffective', {id: planId})
    return [orderId, planId]
  })
  const details = Object.entries(wages).map(([process, price]) => ({processId: id('process', process), price}))
  ask('qz-fact-erp-fin-mat-process-price-set', {jsonParam: {matProductId: productId, details}})
  inThePast(18, () => buyCloth(example, producePlanId))
  inThePast(16, () => cut(example, producePlanId, lines))

  // Called inside inThePast, so that billTime is taken on the day of the bill and not when the
  // seeding runs.
  const stepOf = (process: string, to: string, price: number) => ({
    ...{producePlanId, price, processId: id('process', process), billTime: now()},
    processVuzavadId: id('processingFactory', to),
  })
  /** Which part of all pieces went out and came back good, how many days ago; some come back flawed. */
  const steps = [
    {process: '印花', to: printers, price: 2.85, sent: [0.9, 12], back: [0.8, 9], flawed: 0.02},
    {process: '车缝', to: sewers, price: 12.35, sent: [0.7, 8], back: [0.5, 5], flawed: 0.02},
    {process: '整烫', to: house, price: 0.9, sent: [0.42, 4], back: [0.4, 3], flawed: 0.02},
    {process: '包装', to: house, price: 0.5, sent: [0.4, 3], back: [0.4, 2], flawed: 0},
  ] as const
  // What comes back never exceeds what went out. For 整烫 a line of 30 sends 13 (12.6 rounded) and
  // returns 12 good and 1 flawed; a line of 20 sends 8 and returns 8 and 0. 包装 goes out on the day
  // 整烫 comes back, so the sequence of the list matters too.
  for (const {process, to, price, sent, back, flawed} of steps) {
    inThePast(sent[1], () =>
      save('qz-fact-erp-process-out-bill-saveFull', {
        mainBean: {...stepOf(process, to, price), deliveryDate: today(20)},
        details: shareOf(sent[0]),
      }),
    )
    inThePast(back[1], () =>
      save('qz-fact-erp-process-receive-bill-saveFull', {
        mainBean: stepOf(process, to, price),
        details: [...shareOf(back[0], {qualityFlag: 1}), ...shareOf(flawed, {qualityFlag: 2})],
      }),
    )
  }
  // The same shares as came back from 整烫, good and flawed apart: of a line of 30, 12 and 1 enter
  // the stock.
  inThePast(2, () =>
    save('qz-fact-erp-trade-inv-produce-plan-saveFull', {
      mainBean: {producePlanId, recorderId: id('staff', '周建军')},
      details: [...shareOf(0.4, {invId, qualityFlag: 1}), ...shareOf(0.02, {invId, qualityFlag: 2})],
    }),
  )
  inThePast(1, () => {
    // save answers just the id of the order, while a delivery refers to its lines, so they are
    // read back. Of 30 ordered, 9 leave, fewer than the 12 good ones in stock.
    const {details: ordered}: Row = ask('qz-fact-erp-trade-sales-order-getFull', {id: orderId})
    save('qz-fact-erp-trade-sales-deliver-saveFull', {
      mainBean: {clientId, invId, billTime: now()},
      details: ordered.map(({id: salesOrderDetId, num}: Row) => ({
        salesOrderDetId,
        salesOrderVer: 0,
        num: Math.round(num * 0.3),
      })),
    })
    save('qz-fact-erp-defectiveRepairBill-saveFull', {
      mainBean: {repairerId: id('processingFactory', sewers), invId, billTime: now()},
      details: shareOf(0.02, {matProductId: productId}),
    })
  })
}

/** Bought for it, and straight to whoever cuts it. */
function buyCloth({ask, id}: Example, producePlanId: number) {
  const plan = ask('qz-fact-erp-produce-plan-getFull', {id: producePlanId, partBit: 14})
  const needs: Row[] = plan.fabrics
  // One purchase for each supplier, with the needed amount rounded up: 41.2 becomes 42.
  const trades = [...Map.groupBy(needs, need => need.fabricProviderId)].map(([providerId, lines]) => ({
    mainBean: {providerId, invId: plan.fabricInventory.id, srcType: 1, producePlanId},
    details: lines.map(({fabricId, colorId, stdDosage, purPrice: price}) => ({
      ...{fabricId, colorId, price, num: Math.ceil(stdDosage)},
    })),
  }))
  ask('qz-fact-erp-fabric-pur-order-batchSave', {
    jsonParam: {trades, autoTakenOut: 1, purInDate: today(), processingVuzavadId: id('processingFactory', house)},
  })
}

/** In bundles of ten: of some the cutter has been paid. */
function cut({ask, save, id}: Example, relBillId: number, lines: Row[]) {
  // A line of 50 asks for five packages of 10.
  const recordId = save('qz-fact-erp-produce-cropping-record-saveFull', {
    mainBean: {relBillId, billTime: now()},
    preDetails: lines.map(({spec1Id, spec2Id, num}) => ({spec1Id, spec2Id, num: 10, packageCount: num / 10})),
  })
  const bundles: Row[] = ask('qz-fact-erp-produce-cropping-record-getFull', {id: recordId}).details
  // The first 24 bundles are taken and then returned without defects; those after them stay
  // unclaimed. The return names the same packages, so it has to follow the taking.
  const handed = bundles.slice(0, 24)
  ask('qz-fact-erp-produce-plan-takenAwayPackage', {
    jsonParam: {
      packageIds: handed.map(({id}) => id),
      workerId: id('staff', '王大勇'),
      processId: id('process', '裁剪'),
    },
  })
  ask('qz-fact-erp-produce-plan-returnPackage', {
    jsonParam: handed.map(({id: packageId, num}) => ({packageId, qualityNum: num, defectNum: 0})),
  })
}
