import {stillToBuy} from '@/core/material/arithmetic'
import {yieldOf} from '@/core/material/units'
import type {Material} from '../fixed/goods'
import {conversionSettings, unitsOf} from '../kinds/material/units'
import {isFor} from '../kinds/material/usageFields'
import {cellsOf} from '../ledger/planProgress'
import {skuStock} from '../ledger/stockFigures'
import type {Books} from '../store/books'
import type {Row} from '../store/db'
import type {RecordOf} from '../store/kind'
import {fromInt, sum, toInt} from '../store/num'
import {madeOf} from './made'
import {
  addTaken,
  gramsOfPlan,
  keyOf,
  netTaken,
  type Sku,
  type Taken,
  takingsOf,
  type Usage,
  usagesOf,
} from './planMaterials'
import {type Cell, needed} from './usage'

/** In ten-thousandths of the stock unit; what is awaited and still to buy in those of the purchase unit. */
export type Need = Sku &
  Taken & {
    /** What one garment takes, and which part of that is lost on top: in millionths. */
    dosage: number
    attrition: number
    needed: number
    inStock: number
    awaited: number
    /** Below 0 when there is more than enough. */
    short: number
    toBuy: number
  }

/**
 * What a plan needs of each SKU, was given, and still lacks; also what it was given without needing it. Accessories can
 * be issued for what was cut or knitted in place of what was ordered.
 */
export function materialNeeds(
  books: Books,
  material: Material,
  plan: RecordOf<'producePlan'>,
  counting: 'ordered' | 'made' = 'ordered',
): Need[] {
  const cells = cellsOf(books.db, plan.id)
  const ordered = cells.map(cell => ({...cell, pieces: fromInt(cell.ordered, 4)}))
  const made = counting === 'ordered' ? ordered : (madeOf(books.db, 'fabric', [plan.id]).get(plan.id) ?? [])
  const grams = material === 'fabric' ? gramsOfPlan(books, plan) : undefined

  const lines = (usagesOf(books, material, [plan.id]).get(plan.id) ?? []).filter(line => piecesOf([line], ordered))
  const taken = takingsOf(books, material, [plan.id])
  const skus = [...lines, ...taken.filter(netTaken)]
  const [linesOf, takenOf] = [Map.groupBy(lines, keyOf), Map.groupBy(taken, keyOf)]
  const stockOf = Map.groupBy(skuStock(books, material, {matIds: skus.map(sku => sku.matId)}), keyOf)
  const records = books.referred(material, skus, 'matId')
  const settings = conversionSettings(books)

  return [...new Map(skus.map(sku => [keyOf(sku), sku]))].map(([key, {matId, spec1, spec2}]) => {
    const own = linesOf.get(key) ?? []
    const need = sum(own.map(line => toInt(needed(line, made, null, grams), 4)))
    const given = addTaken(takenOf.get(key) ?? [])
    const stock = stockOf.get(key) ?? []
    const [inStock, awaited] = [sum(stock.map(place => place.num)), sum(stock.map(place => place.awaited))]
    // A factory may have given back for this plan what it had left of another: that lies in stock, and is counted there.
    const short = need - Math.max(0, netTaken(given)) - inStock
    // What nobody can convert, nobody can buy: the order says so.
    const record: Row = records.get(matId) ?? {}
    const perUnit = yieldOf(unitsOf(material, record, settings), fromInt(record.airGap ?? 0, 6))
    const toBuy = toInt(stillToBuy(fromInt(short, 4), perUnit, fromInt(awaited, 4)), 4)
    return {matId, spec1, spec2, ...usageOf(own, ordered), needed: need, ...given, inStock, awaited, short, toBuy}
  })
}

const piecesOf = (lines: Usage[], cells: Cell[]) =>
  sum(cells.map(cell => (lines.some(line => isFor(line, cell)) ? cell.pieces : 0)))

/** Exactly what the lines say, where they say the same for all garments; else on average. */
function usageOf(lines: Usage[], cells: Cell[]) {
  const weighed = lines.map(({dosage, attrition, ...line}) => ({
    amount: (dosage ?? 0) * piecesOf([{dosage, attrition, ...line}], cells),
    attrition: attrition ?? 0,
  }))
  const all = weighed.reduce((all, {amount}) => all + amount, 0)
  const lost = weighed.reduce((lost, {amount, attrition}) => lost + amount * attrition, 0)
  return {
    dosage: lines.length ? Math.round(all / piecesOf(lines, cells)) : 0,
    attrition: all ? Math.round(lost / all) : (weighed[0]?.attrition ?? 0),
  }
}
