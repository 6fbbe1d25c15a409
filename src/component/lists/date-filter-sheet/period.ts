import {DateUtils} from '@/core/date'

/** A period that the user chose for a list of bills or a summary. */
export type DateRangeViewCompletionProps = {
  /** By day, by month or by year. */
  mode: 'range' | 'yearmonth' | 'year'
  /** `month` counts from 1. The sheet fills in all four, whatever the mode. */
  data: {start?: Date | string; end?: Date | string; year?: number; month?: number}
  /** Nobody has chosen it: it is whatever month it is. */
  isNow?: boolean
}

/** The same by its shorter name. */
export type DateFilterValue = DateRangeViewCompletionProps

/** What most lists begin with. */
export function thisMonth(): DateFilterValue {
  return {mode: 'yearmonth', data: {year: DateUtils.getYear(), month: DateUtils.getMonth()}, isNow: true}
}

/** No days at all. */
export const allTime = (): DateFilterValue => ({mode: 'range', data: {}})

/** The query fields of a period. The first day goes without a time, the last one with its last second. */
export function billTimeParams(period?: DateRangeViewCompletionProps): {billTimeGte?: string; billTimeLte?: string} {
  const days = period && firstAndLastDay(period)
  return days ? {billTimeGte: days[0], billTimeLte: `${days[1]} 23:59:59`} : {}
}

function firstAndLastDay({mode, data}: DateRangeViewCompletionProps) {
  const {start, end, year, month} = data
  if (mode === 'range') return start && end && [DateUtils.stringFromDate(start), DateUtils.stringFromDate(end)]
  if (mode === 'year') return year && [`${year}-01-01`, `${year}-12-31`]
  return year && month && [DateUtils.getMonthBeginDay(year, month), DateUtils.getMonthLastDay(year, month)]
}

/** "12月3日至1月2日", as it is said in a sentence; with the year where it isn't this one. */
export function daysDesc(start?: Date | string, end?: Date | string): string {
  const [first, last] = [start, end].map(day => day && longDay(day))
  if (!first) return last ? `${last}以前` : ''
  if (!last) return `${first}以来`
  return first === last ? first : `${first}至${last}`
}
export const longDay = (day: Date | string) =>
  DateUtils.formatDateTimeToCustom(day, DateUtils.getYear(day) === DateUtils.getYear() ? 'M月D日' : 'YYYY年M月D日')

const shortDay = (date: Date | string) => DateUtils.formatDateTimeToCustom(date, 'YY/MM/DD')

/** What a chip says of the period. */
export function dateDesc(period?: DateRangeViewCompletionProps): string {
  const {start, end, year, month} = period?.data ?? {}
  if (period?.mode === 'range') return start && end ? `${shortDay(start)}-${shortDay(end)}` : ''
  if (period?.mode === 'year') return year ? `${year}年` : ''
  return year && month ? `${year}年${month}月` : ''
}
