import {
  allTime,
  billTimeParams,
  type DateFilterValue,
  dateDesc,
  daysDesc,
  thisMonth,
} from '@/component/lists/date-filter-sheet/period'
import type {CountedDays} from '@/component/lists/date-filter-view/countedDays'
import type {Filtering} from '@/component/lists/search-filter-store/searchFilterStore'
import {DateUtils} from '@/core/date'

export type Row = {id?: unknown; [field: string]: any}
export type Query = Record<string, unknown>
/** The whole number of a bill, as SC2701310004. */
const wholeNumber = /^[A-Z]+\d{10,}$/
/** Its fields, and lists of their values. Of records that nobody has described, anything. */
type FilterOf<R> = string extends keyof R ? string : (keyof R & string) | `${keyof R & string}s`

/** What a list asks for: a text, days and a filter, as the user has last confirmed them. */
export abstract class Asking<R extends object = Row> {
  searchText = ''
  /** What the user has last searched for; the field may say another text already. */
  searchedText = ''
  filterStore?: {
    getParam: () => Query
    beginLoad?: (isSearching: boolean) => void
    daysName?: string
    widen?: () => void
    without?: (query: Query) => Query
  } & Filtering<FilterOf<R>>
  /** The period whose rows it shows: `dateFilterData = thisMonth()`. Lists without one leave it out. */
  dateFilterData?: DateFilterValue
  /** The days that it counts, where these are chosen above it. */
  days?: CountedDays
  /** Not so where it can't do without days, as wages of a month. */
  get canShowAllDays() {
    return true
  }
  /** Its rows are bills: who types the whole number of one finds it, whatever the filter says. */
  protected readonly findsNumbers: boolean = false
  /** Who searches finds disabled ones, too: without them he would enter the same once more. */
  protected findsDisabled = false
  /** What the last fresh load asked for; all that follow ask for the same. */
  protected query: Query = {}
  private askedOn = ''

  /** What the next fresh load asks for, beside the page and the search text. */
  protected params(): Query {
    return this.filterStore?.getParam() ?? {}
  }
  /** The period as this list's server operation wants it. */
  protected periodParams(period: DateFilterValue): Query {
    return billTimeParams(period)
  }
  /** The whole of it. Only a list whose requests differ in the common fields too says this itself. */
  protected freshQuery(): Query {
    const {searchedText, dateFilterData} = this
    return {
      wrapper: true,
      ...(searchedText && {searchToken: searchedText}),
      ...(dateFilterData && this.periodParams(dateFilterData)),
      ...this.params(),
    }
  }
  protected askAnew() {
    if (this.dateFilterData?.isNow) this.dateFilterData = thisMonth()
    this.days?.moveOn()
    this.filterStore?.beginLoad?.(!!this.searchedText)
    this.askedOn = DateUtils.currentDate()
    this.query = this.freshQuery()
    if (this.findsDisabled && this.searchedText && String(this.query.flag) === '1') this.query.flag = undefined
  }
  /** Otherwise what was asked for may end the day before. */
  protected get isOfToday() {
    return this.askedOn === DateUtils.currentDate()
  }
  protected get queryByNumber(): Query | undefined {
    const billNo = this.searchedText.trim().toUpperCase()
    const others = this.findsNumbers && wholeNumber.test(billNo) && this.filterStore?.without?.(this.query)
    return others ? {...others, billNo} : undefined
  }

  /** The days that the rows are narrowed to, as they are said in a sentence. */
  get daysName(): string | undefined {
    const {mode, data} = this.dateFilterData ?? {}
    const above = mode === 'range' ? daysDesc(data?.start, data?.end) : dateDesc(this.dateFilterData)
    return above || this.days?.name || this.filterStore?.daysName
  }
  /** The next fresh load shows all days, or those from this one on. */
  widen(start?: string, end?: string) {
    if (this.dateFilterData) this.dateFilterData = allTime()
    this.days?.widen(start, end)
    this.filterStore?.widen?.()
  }
  setSearchText(text: string) {
    this.searchText = text
  }
  setDateFilterData(period: DateFilterValue) {
    this.dateFilterData = period
  }
}
