import type {Material} from '../fixed/goods'
import type {Books} from '../store/books'
import {anyOf, type Sql, sql} from '../store/db'
import {type Counting, needsOfPlans, type PlanNeed, type UsingPlan} from './needsOfPlans'
import {addTaken, keyOf, type Sku, type Taken, takingsOf} from './planMaterials'

/** By what accessories are issued: as many as were ordered, or as were made of the fabric. */
export type Rule = 'ordered' | 'made'
const byMade = 2
/** As screens send it; 0 for none. */
export const ruleOf = (strategy: number): Rule | undefined =>
  strategy ? (strategy === byMade ? 'made' : 'ordered') : undefined

/** `rest` is still to issue. */
export type Lack = Taken & {needed: number; rest: number}

export const placeOf = (planId: number, sku: Sku) => `${planId}_${keyOf(sku)}`

/**
 * What each of these plans needs of a SKU, was given, and still has to be given, by plan: enough for the pieces that aren't
 * made yet, less what lies ready for them. What was topped up replaced what was spoilt, and counts for nothing. Somebody
 * may have chosen by which rule accessories are counted for those `asked` for; for others it's that of their last issue.
 */
export function stillToIssue(
  books: Books,
  material: Material,
  plans: UsingPlan[],
  matIds: number[],
  asked: {planIds: Set<number>; rule?: Rule},
): (sku: Sku) => ReadonlyMap<number, Lack> {
  const planIds = plans.map(({id}) => id)
  const takings = Map.groupBy(takingsOf(books, material, planIds), keyOf)
  const isByFabric = ({id, accessoriesTakenStrategy}: UsingPlan) =>
    material === 'accessories' &&
    (asked.rule && asked.planIds.has(id) ? asked.rule === 'made' : accessoriesTakenStrategy === byMade)
  const counting = {
    made: [...new Set([...takings.values()].flat().map(({planId}) => planId))],
    byFabric: plans.filter(isByFabric).map(({id}) => id),
    onlyByFabric: asked.rule === 'made' ? [...asked.planIds] : [],
  }
  const needs = Map.groupBy(needsOfPlans(books, material, planIds, matIds, counting), keyOf)

  function lacksOf(key: string): Map<number, Lack> {
    const taken = new Map(
      [...Map.groupBy(takings.get(key) ?? [], taking => taking.planId)].map(([id, own]) => [id, addTaken(own)]),
    )
    const own = new Map((needs.get(key) ?? []).map(need => [need.planId, need]))
    const given = [...own.values()]
      .map(need => ({...need, ...(taken.get(need.planId) ?? none)}))
      .filter(({issued}) => issued > 0)
    // What was made before any was issued has used none of that.
    const short = given.filter(({issued, returned, forMade}) => issued - returned < forMade)
    const early = begunWithout(books, short)
    for (const need of whileGiven(books, material, early, counting, sql`move.id > first`)) own.set(need.planId, need)
    // What was left over when it came back is no longer needed: more may have been ordered since.
    const back = given.filter(({returned, forRest}) => returned > 0 && forRest > 0)
    const unused = new Map(
      whileGiven(books, material, back, counting, sql`move.id between first and last`).map(need => [
        need.planId,
        Math.max(need.forMade - need.given, 0),
      ]),
    )
    return new Map(
      [...new Set([...own.keys(), ...taken.keys()])].map(planId => {
        const {needed = 0, forMade = 0, forRest = 0} = own.get(planId) ?? {}
        const {issued, toppedUp, returned} = taken.get(planId) ?? none
        const leftOver = Math.min(unused.get(planId) ?? 0, returned)
        const ready = Math.max(issued - returned + leftOver - forMade, 0)
        const rest = issued ? Math.max(forRest - ready, 0) : needed
        return [planId, {issued, toppedUp, returned, needed, rest}]
      }),
    )
  }
  return sku => lacksOf(keyOf(sku))
}

const none = addTaken([])

/** Of plans that were given one SKU, those of which something was made before. */
function begunWithout({db}: Books, plans: PlanNeed[]): PlanNeed[] {
  const [sku] = plans
  if (!sku) return []
  const begun = db.all(sql`select forBill planId from progress_move issue
    where forBill ${anyOf(plans.map(({planId}) => planId))} and step = 'issued' and part = ${sku.matId}
      and spec1 = ${sku.spec1} and spec2 = ${sku.spec2}
    group by forBill having min(id) > (select min(id) from progress_move made
      where made.forBill = issue.forBill and made.step in ('cut', 'received', 'stockedIn'))`)
  const found = new Set(begun.map(({planId}) => planId))
  return plans.filter(({planId}) => found.has(planId))
}

/**
 * What plans that were given one SKU need of it, where only that counts as made which was in a part of the time: between
 * the `first` issue and the `last` return. `given` is what they had by that return.
 */
function whileGiven(
  books: Books,
  material: Material,
  plans: PlanNeed[],
  counting: Counting,
  when: Sql,
): (PlanNeed & {given: number})[] {
  const [sku] = plans
  if (!sku) return []
  const made = plans.map(({planId}) => planId)
  const ofSku = sql`forBill ${anyOf(made)} and part = ${sku.matId} and spec1 = ${sku.spec1} and spec2 = ${sku.spec2}
    and step in ('issued', 'returned')`
  const turns = sql`(select forBill planId, min(iif(step = 'issued', id, null)) first,
      max(iif(step = 'returned', id, null)) last from progress_move
    where ${ofSku} and num > 0 and (select flag from materialIssue where id = billId) is not -1 group by forBill)`
  const from = sql`(select move.* from progress_move move join ${turns} on planId = forBill where ${when})`
  const given = books.db.all<{planId: number; num: number}>(sql`
    select planId, sum(iif(step = 'issued', num, -num)) num from progress_move join ${turns} on planId = forBill
    where ${ofSku} and id <= last group by planId`)
  const givenTo = new Map(given.map(({planId, num}) => [planId, num]))
  return needsOfPlans(books, material, made, [sku.matId], {...counting, made, from})
    .filter(need => keyOf(need) === keyOf(sku))
    .map(need => ({...need, given: givenTo.get(need.planId) ?? 0}))
}
