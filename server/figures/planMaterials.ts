import type {Material} from '../fixed/goods'
import type {Span, UsageLine} from '../kinds/material/usageFields'
import {allProgress} from '../ledger/planProgress'
import type {Books} from '../store/books'
import {anyOf, name, type Row, type Sql, sql} from '../store/db'
import type {RecordOf} from '../store/kind'
import {lineTable} from '../store/tables'
import {type GramsOf, gramsOf, productionOf} from './usage'

/** A material in one colour number, or in one measure and colour. */
export type Sku = {matId: number; spec1: number; spec2: number}
export const keyOf = ({matId, spec1, spec2}: Sku) => `${matId}_${spec1}_${spec2}`

/** In ten-thousandths of the stock unit. */
export type Taken = {issued: number; toppedUp: number; returned: number}
/** What is still out there. */
export const netTaken = ({issued, toppedUp, returned}: Taken) => issued + toppedUp - returned

/** A hundredth is the least that anybody issues, buys or brings back: less is what rounding has left. */
export const least = 100
export const butRounding = (num: number): number => (num < least ? 0 : num)
export const canComeBack = (taken: Taken): number => butRounding(netTaken(taken))

/** Who still has material that he was given for a plan. */
export const holdersFor = (planId: number) => sql`(select holder from progress
  where forBill = ${planId} and step in ('issued', 'toppedUp', 'returned') group by holder, part, spec1, spec2
  having sum(iif(step = 'returned', -num, num)) >= ${least})`

export type Taking = Sku & Taken & {planId: number; holder: number}

/**
 * What was issued for some plans, topped up and returned, by SKU and by who has it. `which` says whose: sql`in (…)`, or
 * sql`= plan.id` within another query.
 */
export const takings = (material: Material, which: Sql, from = allProgress, matIds?: number[]): Sql => sql`
  (select forBill planId, part matId, spec1, spec2, holder, sum(iif(step = 'issued', num, 0)) issued,
    sum(iif(step = 'toppedUp', num, 0)) toppedUp, sum(iif(step = 'returned', num, 0)) returned
  from ${from} join ${name(material)} material on material.id = part
  where forBill ${which} and step in ('issued', 'toppedUp', 'returned') and num <> 0
    ${matIds ? sql`and part ${anyOf(matIds)}` : sql``}
  group by forBill, part, spec1, spec2, holder)`

export const takingsOf = (
  {db}: Books,
  material: Material,
  planIds: Iterable<number>,
  from = allProgress,
  matIds?: number[],
) => db.all<Taking>(sql`select * from ${takings(material, anyOf(planIds), from, matIds)}`)

export function addTaken(takings: Taken[]): Taken {
  const all = {issued: 0, toppedUp: 0, returned: 0}
  for (const taken of takings) {
    all.issued += taken.issued
    all.toppedUp += taken.toppedUp
    all.returned += taken.returned
  }
  return all
}

/** Of a plan's line also between which turns it counts. */
export type Usage = UsageLine & Sku & Span

export const usageLists = {fabric: 'fabrics', accessories: 'accessories'} as const

export const usageTable = (material: Material) => name(lineTable('producePlan', usageLists[material]))

/** Of which material a usage line is, under the ledger's keys, and for which size. */
export const usageColumns = {
  fabric: sql`fabricId matId, ifnull(colorId, 0) spec1, 0 spec2, null productSpec2Id`,
  accessories: sql`accessoriesId matId, ifnull(spec1Id, 0) spec1, ifnull(spec2Id, 0) spec2, productSpec2Id`,
}

/** The usage lines of plans, or of styles as they are now, under the ledger's keys. */
export function usagesOf(
  {db}: Books,
  material: Material,
  ids: Iterable<number>,
  table: 'producePlan' | 'style' = 'producePlan',
  matIds?: number[],
): Map<number, Usage[]> {
  const lines = db.all<Usage & Row>(sql`select billId, dosage, attrition, productSpec1Id, ${usageColumns[material]},
      ${table === 'style' ? sql`0 cameAt, 0 wentAt` : sql`cameAt, wentAt`}
    from ${name(lineTable(table, usageLists[material]))} where billId ${anyOf(ids)}
      ${matIds ? sql`and +${name(`${material}Id`)} ${anyOf(matIds)}` : sql``} order by id`)
  return Map.groupBy(lines, line => line.billId)
}

type Plan = Pick<RecordOf<'producePlan'>, 'id' | 'productId' | 'spec2FabricWeightMapping' | 'productionType'>

/** What garments of some plans weigh, by plan. The weights of sizes are the plan's own, as its usages are. */
export function gramsOfPlans(books: Books, plans: Plan[]): Map<number, GramsOf> {
  const styles = books.referred('style', plans, 'productId')
  const production = productionOf(books)
  return new Map(
    plans.map(({id, productId, spec2FabricWeightMapping: own, productionType}) => {
      const style = styles.get(productId)
      const made = {
        productionType: productionType || (style?.productionType ?? null),
        spec2FabricWeightMapping: own ?? style?.spec2FabricWeightMapping ?? null,
      }
      return [id, style && gramsOf(books, made, production)]
    }),
  )
}

export const gramsOfPlan = (books: Books, plan: Plan): GramsOf => gramsOfPlans(books, [plan]).get(plan.id)
