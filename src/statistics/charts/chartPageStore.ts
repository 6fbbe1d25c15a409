/*
 * Holds the rows of a chart card, whose request is handed in from outside. setUp has to run before
 * the first load: freshQuery and request read what it leaves behind, and chartDatas uses its keys
 * and label count to turn the rows gathered so far into labels and bar fractions.
 */
import {PagedStore} from '@/component/lists/paged-store'
import {RefreshState} from '@/component/lists/refresh-list-view/refreshState'
import type {ApiMethod} from '@/core/api'
import {UserStore} from '@/core/session/userStore'
import {store} from '@/core/store'
import {type ChartRow, chartUtil} from './axis'

type Query = Record<string, unknown>
type SetUp = {numKeys: string[]; splitNumber: number; pageSize: number; request?: ApiMethod; requestPrams?: Query}

/** The rows of one chart, page by page: an axis over all that have come, and a bar for each. */
@store
export class ChartPageStore extends PagedStore<ChartRow> {
  pageSize = 6
  numKeys: string[] = []
  splitNumber = 7
  /** A card is made to be loaded. */
  refreshState = RefreshState.HeaderRefreshing
  protected readonly keepsRows = true
  private api?: ApiMethod
  private requestPrams: Query = {}

  constructor(readonly userStore: UserStore) {
    super()
  }

  setUp({request, requestPrams = {}, ...shown}: SetUp) {
    // What remains in `shown` is written straight onto the fields, so its keys must be named like
    // them.
    Object.assign(this, shown)
    this.api = request
    this.requestPrams = requestPrams
  }
  protected freshQuery() {
    return {wrapper: true, ...this.requestPrams}
  }
  protected async request(query: Query) {
    if (!this.api) throw new Error('request is null')
    return this.api(query)
  }

  get chartDatas() {
    return chartUtil.chartDatas(this.source, this.numKeys, this.splitNumber)
  }
  /**
   * An empty chart has nothing to unfold, whatever its state says.
   */
  get hasMoreData() {
    return this.source.length > 0 && this.refreshState !== RefreshState.NoMoreData
  }
}
