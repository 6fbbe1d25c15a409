import {DefaultTheme} from '@/component/basics/theme'
import type {DataTableColumn} from '@/component/quantities/data-table-view'
import {type Cells, Quantities, specsOf} from '@/component/quantities/quantity-grid'
import {named} from '@/component/quantities/size-table-input/templates'
import {ProductApi} from '@/core/api'
import {cellKey} from '@/core/cell'
import {DocSvc, type ImageUrlItem, type PictureAddresses} from '@/core/doc/docSvc'
import {ChooseMatType} from '@/core/enums'
import {numberUtil} from '@/core/numberUtil'
import {store} from '@/core/store'
import {quantityProblem} from '@/core/typedNumber'

/** A style as the style picker hands it over. */
export type PickedStyle = {
  id: number | string
  code?: string
  name?: string
  /** Ids with commas between them; the names stand in the captions. */
  spec1Ids?: string
  spec2Ids?: string
  costPrice?: number | string
  imgIds?: string
  qzCaption?: {spec1Ids?: string; spec2Ids?: string; numUnitId?: string; matNumUnitId?: string}
  qzDocCaptions?: {imgIds?: PictureAddresses[]}
}

/** A colour in a size, with what is in stock and what was typed. */
type SkuLine = {
  key: string
  spec1Id: string
  spec2Id: string
  color: string
  size: string
  /** Awaited from purchases. */
  purchaseNum: string
  invnum: string
  /** With whoever repairs them, where they are taken back. */
  repairing?: string
  /** What the bill has of it already: more is added to that. */
  taken?: string
  num: string
  price?: number | string
  total: string | number
}

export type ChosenSku = SkuLine & {
  styleId: PickedStyle['id']
  code?: string
  name?: string
  unit?: string
  imageUrls: ImageUrlItem[]
}

type Stock = {invNum: number; purchaseNum: number}
type Named = {id: string; name: string}
type Cell = [color: Named, size: Named]

const total = (num: string, price: unknown) =>
  numberUtil.isNumber(num) && numberUtil.isNumber(price)
    ? String(numberUtil.toFixed(numberUtil.accMul(num, price), 2))
    : 0

type Sheet = Pick<
  SkuQuantitySheetStore,
  'invId' | 'providerId' | 'productInfo' | 'chooseMatType' | 'repairerId' | 'taken'
>

/** Quantities for the colours and sizes of one style, beside its stock. */
@store
export class SkuQuantitySheetStore {
  invId?: PickedStyle['id']
  providerId?: PickedStyle['id']
  productInfo?: PickedStyle
  chooseMatType?: ChooseMatType
  /** Who brings back what he has repaired: all that he still has is proposed. */
  repairerId?: PickedStyle['id']
  taken?: Cells
  private repairing = new Map<string, string>()
  quantities = new Quantities()
  /** By cell: colour id, "_", size id. */
  invs = new Map<string, Stock>()
  /** What lies there in a colour or size in which the style no longer comes. */
  private others: Cell[] = []

  constructor(
    public docSvc: DocSvc,
    public productApi: ProductApi,
  ) {}

  open(sheet: Sheet) {
    this.invId = sheet.invId
    this.providerId = sheet.providerId
    this.productInfo = sheet.productInfo
    this.quantities.style = specsOf(sheet.productInfo)
    this.others = []
    this.chooseMatType = sheet.chooseMatType
    this.repairerId = sheet.repairerId
    this.taken = sheet.taken
  }

  /** The quantities, by cell. */
  get skus() {
    return this.quantities.cells
  }

  async fetchInv() {
    const {data} = await this.productApi.productInv({
      matId: this.productInfo?.id,
      invId: this.invId,
      wrapper: true,
      pageSize: 0,
    })
    if (data?.rows?.length) this.setStock(data.rows)
    const {repairerId, productInfo} = this
    if (!repairerId) return
    const repairing = await this.productApi.productInv({
      ...{matId: productInfo?.id, repairerId},
      ...{wrapper: true, pageSize: 0},
    })
    this.propose(repairing.data?.rows ?? [])
  }
  private showAlso(rows: {[field: string]: any}[]) {
    const known = new Set(this.cells.map(([color, size]) => cellKey(color.id, size.id)))
    for (const {spec1Id, spec2Id, qzCaption, ...nums} of rows) {
      const key = cellKey(spec1Id, spec2Id)
      if (known.has(key) || !(this.isRepair ? nums.defectNum : nums.invNum)) continue
      known.add(key)
      const named = (id: unknown, name = '') => ({id: String(id), name})
      this.others = [...this.others, [named(spec1Id, qzCaption?.spec1Id), named(spec2Id, qzCaption?.spec2Id)]]
    }
  }
  private propose(rows: {spec1Id: number; spec2Id: number; defectNum: number}[]) {
    this.showAlso(rows)
    this.repairing = new Map(rows.map(row => [cellKey(row.spec1Id, row.spec2Id), String(row.defectNum)]))
    if (this.quantities.hasChanged) return
    for (const [key, num] of this.repairing) {
      const rest = numberUtil.minus(num, this.taken?.get(key))
      this.quantities.cells.set(key, rest > 0 ? String(rest) : '')
    }
  }

