import {RefreshState} from '@/component/lists/refresh-list-view/refreshState'
import type {ApiResult} from '@/core/request/client'

type Row = {id?: unknown; [field: string]: any}
type Query = Record<string, unknown>

/**
 * The rows of a list, page by page; list stores extend it. A page counts only when it has arrived, a further page
 * repeats the query of the last fresh load, and an answer that belongs to an older load is dropped. Subclasses carry
 * `@store`.
 */
export abstract class PagedStore<R extends object = Row> {
  source: R[] = []
  refreshState = RefreshState.Idle
  /** The last page that has arrived. */
  pageNo = 1
  pageSize = 20
  searchText = ''
  filterStore?: {getParam: () => Query}
  total = 0
  /** The list's totals, where the server sends them. */
  sum?: Record<string, any>
  /** What the last fresh load asked for; its further pages ask for the same. */
  protected query: Query = {}
  private newestLoad = 0
  /** How many of the server's rows we have been given and not lost since: the next one stands behind them. */
  private received = 0
  /** Taken away while a page was on its way, which may have been read before that. */
  private removedMeanwhile = new Set<unknown>()

  /** Asks the server for one page. */
  protected abstract request(query: Query): Promise<ApiResult>
  /** What the next fresh load asks for, beside the page and the search text. */
  protected params(): Query {
    return this.filterStore?.getParam() ?? {}
  }
  /** The whole of it. Only a list whose requests differ in the common fields too says this itself. */
  protected freshQuery(): Query {
    const {searchText} = this
    return {wrapper: true, ...(searchText && {searchToken: searchText}), ...this.params()}
  }
  /** The answer's rows; `undefined` where it has none. */
  protected rowsOf(data: any): R[] | undefined {
    return data?.rows
  }
  /** Whether no more rows follow. */
  protected isLast(count: number): boolean {
    return count < this.pageSize
  }
  /** What the rows shown become when more have come. */
  protected join(shown: R[], more: R[]): R[] {
    return [...shown, ...more]
  }

  updateRefreshState(state: RefreshState) {
    this.refreshState = state
  }
  setSearchText(text: string) {
    this.searchText = text
  }

  /** A fresh load, or the next page. Rejects with the request's error after having noted it. */
  async fetchData(isHeader = true): Promise<void> {
    // Without pages all rows have come at once.
    if (!isHeader && !this.pageSize) return
    const load = ++this.newestLoad
    this.removedMeanwhile.clear()
    if (isHeader) this.begin()
    else this.refreshState = RefreshState.FooterRefreshing
    const pageNo = isHeader ? 1 : Math.floor(this.received / this.pageSize) + 1
    try {
      const {data} = await this.request({...this.query, pageNo, pageSize: this.pageSize})
      if (load !== this.newestLoad) return
      const isStuck = this.take(data, pageNo)
      // The page held only rows that are shown already: without a new row the list would never ask again.
      if (isStuck) await this.fetchData(false)
    } catch (error) {
      if (load !== this.newestLoad) return
      this.updateRefreshState(RefreshState.Failure)
      throw error
    }
  }

  /**
   * Loads all that is shown anew, as after a record was changed, and puts it in place at once: the list stays where it
   * is. After a failure nothing old is left to be taken for the new.
   */
  async refresh(): Promise<void> {
    const load = ++this.newestLoad
    this.removedMeanwhile.clear()
    const {query, pageSize} = this
    const pageNos = Array.from({length: this.pageNo}, (_, place) => place + 1)
    try {
      const answers = await Promise.all(pageNos.map(pageNo => this.request({...query, pageNo, pageSize})))
      if (load === this.newestLoad) this.replaceAll(answers)
    } catch (error) {
      if (load !== this.newestLoad) return
      this.begin()
      this.updateRefreshState(RefreshState.Failure)
      throw error
    }
  }
  private replaceAll(answers: ApiResult[]) {
    if (answers.every(({data}) => this.rowsOf(data))) this.source = []
    for (const [place, {data}] of answers.entries()) this.take(data, place + 1)
  }

  private begin() {
    this.query = this.freshQuery()
    this.source = []
    this.received = 0
    this.pageNo = 1
    this.refreshState = RefreshState.HeaderRefreshing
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
    const fresh = rows.filter(row => !known.has((row as Row).id))
    this.source = this.join(this.source, fresh)
    this.pageNo = pageNo
    this.received = (pageNo - 1) * this.pageSize + rows.length - this.removedMeanwhile.size
    this.total = data.total ?? this.source.length
    this.sum = data.sum ?? this.sum
    // Some operations know no pages: they give all they have, and the same again when asked for more.
    const isWhole = !fresh.length && this.source.length >= this.total
    const isLast = isWhole || this.isLast(rows.length)
    this.refreshState = isLast && this.source.length ? RefreshState.NoMoreData : RefreshState.Idle
    return rows.length > 0 && !isLast && (!fresh.length || !this.source.length)
  }

  /** Takes away a row that the list no longer holds on the server either: what follows has moved up. */
  removeRow(id: unknown) {
    this.source = this.source.filter(row => (row as Row).id !== id)
    this.received--
    this.total--
    this.removedMeanwhile.add(id)
  }
  /** Puts a row's new content in its place. */
  replaceRow(changed: R) {
    this.source = this.source.map(row => ((row as Row).id === (changed as Row).id ? changed : row))
  }
}
