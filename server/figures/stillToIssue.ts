import type {Material} from '../fixed/goods'
import type {Books} from '../store/books'
import {type Sql, sql} from '../store/db'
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
  const takings = takingsOf(books, material, planIds)
  const isByFabric = ({id, accessoriesTakenStrategy}: UsingPlan) =>
    material === 'accessories' &&
    (asked.rule && asked.planIds.has(id) ? asked.rule === 'made' : accessoriesTakenStrategy === byMade)
  const counting = {
    made: [...new Set(takings.map(({planId}) => planId))],
    byFabric: plans.filter(isByFabric).map(({id}) => id),
    onlyByFabric: asked.rule === 'made' ? [...asked.planIds] : [],
  }
  const all = new Map<string, Map<number, Own>>()
  /** Of each SKU by plan. */
  function ownOf(sku: Sku & {planId: number}): Own {
    const key = keyOf(sku)
    const plans = all.get(key) ?? new Map<number, Own>()
    const own = plans.get(sku.planId) ?? {...addTaken([]), ...noNeed, leftOver: 0}
    all.set(key, plans.set(sku.planId, own))
    return own
  }
  for (const taking of takings) {
    const own = ownOf(taking)
    for (const step of ['issued', 'toppedUp', 'returned'] as const) own[step] += taking[step]
  }
  const [early, back]: [PlanNeed[], PlanNeed[]] = [[], []]
  for (const need of needsOfPlans(books, material, planIds, matIds, counting)) {
    const own = ownOf(need)
    own.needed = need.needed
    own.loss = need.loss
    own.forMade = need.forMade
    own.forRest = need.forRest
    if (own.issued && own.issued - backOf(own) < need.forMade) early.push(need)
    if (own.issued && backOf(own) > 0 && need.forRest > 0) back.push(need)
  }
  // What was made before any was issued has used none of that.
  for (const need of madeIn(books, material, early, counting, begunBefore)) {
    const own = ownOf(need)
    own.forMade = need.forMade
    own.forRest = need.forRest
  }
  // What was left over when it came back is no longer needed: more may have been ordered since.
  for (const need of madeIn(books, material, back, counting, untilReturned))
    ownOf(need).leftOver = Math.max(need.forMade - need.given, 0)

  for (const plans of all.values())
    for (const own of plans.values()) {
      const ready = own.issued - backOf(own) + Math.min(own.leftOver, backOf(own)) - own.forMade
      own.rest = own.issued ? Math.max(own.forRest - Math.max(ready, 0), 0) : own.needed
    }
  return sku => all.get(keyOf(sku)) ?? new Map()
}

type Own = Lack & {forMade: number; forRest: number; leftOver: number}
const noNeed = {needed: 0, loss: 0, forMade: 0, forRest: 0, rest: 0}
const placeIn = (own: Sku & {planId: number}) => placeOf(own.planId, own)

/** What came back of what was issued: first comes what was topped up. */
const backOf = ({toppedUp, returned}: Taken) => Math.max(returned - toppedUp, 0)

/** A part of the time in which a plan had a SKU, by the ids of bills, and how much of it was `given` by its end. */
type Turn = Sku & {planId: number; first: number; last: number; given: number}

const isValid = sql`num > 0 and (select flag from materialIssue where id = billId) is not -1`
const bySku = sql`forBill, part, spec1, spec2`

/** Since the first issue, for plans of which something was made before. */
const begunBefore = (isAsked: Sql) => sql`select *, ${Number.MAX_SAFE_INTEGER} last, 0 given from
  (select ${bySku}, min(billId) first, (select billId from progress_move made
      where made.forBill = move.forBill and made.${isOfPieces} and step <> 'ordered' order by id limit 1) begun
    from progress_move move where ${isAsked} and step = 'issued' and ${isValid} group by ${bySku})
  where begun < first`

/** From the first issue to the last return. */
const untilReturned = (isAsked: Sql) => sql`
  select ${bySku}, min(iif(step = 'issued' and ${isValid}, billId, null)) first, last,
    sum(iif(step = 'issued', num, 0)) - max(sum(iif(step = 'returned', num, 0)) - sum(iif(step = 'toppedUp', num, 0)), 0) given
  from progress_move join (select ${bySku}, max(billId) last from progress_move
    where ${isAsked} and step = 'returned' and ${isValid} group by ${bySku}) using(${bySku})
  where step in ('issued', 'toppedUp', 'returned') and billId <= last group by ${bySku}`

/** What plans need of these SKUs, where only that counts as made which was in a part of the time. */
function madeIn(
  books: Books,
  material: Material,
  asked: PlanNeed[],
  counting: Counting,
  turnsOf: (isAsked: Sql) => Sql,
): (PlanNeed & Turn)[] {
  if (!asked.length) return []
  const places = JSON.stringify(asked.map(({planId, matId, spec1, spec2}) => [planId, matId, spec1, spec2]))
  const isAsked = sql`(${bySku}) in
    (select value ->> 0, value ->> 1, value ->> 2, value ->> 3 from json_each(${places}))`
  const turns = books.db.all<Turn>(sql`select forBill planId, part matId, turn.* from (${turnsOf(isAsked)}) turn`)
  return roundsOf(turns).flatMap(round => {
    const parts = sql`(select value ->> 'planId' planId, value ->> 'first' first, value ->> 'last' last
      from json_each(${JSON.stringify([...round.values()].map(([turn]) => turn))}))`
    // Crossed, so that SQLite begins with the few parts, and doesn't go through them for each row.
    const part = {
      moves: sql`(select move.* from ${parts} cross join progress_move move on forBill = planId
        where billId between first and last)`,
      steps: sql`(select step.* from ${parts} cross join bundleLog step on producePlanId = planId
        where id between first and last)`,
    }
    const made = [...round.keys()]
    const matIds = [...new Set([...round.values()].flat().map(({matId}) => matId))]
    const needs = needsOfPlans(books, material, made, matIds, {...counting, made, part})
    const ofRound = new Map([...round.values()].flat().map(turn => [placeIn(turn), turn]))
    return needs.flatMap(need => {
      const turn = ofRound.get(placeIn(need))
      return turn ? {...need, ...turn} : []
    })
  })
}

/** One bill issues most materials of a plan: what was done in the same part of the time is reckoned once for all of them. */
function roundsOf(turns: Turn[]): Map<number, [Turn, ...Turn[]]>[] {
  const rounds: Map<number, [Turn, ...Turn[]]>[] = []
  for (const turn of turns) {
    const isFitting = (round: (typeof rounds)[number]) => {
      const [other] = round.get(turn.planId) ?? []
      return !other || (other.first === turn.first && other.last === turn.last)
    }
    const round = rounds.find(isFitting) ?? new Map()
    if (!rounds.includes(round)) rounds.push(round)
    round.set(turn.planId, [...(round.get(turn.planId) ?? []), turn])
  }
  return rounds
}
