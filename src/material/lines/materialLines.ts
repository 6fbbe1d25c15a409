import {observable} from 'mobx'
import type {Doubt} from '@/core/doubts'
import {MaterialType} from '@/core/enums'
import {grouped} from '@/core/grouped'
import type {MaterialSkuLine, SkuStock} from '@/core/material/skuLine'
import {skuKey, stockNumOf, totalOf, typedAirGap} from '@/core/material/skuLine'
import {notKnown, numberUtil} from '@/core/numberUtil'
import {store} from '@/core/store'
import {noNumber} from '@/core/typedNumber'
import {plainSigns} from '@/core/typedSigns'

const {isNumber, plus} = numberUtil

/** What can be typed into a line. */
export type TypedField = 'num' | 'price' | 'airGap' | 'batchNo' | 'rem' | 'dosage' | 'attrition'
const texts: TypedField[] = ['batchNo', 'rem']

/** A line with what follows from it, so that a table draws only the cells that change. */
export type LineRow = MaterialSkuLine & {readonly total: string; readonly stockNum: string}

/** A roll goes back at the air gap at which it came, which only the server knows, unless another is typed. */
const goesBackAsItCame = (line: MaterialSkuLine) =>
  line.materialType === MaterialType.Fabric &&
  line.units.isConverted &&
  Number(line.num) < 0 &&
  typedAirGap(line) === undefined

const rowOf = (line: MaterialSkuLine): LineRow =>
  observable(
    {
      ...line,
      get total(): string {
        return totalOf(this)
      },
      get stockNum(): string {
        return goesBackAsItCame(this) ? notKnown : stockNumOf(this)
      },
    },
    undefined,
    {deep: false},
  )

/** A material has one card, and a second one where it was bought in another unit before. */
const cardOf = ({matId, units}: LineRow) => `${matId}_${units.purchaseUnit ?? ''}`
const cardsOf = (rows: LineRow[]) => [...new Set(rows.map(cardOf))]

const isSameSku = (row: LineRow) => (other: LineRow) => skuKey(row) === skuKey(other)

/** Its colour and measure, as people say them. */
export const nameOfSku = ({spec1, spec2, materialType}: Partial<MaterialSkuLine>) =>
  (materialType === MaterialType.Product ? [spec1, spec2] : [spec2, spec1]).filter(Boolean).join(' ')
export const nameOfLine = (line: MaterialSkuLine) => [line.name, nameOfSku(line)].filter(Boolean).join(' ')

/**
 * Lines of materials that a bill or a sheet fills in: `lines = new MaterialLines()`. They are copies, so what is typed
 * reaches nobody else before it is taken.
 */
@store
export class MaterialLines {
  rows: LineRow[] = []
  /** In the order in which they came: a card stays in its place when its first line goes. */
  private cards: string[] = []
  /** How often the user has changed something: what a form's `entered` tells. */
  edits = 0

  /** Begins anew, as with what was loaded. */
  fill(lines: MaterialSkuLine[]) {
    this.rows = lines.map(rowOf)
    this.cards = cardsOf(this.rows)
  }
  /** What the user had typed, over what was loaded anew: it is still to be saved. */
  bringBack(lines: MaterialSkuLine[]) {
    this.edits++
    this.fill(lines)
  }
  /** What a sheet has answered. */
  add(lines: MaterialSkuLine[]) {
    this.edits++
    const there = new Set(cardsOf(this.rows))
    const added = lines.map(rowOf)
    // A card has one air gap: the last one that was entered.
    const airGaps = new Map(added.map(row => [cardOf(row), row.airGap]))
    for (const row of this.rows) row.airGap = airGaps.get(cardOf(row)) ?? row.airGap
    this.rows = [...this.rows, ...added]
    this.cards = [...this.cards.filter(id => there.has(id)), ...cardsOf(this.rows).filter(id => !there.has(id))]
  }
  replace(row: LineRow, line: MaterialSkuLine) {
    this.edits++
    this.rows = this.rows.map(shown => (shown === row ? rowOf(line) : shown))
  }
  remove(row: LineRow) {
    this.edits++
    this.rows = this.rows.filter(shown => shown !== row)
  }

  /** What is no number stays to be seen, and `check` refuses it. */
  set(row: LineRow, field: TypedField, typed: string) {
    this.edits++
    row[field] = texts.includes(field) ? typed : plainSigns(typed).trim()
  }
  setAll(rows: LineRow[], field: TypedField, typed: string) {
    for (const row of rows) this.set(row, field, typed)
  }

