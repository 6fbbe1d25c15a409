import type {Said} from '@/component/forms/form-store'
import {named} from '@/component/quantities/size-table-input/templates'
import {cellKey} from '@/core/cell'
import type {Numeric} from '@/core/numberUtil'
import {store} from '@/core/store'
import {sum} from '@/core/sum'
import {noNumber, piecesProblem, plainNumber, quantityProblem, wholeNumber} from '@/core/typedNumber'

/** A style's colours and sizes: ids and names in the order in which they are shown, with commas between them. */
export type ColorsAndSizes = {
  spec1Ids?: string
  spec1Names?: string
  spec2Ids?: string
  spec2Names?: string
  /** Where some answers have the names. */
  qzCaption?: {spec1Ids?: string; spec2Ids?: string}
}

/** What a line of a bill or of an answer says of one colour in one size. */
export type SkuRow = {spec1Id: number | string; spec2Id: number | string; num?: Numeric}

/** One field of such lines by cell, or what is worked out from each: quantities, what is awaited, the lines' ids. */
export function byCell<Row extends SkuRow>(
  rows: readonly Row[] = [],
  field: (keyof Row & string) | ((row: Row) => unknown) = 'num',
) {
  const cells = new Map<string, string>()
  for (const row of rows) {
    const value = typeof field === 'string' ? row[field] : field(row)
    if (value !== undefined && value !== null) cells.set(cellKey(row.spec1Id, row.spec2Id), String(value))
  }
  return cells
}

/** Quantities by cell where several lines may be of the same one, such as one for each scanned card. */
export function sumByCell(rows: readonly SkuRow[]) {
  const cells = new Map<string, string>()
  for (const {spec1Id, spec2Id, num} of rows) {
    const key = cellKey(spec1Id, spec2Id)
    cells.set(key, String(sum([cells.get(key), num])))
  }
  return cells
}

/** Texts by cell. */
export type Cells = ReadonlyMap<string, string>

/** With the names in one place, and nothing else that the record holds. */
export function specsOf(style?: ColorsAndSizes): ColorsAndSizes | undefined {
  if (!style) return
  const {spec1Ids, spec2Ids, qzCaption} = style
  const {spec1Names = qzCaption?.spec1Ids, spec2Names = qzCaption?.spec2Ids} = style
  return {spec1Ids, spec1Names, spec2Ids, spec2Names}
}

/** With the colours and sizes of another answer that this one lacks: nothing that has a quantity is hidden. */
export function joinedSpecs(...styles: (ColorsAndSizes | undefined)[]): ColorsAndSizes {
  const join = (ids: 'spec1Ids' | 'spec2Ids', names: 'spec1Names' | 'spec2Names') => {
    const all = styles.map(specsOf).flatMap(style => named(style?.[ids], style?.[names]))
    const byId = new Map(all.map(({id, name}) => [id, name]))
    return {[ids]: [...byId.keys()].join(), [names]: [...byId.values()].join()}
  }
  return {...join('spec1Ids', 'spec1Names'), ...join('spec2Ids', 'spec2Names')}
}

export type Filling = {
  /** The lines whose cells take a quantity; all cells when it is absent. What came with a quantity can always be changed. */
  open?: readonly SkuRow[]
  /** Shown where there is no quantity: what is expected there. */
  hints?: Cells
}

type Options = {
  /** Otherwise they are pieces: 12.5 is refused. */
  decimals?: boolean
  /** Hears of each cell that the user changes. */
  onChange?: (cellKey: string) => void
}

/**
 * Quantities by colour and size, which any store can hold: `quantities = new Quantities()`. `QuantityGrid` shows and
 * edits them.
 */
@store
export class Quantities {
  style?: ColorsAndSizes
  /** Texts by cell; an empty one is no quantity. */
  cells = new Map<string, string>()
  open?: readonly string[]
  hints?: Cells
  /** What was typed and is no quantity: it stays to be seen, and nothing is saved until it is mended. */
  private wrong = new Map<string, string>()
  /** Whether the user has changed something: for sheets that ask before it is lost. Forms compare what is `entered`. */
  hasChanged = false
  readonly decimals: boolean
  private onChange?: Options['onChange']

  constructor({decimals = false, onChange}: Options = {}) {
    this.decimals = decimals
    this.onChange = onChange
  }

