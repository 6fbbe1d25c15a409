/*
 * Checks the arithmetic behind the charts, without drawing one. From rows of figures come the
 * labels of an axis, and from the same axis the length of each bar as a fraction. Figures may
 * arrive as text, empty or missing, and must still give usable numbers.
 */
import {expect, test} from 'vitest'
import {chartUtil} from '@/statistics/charts/axis'

const {axisTitles, chartDatas, tickValue} = chartUtil
const rows = (...values: unknown[]) => values.map(num => ({num}))

// The second value is the number of labels, so 7 means six steps: 120 / 6 gives 20. With 1000 and
// 5 labels, 250 is rounded up to 300. For 130 the step stays 20 and an eighth label, 140, is added
// to cover it.
test.each([
  [[120, 85, 47], 7, [0, 20, 40, 60, 80, 100, 120]],
  [[130], 7, [0, 20, 40, 60, 80, 100, 120, 140]],
  [['35', '4 0', 0, '', null], 7, [0, 10, 20, 30, 40, 50, 60]],
  [[7], 7, [0, 2, 4, 6, 8, 10, 12]],
  [[7000], 7, [0, 1000, 2000, 3000, 4000, 5000, 6000, 7000]],
  [[1000, 400], 5, [0, 300, 600, 900, 1200]],
  [[250, '90'], 5, [0, 100, 200, 300, 400]],
  [[3], 7, [0, 0.5, 1, 1.5, 2, 2.5, 3]],
  [[0.5], 7, [0, 0.1, 0.2, 0.3, 0.4, 0.5, 0.6]],
  [[0, ''], 7, [0, 0, 0, 0, 0, 0, 0]],
  [[-4], 3, [0, 0, 0]],
])('%j in %i intervals', (values, splitNumber, labels) => {
  expect(axisTitles(rows(...values), undefined, splitNumber)).toEqual(labels)
})

// Shares are rounded up, 33.3 to 34, but 99.975 stays 99, so an unfinished whole never reads 100.
// More than the whole isn't capped, and a whole of zero gives 0 instead of a division by zero.
test.each([
  [400, 396, 99],
  [400, 399.9, 99],
  [100, 7, 7],
  [0.1, 0.07, 70],
  [300, 100, 34],
  [100, '100', 100],
  [100, 110, 110],
  [0, 5, 0],
  [5, undefined, 0],
])('of %j %j is %i%', (whole, done, percent) => {
  expect(chartUtil.share(whole, done)).toBe(percent)
})

// 14 over 10 steps is 1.4, which becomes 2, or 1 with the third argument.
test('a step is rounded up, or to the nearest; nothing has none', () => {
  expect([tickValue([14], 10), tickValue([14], 10, true), tickValue([]), tickValue(undefined)]).toEqual([2, 1, 0, 0])
})

test('bars are fractions of the whole axis, in copies of the rows', () => {
  const given = [{outNum: 120, receiveNum: 85}, {outNum: 47, receiveNum: 0}, {}]
  const {data, splitNumber} = chartDatas(given, ['outNum', 'receiveNum'])
  expect(splitNumber).toBe(7)
  expect(data[0]).toEqual({outNum: 120, receiveNum: 85, outNum_progress: 1, receiveNum_progress: 85 / 120})
  expect(data[1]).toMatchObject({receiveNum_progress: 0})
  expect(given[0]).not.toHaveProperty('outNum_progress')
  // Without a second argument the field is `num`. An axis of zeros gives no fraction, since 0 / 0
  // would be NaN.
  expect(chartDatas([{num: 0}]).data).toEqual([{num: 0}])
})
