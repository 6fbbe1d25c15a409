import {BizParamsStore} from '@/core/bizParamsStore'
import {MaterialType} from '@/core/enums'
import {useGlobalData} from '@/core/inject'
import {type GoodsRow, lineOfGoods} from '@/core/material/goodsLine'
import type {MaterialSkuLine, SkuStock} from '@/core/material/skuLine'
import {type ColumnName, MaterialBillStore} from '@/material'
import {goodsKind} from '../kinds'

/** Whether its batches are told apart. */
export const hasBatches = (type: MaterialType) =>
  type === MaterialType.Fabric && useGlobalData(BizParamsStore).isEnableBatchNo

/** With the batch before them, where there is one. */
export const withBatch = (type: MaterialType, columns: ColumnName[]): ColumnName[] =>
  hasBatches(type) ? ['batchNo', ...columns] : columns

/** A bill about goods in a warehouse, of whatever kind. Subclasses carry `@store`. */
export abstract class GoodsBillStore<Key extends string> extends MaterialBillStore<Key> {
  materialType = MaterialType.Fabric

  setMaterialType(type: MaterialType | string = MaterialType.Fabric) {
    this.materialType = Number(type)
  }
  get kind() {
    return goodsKind(this.materialType)
  }
  get kindName() {
    return useGlobalData(BizParamsStore).materialName(this.materialType)
  }
  get isEnableBatchNo() {
    return hasBatches(this.materialType)
  }
  /** What the header's row holds, also while another one is still empty. */
  protected chosenId(key: Key) {
    return this.itemPropsForKey(key, 'paramValue') || undefined
  }
  protected lineOf(row: object): MaterialSkuLine {
    return lineOfGoods(row as GoodsRow, this.lineContext)
  }
  protected header(billTime: string): object {
    return {matType: this.kind.matType, billTime, ...this.params}
  }
  /** The same for all lines: which goods, of which batch. */
  protected skuOf({matId, spec1Id, spec2Id, batchNo}: MaterialSkuLine) {
    return {matId, spec1Id, spec2Id: spec2Id ?? '', ...(this.isEnableBatchNo && {batchNo})}
  }

  /** What is there of all lines now. */
  protected async fetchStock(invId: unknown) {
    const stock = await this.stockIn(invId)
    if (stock) this.materialLines.setStock(stock, this.isEnableBatchNo)
  }
  protected async stockIn(invId: unknown): Promise<SkuStock[] | undefined> {
    const {rows} = this.materialLines
    if (!rows.length || !invId) return
    this.materialLines.forgetStock()
    const skuIds = [...new Set(rows.map(({skuId}) => skuId))].join(',')
    return (await this.kind.api.stock({skuIds, invId, wrapper: true, pageSize: 0})).data?.rows
  }
}
