import type {Material} from '../fixed/goods'
import type {Books} from '../store/books'
import {anyOf, type Sql, sql} from '../store/db'
import {type Counting, isOfPieces, needsOfPlans, type PlanNeed, type UsingPlan} from './needsOfPlans'
import {addTaken, keyOf, type Sku, type Taken, takingsOf} from './planMaterials'

/** By what accessories are issued: as many as were ordered, or as were made of the fabric. */
export type Rule = 'ordered' | 'made'
const byMade = 2
/** As screens send it; 0 for none. */
export const ruleOf = (strategy: number): Rule | undefined =>
  strategy ? (strategy === byMade ? 'made' : 'ordered') : undefined

/** `rest` is still to issue; `loss` is what of the need was added for what gets lost. */
export type Lack = Taken & {needed: number; loss: number; rest: number}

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
    const early = given.filter(need => need.issued - backOf(need) < need.forMade)
    for (const need of madeIn(books, material, early, counting, begunBefore)) own.set(need.planId, need)
    // What was left over when it came back is no longer needed: more may have been ordered since.
    const back = given.filter(need => backOf(need) > 0 && need.forRest > 0)
    const leftOver = new Map(
      madeIn(books, material, back, counting, untilReturned).map(need => [need.planId, need.forMade - need.given]),
    )
    return new Map(
      [...new Set([...own.keys(), ...taken.keys()])].map(planId => {
        const {needed = 0, loss = 0, forMade = 0, forRest = 0} = own.get(planId) ?? {}
        const all = taken.get(planId) ?? none
        const needless = Math.min(Math.max(leftOver.get(planId) ?? 0, 0), backOf(all))
        const ready = Math.max(all.issued - backOf(all) + needless - forMade, 0)
        const rest = all.issued ? Math.max(forRest - ready, 0) : needed
        return [planId, {...all, needed, loss, rest}]
      }),
    )
  }
  return sku => lacksOf(keyOf(sku))
}

const none = addTaken([])

/** What came back of what was issued: first comes what was topped up. */
const backOf = ({toppedUp, returned}: Taken) => Math.max(returned - toppedUp, 0)

/** A part of the time in which a plan had a SKU, by the ids of bills, and how much of it was `given` by its end. */
type Turn = {planId: number; first: number; last: number; given: number}

const isValid = sql`num > 0 and (select flag from materialIssue where id = billId) is not -1`

/** Since the first issue, for plans of which something was made before. */
const begunBefore = (ofSku: Sql) => sql`select planId, first, ${Number.MAX_SAFE_INTEGER} last, 0 given from
  (select forBill planId, min(billId) first, (select billId from progress_move made
      where made.forBill = move.forBill and made.${isOfPieces} and step <> 'ordered' order by id limit 1) begun
    from progress_move move where ${ofSku} and step = 'issued' and ${isValid} group by forBill)
  where begun < first`

/** From the first issue to the last return. */
const untilReturned = (
  ofSku: Sql,
) => sql`select forBill planId, min(iif(step = 'issued' and ${isValid}, billId, null)) first, last,
    sum(iif(step = 'issued', num, 0)) - max(sum(iif(step = 'returned', num, 0)) - sum(iif(step = 'toppedUp', num, 0)), 0) given
  from progress_move join (select forBill, max(billId) last from progress_move
    where ${ofSku} and step = 'returned' and ${isValid} group by forBill) using(forBill)
  where ${ofSku} and step in ('issued', 'toppedUp', 'returned') and billId <= last group by forBill`

/** What plans need of one SKU, where only that counts as made which was in a part of the time. */
function madeIn(
  books: Books,
  material: Material,
  plans: PlanNeed[],
  counting: Counting,
  turnsOf: (ofSku: Sql) => Sql,
): (PlanNeed & Turn)[] {
  const [sku] = plans
  if (!sku) return []
  const {matId, spec1, spec2} = sku
  const ofSku = sql`forBill ${anyOf(plans.map(({planId}) => planId))} and part = ${matId}
    and spec1 = ${spec1} and spec2 = ${spec2}`
  const turns = new Map(books.db.all<Turn>(turnsOf(ofSku)).map(turn => [turn.planId, turn]))
  if (!turns.size) return []
  const made = [...turns.keys()]
  const parts = sql`(select value ->> 'planId' planId, value ->> 'first' first, value ->> 'last' last
    from json_each(${JSON.stringify([...turns.values()])}))`
  const part = {
    moves: sql`(select move.* from ${parts} join progress_move move on forBill = planId where billId between first and last)`,
    steps: sql`(select step.* from ${parts} join bundleLog step on producePlanId = planId where id between first and last)`,
  }
  return needsOfPlans(books, material, made, [matId], {...counting, made, part})
    .filter(need => keyOf(need) === keyOf(sku))
    .map(need => ({...need, ...(turns.get(need.planId) as Turn)}))
}
