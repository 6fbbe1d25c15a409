import {RefreshState} from '@/component/lists/refresh-list-view/refreshState'
import {useGlobalData} from '@/core/inject'
import {PermissionSvc} from '@/core/permissionSvc'
import type {ApiResult} from '@/core/request/client'
import {Asking, type Query, type Row} from './asking'

export type Right = {id: string}

const {Idle, HeaderRefreshing, FooterRefreshing, NoMoreData, Failure} = RefreshState

/** The rows shown as they came: what is observed takes long to be written anew. */
const texts = new WeakMap<object, string>()
const textOf = (row: object) => texts.get(row) ?? JSON.stringify(row)

const idOf = (row: object) => (row as Row).id

/**
 * The rows of a list; list stores extend it. It always asks for all that it shows in one request, so that none is missing
 * or stands there twice, whatever others do meanwhile. Only the newest request counts. Subclasses carry `@store`.
 */
export abstract class PagedStore<R extends object = Row, Page = {rows?: R[]}> extends Asking<R> {
  source: R[] = []
  total = 0
  /** The list's totals, where the server sends them. */
  sum?: Record<string, number>
  /** Where its days stand above it, and hold: the oldest day before them on which something is unfinished. */
  openSince?: string
  /** The last one after them, on which something is unfinished or was entered ahead. */
  thereUntil?: string
  refreshState = Idle
  /** What the last load failed of; a list that is empty says it in its picture. */
  failure?: string
  /** The rows shown may be older than the last change: reading them anew has failed. */
  isOutdated = false
  /** So many rows come first, and twice as many at the end of those shown; 0 for all at once. */
  pageSize = 20
  /** Old rows stay in sight until the new ones arrive: where only the period changes, not what the rows are. */
  protected readonly keepsRows: boolean = false
  /** How many rows have been asked for and come. */
  private size = 0
  private newestLoad = 0
  /** What is on its way. */
  private newest?: Promise<void> = undefined
  /** Rows to which the user has done something. */
  private touched = new Set<unknown>()

  protected may(right?: Right): boolean {
    return !!right && useGlobalData(PermissionSvc).hasPermission(right.id)
  }
  /** What must be known before the first page can be asked for. */
  protected prepare?(): Promise<void>
  /** Asks the server for the first rows, `pageSize` of them. */
  protected abstract request(query: Query): Promise<ApiResult<NoInfer<Page>>>
  /** The answer's rows; `undefined` where it has none. Said by itself where these are made of a `Page` of another form. */
  protected rowsOf(data?: Page): R[] | undefined {
    return (data as {rows?: R[]} | undefined)?.rows
  }
  /** Whether no more rows follow. */
  protected isLast(count: number, size: number): boolean {
    return count < size
  }
  /** How the list shows them: grouped, numbered. */
  protected arranged(rows: R[]): R[] {
    return rows
  }

  updateRefreshState(state: RefreshState) {
    this.refreshState = state
  }

  /** A fresh load, or more rows. Rejects with the request's error after having noted it. */
  async fetchData(isHeader = true): Promise<void> {
    if (isHeader) this.searchedText = this.searchText
    if (isHeader || this.pageSize) await this.ask(isHeader ? HeaderRefreshing : FooterRefreshing)
  }
  /** Loads the rows that are still to come, for what is done to all of them. */
  async fetchRest() {
    while (this.refreshState === Idle && this.pageSize && this.size < this.total) await this.fetchData(false)
  }
  /**
   * Asks again for what it shows. The list stays where it is, and the same answer changes nothing. After a failure the rows
   * stay, and the list says that they are old.
   */
  async refresh(): Promise<void> {
    const isEmptyHanded = this.refreshState === Failure && !this.source.length
    await this.ask(isEmptyHanded ? HeaderRefreshing : this.refreshState).catch(() => {})
  }

