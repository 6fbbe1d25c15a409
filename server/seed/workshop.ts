/*
 * Plays through work on plans that are already in production: cutting into bundles, handing these
 * to workers, printing by an outside house, work at home and the mending of flawed pieces. The
 * plan of a style is found first, and its cells, pairs of colour and size with a number, supply
 * the quantities for what follows. Bundles pass through the program's own calls, and their times
 * are then corrected in the books. Piece prices are set before any of this, and the plans, staff,
 * processing houses and processes must exist.
 */
import type {Row} from '../store/db'
import {now, today} from '../time'
import type {Example} from './example'

/** For one good piece of each process. */
const prices: Record<string, Record<string, number>> = {
  CS7301: {裁剪: 0.6, 车缝: 8.5, 锁眼钉扣: 0.8, 整烫: 0.9, 包装: 0.4},
  TZ7601: {裁剪: 0.5, 车缝: 6.8, 整烫: 0.6, 包装: 0.4},
  WY7201: {裁剪: 0.5, 车缝: 7.2, 整烫: 0.6, 包装: 0.4},
}

/**
 * A process missing here leaves work with no name to look up, so each one handed to passOn needs
 * an entry.
 */
const workers: Record<string, string[]> = {
  裁剪: ['王大勇'],
  车缝: ['黄秀英', '李桂兰', '孙丽娟'],
  锁眼钉扣: ['李桂兰'],
  整烫: ['张小凤', '杨国强'],
  包装: ['孙丽娟', '张小凤'],
}

const [printers, embroiderers, sewers] = ['鸿运印花厂', '巧手绣花厂', '新塘车缝加工部']

/** A plan in production, with its cells. */
function planOf({ask}: Example, style: string): {id: number; products: Row[]} {
  // Throws if no plan is found for the style.
  const [{id}] = ask('qz-fact-erp-produce-plan-findBill', {searchToken: style, flags: '1'}).rows
  return {id, products: ask('qz-fact-erp-produce-plan-getFull', {id, partBit: 2}).products}
}

/**
 * Rounds cell by cell, so the total may differ a little from the exact share. A half goes up: an
 * eighth of 20 is 2.5 and becomes 3.
 */
const shareOf = (cells: Row[], share: number) =>
  cells.map(({spec1Id, spec2Id, num}) => ({spec1Id, spec2Id, num: Math.round(num * share)}))

/** In bundles of 20, the last of each cell with what is left. */
function cut({ask, save}: Example, style: string, daysAgo: number, share: number): Row[] {
  const {id: relBillId, products} = planOf({ask} as Example, style)
  // A cell of 45 gives two bundles of 20 and one of 5; a cell of 40 has no rest and gives two of
  // 20.
  const preDetails = shareOf(products, share).flatMap(({num, ...cell}) => [
    {...cell, num: 20, packageCount: Math.floor(num / 20)},
    ...(num % 20 ? [{...cell, num: num % 20, packageCount: 1}] : []),
  ])
  // A cell below 20, say 12, has packageCount 0 in its first line. That line is dropped and the
  // bundle of 12 remains.
  const lines = preDetails.filter(line => line.packageCount)
  const mainBean = {relBillId, billTime: now(-daysAgo)}
  const id = save('qz-fact-erp-produce-cropping-record-saveFull', {mainBean, preDetails: lines})
  // Read back because the bundles get their ids in the save, and work needs those.
  return ask('qz-fact-erp-produce-cropping-record-getFull', {id}).details
}

/** A worker takes a bundle, and mostly hands it in again that day. Operations know only the present. */
function work({ask, id, books}: Example, bundle: Row, process: string, daysAgo: number, isBack = true) {
  const {id: packageId, num} = bundle
  const names = workers[process] ?? []
  // The id spreads bundles over the workers without chance: with three names for 车缝, bundle 7 goes
  // to index 1, 李桂兰.
  const workerId = id('staff', names[packageId % names.length] ?? '')
  // A past day gets fixed hours, from 08:20 to 16:45; day 0 uses the present moment for both.
  const [takenTime, handInTime] = daysAgo
    ? ['08:20:00', '16:45:00'].map(time => `${today(-daysAgo)} ${time}`)
    : [now(), now()]
  // Sets the time of the newest row, found by bundle in the log and by worker among the wage
  // lines. It has to run right after the call that wrote the row, before the same worker or bundle
  // gets another.
  const latest = (table: 'bundleLog' | 'wageLine', at = '') => {
    const last = books.where(table, table === 'bundleLog' ? {bundleId: packageId} : {workerId}).at(-1)
    books.change(table, last?.id ?? 0, {at})
  }
  ask('qz-fact-erp-produce-plan-takenAwayPackage', {
    jsonParam: {packageIds: [packageId], workerId, processId: id('process', process)},
  })
  latest('bundleLog', takenTime)
  books.change('bundle', packageId, {takenTime})
  // Left here, the bundle stays in the worker's hands: taken, not returned, and with no wage line
  // to correct.
  if (!isBack) return
  // Bundles whose id divides by 9 have one bad piece, so 20 come back as 19 good and 1 defective.
  const defectNum = packageId % 9 ? 0 : 1
  ask('qz-fact-erp-produce-plan-returnPackage', {jsonParam: [{packageId, qualityNum: num - defectNum, defectNum}]})
  latest('bundleLog', handInTime)
  latest('wageLine', handInTime)
  books.change('bundle', packageId, {handInTime})
}

