import dayjs, {type ConfigType, type Dayjs} from 'dayjs'
import {factoryTime} from './serverClock'

export const kDayFormatter = 'YYYY-MM-DD'
export const kDayFormatterHm = 'YYYY-MM-DD HH:mm'

const day = (date: Dayjs) => date.format(kDayFormatter)

/** What is no date has no text. */
function text(date: ConfigType, pattern: string) {
  const read = dayjs(date)
  return read.isValid() ? read.format(pattern) : ''
}

/** Lets "2024-3" pass for a month as well as "2024-03". */
const monthOf = (year: number | string, month: number | string) => dayjs(`${year}-${String(month).padStart(2, '0')}-01`)

/** Where several days stand beside each other, all of them say their year as soon as one needs it. */
const needsYear = (dates: readonly ConfigType[]) => dates.some(date => dayjs(date).year() !== factoryTime().year())

/** Days and times as the app shows and sends them. Today and now are the factory's. */
export const DateUtils = {
  kDayFormatter,
  kDayFormatterHm,

  getTimestampMS: () => Date.now(),
  currentDate: () => day(factoryTime()),
  currentTime: () => factoryTime().format('YYYY-MM-DD HH:mm:ss'),
  currentTimeS: () => factoryTime().format('YYYY-MM-DD HH:mm:ss.SSS'),

  stringFromDate: (date: ConfigType) => text(date, kDayFormatter),
  formatDateTimeToM_D: (date: ConfigType) => text(date, 'MM-DD'),
  /** "01-02", or "2026-01-02" of another year: a year ago reads like next week else. */
  shortDay: (date: ConfigType) => text(date, needsYear([date]) ? kDayFormatter : 'MM-DD'),
  shortTime: (date: ConfigType) => text(date, needsYear([date]) ? kDayFormatterHm : 'MM-DD HH:mm'),
  needsYear,
  formatDateTimeToCustom: (date: ConfigType, pattern: string) => text(date, pattern),

  /** Turns "YYYY-MM-DD HH:mm:ss" into "MM-DD HH:mm"; a text without a time stays as it is. */
  formatDateTimeToM_D_H_M<T>(text: T): T | string {
    const [date, time] = typeof text === 'string' ? text.split(' ') : []
    if (!date || time === undefined) return text
    return `${date.split('-').slice(1).join('-')} ${time.split(':').slice(0, -1).join(':')}`
  },

  transferDaySinceToday: (days: number, pattern = kDayFormatter) => factoryTime().subtract(days, 'day').format(pattern),
  transferDayAfterToday: (days: number) => day(factoryTime().add(days, 'day')),
  getTargerPastDays(days: number | string) {
    const today = factoryTime()
    return {startDate: day(today.subtract(Number(days) || 0, 'day')), endDate: day(today)}
  },

  getMonth: (date?: ConfigType) => (date ? dayjs(date) : factoryTime()).month() + 1,
  getYear: (date?: ConfigType) => (date ? dayjs(date) : factoryTime()).year(),
  /** Whole days from the first to the second. */
  daysDiff: (from: ConfigType, to: ConfigType) => dayjs(to).diff(from, 'day'),
  comparerDate: (a: string, b: string) => dayjs(a).isAfter(b),

  getMonthBeginDay: (year: number | string, month: number | string) => day(monthOf(year, month)),
  getMonthLastDay: (year: number | string, month: number | string) => day(monthOf(year, month).endOf('month')),

  /** The same day a month earlier, or that month's last day when it is shorter. */
  getLastMonth: (text: string) => day(dayjs(text).subtract(1, 'month')),

  /** The days between two days, both left out. */
  dateDiff(start?: string, end?: string): string[] {
    if (!start || !end) return []
    const days: string[] = []
    for (let next = dayjs(start).add(1, 'day'); next.isBefore(end, 'day'); next = next.add(1, 'day'))
      days.push(day(next))
    return days
  },
}