  /** A colour in a size has a row for each batch. */
  setStock(rows: {[field: string]: any}[]) {
    const stock = new Map<string, Stock>()
    for (const row of rows) {
      const key = cellKey(row.spec1Id, row.spec2Id)
      const {invNum, purchaseNum} = stock.get(key) ?? {invNum: 0, purchaseNum: 0}
      stock.set(key, {
        invNum: numberUtil.plus(invNum, this.isRepair ? row.defectNum : row.invNum),
        purchaseNum: numberUtil.plus(purchaseNum, row.purchaseNum),
      })
    }
    this.invs = stock
    this.showAlso(rows)
  }

  get isRepair() {
    return this.chooseMatType === ChooseMatType.repair
  }

  get unit() {
    return this.productInfo?.qzCaption?.numUnitId || this.productInfo?.qzCaption?.matNumUnitId
  }

  get imageUrls(): ImageUrlItem[] {
    const {qzDocCaptions, imgIds} = this.productInfo ?? {}
    return this.docSvc.getImageUrlsByArr(qzDocCaptions?.imgIds, imgIds)
  }

  get header(): DataTableColumn<SkuLine>[] {
    const isChoosing = this.chooseMatType !== undefined
    const textStyle = {textAlign: 'center'} as const
    const hasTaken = !!this.taken?.size
    return [
      {title: '颜色', key: 'color', width: isChoosing && !hasTaken ? 65 : 55},
      {title: '尺码', key: 'size', width: isChoosing && !this.repairerId && !hasTaken ? 75 : 50, textStyle},
      ...(isChoosing ? [] : ([{title: '待入库', key: 'purchaseNum', width: 50, textStyle}] as const)),
      {
        title: this.isRepair ? '次品数' : '库存',
        key: 'invnum',
        width: this.repairerId || hasTaken ? 54 : 70,
        textStyle,
      },
      ...(this.repairerId ? ([{title: '返修中', key: 'repairing', width: 54, textStyle}] as const) : []),
      ...(hasTaken ? ([{title: '已有', key: 'taken', width: 46, textStyle}] as const) : []),
      {
        title: hasTaken ? '增加' : '数量',
        key: 'num',
        width: hasTaken ? 66 : 80,
        type: 'input',
        keyboardType: 'numeric',
        batchEdit: true,
        textStyle: {...textStyle, color: DefaultTheme.colors.redColor},
      },
    ]
  }

  private get cells(): Cell[] {
    const {spec1Ids, spec2Ids, qzCaption} = this.productInfo ?? {}
    const sizes = named(spec2Ids, qzCaption?.spec2Ids)
    const own = named(spec1Ids, qzCaption?.spec1Ids).flatMap(color => sizes.map((size): Cell => [color, size]))
    return [...own, ...this.others]
  }

  get addtionValue(): SkuLine[] {
    const {costPrice} = this.productInfo ?? {}
    return this.cells.map(([color, size]) => {
      const key = cellKey(color.id, size.id)
      const stock = this.invs.get(key)
      const num = this.quantities.get(key) ?? ''
      return {
        key,
        spec1Id: color.id,
        spec2Id: size.id,
        color: color.name,
        size: size.name,
        purchaseNum: String(stock?.purchaseNum ?? 0),
        invnum: String(stock?.invNum ?? 0),
        ...(this.repairerId && {repairing: this.repairing.get(key) ?? '0'}),
        ...(this.taken && {taken: this.taken.get(key)}),
        num,
        price: costPrice,
        total: total(num, costPrice),
      }
    })
  }

  get selectedSkus(): ChosenSku[] {
    const {id: styleId = '', code, name} = this.productInfo ?? {}
    const style = {styleId, code, name, unit: this.unit, imageUrls: this.imageUrls}
    return this.addtionValue.flatMap(line => {
      const num = this.skus.get(line.key) ?? ''
      return Number(num) > 0 ? [{...style, ...line, num, total: total(num, line.price)}] : []
    })
  }

  /** What is no quantity stays to be seen in its field, and is refused when the sheet is confirmed. */
  updateNum(line: number, text: string) {
    const key = this.addtionValue[line]?.key
    if (key) this.quantities.set(key, text)
  }

  updateAllNums(text: string) {
    if (!quantityProblem(text)) for (const {key} of this.addtionValue) this.quantities.set(key, text)
  }
}
