import {
  allTime,
  billTimeParams,
  type DateFilterValue,
  dateDesc,
  daysDesc,
  thisMonth,
} from '@/component/lists/date-filter-sheet/period'
import type {CountedDays} from '@/component/lists/date-filter-view/countedDays'
import {RefreshState} from '@/component/lists/refresh-list-view/refreshState'
import type {Filtering} from '@/component/lists/search-filter-store/searchFilterStore'
import {DateUtils} from '@/core/date'
import type {ApiResult} from '@/core/request/client'

type Row = {id?: unknown; [field: string]: any}
/** The whole number of a bill, as SC2701310004. */
const wholeNumber = /^[A-Z]+\d{10,}$/
type Query = Record<string, unknown>
const all = Symbol('all rows')
const sight = Symbol('those in sight')
/** So many are read at once without anybody noticing. */
const fewPages = 3
/** Its fields, and lists of their values. Of records that nobody has described, anything. */
type FilterOf<R> = string extends keyof R ? string : (keyof R & string) | `${keyof R & string}s`

/**
 * The rows of a list, page by page; list stores extend it. A page counts only when it has arrived, a further page
 * repeats the query of the last fresh load, and an answer that belongs to an older load is dropped. Subclasses carry
 * `@store`.
 */
export abstract class PagedStore<R extends object = Row, Page = {rows?: R[]}> {
  source: R[] = []
  refreshState = RefreshState.Idle
  /** What the last load failed of; a list that is empty says it in its picture. */
  failure?: string
  /** The last page that has arrived. */
  pageNo = 1
  pageSize = 20
  searchText = ''
  filterStore?: {
    getParam: () => Query
    beginLoad?: (isSearching: boolean) => void
    daysName?: string
    widen?: () => void
    without?: (query: Query) => Query
  } & Filtering<FilterOf<R>>
  /** Its rows are bills: who types the whole number of one finds it, whatever the filter says. */
  protected readonly findsNumbers: boolean = false
  /** Who searches finds disabled ones, too: without them he would enter the same once more. */
  protected findsDisabled = false
  /** The period whose rows it shows: `dateFilterData = thisMonth()`. Lists without one leave it out. */
  dateFilterData?: DateFilterValue
  /** The days that it counts, where these are chosen above it. */
  days?: CountedDays
  /** Old rows stay in sight until the new ones arrive: where only the period changes, not what the rows are. */
  protected readonly keepsRows: boolean = false
  /** Not so where it can't do without days, as wages of a month. */
  readonly canShowAllDays: boolean = true
  /** Where its days stand above it, and hold: the oldest day before them on which something is unfinished. */
  openSince?: string
  /** The last one after them, on which something is unfinished or was entered ahead. */
  thereUntil?: string
  total = 0
  /** The list's totals, where the server sends them. */
  sum?: Record<string, number>
  /** What the last fresh load asked for; its further pages ask for the same. */
  protected query: Query = {}
  /** `refreshRow` asks for one row: its operation finds them by `id`, and they are no sums of others. */
  readonly readsRows: boolean = false
  /** The row on which the user works, also on another screen. */
  workedOn?: unknown = undefined
  /** The places of the first and the last row on the screen. */
  private inSight?: [first: number, last: number] = undefined
  private loadedOn = ''
  private newestLoad = 0
  /** Raised by what replaces all rows, and not by a further page. */
  private newestWhole = 0
  /** All that is shown, on its way a second time. */
  private rereading?: Promise<void>
  /** What could not be read anew: the old rows stand there. `all` is the whole list. */
  private missed = new Set<unknown>()
  /** How many of the server's rows we have been given and not lost since: the next one stands behind them. */
  private received = 0
  /** How often each row was asked for by itself: an answer that a newer one will follow counts no more. */
  private rowLoads = new Map<unknown, number>()
  private rowsAsked = 0
  /** Taken away or changed while a page was on its way, which may have been read before that. */
  private removedMeanwhile = new Set<unknown>()
  private changedMeanwhile = new Map<unknown, R>()