  /** Of a card. No roll holds more cloth than itself. */
  setAirGap(rows: LineRow[], typed: string) {
    this.setAll(rows, 'airGap', Number(plainSigns(typed)) > 100 ? '100' : typed)
  }

  /** By SKU, where nothing else was typed; answers what is new, by the quantity's name. */
  proposeAnew(word: string, before: ReadonlyMap<string, number>, now: ReadonlyMap<string, number>): string[] {
    const news = this.rows.flatMap(row => {
      const [old, num] = [before.get(String(row.skuId)), now.get(String(row.skuId)) ?? 0]
      if (old === undefined || old === num) return []
      if (Number(row.num) === old) this.set(row, 'num', num ? String(num) : '')
      return [`${nameOfLine(row)}：${word} ${old} → ${num}`]
    })
    // A colour may have a line for each batch.
    return [...new Set(news)]
  }

  /** Another warehouse was chosen, and nobody knows yet what it has. */
  forgetStock() {
    for (const row of this.rows) if (row.invNum !== '') Object.assign(row, {invNum: notKnown, purchaseNum: notKnown})
  }
  /** What is there of each line, and on its way, as after another warehouse was chosen; of its batch, where those are kept. */
  setStock(stock: SkuStock[], byBatch: boolean) {
    const found = new Map(stock.map(sku => [String(sku.skuId), sku]))
    for (const row of this.rows) {
      const {invNum, purchaseNum = '0', batchInvNum = []} = found.get(String(row.skuId)) ?? {}
      // What is kept without one has the batch "0".
      const own = byBatch ? batchInvNum.find(({batchNo}) => batchNo === (row.batchNo || '0'))?.invNum : invNum
      Object.assign(row, {invNum: own ?? '0', purchaseNum})
    }
  }

  /** A further batch of the same colour, behind those that are there. */
  addBatch(row: LineRow) {
    const place = this.rows.findLastIndex(isSameSku(row)) + 1
    const batch = rowOf({...row, id: undefined, num: '', batchNo: '', invNum: ''})
    this.edits++
    this.rows = [...this.rows.slice(0, place), batch, ...this.rows.slice(place)]
  }
  removeBatch(row: LineRow) {
    if (this.rows.filter(isSameSku(row)).length === 1) throw new Error(`【${row.spec1}】最少需要有一条明细`)
    this.remove(row)
  }

  /** By material, in the order in which each came. */
  get groups(): LineRow[][] {
    const lines = grouped(this.rows, cardOf)
    return this.cards.flatMap(id => {
      const own = lines.get(id)
      return own ? [own] : []
    })
  }
  /** How much of each material stands in the lines, by its id: what pickers show as 已选. */
  get taken(): Map<string, number> {
    const sums = new Map<string, number>()
    for (const {matId, num} of this.rows) if (isNumber(num)) sums.set(String(matId), plus(sums.get(String(matId)), num))
    return sums
  }
  get totalSum() {
    return this.rows
      .map(row => row.total)
      .filter(isNumber)
      .reduce<number>(plus, 0)
  }

  /** What comes in without a price would be booked as worth nothing. */
  get unpriced(): Doubt {
    const where = this.rows.filter(({num, price}) => Number(num) && !Number(price)).map(nameOfLine)
    return {what: '没有单价，将按0元入库', where: [...new Set(where)]}
  }

  /** Fails with the message for the user where something typed is no number, or none that a line can have. */
  check({canReturn = false} = {}) {
    for (const row of this.rows)
      for (const field of ['num', 'price', 'airGap', 'dosage', 'attrition'] as const) {
        const typed = row[field]
        if (!typed) continue
        if (!isNumber(typed)) throw new Error(`${nameOfLine(row)}：${noNumber}`)
        // Garments come in whole pieces.
        if (row.materialType === MaterialType.Product && field === 'num' && !Number.isInteger(Number(typed)))
          throw new Error(`${nameOfLine(row)}：请输入整数`)
        if (Number(typed) < 0 && !(canReturn && field === 'num')) throw new Error(`${nameOfLine(row)}：不能小于0`)
      }
  }

  /** Plain copies, for whoever takes them. */
  toLines(rows = this.rows): MaterialSkuLine[] {
    return rows.map(({total, stockNum, ...line}) => line)
  }
}
