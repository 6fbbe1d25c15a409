/*
 * Holds the state behind the list of work bills and turns it into queries. One flag, isPurIn,
 * decides on the filters, the rights, the endpoint that is read and the one that voids, so setUp
 * has to run before the first request. The chosen process is kept as text and joins the query only
 * when it isn't empty.
 */
import {
  chooseRow,
  codeListRow,
  dateRangeRow,
  filterOf,
  isVoidRow,
  openDaysRow,
} from '@/component/lists/search-filter-store'
import {BillListStore, type Seen} from '@/component/screens/bill-list'
import {type Either, ProcessApi, type RowFrom} from '@/core/api'
import {permissionMap} from '@/core/permissionMap'
import {store} from '@/core/store'

const {processOutSource, processOutSourcePurin} = permissionMap.workbench.process

/** Those that were received have qualities and no receive state. */
export type WorkBill = Either<RowFrom<ProcessApi['outBillList']>, RowFrom<ProcessApi['purInBillList']>>

/**
 * Its empty key is falsy, which is how params knows to leave processId out.
 */
const all = {key: '', title: '全部'}

/** The bills with which work goes out, or those with which it comes back. */
@store
export class ProcessOutSourceListStore extends BillListStore<WorkBill> {
  isPurIn = false
  processes = [all]
  processId = ''
  /**
   * The rows are given as a function because isPurIn is still false while the store is being
   * constructed.
   */
  readonly filterStore = filterOf(() => [
    (this.isPurIn ? dateRangeRow : openDaysRow)('billTime'),
    isVoidRow(),
    ...(this.isPurIn ? [] : [codeListRow('receiptFlags', '接收状态', 'domainReceiveFlag', [0, 1])]),
    chooseRow('processVuzavadId', '加工厂', 'processVuzavad'),
  ])

  constructor(private processApi: ProcessApi) {
    super()
  }
  setUp(isPurIn: boolean) {
    this.isPurIn = isPurIn
  }
  async fetchProcess() {
    const {data} = await this.processApi.processList({pageSize: 0, flag: 1})
    this.setProcesses(data?.rows ?? [])
  }
  private setProcesses(rows: {id: number; name: string}[]) {
    // Ids become text here so that they can be compared with processId, which is a string.
    this.processes = [all, ...rows.map(({id, name}) => ({key: String(id), title: name}))]
  }
  setProcessId(id: string) {
    this.processId = id
  }

  protected get rights() {
    return this.isPurIn ? processOutSourcePurin : processOutSource
  }
  protected params() {
    const {processId, filterStore} = this
    const unfinished = {receiptFlags: '0,1'}
    // Order matters: receiptFlags '0,1' is only a default, and a receiptFlags in super.params()
    // replaces it, so a filter on '1' asks for '1' alone. The chosen process comes last and wins
    // over both.
    return {...(!filterStore.showsFinished && unfinished), ...super.params(), ...(processId && {processId})}
  }
  protected request(query: object) {
    return this.isPurIn ? this.processApi.purInBillList(query) : this.processApi.outBillList(query)
  }
  /**
   * This must branch the same way as request, since the id belongs to the kind of bill that was
   * listed.
   */
  protected invalidate(seen: Seen) {
    return this.isPurIn ? this.processApi.invalidatePurInBill(seen) : this.processApi.invalidateOutBill(seen)
  }
}