/** Some bundles are nearly done, some wait, some are in somebody's hands. */
function passOn(example: Example, bundles: Row[], processes: string[], begun: number) {
  bundles.forEach((bundle, i) => {
    // The remainder can be any number from none to all of the processes. With five it runs 0, 1,
    // 2, 3, 4, 5 and starts again, so the bundle at index 3 has three behind it.
    const done = processes.slice(0, (i * 7) % (processes.length + 1))
    // Steps lie two days apart and stop at today: begun 8 gives 8, 6, 4, 2 and 0 days ago.
    for (const [step, process] of done.entries()) work(example, bundle, process, Math.max(begun - 2 * step, 0))
    const next = processes[done.length]
    // Every third bundle with something left to do is taken today and kept. The others wait
    // between two processes.
    if (next && i % 3 === 0) work(example, bundle, next, 0, false)
  })
}

/** Prints go to one house, which hands some on to another; not all comes back well. */
function print({ask, save, id}: Example) {
  const {id: producePlanId, products} = planOf({ask} as Example, 'TZ7601')
  const step = {producePlanId, processId: id('process', '印花')}
  const printer = id('processingFactory', printers)
  // These fields are used again for the handing on below, where the later spreads replace the
  // house, price and time.
  const sent = {...step, processVuzavadId: printer, price: 2.8, billTime: now(-4), deliveryDate: today(2)}
  save('qz-fact-erp-process-out-bill-saveFull', {mainBean: sent, details: shareOf(products, 0.5)})
  // Comes after the first bill, since the printer can pass on only what it was sent: an eighth of
  // the plan out of the half.
  save('qz-fact-erp-process-out-bill-transmit', {
    ...{...sent, fromProcessVuzavadId: printer, processVuzavadId: id('processingFactory', embroiderers)},
    ...{price: 3, billTime: now(-2), remark: '颜色请按首批的样', details: shareOf(products, 0.125)},
  })
  // A quarter of the plan comes back good, as qualityFlag 1. The spoilt pieces below come on top
  // of it under flags 2 and 3, and they need a plan with at least two cells.
  const lines = shareOf(products, 0.25).map(line => ({...line, qualityFlag: 1}))
  const [first, second] = lines
  const spoilt = [
    {...first, num: 2, qualityFlag: 2},
    {...second, num: 1, qualityFlag: 3},
  ]
  save('qz-fact-erp-process-receive-bill-saveFull', {
    mainBean: {...step, processVuzavadId: printer, price: 2.8, billTime: now(-1)},
    details: [...lines, ...spoilt],
  })
}

/** Knitwear with flaws is mended, and most of it is good again. */
function repair({ask, save, id}: Example) {
  const {id: producePlanId, products} = planOf({ask} as Example, 'MS7103')
  const [{spec1Id, spec2Id} = {}] = products
  const [invId, matProductId] = [id('inventory', '成品仓'), id('style', 'MS7103')]
  const cell = {spec1Id, spec2Id}
  // Puts 8 flawed pieces into stock first, so that there is something to send: 6 of them go to be
  // mended and 4 come back.
  save('qz-fact-erp-trade-inv-produce-plan-saveFull', {
    mainBean: {producePlanId, recorderId: id('staff', '周建军'), rem: '漏针'},
    details: [{...cell, invId, qualityFlag: 2, num: 8}],
  })
  // Shared by the sending and the receiving bill, so both name the same repairer and warehouse.
  const mainBean = {repairerId: id('processingFactory', sewers), invId}
  const line = {...cell, matProductId}
  save('qz-fact-erp-defectiveRepairBill-saveFull', {
    mainBean: {...mainBean, billTime: now(-2)},
    details: [{...line, num: 6}],
  })
  save('qz-fact-erp-defectiveRepairReceiveBill-saveFull', {mainBean, details: [{...line, num: 4}]})
}

/** Some take work home. They are paid for it as for a bundle. */
function workAtHome({ask, save, id}: Example) {
  const {id: producePlanId, products} = planOf({ask} as Example, 'CS7301')
  const [cell] = shareOf(products, 0.5)
  // processVuzavadId holds a member of staff here, where print puts a processing house.
  const [processId, processVuzavadId] = [id('process', '锁眼钉扣'), id('staff', '李桂兰')]
  const mainBean = {producePlanId, processId, processVuzavadId, price: 0.9}
  // Half of the plan's first cell goes out, and the same number comes back good in the next call.
  save('qz-fact-erp-process-out-bill-saveFull', {mainBean: {...mainBean, billTime: now(-3)}, details: [cell]})
  save('qz-fact-erp-process-receive-bill-saveFull', {mainBean, details: [{...cell, qualityFlag: 1}]})
}

export function exampleWorkshop(example: Example) {
  const {ask, id} = example
  // The order of the keys in prices counts as well: for CS7301 it is passed on below as the order
  // of work.
  for (const [style, byProcess] of Object.entries(prices)) {
    const details = Object.entries(byProcess).map(([process, price]) => ({processId: id('process', process), price}))
    ask('qz-fact-erp-fin-mat-process-price-set', {jsonParam: {matProductId: id('style', style), details}})
  }
  // Work begins the day after cutting, 8 days ago against 9, so no bundle is taken before it was
  // cut.
  passOn(example, cut(example, 'CS7301', 9, 0.6), Object.keys(prices.CS7301 ?? {}), 8)
  // These bundles go no further than 裁剪, because 印花 comes next in the flow and is given to the
  // outside house in print.
  passOn(example, cut(example, 'TZ7601', 6, 0.5), ['裁剪'], 5)
  print(example)
  workAtHome(example)
  repair(example)
}
