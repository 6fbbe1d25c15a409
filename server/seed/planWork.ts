/*
 * Carries the example plans on into production: material is issued, pieces go out for processing
 * and partly come back, and lacking fabric is ordered. For each entry the plan is found by its
 * style and read once, and that reading supplies the needs, stock, warehouses and pieces for all
 * its steps. The plans must have been made effective before, and the materials bought.
 */
import type {Material} from '../fixed/goods'
import type {Row} from '../store/db'
import {now, today} from '../time'
import type {Example} from './example'

type Work = {
  style: string
  /** Who was given its fabric and accessories so many days ago, as much as there was. */
  issued?: {to: string; daysAgo: number; accessories?: true; returned?: number}
  /** Which part of all pieces was sent out for a process, and which came back. */
  processes?: [process: string, to: string, price: number, sent: number, received: number][]
  /** Fabric that it lacks is ordered, due in so many days. */
  ordered?: {due: number}
}

/**
 * Here house is the name of the factory's own workshop, which is handled like any other processing
 * factory.
 */
const [knitters, sewers, house] = ['大朗毛织加工厂', '新塘车缝加工部', '本厂二车间']

/**
 * Both shares count from the whole plan, not from each other. No step is sent more than the step
 * before it has given back: in MS7103 the second process returns 0.8, so the third starts with 0.8
 * and returns 0.6. Keep to this when changing the numbers.
 */
const works: Work[] = [
  {
    style: 'MS7103',
    issued: {to: knitters, daysAgo: 12, accessories: true, returned: 1.6},
    processes: [
      ['横机织片', knitters, 9.5, 1, 1],
      ['套口', knitters, 3.2, 1, 0.8],
      ['缩绒', knitters, 0.6, 0.8, 0.6],
      ['整烫', sewers, 0.8, 0.6, 0.6],
      ['包装', house, 0.5, 0.6, 0.6],
    ],
  },
  {
    style: 'WJ7701',
    issued: {to: knitters, daysAgo: 9},
    processes: [
      ['横机织片', knitters, 4, 1, 0.7],
      ['套口', knitters, 1.2, 0.6, 0.5],
      ['缩绒', knitters, 0.4, 0.5, 0.5],
      ['整烫', sewers, 0.5, 0.5, 0.5],
      ['包装', house, 0.3, 0.5, 0.5],
    ],
  },
  {
    style: 'CS7301',
    issued: {to: house, daysAgo: 2},
    processes: [['车缝', sewers, 12.5, 0.4, 0.1]],
  },
  {style: 'MS7101', issued: {to: knitters, daysAgo: 1}, processes: [['横机织片', knitters, 8.8, 0.5, 0.2]]},
  {style: 'TZ7601', ordered: {due: 8}},
]

/** What has become of the plans in production. */
export function examplePlanWork(example: Example) {
  const {ask} = example
  for (const {style, issued, processes = [], ordered} of works) {
    // Only the first plan found is used, and if there is none this line throws. As the plan is
    // read anew in each round, it is read after the entries made for the works before it.
    const [{id}] = ask('qz-fact-erp-produce-plan-findBill', {searchToken: style, flags: '1'}).rows
    const plan = ask('qz-fact-erp-produce-plan-getFull', {id, partBit: 14})
    if (issued) issue(example, id, 'fabric', plan, issued)
    if (issued?.accessories) issue(example, id, 'accessories', plan, issued)
    for (const step of processes) sendOut(example, id, plan.products, step)
    if (ordered) order(example, id, plan, ordered.due)
  }
}

/**
 * The material decides three things: which needs are read, from which warehouse they are taken and
 * which operation saves the bill.
 */
