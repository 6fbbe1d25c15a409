/*
 * Asks the report interfaces for figures over the same data and holds the answers against each
 * other: a total must equal the sum of its rows, and two ways of cutting the same movements must
 * agree. Expected values are therefore mostly read from a second answer and not written down. The
 * tests here share one in-memory factory, apart from the one that works on the factory flowPlan
 * hands it. Tests that change the shared books also bring the reports back to what they showed
 * before.
 */
import {expect, test} from 'vitest'
import {sum} from '@/core/sum'
import {seed} from '../../server/seed'
import type {Row} from '../../server/store/db'
import {now} from '../../server/time'
import {testFactory} from './factory'
import {flowPlan} from './flowPlan'

const factory = testFactory(':memory:', seed)
/**
 * A negative code becomes an error that names the interface, so that a failed query doesn't go on
 * as missing data. The fields are spread last and can therefore replace the defaults, wrapper
 * included.
 */
const ask = (apiKey: string, fields: object = {}) => {
  const {code, msg, data} = factory.answer({apiKey, sessionId: factory.sessionId, wrapper: true, ...fields})
  if (code < 0) throw new Error(`${apiKey}: ${msg}`)
  return data
}
/**
 * The name becomes the prefix of both limits: 'date' gives dateGte and dateLte. The range starts
 * at midnight, as only the date part of the earlier time is kept, and ends at the moment of the
 * call.
 */
const days = (name: string) => ({[`${name}Gte`]: `${now(-60).slice(0, 10)} 00:00:00`, [`${name}Lte`]: now()})
/**
 * Page size 0 asks for the rows undivided. Tests add them up and compare with a total, which a cut
 * page would miss.
 */
const all = (name: string) => ({pageNo: 1, pageSize: 0, ...days(name)})
const total = (rows: any[], field: string) => sum(rows.map(row => row[field]))

test('what was sent out and came back is one number, however it is cut', () => {
  const {outSum, receiveSum} = ask('qz-fact-report-trade-processOutReceiveStatics', days('date'))
  expect(outSum).toBeGreaterThan(receiveSum)
  expect(receiveSum).toBeGreaterThan(0)
  const process = 'qz-fact-erp-process-out-bill-'
  // The order matters further down, where index 1 is taken for the cut by process and index 2 for
  // the one by processorTypeId.
  const ways = [
    ask('qz-fact-report-trade-processOutReceiveStaticsByVuzavad', all('date')),
    ...['processOutReceiveDiffByProcess', 'processOutReceiveDiffByVuzavad'].map(way =>
      ask(process + way, all('billTime')),
    ),
  ]
  for (const {rows} of ways) expect([total(rows, 'outNum'), total(rows, 'receiveNum')]).toEqual([outSum, receiveSum])

  // Among factories the house's own workers are none.
  const factories = ways[2].rows.filter(({processorTypeId}: Row) => processorTypeId === 3)
  const byStyle = ask(`${process}summaryByVuzavadAndProduct`, all('billTime')).rows
  // Makes sure that the filter has dropped something; otherwise the next comparison could not tell
  // factories from all processors.
  expect(factories.length).toBeLessThan(ways[2].rows.length)
  expect(total(byStyle, 'outNum')).toBe(total(factories, 'outNum'))

  const [first] = ways[1].rows
  expect(first.qzCaption.processId).toBeTruthy()
  // The detail is narrowed to the process of the first row, so its rows must add up to that row
  // alone.
  const {rows} = ask(`${process}processOutReceiveDetailDiffByProduct`, {...all('billTime'), processId: first.processId})
  expect(total(rows, 'outNum')).toBe(first.outNum)
})

