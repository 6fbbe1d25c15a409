import {DetailStore, type Id} from '@/component/screens/detail-screen'
import {BizParamsStore} from '@/core/bizParamsStore'
import {DocSvc} from '@/core/doc/docSvc'
import {BillType, MaterialType} from '@/core/enums'
import {lineOfRow} from '@/core/material/skuLine'
import {store} from '@/core/store'
import {MaterialLines} from '@/material'
import {boughtAs, type PurchaseFull, purchaseKind} from '../kinds'

/** A purchase order or purchase-in, to read. */
@store
export class FabricPurchaseDetailStore extends DetailStore<PurchaseFull['mainBean'], PurchaseFull['details'][number]> {
  billType = BillType.FabricPurchase
  materialLines = new MaterialLines()

  constructor(
    readonly bizParamStore: BizParamsStore,
    private docSvc: DocSvc,
  ) {
    super()
  }
  setUp(billType: BillType | string = BillType.FabricPurchase) {
    this.billType = Number(billType)
  }
  get document() {
    return purchaseKind(this.billType).document
  }
  get isOrder() {
    return this.document.isOrder
  }
  get materialType() {
    return this.document.materialType
  }
  get isFabric() {
    return this.materialType === MaterialType.Fabric
  }
  get isEnableBatchNo() {
    return this.isFabric && !this.isOrder && this.bizParamStore.isEnableBatchNo
  }
  /** An order's goods come in by bills of this type. */
  get purinType() {
    return boughtAs(this.materialType).bill
  }
  protected read(id: Id) {
    return this.document.api.read({id, wrapper: true})
  }
  protected partsOf(data?: PurchaseFull) {
    const {materialType, docSvc} = this
    const settings = this.bizParamStore.conversionSettings
    const context = {materialType, settings, picturesOf: docSvc.getImageUrlsByArr}
    const lines = data?.details ?? []
    this.materialLines.fill(lines.map(row => lineOfRow(row, context)))
    return super.partsOf(data)
  }
  get attachmentImageUrls() {
    return this.docSvc.getImageUrlsByArr(this.record?.qzDocCaptions?.attachmentDocId)
  }
  /** What has come of each line of an order. */
  get received() {
    return new Map(this.lines.map(({id, receiptNum}) => [id, receiptNum]))
  }
}
