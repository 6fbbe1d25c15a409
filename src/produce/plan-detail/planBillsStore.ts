import {allTime} from '@/component/lists/date-filter-sheet'
import {BillListStore, type Seen} from '@/component/screens/bill-list'
import type {Id} from '@/component/screens/detail-screen'
import {type ApiMethod, ProcessApi, ProduceApi} from '@/core/api'
import {useGlobalData} from '@/core/inject'
import {PermissionSvc} from '@/core/permissionSvc'
import {store} from '@/core/store'
import {type PlanBill, type RecordKind, recordKinds, type StockIn, stockInRights} from './recordKinds'

const isGranted = (rights: {id: string}[]) => rights.some(({id}) => useGlobalData(PermissionSvc).hasPermission(id))

/** A plan's bills of one kind in a period: issues, work that was sent out and came back, what was stocked in. */
@store
export class PlanBillsStore extends BillListStore<PlanBill> {
  protected readonly keepsVoided = true
  protected readonly rights = {}
  pageSize = 0
  dateFilterData = allTime()
  kind: RecordKind = 'fabric'
  planId: Id = ''
  processId?: number = undefined
  private onReload?: () => void
  private isShown = false

  constructor(
    private produceApi: ProduceApi,
    private processApi: ProcessApi,
  ) {
    super()
  }
  open(kind: RecordKind, planId: Id, onReload: () => void) {
    this.kind = kind
    this.planId = planId
    this.onReload = onReload
  }
  /** Pulled down, or for another period. The first time the plan has just been read. */
  async fetchData(isHeader = true) {
    if (isHeader && this.isShown) this.onReload?.()
    this.setShown()
    await super.fetchData(isHeader)
  }
  private setShown() {
    this.isShown = true
  }
  setProcess(process?: {id: number}) {
    this.processId = process?.id
  }
  private get apis() {
    return {produceApi: this.produceApi, processApi: this.processApi}
  }

  get canInvalid() {
    return isGranted(recordKinds[this.kind].rights)
  }
  mayInvalidate(bill: PlanBill) {
    return super.mayInvalidate(bill) && (this.kind !== 'purin' || isGranted(stockInRights(bill)))
  }
  protected params() {
    const {kind, planId, processId} = this
    return kind === 'purin' ? {planId} : {producePlanId: planId, processId}
  }
  protected request(query: object) {
    return (recordKinds[this.kind].list(this.apis) as ApiMethod)(query)
  }
  /** What was stocked in comes as a bill beside its lines. */
  protected rowsOf(data?: {rows?: (PlanBill | StockIn)[]}): PlanBill[] | undefined {
    return data?.rows?.map(row =>
      'planInvBill' in row ? {...row.planInvBill, planInvBillDetails: row.planInvBillDetails} : row,
    )
  }
  protected async invalidate(seen: Seen, bill: PlanBill) {
    await (recordKinds[this.kind].invalidate(this.apis, bill) as ApiMethod)(seen)
  }
}
