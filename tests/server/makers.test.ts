/*
 * Replays short written examples of handing out cloth for a hundred coats and then cutting and
 * sewing them, and checks whom the used cloth is put down to. Each of the three runs has its own
 * factory, in which every example gets a new plan. An example is split into what was given, what
 * is entered and what is expected; its steps are booked in turn, and materialUse must then give
 * the expected text. The expected amounts are added up on the way, and after the last example the
 * day's report must show the same totals.
 */
import {expect, test} from 'vitest'
import {materialUse} from '../../server/figures/materialUse'
import type {Row} from '../../server/store/db'
import {today} from '../../server/time'
import {testFactory} from './factory'
import {flowPlan} from './flowPlan'

/**
 * 100 coats take a metre of cloth each: who was given some, what is then entered, and who has used how much. `甲 车缝 40` is
 * sent to the factory and comes back; `甲 车缝 100, 40 by 乙` is handed on from it as far as that, and of
 * `甲 车缝 50, 5 again` five are mended.
 */
const examples = `
车间 61 甲 42: cut 60, 甲 裁剪 40, 甲 车缝 40, 乙 车缝 60 | 车间 60, 甲 40
车间 61 甲 42: cut 60, 甲 车缝 40, 乙 车缝 60 | 车间 60, 甲 40
车间 61 甲 42: cut 60, 甲 车缝 40 | 车间 60, 甲 0
车间 61 甲 42: 甲 车缝 40, cut 60, 乙 车缝 60 | 车间 60, 甲 40
车间 81 甲 21: cut 80, 甲 车缝 100 | 车间 80, 甲 20
车间 103: cut 100, 甲 车缝 50, 乙 车缝 50 | 车间 100
车间 103: 甲 车缝 50, 乙 车缝 50 | 车间 100
车间 61: cut 60, 甲 裁剪 40, 甲 车缝 40, 乙 车缝 60 | 车间 60
甲 102: 甲 裁剪 100, 乙 车缝 100 | 甲 100
车间 103: 车间 裁剪 100, 甲 车缝 100 | 车间 100
车间 61 甲 42: 车间 裁剪 60, 甲 裁剪 40, 车间 车缝 100 | 车间 60, 甲 40
车间 61 甲 42: 车间 裁剪 60, 甲 车缝 100 | 车间 60, 甲 40
车间 41 甲 21: cut 40, 乙 裁剪 40, 甲 车缝 100 | 车间 40, 甲 20
甲 102: 甲 车缝 100, 40 by 乙 | 甲 100
甲 61 乙 42: 甲 车缝 60, 20 by 乙, 乙 车缝 40 | 甲 60, 乙 40
甲 41 乙 62: 甲 车缝 60, 20 by 乙, 乙 车缝 40 | 甲 40, 乙 60
甲 51 乙 52: 甲 车缝 50, 5 again, 乙 车缝 50 | 甲 50, 乙 50
车间 103: 甲 车缝 50, 5 again, 乙 车缝 50 | 车间 100`
  .trim()
  .split('\n')

/**
 * The position counts: issue and used take a name's index here as the index in the plan's
 * factories, and handOn relies on 甲 being 0 and 乙 being 1.
 */
const names = ['甲', '乙', '车间']