test('the overview of production is the sum of its ranking; styles sum up their colours and sizes', () => {
  const overview = ask('qz-fact-report-produce-produceOverview', days('date'))
  const ranking = ask('qz-fact-report-produce-productProduceRanking', all('date'))
  expect(overview.producePlanNum).toBeGreaterThan(0)
  // The fields come from the answer itself, so a figure added to the overview must also stand in
  // each ranking row. An empty answer would check nothing here, which the line before rules out.
  for (const field of Object.keys(overview)) expect(total(ranking.rows, field)).toBe(overview[field])

  const summary = ask('qz-fact-erp-produce-plan-summaryByProduct', {...all('planTime'), orderBy: 'plannedNum desc'})
  // Asks for the sums without the list; they must be the same as those that came along with the
  // rows.
  const sums = ask('qz-fact-erp-produce-plan-summaryByProduct', {...days('planTime'), searchSum: '1', searchList: '0'})
  expect(sums.sum).toEqual(summary.sum)
  const [row] = summary.rows
  const cells = ask('qz-fact-erp-produce-plan-productProduceDeliveryDiffDetail', {
    ...days('planTime'),
    matProductId: row.productId,
  })
  expect(total(cells.rows, 'num')).toBe(row.plannedNum)
  expect(total(cells.rows, 'deliveryNum')).toBe(row.deliveryNum)
  expect(cells.simpleProductInfo.spec1Names).toBeTruthy()
})

test('what a plan lacks when it ends is awaited no more', () => {
  const {planId, factory, stockIn, allowEarly} = flowPlan([], 20)
  allowEarly(true)
  stockIn(15)
  const shown = () => factory.ask('produce-plan-summaryByProduct', {pageNo: 1, pageSize: 20}).sum
  // 40 planned less 15 delivered leaves 25 awaited. Finishing the plan clears only this
  // difference, while both sums stay as they are.
  const sums = {plannedNum: 40, deliveryNum: 15}
  expect(shown()).toMatchObject({...sums, deliveryDiffNum: 25})
  factory.ask('produce-plan-finish', {id: planId})
  expect(shown()).toMatchObject({...sums, deliveryDiffNum: 0})
})

test.each(['fabric', 'accessories'])('what was bought and used of %s is the sum over the materials', material => {
  // byUnit is split off because it is a list and would fail as a field to be summed; the rest are
  // plain totals.
  const {byUnit = [], ...sums} = ask(`qz-fact-report-trade-${material}StaticsSum`, days('date'))
  const {rows} = ask(`qz-fact-report-trade-${material}StaticsDetails`, all('date'))
  expect(sums.purOrderSum).toBeGreaterThan(0)
  for (const field of Object.keys(sums)) expect(total(rows, field)).toBe(sums[field])
  // Fabric is kept in metres and in kilograms here.
  if (material === 'fabric') expect(total(byUnit, 'purInSum')).toBe(sums.purInSum)
  const used = rows.find((row: any) => row.takenOutSum)
  if (!used) return
  // The key of the filter follows the material, fabricId or accessoriesId, and its value is the
  // row's batchingId.
  const styles = ask(`qz-fact-erp-trade-report-${material}DosageDetail`, {
    ...all('billTime'),
    [`${material}Id`]: used.batchingId,
  })
  expect(total(styles.rows, 'takenOutSum')).toBe(used.takenOutSum)
})

test("a plan's loss is that of its fabrics", () => {
  const {rows} = ask('qz-fact-erp-fabric-taken-dosage-fabricTakenDosageAttrition', all('billTime'))
  expect(rows.length).toBeGreaterThan(0)
  for (const row of rows) {
    // The whole summary row serves as the query, so the row has to carry whatever identifies its
    // plan.
    const {results} = ask('qz-fact-erp-fabric-taken-dosage-fabricTakenDosageAttritionForPlan', row)
    expect(total(results, 'takenNum')).toBe(row.totalNum)
    expect(total(results, 'dosageNum')).toBe(row.totalDosage)
  }
  const byFactory = ask('qz-fact-erp-trade-report-vuzavadTakenRefundForFabricSummary', all('billTime'))
  expect(byFactory.rows.every((row: any) => row.processVuzavadName && row.fabricName)).toBe(true)
})

