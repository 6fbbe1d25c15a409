import {joinedSpecs} from '@/component/quantities/quantity-grid'
import {DetailStore, type Id} from '@/component/screens/detail-screen'
import {ProductApi} from '@/core/api'
import {BizParamsStore} from '@/core/bizParamsStore'
import {DocSvc} from '@/core/doc/docSvc'
import {MaterialType} from '@/core/enums'
import {store} from '@/core/store'
import {sum} from '@/core/sum'
import {goodsKind} from '../kinds'
import {byBatch, byWarehouse, type StockField, type StockRow} from '../stock/warehouses'

export type CurInvParams = {
  materialType?: MaterialType | string
  /** The fabric, accessory or style as its list has it. */
  materialInfo?: any
  /** Added to what the stock and its flow are asked for; `invKey` is the figure that belongs to the quality. */
  params?: {invId?: Id; numType?: string; invKey?: StockField}
}

/** What there is of one fabric, accessory or style, by warehouse. */
@store
export class CurInvStore extends DetailStore<any, StockRow> {
  materialType = MaterialType.Fabric
  materialInfo?: any
  routeParams: CurInvParams['params'] = {}
  /** Fabric by its batches. */
  showDetail = false

  constructor(
    private productApi: ProductApi,
    private docSvc: DocSvc,
    readonly bizParamStore: BizParamsStore,
  ) {
    super()
  }
  setUp({materialType = MaterialType.Fabric, materialInfo, params}: CurInvParams) {
    this.materialType = Number(materialType)
    this.materialInfo = materialInfo
    this.routeParams = params
  }
  setShowDetail(showDetail: boolean) {
    this.showDetail = showDetail
  }

  protected async read(matId: Id) {
    const [stock, info] = await Promise.all([this.readStock(matId), this.materialInfo ?? this.readInfo(matId)])
    return {...stock, data: {rows: stock.data?.rows, info}}
  }
  private readStock(matId: Id) {
    const {kind, isProduct, routeParams} = this
    if (isProduct) return this.productApi.productInvBySku({jsonParam: {pageNo: 1, pageSize: 0, matId, ...routeParams}})
    return kind.api.stock({jsonParam: {matId, wrapper: true, pageSize: 0, ...routeParams}})
  }
  /** Opened by its address alone, as after a reload in the browser. */
  private async readInfo(id: Id) {
    const {data} = await this.kind.api.list({id, wrapper: true, pageNo: 1, pageSize: 1})
    return data?.rows?.[0]
  }
  protected partsOf({rows = [], info}: {rows?: any[]; info?: object}) {
    if (!this.isProduct) return {record: info, lines: rows}
    // Its stock says what its colours and sizes are called, also those in which it no longer comes.
    return {
      record: info && {...rows[0], ...info, ...joinedSpecs(info, rows[0])},
      lines: rows.flatMap(({skuRealTimes}) => skuRealTimes ?? []),
    }
  }

  private get kind() {
    return goodsKind(this.materialType)
  }

  get isProduct() {
    return this.materialType === MaterialType.Product
  }
  private get isFabric() {
    return this.materialType === MaterialType.Fabric
  }
  get kindName() {
    return this.isProduct ? '款式' : this.bizParamStore.materialName(this.materialType)
  }
  get about() {
    const {code, matCode = code, name, matName = name, qzDocCaptions, imgIds} = this.record
    return {code: matCode, name: matName, imageUrls: this.docSvc.getImageUrlsByArr(qzDocCaptions?.imgIds, imgIds)}
  }
  get stockField() {
    return this.routeParams?.invKey ?? 'invNum'
  }

  get canShowDetail() {
    return this.isFabric && this.bizParamStore.isEnableBatchNo
  }
  get isEnableBatchNo() {
    return this.canShowDetail && this.showDetail
  }
  get warehouses() {
    return byWarehouse(this.isEnableBatchNo ? byBatch(this.lines) : this.lines, this.stockField)
  }
  get totalInv() {
    return sum(this.warehouses.map(({total}) => total))
  }
  /** Once for each colour, however many batches it has. */
  get totalPurIn() {
    return sum(this.lines.map(({purchaseNum}) => purchaseNum))
  }

  /** Cloth is bought in one unit and kept in another. */
  get showUnit() {
    return this.bizParamStore.isEnableFabricPurInUnitConversion && String(this.record?.typeId) === '1'
  }
  private get showAccessoriesUnit() {
    const isAccessories = this.materialType === MaterialType.Accessories
    return isAccessories && this.bizParamStore.isEnableAccessoriesPurInUnitConversion
  }
  /** Of what is bought and kept in the same: its table needs none. */
  get ownUnit(): string {
    const {numUnit, numUnitIds} = this.record?.qzCaption ?? {}
    return numUnit ?? numUnitIds ?? ''
  }
  get stockUnit(): string {
    if (this.showUnit) return this.bizParamStore.fabricBaseNumUnit.name
    return (this.showAccessoriesUnit && this.record?.qzCaption?.numUnitIds) || ''
  }
  get awaitedUnit(): string {
    const {numUnit, purchaseNumUnitId} = this.record?.qzCaption ?? {}
    if (this.showUnit) return numUnit ?? ''
    return (this.showAccessoriesUnit && purchaseNumUnitId) || ''
  }
}