function clothed() {
  const factory = testFactory()
  const {ask, books} = factory
  const colorId = books.save('dict', {mainBean: {typeId: '13002', codeName: '黑'}}).id
  const fabricId = books.save('fabric', {mainBean: {name: '呢', typeId: 1}, details: [{colorId}]}).id
  const invId = books.save('inventory', {mainBean: {name: '面料仓', typeId: 1}}).id
  const house = books.save('processingFactory', {mainBean: {name: '车间', typeId: 2}}).id
  const details = [{matId: fabricId, spec1Id: colorId, num: 10_000}]
  // This is put in stock once for the whole run; the eighteen examples hand out 1,768 of the
  // 10,000 together.
  ask('inv-in-out-adjust-saveFull', {jsonParam: {mainBean: {matType: 1, inOutType: 1, invId}, details}})
  /** Of all plans together, as the report of these days has it. */
  const usedToday = () => {
    const days = {billTimeGte: today(), billTimeLte: `${today()} 23:59:59`, pageNo: 1, pageSize: 0}
    const {rows} = ask('trade-report-vuzavadTakenRefundForFabricSummary', days)
    return Object.fromEntries(rows.map((row: Row) => [row.processVuzavadName, row.dosageNum]))
  }
  const planned = () => {
    const plan = flowPlan(['裁剪', '车缝', '整烫'], 100, factory)
    const {planId, productId, cell, idOf, factories} = plan
    const {code, name, spec1Ids, spec2Ids} = books.find('style', productId)
    // With a dosage of 1, pieces and metres are the same number: 60 coats cut are 60 m used.
    const fabrics = [{fabricId, colorId, productSpec1Id: cell.spec1Id, dosage: 1}]
    ask('mat-product-saveFull', {jsonParam: {product: {id: productId, code, name, spec1Ids, spec2Ids}, fabrics}})
    // The plan was made before its style had this cloth, so it has to take the fabric line over
    // afterwards.
    ask('produce-plan-refreshFabricData', {producePlanId: planId})
    // Index 2 becomes the own workshop, which is where issue and used look for 车间.
    factories[names.indexOf('车间')] = house
    return {
      ...plan,
      issue: (name: string, num: number) =>
        ask('fabric-taken-bill-saveFull', {
          jsonParam: {
            mainBean: {producePlanId: planId, invId, providerId: factories[names.indexOf(name)], srcType: 1},
            details: [{fabricId, colorId, num}],
          },
        }),
      handOn: (num: number) =>
        ask('process-out-bill-transmit', {
          jsonParam: {
            ...{producePlanId: planId, processId: idOf('车缝'), price: 1, details: [{...cell, num}]},
            ...{fromProcessVuzavadId: factories[0], processVuzavadId: factories[1]},
          },
        }),
      // Amounts are kept in ten-thousandths, so 600000 reads 60. Descending text order puts 车间
      // before 甲 and 甲 before 乙, as the examples are written.
      used: () =>
        materialUse(books, 'fabric', [planId])
          .map(({holder, used}) => `${names[factories.indexOf(holder)]} ${used / 1e4}`)
          .sort()
          .reverse()
          .join(', '),
    }
  }
  return {planned, usedToday}
}

test.each([
  ['as it is called', {}],
  ['as it is marked', {裁剪: {name: '开料', consumerMatTypeBit: 1}}],
  ['where sewing takes some, too', {车缝: {consumerMatTypeBit: 3}}],
])('who had the cloth has used it, whoever sews: cutting is known %s', (_, processes) => {
  const {planned, usedToday} = clothed()
  const all: Record<string, number> = {}
  for (const example of examples) {
    const [given = '', entered = '', then] = example.split(/: | \| /)
    const plan = planned()
    for (const [name, fields] of Object.entries(processes))
      plan.factory.books.change('process', plan.idOf(name), fields)
    for (const [, name = '', num] of given.matchAll(/(\S+) (\d+)/g)) plan.issue(name, Number(num))
    // A comma before a digit doesn't part two steps, so `甲 车缝 60, 20 by 乙` stays one.
    for (const step of entered.split(/, (?!\d)/)) {
      const [, cut] = /^cut (\d+)/.exec(step) ?? []
      if (cut) plan.cut([Number(cut)])
      const [, name = '', process = '', num, handedOn] = /^(\S+) (\S+) (\d+)(?:, (\d+) by 乙)?/.exec(step) ?? []
      const mended = Number(/(\d+) again/.exec(step)?.[1] ?? 0)
      // `cut 60` has two words where the pattern wants three, so a cut ends here.
      if (!num) continue
      const at = names.indexOf(name)
      plan.send(process, Number(num), at)
      if (handedOn) plan.handOn(Number(handedOn))
      // Of 60 with 20 handed on, 40 come back from 甲 here and 20 from 乙 below. Of 50 with `5
      // again`, 45 and 5 come back, and the 5 go out and return once more.
      plan.back(process, [Number(num) - Number(handedOn ?? 0) - mended, mended], at)
      if (mended) {
        plan.send(process, mended, at)
        plan.back(process, [mended], at)
      }
      if (handedOn) plan.back(process, [Number(handedOn)], 1)
    }
    // A soft check lets the later examples run after a failure; the example stands on both sides
    // so that the message tells which one it was.
    expect.soft(`${given}: ${entered} | ${plan.used()}`).toBe(`${given}: ${entered} | ${then}`)
    for (const [, name = '', num] of (then ?? '').matchAll(/(\S+) (\d+)/g)) all[name] = (all[name] ?? 0) + Number(num)
  }
  expect(usedToday()).toEqual(all)
})
