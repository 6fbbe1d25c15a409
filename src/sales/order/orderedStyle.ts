import {
  byCell,
  type Cells,
  type ColorsAndSizes,
  joinedSpecs,
  Quantities,
  sumByCell,
} from '@/component/quantities/quantity-grid'
import {cellKey} from '@/core/cell'
import type {ImageUrlItem} from '@/core/doc/docSvc'
import {numberUtil} from '@/core/numberUtil'
import {store} from '@/core/store'
import {sum} from '@/core/sum'
import {plainNumber} from '@/core/typedNumber'
import {byProduct, type GarmentLine, picturesOf, specsOfStyle} from '../lines'

const {accMul, toFixed} = numberUtil

/**
 * What is kept of a style when its bill has been saved by somebody else meanwhile. `styleId` stays with what others have
 * taken out.
 */
export type EnteredStyle = {id?: number; styleId: number; price: string; cells: Record<string, string>}

/** One colour and size as a row of a table: what is in stock, how much is ordered, what that comes to. */
class OrderedSku {
  constructor(
    private readonly style: OrderedStyle,
    /** Of its cell. */
    readonly id: string,
    readonly spec1: string,
    readonly spec2: string,
  ) {}
  get invNum() {
    return this.style.quantities.hints?.get(this.id)
  }
  get num() {
    return this.style.quantities.get(this.id)
  }
  /** So much the order has already: what is typed comes on top. */
  get orderedNum() {
    return this.style.ordered.get(this.id)
  }
  /** So much has left already: no less can be ordered. */
  get sendNum() {
    return this.style.sent.get(this.id)
  }
  get total() {
    return this.style.amountOf(this.num) || ''
  }
}

/** A style in an order: one price for all of it, and how much in each colour and size. */
@store
export class OrderedStyle {
  id = 0
  code = ''
  name = ''
  unit = ''
  pictures: ImageUrlItem[] = []
  price = ''
  /** What it is sold at, and what was proposed here: once something else is typed that stays. */
  usualPrice = ''
  private proposedPrice = ''
  quantities = new Quantities()
  /** The stored lines' ids by cell. */
  lineIds = new Map<string, unknown>()
  /** What was delivered, by cell. */
  sent = new Map<string, string>()
  /** What its order has of it already, by cell, while more is picked. */
  ordered: Cells = new Map()
  /** Somebody else has taken it out of the order, while it was changed here. */
  isRemoved = false

  take(
    fields: Partial<
      Pick<
        OrderedStyle,
        | 'id'
        | 'code'
        | 'name'
        | 'unit'
        | 'pictures'
        | 'price'
        | 'usualPrice'
        | 'lineIds'
        | 'sent'
        | 'ordered'
        | 'isRemoved'
      >
    >,
  ) {
    Object.assign(this, fields)
  }
  setPrice(price: string) {
    this.price = price
  }
  propose(price: unknown = this.usualPrice) {
    if (this.price === this.proposedPrice) this.price = this.proposedPrice = String(price ?? '')
  }
  /** More of it was picked: the last price holds for all. */
  add(other: OrderedStyle) {
    const {cells, style} = this.quantities
    const all = new Map(cells)
    for (const [cell, num] of other.quantities.cells) if (num) all.set(cell, String(sum([all.get(cell), num])))
    this.quantities.fill(joinedSpecs(other.quantities.style, style), all)
    this.price = other.price
  }

  get count() {
    return this.quantities.total
  }
  /** To the cent, line by line, as the bill is written. */
  get total() {
    return sum([...this.quantities.cells.values()].map(this.amountOf))
  }
  get skus() {
    const {colors, sizes} = this.quantities
    return colors.flatMap(color =>
      sizes.map(size => new OrderedSku(this, cellKey(color.id, size.id), color.name, size.name)),
    )
  }
  amountOf(num = '') {
    const price = plainNumber(this.price)
    return Number(num) && price ? Number(toFixed(accMul(num, price), 2)) : 0
  }
  get entered(): EnteredStyle {
    return {id: this.id, styleId: this.id, price: this.price, cells: this.quantities.entered}
  }

  toLines() {
    const price = plainNumber(this.price || '0')
    if (price === undefined || Number(price) < 0) throw new Error(`${this.code || this.name} 销售价：请输入正确的数字`)
    return this.quantities.toLines().map(({key, ...line}) => ({
      id: this.lineIds.get(key),
      productId: this.id,
      ...line,
      price,
      total: this.amountOf(line.num),
    }))
  }
}

/** What the style picker hands over, as far as an order wants to know it. */
export type PickedGarment = {
  id: number
  code?: string
  name?: string
  salePrice?: number | string | null
  qzCaption?: {numUnitId?: string}
} & ColorsAndSizes

export function pickedStyle(
  {id, code = '', name = '', salePrice, qzCaption, ...style}: PickedGarment,
  pictures: ImageUrlItem[],
) {
  const ordered = new OrderedStyle()
  ordered.take({id, code, name, pictures, unit: qzCaption?.numUnitId ?? '', usualPrice: String(salePrice ?? '')})
  ordered.propose()
  ordered.quantities.fill({...style, qzCaption})
  return ordered
}

/** What a client sends back stands below 0 in the order, and is typed like anything else. */
const counted = (line: GarmentLine): GarmentLine => ({
  ...line,
  num: Math.abs(line.num),
  sendNum: Math.abs(line.sendNum ?? 0),
})

function storedStyle(lines: GarmentLine[]) {
  const [first = {} as GarmentLine] = lines
  const {productId: id, productCode: code = '', productName: name = '', productUnitName: unit = ''} = first
  const ordered = new OrderedStyle()
  const lineIds = byCell(lines, 'id')
  const sent = byCell(lines, line => line.sendNum || undefined)
  ordered.take({id, code, name, unit, pictures: picturesOf(first), price: String(first.price ?? ''), lineIds, sent})
  ordered.quantities.fill(specsOfStyle(lines), sumByCell(lines))
  return ordered
}

export const storedStyles = (lines: GarmentLine[]) => byProduct(lines.map(counted)).map(storedStyle)
