import {daysDesc} from '@/component/lists/date-filter-sheet/period'
import {DateUtils} from '@/core/date'
import {store} from '@/core/store'

export enum DateFilterViewRangeType {
  Week = 0,
  HalfMonth = 1,
  Month = 2,
  Custome = 3,
}

/** By place in `DateFilterViewRangeType`; each ends today. */
export const presets = [
  {title: '近7天', days: 7},
  {title: '近15天', days: 15},
  {title: '近30天', days: 30},
] as const

/** Whatever the books hold lies between them. */
const allDays = {start: '2000-01-01', end: '2099-12-31'}
export const isAllDays = ({start, end}: {start: unknown; end: unknown}) =>
  start === allDays.start && end === allDays.end

/**
 * The days that a list or report counts: `days = new CountedDays()`. A preset range ends today, whatever day it is by
 * the next fresh load; one that was chosen by hand stays.
 */
@store
export class CountedDays {
  start = ''
  end = ''
  rangeType: DateFilterViewRangeType
  /** How often they were changed elsewhere than in the chips that show them: these then begin anew. */
  timesWidened = 0

  constructor(rangeType = DateFilterViewRangeType.Week) {
    this.rangeType = rangeType
    this.moveOn()
  }
  choose(start: string, end: string, rangeType = DateFilterViewRangeType.Custome) {
    Object.assign(this, {start, end, rangeType})
    this.moveOn()
  }
  /** From this day on, or all there are. */
  widen(start?: string, end = DateUtils.currentDate()) {
    this.timesWidened++
    const {start: first, end: last} = start ? {start, end} : allDays
    this.choose(first, last)
  }
  get areAll() {
    return isAllDays(this)
  }
  /** What was answered for these days is not that of others. */
  get key() {
    return `${this.start} ${this.end}`
  }
  /** As it is said in a sentence; empty for all days. */
  get name(): string {
    if (this.areAll) return ''
    return presets[this.rangeType as keyof typeof presets & number]?.title ?? daysDesc(this.start, this.end)
  }
  /** The query fields of these days. */
  query(key: string): Record<string, string> {
    return {[`${key}Gte`]: `${this.start} 00:00:00`, [`${key}Lte`]: `${this.end} 23:59:59`}
  }
  moveOn() {
    const preset = presets[this.rangeType as keyof typeof presets & number]
    if (!preset) return
    this.start = DateUtils.transferDaySinceToday(preset.days - 1)
    this.end = DateUtils.currentDate()
  }
  /** Whether it ends on another day than before. */
  hasMovedOn() {
    const {end} = this
    this.moveOn()
    return end !== this.end
  }
}
