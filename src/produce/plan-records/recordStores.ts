import {inputRow} from '@/component/forms/form-store'
import {allTime, billTimeParams, type DateFilterValue} from '@/component/lists/date-filter-sheet'
import {PagedStore} from '@/component/lists/paged-store'
import {byCell, type ColorsAndSizes, Quantities, type SkuRow} from '@/component/quantities/quantity-grid'
import {DetailStore} from '@/component/screens/detail-screen'
import {EditStore, type Id, type SaveRequest} from '@/component/screens/edit-screen'
import {type Answered, type FullAnswered, ProduceApi} from '@/core/api'
import {store} from '@/core/store'

/** What was ordered at once: a plan's first quantities, or more of them later. */
export type RecordRow = Answered<'planRecord'> & {editable?: number}
type FullRecord = FullAnswered<'planRecord'>
type RecordLine = FullRecord['details'][number]

@store
export class ProduceRecordListStore extends PagedStore<RecordRow> {
  pageSize = 0
  dateFilterData = allTime()
  planId: Id = ''
  protected readonly keepsRows = true

  constructor(private produceApi: ProduceApi) {
    super()
  }
  setPlan(id: Id) {
    this.planId = id
  }
  protected request(query: object) {
    return this.produceApi.recordList(query)
  }
  protected params() {
    return {planId: this.planId}
  }
  protected periodParams(period: DateFilterValue) {
    const {billTimeGte, billTimeLte} = billTimeParams(period)
    return {createdDateGte: billTimeGte, createdDateLte: billTimeLte}
  }
}

@store
export class ProduceRecordStore extends DetailStore<FullRecord['mainBean'], RecordLine> {
  constructor(private produceApi: ProduceApi) {
    super()
  }
  protected read(id: Id) {
    return this.produceApi.recordDetail({id, wrapper: true})
  }
  async invalid() {
    await this.produceApi.invalidRecord({id: this.id, ver: this.record?.ver})
  }
  async printBarCode(printConfigId?: number | string) {
    await this.produceApi.planRecordPrintBarcode({recordId: this.id, printConfigId})
  }
}

/** The style that a plan makes, with its SKUs; `about` is the plan's name. */
export type PlannedStyle = {
  about?: string
  styleId?: Id
  style?: ColorsAndSizes
  skus: readonly (SkuRow & {id: number})[]
}

/** Changes a record's quantities and its remark. */
@store
export class ProduceRecordEditStore extends EditStore<'remark', FullRecord['mainBean'], FullRecord> {
  readonly quantities = new Quantities()
  private planned: PlannedStyle = {skus: []}
  private lineIds: ReadonlyMap<string, string> = new Map()
  protected headerName = 'mainBean'

  constructor(private produceApi: ProduceApi) {
    super()
  }
  setPlanned(planned: PlannedStyle) {
    this.planned = planned
  }

  protected read(id: Id) {
    return this.produceApi.recordDetail({id, wrapper: true})
  }
  protected show(data: FullRecord) {
    this.quantities.fill(this.planned.style, byCell(data.details))
    this.lineIds = byCell(data.details, 'id')
    super.show(data.mainBean)
  }
  protected rows(record?: FullRecord['mainBean']) {
    return [inputRow('remark', '备注', record?.remark)]
  }
  protected get entered() {
    return this.quantities.entered
  }
  protected setEntered(entered: Record<string, string>) {
    this.quantities.enter(entered)
  }
  protected said(entered: Record<string, string>) {
    return this.quantities.said(entered)
  }

  /** A line that is not sent is gone: a quantity that was taken back to nothing. */
  protected content() {
    const skuIds = byCell(this.planned.skus, 'id')
    const details = this.quantities
      .toLines()
      .map(({key, ...line}) => ({...line, id: this.lineIds.get(key), productSkuId: skuIds.get(key)}))
    if (!details.length) throw new Error('数量不能为0')
    return {mainBean: {remark: '', ...this.params, planId: this.record?.planId}, details}
  }
  protected write(request: SaveRequest) {
    return this.produceApi.replenishPlan(request)
  }
}