  /** Begins anew with what an answer tells: `fill(data.simpleProductInfo, byCell(data.details))`. */
  fill(style?: ColorsAndSizes, cells: Cells = new Map(), {open, hints}: Filling = {}) {
    const filled = [...cells].filter(([, quantity]) => Number(quantity)).map(([key]) => key)
    this.style = specsOf(style)
    this.cells = new Map(cells)
    this.open = open && [...open.map(({spec1Id, spec2Id}) => cellKey(spec1Id, spec2Id)), ...filled]
    this.hints = hints
    this.hasChanged = false
    this.wrong = new Map()
  }

  /** Colours and sizes that it lacks so far. */
  alsoShow(style?: ColorsAndSizes) {
    this.style = joinedSpecs(this.style, style)
  }
  /** What came later: stock, for example. */
  setHints(hints?: Cells) {
    this.hints = hints
  }

  /** Another quantity is proposed now than that which the hints tell, or `before`. What the user has typed stays. */
  proposeAnew(now: Cells, before: Cells = this.hints ?? new Map()) {
    if (this.hints || !before.size) this.hints = now
    for (const key of new Set([...before.keys(), ...now.keys()]))
      if (this.get(key) === before.get(key)) this.set(key, now.get(key) ?? '')
  }

  private problemOf(typed: string) {
    return this.decimals ? quantityProblem(typed) : piecesProblem(typed)
  }

  /** What a cell shows. */
  get(key: string) {
    return this.wrong.get(key) ?? this.cells.get(key)
  }
  set(key: string, typed: string) {
    if (!this.problemOf(typed)) return this.keep(key, typed)
    this.hasChanged = true
    this.wrong.set(key, typed)
  }
  /** Of what was typed, the whole number where there are no decimals. */
  keep(key: string, typed: string) {
    this.hasChanged = true
    this.wrong.delete(key)
    this.cells.set(key, (this.decimals ? plainNumber(typed) : wholeNumber(typed)) ?? '')
    this.onChange?.(key)
  }

  /** One quantity for all open cells of a colour, or of a size. */
  setAll(id: string, typed: string, isColor: boolean) {
    for (const color of this.colors)
      for (const size of this.sizes) {
        const key = cellKey(color.id, size.id)
        if ((isColor ? color : size).id === id && (!this.open || this.open.includes(key))) this.set(key, typed)
      }
  }

  clear() {
    for (const [key, text] of Object.entries(this.entered)) if (text) this.set(key, '')
  }

  /** What a form hands out as its own `entered`, and takes back by `enter` when somebody else has saved meanwhile. */
  get entered(): Record<string, string> {
    return Object.fromEntries([...this.cells, ...this.wrong])
  }
  enter(entered: Record<string, string>) {
    for (const [key, text] of Object.entries(entered)) this.set(key, text)
  }

  /** What was `entered`, by its cells' names. */
  said(entered: Record<string, string>): Said[] {
    const named = Object.entries(entered).map(([key, text]) => [this.nameOf(key), Number(text) === 0 ? '' : text])
    return [{says: Object.fromEntries(named)}]
  }

  get colors() {
    return named(this.style?.spec1Ids, this.style?.spec1Names)
  }
  get sizes() {
    return named(this.style?.spec2Ids, this.style?.spec2Names)
  }

  nameOf(key: string) {
    const [color, size] = key.split('_')
    const find = (all: {id: string; name: string}[], id?: string) => all.find(one => one.id === id)?.name
    return [find(this.colors, color), find(this.sizes, size)].join(' ')
  }

  /** How many signs the longest figure has that a grid shows: a quantity, or a size's total. */
  get longest() {
    const totals = new Map<string, number>()
    let longest = 0
    for (const [key, hint = ''] of this.hints ?? []) longest = Math.max(longest, this.get(key) ? 0 : hint.length)
    for (const [key, text] of this.cells) {
      const size = key.slice(key.indexOf('_'))
      const total = (totals.get(size) ?? 0) + (Number(text) || 0)
      totals.set(size, total)
      longest = Math.max(longest, text.length, String(Math.round(total)).length)
    }
    return longest
  }
  /** Exact. */
  get total() {
    return sum([...this.cells.keys()].map(this.get))
  }
  /** Fails with the message for the user where something was typed that is no quantity. */
  check() {
    for (const [key, typed] of this.wrong) throw new Error(`${this.nameOf(key)}：${this.problemOf(typed) ?? noNumber}`)
  }
  /** What a bill sends, checked: the cells above 0, in the order in which they came. */
  toLines() {
    this.check()
    return [...this.cells].flatMap(([key, num]) => {
      const [spec1Id = '', spec2Id = ''] = key.split('_')
      return Number(num) > 0 ? [{key, spec1Id, spec2Id, num}] : []
    })
  }
}
