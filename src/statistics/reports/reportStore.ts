import {CountedDays, type DateFilterViewRangeType} from '@/component/lists/date-filter-view'
import {PagedStore} from '@/component/lists/paged-store'
import type {ImageUrlItem} from '@/core/doc/docSvc'

type Days = {start: string; end: string}

/** The days of a screen, handed to the one that it opens. */
export type DayRange = {dateIndex?: DateFilterViewRangeType; customDate?: Days}

export const daysAs = (name: string, {start, end}: Days) => ({
  [`${name}Gte`]: `${start} 00:00:00`,
  [`${name}Lte`]: `${end} 23:59:59`,
})

type Placed = {index?: number}
/** A style or material is shown with its picture. */
export type Pictured = {code?: string | null; name?: string; imageUrls: ImageUrlItem[]}

/** A material's name: metres stand beside kilograms, and buttons beside packs. */
export const withUnit = (name = '', unit?: string) => (unit ? `${name}（${unit}）` : name)

/** Figures of some days, and below them the rows that make them up. Subclasses carry `@store`. */
export abstract class ReportStore<Answered extends object, Shown extends object = Answered> extends PagedStore<
  Shown & Placed,
  {rows?: Answered[]}
> {
  readonly days = new CountedDays()
  /** Nothing while that of these days isn't known. */
  summary?: Record<string, any> = undefined
  private summaryDays = ''
  /** What stands in the summary could not be replaced by that of the chosen days. */
  isSummaryOld = false

  /** Who sees the rows; the figures are everybody's who sees the screen. */
  abstract get listRight(): {id: string}
  /** Where the figures don't come with the rows. */
  protected summarise?(): Promise<{data?: any}>

  openOn({customDate, dateIndex}: DayRange) {
    if (customDate) this.days.choose(customDate.start, customDate.end, dateIndex)
  }
  protected setSummary(summary?: Record<string, any>) {
    if (summary) Object.assign(this, {summary, summaryDays: this.days.key})
    this.isSummaryOld = false
  }
  private keepOldSummary() {
    if (this.summaryDays !== this.days.key) this.summary = undefined
    this.isSummaryOld = true
  }
  /** All that the screen shows, from its beginning; the summary also where the rows fail, and the other way round. */
  async load() {
    const rows = this.fetchData()
    await Promise.all([rows, this.loadSummary(rows)])
  }
  /** The same in its place, unasked: what fails leaves what is there, and says that it is old. */
  async refresh() {
    await this.loadSummary(super.refresh()).catch(error => qxlog(`report: ${error}`))
  }
  private async loadSummary(rows: Promise<void>) {
    const {key} = this.days
    // Other days may have been chosen meanwhile.
    const isWanted = () => key === this.days.key
    try {
      const answer = await this.summarise?.()
      if (!answer) await rows
      if (!answer && this.isOutdated) this.keepOldSummary()
      else if (isWanted()) this.setSummary(answer ? answer.data : this.sum)
    } catch (error) {
      if (isWanted()) this.keepOldSummary()
      throw error
    }
  }
  protected arranged(rows: (Shown & Placed)[]) {
    return rows.map((row, place) => ({...row, index: place + 1}))
  }
}