  /**
   * What was on its way is asked for again: it may have been read before the last change. What the user has typed since he
   * last searched plays a part only in what he asks for himself.
   */
  private ask(state: RefreshState) {
    this.newest = this.answered(state)
    return this.newest
  }
  /** Whoever waits for what a newer request replaces waits for that. */
  private async answered(state: RefreshState): Promise<void> {
    const load = ++this.newestLoad
    const isOld = () => load !== this.newestLoad
    const isFresh = state === HeaderRefreshing
    const size = isFresh ? this.pageSize : (this.size || this.pageSize) * (state === FooterRefreshing ? 2 : 1)
    this.begin(state)
    try {
      if (isFresh && this.prepare) await this.prepare()
      if (isOld()) return this.newest
      const isAnew = isFresh || !this.isOfToday
      if (isAnew) this.askAnew()
      const answerTo = (query: Query) => this.request({...query, pageNo: 1, pageSize: size})
      let {query} = this
      let {data} = await answerTo(query)
      const byNumber = isAnew && !this.rowsOf(data)?.length && !isOld() && this.queryByNumber
      const found = byNumber && (await answerTo(byNumber)).data
      if (found && this.rowsOf(found)?.length) [query, data] = [byNumber, found]
      if (isOld()) return this.newest
      this.take(data, size, query)
    } catch (error) {
      if (isOld()) return this.newest
      this.fail(error, state)
      throw error
    }
  }
  private begin(state: RefreshState) {
    this.refreshState = state
    if (state !== HeaderRefreshing) return
    if (!this.keepsRows) this.source = []
    this.touched.clear()
  }
  private take(data: any, size: number, query: Query) {
    const rows = this.rowsOf(data)
    Object.assign(this, {newest: undefined, isOutdated: false, size, query})
    if (rows) {
      this.show(this.arranged(this.withTouched(rows)))
      const {total = rows.length, sum, openSince, thereUntil} = data ?? {}
      Object.assign(this, {total, sum: sum ?? this.sum, openSince, thereUntil})
    }
    const isEnd = rows && this.pageSize && this.source.length && this.isLast(rows.length, size)
    // Once: whoever draws the list would hear of each change, also of one that is taken back.
    this.refreshState = isEnd ? NoMoreData : Idle
  }
  private fail(error: unknown, state: RefreshState) {
    this.newest = undefined
    if (state !== HeaderRefreshing && state !== FooterRefreshing) {
      qxlog(`not read anew: ${error}`)
      this.isOutdated = true
      return
    }
    // Totals of what was asked for before would stand under another tab's or month's name.
    if (state === HeaderRefreshing) Object.assign(this, {source: [], sum: undefined, isOutdated: false})
    this.failure = error instanceof Error ? error.message : undefined
    this.refreshState = Failure
  }

  /** What the user has done has put some out of the list. Those that are still in it leave as soon as others put them out. */
  private withTouched(rows: R[]) {
    for (const row of rows) this.touched.delete(idOf(row))
    const all = [...rows]
    for (const [place, row] of this.source.entries()) if (this.touched.has(idOf(row))) all.splice(place, 0, row)
    return all
  }
  /** Rows that are as they were stay the same objects: nothing of them is drawn anew. */
  private show(rows: R[]) {
    const shown = this.source.slice()
    const before = new Map(shown.map(row => [textOf(row), row]))
    const came = rows.map(textOf)
    const now = rows.map((row, place) => before.get(came[place] as string) ?? row)
    if (now.length === shown.length && now.every((row, place) => row === shown[place])) return
    this.source = now
    for (const [place, row] of this.source.slice().entries()) texts.set(row, came[place] as string)
  }

  /** What the user has done to a row is seen at once. It stays until the next fresh load, so that a slip is noticed. */
  replaceRow(changed: R) {
    this.touched.add(idOf(changed))
    this.updateRow(changed)
  }
  /** One that was read anew by itself. */
  protected updateRow(changed: R) {
    this.change(this.source.map(row => (idOf(row) === idOf(changed) ? changed : row)))
  }
  removeRow(id: unknown) {
    this.touched.delete(id)
    this.change(this.source.filter(row => idOf(row) !== id))
  }
  private change(rows: R[]) {
    this.source = rows
    // What is on its way may have been read before.
    if (this.newest) void this.refresh()
  }
}
