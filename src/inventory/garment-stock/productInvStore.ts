import {PagedStore} from '@/component/lists/paged-store'
import {ProductApi} from '@/core/api'
import {DocSvc} from '@/core/doc/docSvc'
import {MaterialType, ProductType} from '@/core/enums'
import {store} from '@/core/store'
import {fetchWarehouses, type Warehouse} from '../kinds'
import {byWarehouse, type StockField, type StockRow} from '../stock/warehouses'

export type StyleInStock = {
  id: number
  matId: number
  matCode?: string
  matName?: string
  imgIds?: string
  totalNum: number
  spec1Ids?: string
  spec1Names?: string
  spec2Ids?: string
  spec2Names?: string
  skuRealTimes?: StockRow[]
}

/** The warehouses of each quality: how requests name it, and which figure of a stock row is its. */
export const qualities: {key: ProductType; title: string; numType: string; invKey: StockField}[] = [
  {key: ProductType.qualified, title: '合格品库', numType: '0', invKey: 'invNum'},
  {key: ProductType.defective, title: '次品库', numType: '10', invKey: 'defectNum'},
  {key: ProductType.scraps, title: '残品库', numType: '11', invKey: 'scrapNum'},
]

export const ProductTypeKey = (type: ProductType) => qualities.find(({key}) => key === type)?.numType

/** What there is of finished garments, style by style. */
@store
export class ProductInvStore extends PagedStore<StyleInStock> {
  productType = ProductType.qualified
  /** Each style in one line; otherwise with its colours and sizes by warehouse. */
  isBySPU = true
  invs: Warehouse[] = []
  invId?: number

  constructor(
    private productApi: ProductApi,
    private docSvc: DocSvc,
  ) {
    super()
  }

  setProductType(type: ProductType) {
    this.productType = type
  }
  setIsBySPU(isBySPU: boolean) {
    this.isBySPU = isBySPU
    this.pageSize = isBySPU ? 20 : 10
  }
  setInv(inv?: {id?: unknown}) {
    this.invId = inv?.id as number | undefined
  }
  async fetchInv() {
    this.setInvs(await fetchWarehouses(MaterialType.Product, true))
  }
  private setInvs(invs: Warehouse[]) {
    this.invs = invs
  }

  private get quality() {
    return qualities.find(({key}) => key === this.productType) ?? qualities[0]
  }
  /** What the stock of one style is asked for, to be the same as here. */
  get stockParams() {
    const {numType, invKey} = this.quality ?? {}
    return {...(this.invId && {invId: this.invId}), numType, invKey}
  }
  protected params() {
    const {invKey: _, ...asked} = this.stockParams
    return asked
  }
  protected request(jsonParam: object) {
    const {productInvBySpu, productInvBySku} = this.productApi
    return (this.isBySPU ? productInvBySpu : productInvBySku)({jsonParam})
  }

  skusByInv({skuRealTimes = []}: StyleInStock) {
    const {invKey = 'invNum'} = this.quality ?? {}
    // Cells may add up to nothing and still be there, since a count may find less than nothing.
    return byWarehouse(skuRealTimes, invKey).filter(({rows}) => rows.some(row => Number(row[invKey])))
  }
  picturesOf(row: StyleInStock) {
    return this.docSvc.getImageUrlsBy(row)
  }
}
