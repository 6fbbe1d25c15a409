import {thisMonth} from '@/component/lists/date-filter-sheet'
import {PagedStore} from '@/component/lists/paged-store'
import {CacheSvc, type DirectCode} from '@/core/cacheSvc'
import {MaterialType} from '@/core/enums'
import {grouped} from '@/core/grouped'
import {store} from '@/core/store'
import {type FlowLine, type FlowRow, fetchWarehouses, goodsKind, type Warehouse} from '../kinds'

/** What one bill has moved of a material. A transfer inside the factory has two: out of one warehouse, into the other. */
export type InvFlowRecord = FlowRow & {id: string}

export type FlowOf = {
  materialType: MaterialType
  id: number | string
  /** What the stock beside it was asked for: a quality, a warehouse. */
  routeParams?: object
}

const monthOf = ({createdDate}: InvFlowRecord) => createdDate.slice(0, 7)

@store
export class InvFlowStore extends PagedStore<InvFlowRecord, {rows?: FlowRow[]}> {
  of: FlowOf = {materialType: MaterialType.Fabric, id: ''}
  dateFilterData = thisMonth()
  invs: Warehouse[] = []
  invBillType: readonly DirectCode[] = []
  invId?: number
  bizType?: number
  /** What was moved, by SKU, of each record that was opened once. */
  private lines = new Map<string, FlowLine[]>()
  private openId?: string

  constructor(private cacheSvc: CacheSvc) {
    super()
  }
  setUp(of: FlowOf) {
    this.of = of
  }
  private get kind() {
    return goodsKind(this.of.materialType)
  }

  setInv(inv?: {id?: unknown}) {
    this.invId = inv?.id as number | undefined
  }
  setBillType(type?: {id?: unknown}) {
    this.bizType = type?.id as number | undefined
  }

  protected params() {
    // The warehouse by which the stock was filtered is none that the user has chosen here.
    const {invId: _, ...asked} = (this.of.routeParams ?? {}) as {invId?: unknown}
    const {bizType, invId} = this
    return {matId: this.of.id, ...(bizType !== undefined && {bizType}), ...asked, ...(invId && {invId})}
  }
  protected async request(query: object) {
    const answer = await this.kind.api.flow(query)
    if (!this.invBillType.length) this.setBillTypes(await this.cacheSvc.fetchDirectCodes(this.kind.billTypes))
    if (!this.invs.length) this.setInvs(await fetchWarehouses(this.of.materialType, true))
    return answer
  }
  protected rowsOf(data?: {rows?: FlowRow[]}): InvFlowRecord[] | undefined {
    return data?.rows?.map(row => ({...row, id: `${row.billId} ${row.bizType}`}))
  }
  /** By the month in which they were noted. */
  protected arranged(rows: InvFlowRecord[]) {
    return [...grouped(rows, monthOf).values()].flat()
  }

  /** Who loads the list anew reads its movements anew as well. */
  async fetchData(isHeader = true) {
    if (isHeader) this.forgetLines()
    await super.fetchData(isHeader)
  }
  private forgetLines() {
    this.lines.clear()
    this.open()
  }
  /** What is opened stays so, with what it has moved by now. */
  async refresh() {
    await super.refresh()
    this.forgetClosed()
    const record = this.source.find(({id}) => id === this.openId)
    if (record) await this.fetchSkuFlow(record).catch(() => {})
  }
  private forgetClosed() {
    for (const id of this.lines.keys()) if (id !== this.openId) this.lines.delete(id)
  }
  private setBillTypes(types: readonly DirectCode[]) {
    this.invBillType = types
  }
  private setInvs(invs: Warehouse[]) {
    this.invs = invs
  }

  linesOf({id}: InvFlowRecord) {
    return id === this.openId ? this.lines.get(id) : undefined
  }
  /** Opens a record, or closes it; its lines are asked for once. */
  async toggle(record: InvFlowRecord) {
    if (this.linesOf(record)) return this.open()
    if (!this.lines.has(record.id)) await this.fetchSkuFlow(record)
    this.open(record.id)
  }
  private open(id?: string) {
    this.openId = id
  }
  private async fetchSkuFlow({id, billId, bizType}: InvFlowRecord) {
    const {routeParams, id: matId} = this.of
    const {data} = await this.kind.api.flowLines({
      ...{matId, billId, bizType, wrapper: true, pageSize: 0},
      ...routeParams,
    })
    this.keepLines(id, data?.rows ?? [])
  }
  private keepLines(id: string, lines: FlowLine[]) {
    this.lines.set(id, lines)
  }
}
