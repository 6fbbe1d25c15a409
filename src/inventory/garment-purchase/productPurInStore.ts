import {chooseRow, inputRow} from '@/component/forms/form-store'
import type {Id, SaveRequest} from '@/component/screens/edit-screen'
import {ProductApi} from '@/core/api'
import {MaterialType} from '@/core/enums'
import type {GoodsRow} from '@/core/material/goodsLine'
import type {MaterialSkuLine} from '@/core/material/skuLine'
import {permissionMap} from '@/core/permissionMap'
import {store} from '@/core/store'
import {lastGarmentPrices} from '@/material'
import {canAddSupplier} from '@/partner'
import {PrintApi} from '@/print/printApi'
import {PrintStore} from '@/print/printStore'
import {GoodsBillStore} from '../goods/goodsBillStore'

type Key = 'providerId' | 'invId' | 'recorderId' | 'remark'
type Header = {[K in Key]?: any} & {flag?: number; srcType?: number; qzCaption?: Record<string, string>}
type Line = GoodsRow & {
  productId: Id
  productCode?: string
  productName?: string
  productUnitName?: string
  productImgIds?: string
  qzDocCaptions?: {productImgIds?: NonNullable<GoodsRow['qzDocCaptions']>['matImgIds']}
}

/** Garments that were bought ready made. */
@store
export class ProductPurInStore extends GoodsBillStore<Key> {
  materialType = MaterialType.Product
  protected rights = permissionMap.workbench.order.productPurIn
  protected noLines = '请选择需要入库的款号'
  protected hasDefaults = true
  protected readonly showsVoid = true

  constructor(
    private productApi: ProductApi,
    private printApi: PrintApi,
    private printStore: PrintStore,
  ) {
    super()
  }
  get isVoided() {
    return this.record?.flag === -1
  }
  get canSave() {
    return !this.isVoided && super.canSave
  }
  get canPrint() {
    return !!this.printStore.PCConfig
  }
  get canPrintShown() {
    return this.canPrint && !this.isNew && !this.isVoided
  }
  /** Whose stock and prices stand beside the quantities. */
  get source() {
    return {invId: this.chosenId('invId'), providerId: this.chosenId('providerId')}
  }

  protected rows(bill?: Header) {
    const chosen = (key: Key) => ({id: bill?.[key], name: bill?.qzCaption?.[key]})
    const more = {maskClosable: false}
    return [
      chooseRow('providerId', '供应商', chosen('providerId'), {
        ...more,
        isRequired: true,
        missing: '请选择供应商',
        dataKey: 'ProductProvider',
        ...canAddSupplier('ProductProvider'),
      }),
      chooseRow('invId', '仓库', chosen('invId'), {
        ...more,
        isRequired: true,
        missing: '请选择仓库',
        dataKey: this.kind.warehouses,
      }),
      chooseRow('recorderId', '入库人', chosen('recorderId'), {...more, dataKey: 'staff'}),
      inputRow('remark', '备注', bill?.remark),
    ]
  }
  protected read(id: Id) {
    return this.productApi.productPurInDetail({id, wrapper: true})
  }
  protected lineOf(row: object) {
    const {productId, productCode, productName, productUnitName, productImgIds, ...line} = row as Line
    return super.lineOf({
      ...line,
      matId: productId,
      matCode: productCode,
      matName: productName,
      matUnitName: productUnitName,
      matImgIds: productImgIds,
      qzDocCaptions: {matImgIds: line.qzDocCaptions?.productImgIds},
    })
  }

  /** In place of what another supplier asked, or of what was typed before anybody was chosen. */
  async fetchLastPrice() {
    const {rows} = this.materialLines
    const priceOf = await lastGarmentPrices(rows, this.source.providerId)
    for (const row of rows) this.materialLines.set(row, 'price', priceOf(row))
  }

  protected header() {
    return {...this.params, srcType: this.record?.srcType}
  }
  protected content(time: string) {
    if (!this.materialLines.rows.length) throw new Error(this.noLines)
    if (!this.chosenId('invId')) throw new Error('请选择仓库')
    return super.content(time)
  }
  protected lineToSend = ({id, matId: productId, spec1Id, spec2Id, num, price}: MaterialSkuLine) => ({
    ...{id, productId, spec1Id, spec2Id, num, price},
  })
  protected write({jsonParam}: SaveRequest) {
    return this.productApi.updateProductPurIn({jsonParam})
  }
  async printBills(billId = this.id) {
    await this.printApi.printProductPurInBill({printConfigId: this.printStore.PCConfig?.id, billId})
  }
}
