import type {Material} from '../fixed/goods'
import {planState} from '../kinds/produce/planState'
import {skuColumns} from '../ledger/purchases'
import type {Books} from '../store/books'
import {anyOf, join, name, type Sql, sql} from '../store/db'
import {sharesOf} from './materialShares'
import {least, type Sku, usageTable} from './planMaterials'

type Needed = Sku & {planId: number}

const isOpen = sql`flag in (${planState.notEffective}, ${planState.producing})`

type Settled = Record<'bought' | 'taken', number[]>

/**
 * Of these unfinished plans, or of all, those for which nothing of a material is left to buy, or to issue. What lacks only
 * because of the loss that was added, or of rounding, doesn't count.
 */
const settledPlans = (books: Books, material: Material, planIds?: number[]): Settled =>
  books.db.recall(`settled ${material} ${books.who.factoryId} ${planIds ?? 'all'}`, () => {
    const {db, who} = books
    const open = db
      .all<{id: number}>(sql`select id from producePlan where factoryId = ${who.factoryId} and ${isOpen}
        ${planIds ? sql`and id ${anyOf(planIds)}` : sql``}`)
      .map(({id}) => id)
    const needed = Map.groupBy(
      db.all<Needed>(sql`select distinct billId planId, ${name(`${material}Id`)} matId, ${skuColumns[material]}
        from ${usageTable(material)} where billId ${anyOf(open)}`),
      ({planId}) => planId,
    )
    const shareOf = sharesOf(books, material, [...needed.keys()], [...needed.values()].flat())
    const settled: Settled = {bought: [], taken: []}
    for (const id of open) {
      const shares = (needed.get(id) ?? []).flatMap(sku => shareOf(id, sku) ?? []).filter(share => share.needed)
      // Without fabric nobody has entered it yet; many garments have no accessories.
      if (material === 'fabric' && !shares.length) continue
      if (shares.every(({lack, loss}) => lack <= loss + least)) settled.bought.push(id)
      if (shares.every(({rest, loss}) => rest <= loss + least)) settled.taken.push(id)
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

/** For plans in a query, or for these alone: 1 where nothing of the material is to be bought, or issued, any more. */
export function marksIn(books: Books, planIds?: number[]): Record<Mark, Sql> {
  const mark = (material: Material, kind: keyof Settled) => sql`iif(producePlan.${isOpen},
    producePlan.id ${anyOf(settledPlans(books, material, planIds)[kind])},
    ${material === 'fabric' ? sql`exists (select 1 from ${usageTable(material)} where billId = producePlan.id)` : sql`1`})`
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
