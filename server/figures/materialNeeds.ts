import {cellKey} from '@/core/cell'
import type {Material} from '../fixed/goods'
import {isInUse} from '../kinds/material/usageFields'
import {cellsOf} from '../ledger/planProgress'
import type {Books} from '../store/books'
import type {RecordOf} from '../store/kind'
import {fromInt, sum, toInt} from '../store/num'
import {type Share, sharesOf} from './materialShares'
import {canComeBack, gramsOfPlan, keyOf, type Sku, takingsOf, type Usage, usagesOf} from './planMaterials'
import type {Rule} from './stillToIssue'
import {garmentsOf, turnsOf} from './turns'
import {type Cell, needed} from './usage'

export type Need = Sku &
  Share & {
    /** What one garment takes, and which part of that is lost on top: in millionths. */
    dosage: number
    attrition: number
  }

/**
 * What a plan needs of each SKU, was given, and still lacks; also what it was given without needing it. Accessories can
 * be issued for what was cut or knitted in place of what was ordered.
 */
export function materialNeeds(books: Books, material: Material, plan: RecordOf<'producePlan'>, rule?: Rule): Need[] {
  const ordered = cellsOf(books.db, plan.id).map(cell => ({...cell, pieces: fromInt(cell.ordered, 4)}))
  const garments = garmentsOf(turnsOf(books, material, [plan.id]))
  const lines = (usagesOf(books, material, [plan.id]).get(plan.id) ?? [])
    .map(line => ({...line, cells: garments(line, ordered)}))
    .filter(({cells}) => piecesOf(cells))
  const linesOf = Map.groupBy(lines, keyOf)
  const taken = takingsOf(books, material, [plan.id]).filter(canComeBack)
  const skus = [
    ...new Map(
      [...lines, ...taken].map(({matId, spec1, spec2}) => [keyOf({matId, spec1, spec2}), {matId, spec1, spec2}]),
    ).values(),
  ]
  const shareOf = sharesOf(books, material, [plan.id], skus, rule)
  // A void plan says what it would have taken; nothing of that is left to issue or to buy.
  const isVoid = plan.flag < 0
  const grams = isVoid && material === 'fabric' ? gramsOfPlan(books, plan) : undefined
  const neededBy = (lines: Own[]) => sum(lines.map(line => toInt(needed(line, line.cells, null, grams), 4)))
  return skus.map(sku => {
    const own = linesOf.get(keyOf(sku)) ?? []
    const share = shareOf(plan.id, sku) as Share
    return {
      ...sku,
      ...usageOf(own.some(isInUse) ? own.filter(isInUse) : own),
      ...share,
      needed: isVoid ? neededBy(own) : share.needed,
    }
  })
}

/** With the garments that take it. */
type Own = Usage & {cells: Cell[]}

const piecesOf = (cells: Cell[]) => sum(cells.map(({pieces}) => pieces))

/** Exactly what the lines say, where they say the same for all garments; else on average. */
function usageOf(lines: Own[]) {
  const weighed = lines.map(({dosage, attrition, cells}) => ({
    amount: (dosage ?? 0) * piecesOf(cells),
    attrition: attrition ?? 0,
  }))
  const all = weighed.reduce((all, {amount}) => all + amount, 0)
  // Several lines may say what one garment takes.
  const garments = new Map(
    lines.flatMap(({cells, cameAt}) => cells.map(cell => [[cellKey(cell.spec1Id, cell.spec2Id), cameAt].join(), cell])),
  )
  const lost = weighed.reduce((lost, {amount, attrition}) => lost + amount * attrition, 0)
  return {
    dosage: lines.length ? Math.round(all / piecesOf([...garments.values()])) : 0,
    attrition: all ? Math.round(lost / all) : (weighed[0]?.attrition ?? 0),
  }
}
