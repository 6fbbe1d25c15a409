import {DetailStore, type Id} from '@/component/screens/detail-screen'
import {AccessoriesApi, FabricApi} from '@/core/api'
import {DocSvc} from '@/core/doc/docSvc'
import {MaterialType} from '@/core/enums'
import type {MaterialFull} from '@/core/material/record'
import {store} from '@/core/store'
import {sum} from '@/core/sum'
import {goodsKind} from '../kinds'
import {byWarehouse, type StockRow} from '../stock/warehouses'

/** One material and its stock, with what is known of it: who sells it, for how much. */
@store
export class KindStockStore extends DetailStore<any, StockRow> {
  materialType = MaterialType.Fabric
  private productInfo?: any
  /** The warehouses whose rows are folded away. */
  private folded = new Set<number>()

  constructor(
    private fabricApi: FabricApi,
    private accessoriesApi: AccessoriesApi,
    private docSvc: DocSvc,
  ) {
    super()
  }
  setUp(materialType: MaterialType, productInfo?: object) {
    this.materialType = materialType
    this.productInfo = productInfo
  }

  protected async read(id: Id) {
    const [stock, material] = await Promise.all([
      goodsKind(this.materialType).api.stock({matId: id, wrapper: true, pageSize: 0}),
      this.readMaterial(id),
    ])
    return {...stock, data: {rows: stock.data?.rows, material: material?.data}}
  }
  private async readMaterial(id: Id) {
    if (this.materialType === MaterialType.Fabric) return this.fabricApi.fabricDetail({id, wrapper: true})
    if (this.materialType === MaterialType.Accessories)
      return this.accessoriesApi.accessoriesDetail({id, wrapper: true})
  }
  protected partsOf({rows, material}: {rows?: StockRow[]; material?: MaterialFull}) {
    return {record: this.productInfo ?? (material && this.infoOf(material)), lines: rows ?? []}
  }
  private infoOf({mainBean, details = [], purchaseProperties: [supplier] = []}: MaterialFull) {
    const {qzCaption} = mainBean
    const isFabric = this.materialType === MaterialType.Fabric
    return {
      ...mainBean,
      specs: isFabric ? details.map(({qzCaption}) => qzCaption?.colorId).join(' / ') : qzCaption?.spec1Ids,
      className: qzCaption?.classId,
      unit: isFabric ? qzCaption?.numUnit : qzCaption?.numUnitIds,
      // Accessories have a price for each measure.
      price: supplier?.price ?? details.find(({price}) => Number(price))?.price ?? mainBean.price ?? 0,
      providerName: supplier?.qzCaption?.providerId,
    }
  }

  get about() {
    const {code, name} = this.record
    return {code, name, imageUrls: this.docSvc.getImageUrlsBy(this.record)}
  }
  get warehouses() {
    return byWarehouse(this.lines)
  }
  get totalInv() {
    return sum(this.warehouses.map(({total}) => total))
  }
  isOpen(warehouse: number) {
    return !this.folded.has(warehouse)
  }
  toggleExpandFlag(warehouse: number) {
    if (!this.folded.delete(warehouse)) this.folded.add(warehouse)
  }
}
