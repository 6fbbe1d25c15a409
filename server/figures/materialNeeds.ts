import type {Material} from '../fixed/goods'
import {isFor} from '../kinds/material/usageFields'
import {cellsOf} from '../ledger/planProgress'
import type {Books} from '../store/books'
import type {RecordOf} from '../store/kind'
import {fromInt, sum, toInt} from '../store/num'
import {type Share, sharesOf} from './materialShares'
import {canComeBack, gramsOfPlan, keyOf, type Sku, takingsOf, type Usage, usagesOf} from './planMaterials'
import type {Rule} from './stillToIssue'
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
  const lines = (usagesOf(books, material, [plan.id]).get(plan.id) ?? []).filter(line => piecesOf([line], ordered))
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
  const neededBy = (lines: Usage[]) => sum(lines.map(line => toInt(needed(line, ordered, null, grams), 4)))
  return skus.map(sku => {
    const own = linesOf.get(keyOf(sku)) ?? []
    const share = shareOf(plan.id, sku) as Share
    return {...sku, ...usageOf(own, ordered), ...share, needed: isVoid ? neededBy(own) : share.needed}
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
