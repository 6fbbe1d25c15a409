import type {Material} from '../fixed/goods'
import {planState} from '../kinds/produce/planState'
import {skuColumns} from '../ledger/purchases'
import type {Books} from '../store/books'
import {anyOf, join, name, type Sql, sql} from '../store/db'
import {sharesOf} from './materialShares'
import {lastRaise, usageTable} from './needsOfPlans'
import type {Sku} from './planMaterials'
import {placeOf} from './stillToIssue'

type Needed = Sku & {planId: number}

const isOpen = sql`flag in (${planState.notEffective}, ${planState.producing})`

type Settled = Record<'bought' | 'taken', number[]>

/**
 * Of these unfinished plans, or of all, those for which no material has to be bought, or issued, any more: since more was
 * last ordered of them all that they need was, or there is enough, which depends on all others.
 */
const settledPlans = (books: Books, material: Material, planIds?: number[]): Settled =>
  books.db.recall(`settled ${material} ${books.who.factoryId} ${planIds ?? 'all'}`, () => {
    const {db, who} = books
    const asked = sql`(select id from producePlan where factoryId = ${who.factoryId} and ${isOpen}
      ${planIds ? sql`and id ${anyOf(planIds)}` : sql``})`
    const columns = sql`${name(`${material}Id`)} matId, ${skuColumns[material]}`
    const needed = db.all<Needed>(sql`select distinct billId planId, ${columns} from ${usageTable(material)}
      where billId in ${asked}`)
    const since = sql`(select plan.id planId, move.id, move.billId, move.at from ${asked} plan
      join progress_move move on move.id = ${lastRaise})`
    // Both may have been in one second.
    const ordered = db.all<Needed>(sql`select distinct planId, ${columns} from ${since} since
      join ${name(`${material}PurOrder`)} orders on producePlanId = planId and flag > 0
        and (orders.createdDate, orders.id) > (since.at, since.billId)
      join ${name(`${material}PurOrder_details`)} line on line.billId = orders.id`)
    const issued = db.all<Needed>(sql`select distinct planId, part matId, spec1, spec2 from ${since} since
      join progress_move move on forBill = planId and step = 'issued' and num > 0 and move.id > since.id
        and (select flag from materialIssue where id = move.billId) is not -1`)
    const [isOrdered, isIssued] = [ordered, issued].map(rows => new Set(rows.map(row => placeOf(row.planId, row))))

    const shareOf = sharesOf(books, material, [...new Set(needed.map(({planId}) => planId))], needed)
    const settled: Settled = {bought: [], taken: []}
    for (const [planId, skus] of Map.groupBy(needed, row => row.planId)) {
      const shares = skus.flatMap(sku => {
        const share = shareOf(planId, sku)
        return share?.needed ? [{place: placeOf(planId, sku), ...share}] : []
      })
      if (!shares.length) continue
      if (shares.every(({place, toBuy}) => !toBuy || isOrdered?.has(place))) settled.bought.push(planId)
      if (shares.every(({place, rest}) => !rest || isIssued?.has(place))) settled.taken.push(planId)
    }
    return settled
  })

export const markNames = ['fabricPurFlag', 'accessoriesPurFlag', 'fabricTakenFlag', 'accessoriesTakenFlag'] as const
export type Mark = (typeof markNames)[number]

/** Of some plans. */
export const marksByPlan = (books: Books, planIds: number[]): Map<number, Record<Mark, number>> =>
  books.db.recall(`marks ${planIds}`, () => {
    const marks = marksIn(books, planIds)
    const columns = markNames.map(mark => sql`${marks[mark]} ${name(mark)}`)
    const rows = books.db.all<{id: number} & Record<Mark, number>>(
      sql`select id, ${join(columns, ', ')} from producePlan where id ${anyOf(planIds)}`,
    )
    return new Map(rows.map(({id, ...marks}) => [id, marks]))
  })

/**
 * For plans in a query, or for these alone: 1 where nothing of the material is to be bought, or issued, any more; 0 also
 * where none is needed.
 */
export function marksIn(books: Books, planIds?: number[]): Record<Mark, Sql> {
  const mark = (material: Material, kind: keyof Settled) => sql`iif(producePlan.${isOpen},
    producePlan.id ${anyOf(settledPlans(books, material, planIds)[kind])},
    exists (select 1 from ${usageTable(material)} where billId = producePlan.id))`
  // Each is worked out only where it is asked for.
  return {
    get fabricPurFlag() {
      return mark('fabric', 'bought')
    },
    get accessoriesPurFlag() {
      return mark('accessories', 'bought')
    },
    get fabricTakenFlag() {
      return mark('fabric', 'taken')
    },
    get accessoriesTakenFlag() {
      return mark('accessories', 'taken')
    },
  }
}