  /** What must be known before the first page can be asked for. */
  protected prepare?(): Promise<void>
  /** Asks the server for one page. */
  protected abstract request(query: Query): Promise<ApiResult<NoInfer<Page>>>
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
    const {searchText, dateFilterData} = this
    return {
      wrapper: true,
      ...(searchText && {searchToken: searchText}),
      ...(dateFilterData && this.periodParams(dateFilterData)),
      ...this.params(),
    }
  }
  /** The answer's rows; `undefined` where it has none. Said by itself where these are made of a `Page` of another form. */
  protected rowsOf(data?: Page): R[] | undefined {
    return (data as {rows?: R[]} | undefined)?.rows
  }
  /** Whether no more rows follow. */
  protected isLast(count: number): boolean {
    return count < this.pageSize
  }
  /** What the rows shown become when more have come. */
  protected join(shown: R[], more: R[]): R[] {
    return [...shown, ...more]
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

  /** The text that the rows shown were searched by; the field may say another one already. */
  get searchedText() {
    return String(this.query.searchToken ?? '')
  }

  /** The rows shown may be older than the last change: reading them anew has failed. */
  get isOutdated() {
    return this.missed.size > 0
  }
  get isLoading() {
    return this.refreshState === RefreshState.HeaderRefreshing || !!this.rereading || this.rowsAsked > 0
  }

  updateRefreshState(state: RefreshState) {
    this.refreshState = state
  }
  setSearchText(text: string) {
    this.searchText = text
  }
  setDateFilterData(period: DateFilterValue) {
    this.dateFilterData = period
  }

  /** A fresh load, or the next page. Rejects with the request's error after having noted it. */
  async fetchData(isHeader = true): Promise<void> {
    // Without pages all rows have come at once.
    if (!isHeader && !this.pageSize) return
    if (!isHeader && this.rereading) {
      this.updateRefreshState(RefreshState.FooterRefreshing)
      await this.rereading
      // They ended there, or others have been asked for.
      if (this.refreshState !== RefreshState.Idle) return
    }
    const load = this.beginLoad(isHeader)
    if (isHeader) this.begin()
    else this.refreshState = RefreshState.FooterRefreshing
    const pageNo = isHeader ? 1 : this.pageAt(this.received)
    try {
      if (isHeader && this.prepare) {
        await this.prepare()
        if (load !== this.newestLoad) return
        this.askFor(this.freshQuery())
      }
      let {data} = await this.ask(pageNo)
      if (load !== this.newestLoad) return
      const byNumber = isHeader && !this.rowsOf(data)?.length && this.queryByNumber
      if (byNumber) {
        const found = await this.request({...byNumber, pageNo, pageSize: this.pageSize})
        if (load !== this.newestLoad) return
        if (this.rowsOf(found.data)?.length) {
          this.askFor(byNumber)
          data = found.data
        }
      }
      const skipped = isHeader ? [] : await this.askSkipped(pageNo, data?.total)
      if (load !== this.newestLoad) return
      const isStuck = this.takeAll([...skipped, data], pageNo, isHeader)
      // The page held only rows that are shown already: without a new row the list would never ask again.
      if (isStuck) await this.fetchData(false)
    } catch (error) {
      if (load !== this.newestLoad) return
      this.fail(error, isHeader)
      throw error
    }
  }
  /** Loads the rows that are still to come, for what is done to all of them; `isWanted` may end it early. */
  async fetchRest(isWanted = () => true) {
    const {newestWhole} = this
    const isMore = () => this.refreshState !== RefreshState.NoMoreData && this.source.length < this.total
    while (newestWhole === this.newestWhole && isMore() && isWanted()) await this.fetchData(false)
  }

  private beginLoad(isWhole: boolean) {
    this.removedMeanwhile.clear()
    this.changedMeanwhile.clear()
    if (isWhole) this.newestWhole++
    return ++this.newestLoad
  }
  private get queryByNumber(): Query | undefined {
    const billNo = this.searchedText.trim().toUpperCase()
    const others = this.findsNumbers && wholeNumber.test(billNo) && this.filterStore?.without?.(this.query)
    return others ? {...others, billNo} : undefined
  }
  private askFor(query: Query) {
    this.query = query
  }
  private ask(pageNo: number): Promise<ApiResult> {
    return this.request({...this.query, pageNo, pageSize: this.pageSize})
  }
  private pageAt(place: number) {
    return Math.floor(place / this.pageSize) + 1
  }
  /** Rows that others have taken out of the list let as many unseen ones move up, onto pages that are done with. */
  private async askSkipped(pageNo: number, total = this.total) {
    const moved = Math.max(0, this.total - total)
    const first = this.pageAt(Math.max(0, this.received - moved))
    const answers = await Promise.all(
      Array.from({length: Math.max(0, pageNo - first)}, (_, place) => this.ask(first + place)),
    )
    return answers.map(({data}) => data)
  }

  /**
   * Loads all that is shown anew, as after a record was changed, and puts it in place at once: the list stays where it
   * is. A further page that is asked for meanwhile follows on it. After a failure the rows stay, and the list says that
   * they are not the newest.
   */
  async refresh(): Promise<void> {
    const isEmptyHanded = this.refreshState === RefreshState.Failure && !this.source.length
    // It fails in its own place.
    if (this.refreshState === RefreshState.HeaderRefreshing || isEmptyHanded) return this.fetchData().catch(() => {})
    const mine = this.reread()
    this.setRereading(mine)
    await mine
    if (this.rereading === mine) this.setRereading()
  }
  /** Others tell that something has changed: of a long list the row on which the user works will do. */
  async refreshChanged() {
    if (this.workedOn !== undefined && this.pageNo > fewPages) await this.refreshRow(this.workedOn)
    else await this.refresh()
  }
  workOn(id?: unknown) {
    this.workedOn = id
  }
  private setRereading(reading?: Promise<void>) {
    this.rereading = reading
  }
  /** What was asked for ends before today. */
  private get isOfYesterday() {
    return !!this.loadedOn && this.loadedOn !== DateUtils.currentDate()
  }
  private async reread() {
    // A page that was on its way is asked for again with the others.
    const isPaging = this.refreshState === RefreshState.FooterRefreshing
    const load = this.beginLoad(true)
    if (this.isOfYesterday) this.askAnew()
    const pageNo = this.pageNo + (isPaging ? 1 : 0)
    try {
      const answers = await Promise.all(Array.from({length: pageNo}, (_, place) => this.ask(place + 1)))
      const pages = answers.map(({data}) => data)
      if (load === this.newestLoad) this.takeAll(pages, pageNo, pages.every(this.rowsOf))
    } catch (error) {
      if (load === this.newestLoad) this.miss(error, all)
    }
  }
  /** What is shown stays, and the list says that it may be old. */
  private miss(error: unknown, what: unknown) {
    qxlog(`not read anew: ${error}`)
    this.missed.add(what)
    if (this.refreshState === RefreshState.FooterRefreshing) this.refreshState = RefreshState.Idle
  }
  /** Tries again what has failed: the whole list, or a few rows of a long one. */
  async readMissed() {
    if (this.missed.has(all)) await this.refresh()
    else await Promise.all([...this.missed].map(what => (what === sight ? this.lookAgain() : this.refreshRow(what))))
  }

  /** As a list tells it while it is scrolled. */
  see({viewableItems}: {viewableItems: {index?: number | null}[]}) {
    const places = viewableItems.map(({index}) => index ?? 0)
    this.inSight = places.length ? [Math.min(...places), Math.max(...places)] : undefined
  }
  /** Reads anew what the user sees again: of a long list no more than what is on the screen, and the totals. */
  async lookAgain() {
    const {inSight, newestWhole} = this
    if (!inSight || this.pageNo <= fewPages || this.isOfYesterday) return this.refresh()
    const before = new Map(this.changedMeanwhile)
    const [first, last] = inSight.map(place => this.pageAt(place)) as [number, number]
    this.rowsAsked++
    try {
      const answers = await Promise.all(Array.from({length: last - first + 1}, (_, place) => this.ask(first + place)))
      const pages = answers.map(({data}) => data)
      if (newestWhole === this.newestWhole) this.takeInPlace(pages, before)
    } catch (error) {
      if (newestWhole === this.newestWhole) this.miss(error, sight)
    } finally {
      this.endRow()
    }
  }
  private takeInPlace(pages: any[], changedBefore: ReadonlyMap<unknown, R>) {
    this.missed.delete(sight)
    const read = new Map(pages.flatMap(page => this.rowsOf(page) ?? []).map(row => [(row as Row).id, row]))
    this.source = this.source.map(row => {
      const {id} = row as Row
      return this.changedMeanwhile.get(id) === changedBefore.get(id) ? (read.get(id) ?? row) : row
    })
    this.takeTotals(pages.at(-1))
  }
  /** What has left the list lets as many rows move up: the next page begins that much earlier. */
  private takeTotals({total = this.total, sum = this.sum}: {total?: number; sum?: Record<string, number>} = {}) {
    this.received -= Math.max(0, this.total - total)
    this.total = total
    this.sum = sum
  }

  /**
   * Loads one row anew in its place, and the totals, as after its record was changed elsewhere. One that has come to its
   * end stays in sight, so that a slip is noticed. Fails like `refresh`.
   */
  async refreshRow(id: unknown) {
    if (!this.readsRows || this.isOfYesterday) return this.refresh()
    const whole = this.newestWhole
    const load = (this.rowLoads.get(id) ?? 0) + 1
    this.rowLoads.set(id, load)
    const isWanted = () => whole === this.newestWhole && load === this.rowLoads.get(id)
    const one = {pageNo: 1, pageSize: 1}
    const totals = this.sum && this.request({...this.query, ...one})
    this.rowsAsked++
    try {
      const answers = await Promise.all([this.request({...this.rowQuery(), ...one, id}), totals])
      if (isWanted()) await this.takeRow(id, ...answers)
    } catch (error) {
      if (isWanted()) this.miss(error, id)
    } finally {
      this.endRow()
    }
  }
  private endRow() {
    this.rowsAsked--
  }
  private takeRow(id: unknown, row: ApiResult, totals?: ApiResult) {
    const [changed] = this.rowsOf(row.data) ?? []
    // Of several kinds of rows one may be found by no id.
    if (changed && String((changed as Row).id) !== String(id)) return this.refresh()
    this.missed.delete(id)
    if (!changed || this.hasLeft(changed)) this.removeRow(id)
    else this.replaceRow(changed)
    if (totals) this.takeTotals(totals.data)
  }
  /** What a single row is asked for with: nothing that narrows the list. */
  protected rowQuery(): Query {
    const {searchToken: _text, ...query} = this.query
    return this.filterStore?.without?.(query) ?? query
  }
  /** Whether a row no longer belongs here: it was made void, disabled. */
  protected hasLeft(row: R): boolean {
    const {flag} = this.query
    return flag !== undefined && (row as Row).flag !== undefined && String((row as Row).flag) !== String(flag)
  }
  private askAnew() {
    if (this.dateFilterData?.isNow) this.dateFilterData = thisMonth()
    this.days?.moveOn()
    this.filterStore?.beginLoad?.(!!this.searchText)
    this.loadedOn = DateUtils.currentDate()
    this.query = this.freshQuery()
    if (this.findsDisabled && this.searchText && String(this.query.flag) === '1') this.query.flag = undefined
  }
  private begin() {
    this.askAnew()
    if (!this.keepsRows) this.source = []
    this.received = 0
    this.pageNo = 1
    this.refreshState = RefreshState.HeaderRefreshing
  }
  private fail(error: unknown, isFresh: boolean) {
    if (isFresh) {
      this.source = []
      this.missed.clear()
      // Totals of what was asked for before would stand under another tab's or month's name.
      this.sum = undefined
    }
    this.failure = error instanceof Error ? error.message : undefined
    this.refreshState = RefreshState.Failure
  }

  /** Takes pages that follow each other, the last of which is `lastNo`; fresh ones replace what was there. */
  private takeAll(pages: unknown[], lastNo: number, isFresh: boolean) {
    if (isFresh) {
      this.source = []
      this.missed.clear()
    }
    return pages.map((data, place) => this.take(data, lastNo - pages.length + place + 1)).at(-1)
  }

  /** Answers whether the page was full and yet brought nothing to show. */
  private take(data: any, pageNo: number): boolean {
    const rows = this.rowsOf(data)
    if (!rows) {
      this.refreshState = RefreshState.Idle
      return false
    }
    const shown = this.source.map(row => (row as Row).id).filter(id => id !== undefined)
    const known = new Set<unknown>([...shown, ...this.removedMeanwhile])
    const fresh = rows
      .filter(row => !known.has((row as Row).id))
      .map(row => this.changedMeanwhile.get((row as Row).id) ?? row)
    this.source = this.join(this.source, fresh)
    this.pageNo = pageNo
    this.received = (pageNo - 1) * this.pageSize + rows.length - this.removedMeanwhile.size
    this.total = data.total ?? this.source.length
    this.sum = data.sum ?? this.sum
    if (pageNo === 1) {
      this.openSince = data.openSince
      this.thereUntil = data.thereUntil
    }
    // Some operations know no pages: they give all they have, and the same again when asked for more.
    const isWhole = !fresh.length && this.source.length >= this.total
    const isLast = isWhole || this.isLast(rows.length)
    this.refreshState = isLast && this.source.length ? RefreshState.NoMoreData : RefreshState.Idle
    return rows.length > 0 && !isLast && (!fresh.length || !this.source.length)
  }

  /** Takes away a row that the list no longer holds on the server either: what follows has moved up. */
  removeRow(id: unknown) {
    this.removedMeanwhile.add(id)
    const rest = this.source.filter(row => (row as Row).id !== id)
    if (rest.length === this.source.length) return
    this.source = rest
    this.received--
    this.total--
    // It tells itself what it fails of.
    if (!this.source.length && this.refreshState === RefreshState.Idle) this.fetchData(false).catch(() => {})
  }
  /** Puts a row's new content in its place. */
  replaceRow(changed: R) {
    this.changedMeanwhile.set((changed as Row).id, changed)
    this.source = this.source.map(row => ((row as Row).id === (changed as Row).id ? changed : row))
  }
}
