// @vitest-environment happy-dom
import {beforeEach, expect, test} from 'vitest'
import {container} from '@/core/inject'
import {StatisticsOverviewStore} from '@/statistics/overview/overviewStore'
import {FabricSumStore} from '@/statistics/reports/materials'
import {MatSumStore, ProcessOutStore} from '@/statistics/reports/production'
import {refusal} from '../shell/appWithServer'
import {openPhone, type Phone} from '../shell/openScreens'

const report = (name: string) => `qz-fact-report-trade-${name}`
const summary = 'qz-fact-erp-produce-plan-summaryByProduct'

/**
 * Answers set by operation key, put in place of what the server would say. A new phone is opened
 * before each test, so a refusal from one doesn't reach the next.
 */
let answers: Phone['answers']
beforeEach(async () => {
  ;({answers} = await openPhone())
})

test('a section that could not be loaded says so; the others show the chosen days', async () => {
  answers[report('processOutReceiveStatics')] = {code: 0, data: {outSum: 12, receiveSum: 5}}
  answers[report('fabricStaticsSum')] = {code: 0, data: {purOrderSum: 100, purInSum: 80}}
  const store = container.resolve(StatisticsOverviewStore)
  // Puts the failure flag first and the figures after it, so one comparison covers both. An
  // unknown key gives a lone undefined and thus fails.
  const shown = (key: string) => {
    const {hasFailed, content} = store.sections.find(section => section.key === key) ?? {}
    return [hasFailed, ...(content ?? []).map(({value}) => value)]
  }
  // Not loaded yet is not the same as failed: the flag is false while the figures are undefined.
  expect(shown('processOut')).toEqual([false, undefined, undefined])
  await store.load()
  // The third figure is in no answer and is shown as 0 once the section has loaded.
  expect(shown('fabricSum')).toEqual([false, 100, 80, 0])

  store.days.choose('2026-01-01', '2026-01-02', 3)
  answers[report('processOutReceiveStatics')] = refusal
  answers[report('fabricStaticsSum')] = {code: 0, data: {purOrderSum: 7}}
  // One refused section makes the whole `load` reject, even though the others go on and fill in.
  await expect(store.load()).rejects.toThrow(refusal.msg)
  // Polled, because the rejection may arrive before the other sections have their answers.
  await expect.poll(() => shown('fabricSum')).toEqual([false, 7, 0, 0])
  // Those of other days are none of these.
  expect(shown('processOut')).toEqual([true, undefined, undefined])
  answers[report('processOutReceiveStatics')] = {code: 0, data: {outSum: 1, receiveSum: 1}}
  await store.load()
  expect(shown('processOut')).toEqual([false, 1, 1])
  answers[report('processOutReceiveStatics')] = refusal
  await expect(store.load()).rejects.toThrow(refusal.msg)
  // The days are the same as in the last good load, so 1 and 1 may stay beside the failure flag.
  // After the change of days above, the old 12 and 5 had to go.
  expect(shown('processOut')).toEqual([true, 1, 1])
})

test('figures and rows of a report arrive, or fail, each by itself', async () => {
  answers[report('processOutReceiveStatics')] = {code: 0, data: {outSum: 12}}
  const store = container.resolve(ProcessOutStore)
  await store.load()
  answers[report('processOutReceiveStatics')] = {code: 0, data: {outSum: 3}}
  answers[report('processOutReceiveStaticsByVuzavad')] = refusal
  store.days.choose('2026-01-01', '2026-01-02')
  await expect(store.load()).rejects.toThrow(refusal.msg)
  // The rows were refused, yet the summary of the new days must still get through, possibly after
  // the rejection.
  await expect.poll(() => store.summary).toEqual({outSum: 3})
  expect(store.isSummaryOld).toBe(false)

  answers[report('processOutReceiveStatics')] = refusal
  store.days.choose('2026-02-01', '2026-02-02')
  await expect(store.load()).rejects.toThrow(refusal.msg)
  // This time the summary itself is refused for newly chosen days: it is marked old, and the 3
  // from January is no longer given out.
  expect([store.isSummaryOld, store.summary]).toEqual([true, undefined])

  const materials = container.resolve(FabricSumStore)
  answers[report('fabricStaticsSum')] = refusal
  await expect(materials.load()).rejects.toThrow(refusal.msg)
  expect(materials.isSummaryOld).toBe(true)

  // Seven packs of 144 that are bought by the piece since.
  answers[report('fabricStaticsSum')] = {code: 0, data: {}}
  // 7 × 144 = 1008 pieces. The text must come from the order's own number and unit, 7包, and not
  // from the sum with a unit that has changed.
  const ordered = {batchingId: 1, purOrderSum: 1008, isOtherUnit: true, purOrders: [{num: 7, unit: '包'}]}
  answers[report('fabricStaticsDetails')] = {code: 0, data: {rows: [ordered], total: 1}}
  await materials.load()
  expect(materials.source.map(({texts}) => texts)).toEqual([['7包']])

  // Here both come in one answer.
  const styles = container.resolve(MatSumStore)
  // With a single request there is no half success: its refusal marks the summary as old, and the
  // next good answer clears that mark along with bringing the figures.
  answers[summary] = refusal
  await expect(styles.load()).rejects.toThrow(refusal.msg)
  expect(styles.isSummaryOld).toBe(true)
  answers[summary] = {code: 0, data: {rows: [], sum: {plannedNum: 9}}}
  await styles.load()
  expect([styles.isSummaryOld, styles.summary]).toEqual([false, {plannedNum: 9}])
})
