import {toJS} from 'mobx'
import {numberUtil} from '@/core/numberUtil'

export type ChartRow = {[field: string]: any}

const defaultKeys = ['num']
const defaultIntervals = 7

/** The values that take part in an axis: nothing and 0 don't. */
const numDatas = (rows?: readonly ChartRow[], keys: readonly string[] = defaultKeys): number[] =>
  (rows ?? [])
    .flatMap(row => keys.map(key => row[key]).filter(numberUtil.isNumber))
    .flatMap(value => Number(value) || [])

/** Up to which fraction of a power of ten each step reaches. */
const upwards = [[1, 1], [2, 2], [3, 3], [5, 5]] // biome-ignore format: a table
const nearest = [[1.5, 1], [2.5, 2], [4, 3], [7, 5]] // biome-ignore format: a table

/** The step between two labels: 1, 2, 3, 5 or 10 times a power of ten. */
function tickValue(values?: readonly number[], splitNumber = defaultIntervals, round = false): number {
  const raw = Math.max(0, ...(values ?? []).map(Number)) / splitNumber
  if (!raw) return 0
  // Not log10: exact powers of ten then fall into the decade below, and are steps themselves.
  const exponent = Math.floor(Math.log(raw) / Math.LN10)
  const base = 10 ** exponent
  const [, factor] = (round ? nearest : upwards).find(([limit]) => raw / base < limit) ?? [0, 10]
  const step = factor * base
  return exponent >= -20 ? Number(step.toFixed(Math.max(0, -exponent))) : step
}

/** The labels of the value axis, from 0 to at least the largest value. */
function axisTitles(
  rows?: readonly ChartRow[],
  keys: readonly string[] = defaultKeys,
  splitNumber = defaultIntervals,
  round = false,
): number[] {
  if (!rows) return []
  const values = numDatas(rows, keys)
  const step = tickValue(values, splitNumber, round)
  const label = (place: number) => numberUtil.toFixed(numberUtil.accMul(step, place), 2)
  const labels = Array.from({length: splitNumber}, (_, place) => label(place))
  return Math.max(...labels) < Math.max(...values) ? [...labels, label(splitNumber)] : labels
}

/** Copies of the rows that also say, as `num_progress`, how far each bar reaches. */
function barProgress(rows: readonly ChartRow[], most: number, keys: readonly string[] = defaultKeys): ChartRow[] {
  return rows.map(row => {
    const ratios = most > 0 ? keys.map(key => [`${key}_progress`, row[key] / most]) : []
    return {...toJS(row), ...Object.fromEntries(ratios)}
  })
}

function chartDatas(rows: readonly ChartRow[], keys?: readonly string[], splitNumber?: number, round?: boolean) {
  const labels = axisTitles(rows, keys, splitNumber, round)
  return {axisTitles: labels, data: barProgress(rows, Math.max(...labels), keys), splitNumber: labels.length}
}

/** How much of the whole is done, rounded up; only what is complete is 100%. */
function share(whole?: number | string, done?: number | string): number {
  const [all, part] = [Number(whole ?? 0), Number(done ?? 0)]
  if (!(all > 0 && part > 0)) return 0
  const percent = numberUtil.ceilToFixed(numberUtil.accDiv(numberUtil.accMul(part, 100), all), 0)
  return part < all ? Math.min(percent, 99) : percent
}

/** From the rows of a report to a bar chart. */
export const chartUtil = {numDatas, tickValue, axisTitles, barProgress, chartDatas, share}
