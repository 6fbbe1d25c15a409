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
  const needs = needsOfPlans(books, material, planIds, matIds, counting)
  const taken = new Map([...Map.groupBy(takings, placeIn)].map(([place, own]) => [place, addTaken(own)]))
  const given = needs.flatMap(need => {
    const own = taken.get(placeIn(need))
    return own?.issued ? {...need, ...own} : []
  })
  // What was made before any was issued has used none of that.
  const early = given.filter(need => need.issued - backOf(need) < need.forMade)
  const since = new Map(madeIn(books, material, early, counting, begunBefore).map(need => [placeIn(need), need]))
  // What was left over when it came back is no longer needed: more may have been ordered since.
  const back = given.filter(need => backOf(need) > 0 && need.forRest > 0)
  const leftOver = new Map(
    madeIn(books, material, back, counting, untilReturned).map(need => [placeIn(need), need.forMade - need.given]),
  )

  const lacks = new Map<string, Map<number, Lack>>()
  for (const own of [...takings, ...needs]) {
    const place = placeIn(own)
    const all = taken.get(place) ?? none
    const {needed, loss, forMade, forRest} = {...noNeed, ...own, ...since.get(place)}
    const needless = Math.min(Math.max(leftOver.get(place) ?? 0, 0), backOf(all))
    const ready = Math.max(all.issued - backOf(all) + needless - forMade, 0)
    const rest = all.issued ? Math.max(forRest - ready, 0) : needed
    const ofSku = lacks.get(keyOf(own)) ?? new Map<number, Lack>()
    lacks.set(keyOf(own), ofSku.set(own.planId, {...all, needed, loss, rest}))
  }
  return sku => lacks.get(keyOf(sku)) ?? new Map()
}

const none = addTaken([])
const noNeed = {needed: 0, loss: 0, forMade: 0, forRest: 0}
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
