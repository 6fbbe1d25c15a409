import {DateUtils} from '@/core/date'
import {store} from '@/core/store'
import {DateFilterViewRangeType, isAllDays, presets} from './countedDays'

type Day = Date | string

export type InitialDateRange = {rangeType: DateFilterViewRangeType; range?: {start: Day; end: Day}}

/** `start` and `end` are days, "YYYY-MM-DD". */
@store
export class DateFilterViewStore {
  rangeType = DateFilterViewRangeType.Week
  /** Stays when another range is chosen, so that it is quickly found again. */
  customDate?: {start: Day; end: Day} = undefined
  start = DateUtils.transferDaySinceToday(6)
  end = DateUtils.currentDate()

  get dateRangeTabsData() {
    return presets.map(({title}, place) => ({title, isSelected: place === this.rangeType}))
  }
  get dateRangeSelected() {
    return this.rangeType === DateFilterViewRangeType.Custome
  }
  get customTitle() {
    return this.customTitleIn('-')
  }
  /** With its year where that isn't this one: in few signs, for it must stand beside the others. */
  customTitleIn(sign: '-' | '/') {
    if (!this.customDate) return '自定义'
    if (isAllDays(this.customDate)) return '全部时间'
    const days = [this.customDate.start, this.customDate.end]
    const pattern = DateUtils.needsYear(days) ? 'YY/MM/DD' : `MM${sign}DD`
    return days.map(day => DateUtils.formatDateTimeToCustom(day, pattern)).join(' - ')
  }

  /** A preset keeps the days it is given: they are what the other screen has shown. */
  begin({rangeType, range}: InitialDateRange) {
    this.rangeType = rangeType
    if (range) this.setDays(range)
  }
  choosePreset(rangeType: Exclude<DateFilterViewRangeType, DateFilterViewRangeType.Custome>) {
    this.rangeType = rangeType
    this.end = DateUtils.currentDate()
    this.start = DateUtils.transferDaySinceToday(presets[rangeType].days - 1)
  }
  chooseDays(range: {start: Day; end: Day}) {
    this.rangeType = DateFilterViewRangeType.Custome
    this.setDays(range)
  }
  private setDays(range: {start: Day; end: Day}) {
    if (this.dateRangeSelected) this.customDate = range
    this.start = DateUtils.stringFromDate(range.start)
    this.end = DateUtils.stringFromDate(range.end)
  }
}