function issue(
  {save, id}: Example,
  producePlanId: number,
  material: Material,
  plan: Row,
  {to, daysAgo, returned}: NonNullable<Work['issued']>,
) {
  const needs: Row[] = material === 'fabric' ? plan.fabrics : plan.accessories
  const mainBean = {
    producePlanId,
    providerId: id('processingFactory', to),
    invId: plan[`${material}Inventory`].id,
    billTime: now(-daysAgo),
    invInoutType: '0',
  }
  // The need is rounded up but never exceeds the stock. A need of 41.2 with 60 in stock issues 42;
  // with only 30 in stock it issues 30. A fabric is identified by its colour, an accessory by its
  // two specs.
  const lines = needs.map(({fabricId, accessoriesId, colorId, spec1Id, spec2Id, stdDosage, invNum}) => ({
    ...(fabricId ? {fabricId, colorId} : {accessoriesId, spec1Id, spec2Id}),
    num: Math.min(Math.ceil(stdDosage), invNum),
  }))
  // Lines with nothing in stock come out as 0 and are left off the bill.
  save(`qz-fact-erp-${material}-taken-bill-saveFull`, {mainBean, details: lines.filter(line => line.num)})
  // MS7103 issues both materials from the same entry, so without the check of the material its 1.6
  // would be returned for the accessories as well.
  if (!returned || material !== 'fabric') return
  // The return repeats the head of the issue with the present time and another type, and gives
  // back part of the first line only.
  const back = {...mainBean, billTime: now(), invInoutType: '2'}
  save('qz-fact-erp-fabric-taken-bill-refund-saveFull', {mainBean: back, details: [{...lines[0], num: returned}]})
}

function sendOut(
  {ask, save, id}: Example,
  producePlanId: number,
  products: Row[],
  [process, to, price, sent, received]: NonNullable<Work['processes']>[number],
) {
  // Both bills share these fields, which keeps process and price the same on the way out and back.
  const work = {producePlanId, processId: id('process', process), price}
  const processVuzavadId = id('processingFactory', to)
  // Each colour and size is rounded by itself, so the total may differ slightly from the exact
  // share. With 0.8, the pieces 80, 120, 120 and 60 become 64, 96, 96 and 48. The cells are
  // copied, because the next process starts again from the plan's full numbers.
  const part = (share: number): Row[] => products.map(cell => ({...cell, num: Math.round(cell.num * share)}))
  // Outgoing lines point to the plan's product line by its id, while the lines received below name
  // colour and size instead.
  const details = part(sent).map(({id: producePlanProductId, num}) => ({producePlanProductId, num}))
  // This operation takes a list of factories, each with its own lines; here it is always a single
  // one.
  ask('qz-fact-erp-process-out-bill-batchSave', {
    jsonParam: {
      mainBean: {...work, billTime: now(-4), deliveryDate: today(10)},
      details: [{processVuzavadId, details}],
    },
  })
  // With a share of 0 nothing has come back, and no receipt is entered.
  if (!received) return
  const lines = part(received).map(({spec1Id, spec2Id, num}) => ({spec1Id, spec2Id, num, qualityFlag: 1}))
  const mainBean = {...work, processVuzavadId, billTime: now(-1)}
  save('qz-fact-erp-process-receive-bill-saveFull', {mainBean, details: lines})
}

function order({save}: Example, producePlanId: number, {fabrics, fabricInventory}: Row, due: number) {
  // A need that lacks nothing has 0 or no number here and is dropped.
  const lacking: Row[] = fabrics.filter((need: Row) => need.purchaseLackNum)
  // The whole order goes to the supplier of the first lacking fabric. Amounts are rounded up, so a
  // lack of 12.3 orders 13.
  save('qz-fact-erp-fabric-pur-order-saveBill', {
    mainBean: {
      providerId: lacking[0]?.fabricProviderId,
      invId: fabricInventory.id,
      srcType: 1,
      producePlanId,
      deliveryDate: today(due),
    },
    details: lacking.map(({fabricId, colorId, purchaseLackNum, purPrice}) => ({
      fabricId,
      colorId,
      num: Math.ceil(purchaseLackNum),
      price: purPrice,
    })),
  })
}