test('the cloth that weeks have used is what all of them have, also where it was taken before', () => {
  // Both limits count whole days from today, the last one up to 23:59:59. Week 0 runs from -6 to
  // 0, week 1 from -13 to -7 and week 9 from -69 to -63, so the ten join without gap or overlap
  // into the range from -69 to 0.
  const used = (first: number, last: number) => {
    const range = {billTimeGte: now(first).slice(0, 10), billTimeLte: `${now(last).slice(0, 10)} 23:59:59`}
    const {rows} = ask('qz-fact-erp-trade-report-vuzavadTakenRefundForFabricSummary', {
      pageNo: 1,
      pageSize: 0,
      ...range,
    })
    return ['dosageNum', 'takenNum', 'refundNum'].map(field => total(rows, field))
  }
  const weeks = Array.from({length: 10}, (_, week) => used(-7 * week - 6, -7 * week))
  const whole = used(-69, 0)
  expect(whole[0]).toBeGreaterThan(0)
  // Adding up ten partial sums of fractions can drift a little, hence the comparison to two
  // decimals.
  for (const [place, figure] of whole.entries()) expect(sum(weeks.map(week => week[place]))).toBeCloseTo(figure, 2)
})

test('a finished plan counts with what has come into stock', () => {
  const stockedIn = () =>
    ask('qz-fact-erp-produce-plan-summaryByProduct', {...all('planTime'), flag: 1}).sum.deliveryNum
  const {books} = factory
  const before = stockedIn()
  const plans = books.where('producePlan', {flag: 1})
  // The list was read before the change because afterwards the flag no longer tells which plans
  // were at 1, and the same list is needed to set them back.
  for (const {id} of plans) books.change('producePlan', id, {flag: 3})
  expect(before).toBeGreaterThan(0)
  expect(stockedIn()).toBe(before)
  for (const {id} of plans) books.change('producePlan', id, {flag: 1})
})

test('what was made void leaves no row behind', () => {
  const {books} = factory
  const reports = () =>
    [
      ['qz-fact-report-trade-fabricStaticsDetails', 'date'],
      ['qz-fact-erp-trade-report-vuzavadTakenRefundForFabricSummary', 'billTime'],
      ['qz-fact-erp-fabric-taken-dosage-fabricTakenDosageAttrition', 'billTime'],
    ].map(([apiKey = '', name = '']) => ask(apiKey, all(name)).rows.length)
  const before = reports()
  // Needs at least one matching row in the seed, as it reads the id of the first without a check.
  const first = (table: any, where = {}) => (books.where(table, where)[0] as {id: number}).id
  const [colorId, invId] = [first('dict', {typeId: '13002'}), first('inventory', {typeId: 1})]
  const cloth = {mainBean: {code: 'X1', name: '试样布', typeId: 1}, details: [{colorId}]}
  const fabricId = books.save('fabric', cloth).id
  const purchase = books.save('fabricPurBill', {
    mainBean: {providerId: first('provider', {typeId: 1}), invId},
    details: [{fabricId, colorId, num: 5, originalNum: 5, price: 1}],
  }).id
  const style = books.find('style', first('style', {flag: 1}))
  const [spec1Id, spec2Id] = [style.spec1Ids, style.spec2Ids].map(ids => Number(ids.split(',')[0]))
  const planId = books.save('producePlan', {mainBean: {productId: style.id, plannedDeliveryDate: now()}}).id
  books.change('producePlan', planId, {flag: 1})
  const record = books.save('planRecord', {mainBean: {planId}, details: [{spec1Id, spec2Id, num: 3}]}).id
  const issue = books.save('materialIssue', {
    mainBean: {matType: 1, invId, producePlanId: planId, providerId: first('processingFactory', {flag: 1})},
    details: [{matId: fabricId, spec1Id: colorId, num: 5}],
  }).id
  // The new cloth is bought once and taken once for one plan, which makes exactly one more row in
  // each of the three reports.
  expect(reports()).toEqual(before.map(count => count + 1))
  // Of whatever a plan has taken it tells, also when nothing is ordered of it any more.
  books.setFlag('planRecord', record, -1)
  const styles = ask('qz-fact-erp-trade-report-fabricDosageDetail', {...all('billTime'), fabricId})
  expect(styles.rows).toMatchObject([{plannedNum: 0, takenOutSum: 5}])
  // The issue took the 5 that the purchase had brought, so it is made void before the purchase.
  books.setFlag('materialIssue', issue, -1)
  books.setFlag('fabricPurBill', purchase, -1)
  expect(reports()).toEqual(before)
})
