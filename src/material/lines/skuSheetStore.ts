import {AccessoriesApi, FabricApi} from '@/core/api'
import {BizParamsStore} from '@/core/bizParamsStore'
import {DocSvc} from '@/core/doc/docSvc'
import {MaterialType} from '@/core/enums'
import type {Id} from '@/core/material/record'
import {linesOfMaterial, type MaterialSkuLine} from '@/core/material/skuLine'
import {store} from '@/core/store'
import {type LineRow, MaterialLines} from './materialLines'
import {batchesOf, type ColumnName, type LinePurpose, purposes} from './purposes'

export type SkuSheetParams = {
  purpose: LinePurpose
  materialType: MaterialType
  /** The material whose lines are wanted … */
  id?: Id
  /** … or one line that is there already. */
  line?: MaterialSkuLine
  /** Whose stock is shown. */
  invId?: Id
  /** Whose last prices are offered. */
  providerId?: Id
  /** Quantities below 0 can be typed: goods that go back. */
  canReturn?: boolean
  /** That of the material's lines which are there already. */
  airGap?: string
  /** Those lines: what is typed comes on top. */
  taken?: MaterialSkuLine[]
}

const includes = (text: string, part: string) => text.toLowerCase().includes(part.toLowerCase())

/** The lines of one material while they are filled in. */
@store
export class MaterialSkuSheetStore {
  params: SkuSheetParams = {purpose: 'order', materialType: MaterialType.Fabric}
  lines = new MaterialLines()
  searchToken = ''

  constructor(
    private fabricApi: FabricApi,
    private accessoriesApi: AccessoriesApi,
    private docSvc: DocSvc,
    private bizParamsStore: BizParamsStore,
  ) {}

  setUp(params: SkuSheetParams) {
    this.params = params
    if (params.line) this.lines.fill([params.line])
  }

  get isFabric() {
    return this.params.materialType === MaterialType.Fabric
  }
  get batches() {
    return batchesOf({...this.params, keepsBatches: this.bizParamsStore.isEnableBatchNo})
  }
  /** All lines are of the same material. */
  get material(): LineRow | undefined {
    return this.lines.rows[0]
  }
  private get isConverted() {
    return this.params.purpose === 'purchaseIn' && !!this.material?.units.isConverted
  }
  get showAirGap() {
    return this.isFabric && this.isConverted
  }
  /** Stock that is split into batches which nobody has typed yet says nothing. */
  private get showsStock() {
    const {purpose} = this.params
    return !!purposes[purpose].showsStock && this.batches !== 'typed'
  }
  get columns(): ColumnName[] {
    const hidden: Partial<Record<ColumnName, boolean>> = {
      batchNo: !this.batches,
      stockNum: !this.isConverted,
      total: this.params.purpose === 'purchaseIn' && !!this.batches,
      invNum: !this.showsStock,
    }
    return purposes[this.params.purpose].columns.filter(name => !hidden[name])
  }

  get shown(): LineRow[] {
    const {searchToken: token} = this
    if (!token) return this.lines.rows
    return this.lines.rows.filter(row => includes(row.spec1, token) || includes(row.spec2, token))
  }

  async fetchData() {
    const {id, materialType, purpose, invId, providerId, airGap} = this.params
    const api = this.isFabric ? this.fabricApi : this.accessoriesApi
    const {lastPrice} = purposes[purpose]
    const ids = {[this.isFabric ? 'fabricIds' : 'accessoriesIds']: id}
    const [material, stock, prices] = await Promise.all([
      (this.isFabric ? this.fabricApi.fabricDetail : this.accessoriesApi.accessoriesDetail)({
        id,
        wrapper: 'true',
      }),
      this.showsStock
        ? (this.isFabric ? this.fabricApi.fabricInv : this.accessoriesApi.accessoriesInv)({
            matId: id,
            invId,
            wrapper: true,
            pageSize: 0,
          })
        : undefined,
      lastPrice && providerId ? api[lastPrice]({providerId, ...ids}) : undefined,
    ])
    if (!material.data) return
    const skuId = this.isFabric ? 'fabricSkuId' : 'accessoriesSkuId'
    const last: {[field: string]: any}[] = prices?.data?.rows?.flatMap((row: any) => row.details ?? []) ?? []
    const lines = linesOfMaterial(
      material.data,
      {
        materialType,
        settings: this.bizParamsStore.conversionSettings,
        picturesOf: this.docSvc.getImageUrlsByArr,
      },
      {
        stock: stock?.data?.rows,
        prices: new Map(last.map(sku => [String(sku[skuId]), sku.price])),
        byBatch: this.batches === 'stocked',
      },
    )
    this.lines.fill(airGap === undefined ? lines : lines.map(line => ({...line, airGap})))
  }

  setSearchToken(text: string) {
    this.searchToken = text
  }
  /** Of the whole purchase, in percent. */
  get airGap() {
    return this.material?.airGap ?? ''
  }
  /** For all lines, also those that a search hides. */
  setAirGap(typed: string) {
    this.lines.setAirGap(this.lines.rows, typed)
  }

  /** The lines that say something; fails with the message for the user where there is none, or something is wrong. */
  take(): MaterialSkuLine[] {
    const {purpose, canReturn} = this.params
    const {amount} = purposes[purpose]
    this.lines.check({canReturn})
    const filled = this.lines.rows.filter(
      row => row[amount] !== '' && (amount === 'dosage' || Number(row[amount]) !== 0),
    )
    if (!filled.length) throw new Error(amount === 'dosage' ? '请输入用量' : '请输入数量')
    if (amount === 'num' && purposes[purpose].lastPrice && !this.material?.units.rate)
      throw new Error(`请先维护该${this.isFabric ? '面料' : '辅料'}单位的换算关系`)
    return this.lines.toLines(filled)
  }
}
