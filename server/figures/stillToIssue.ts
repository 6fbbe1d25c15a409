import type {Material} from '../fixed/goods'
import type {Books} from '../store/books'
import {type Sql, sql} from '../store/db'
import {doneBetween} from './made'
import {type Counting, needsOfPlans, type PlanNeed, type UsingPlan} from './needsOfPlans'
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
    const own = plans.get(sku.planId) ?? {...sku, ...addTaken([]), ...noNeed}
    all.set(key, plans.set(sku.planId, own))
    return own
  }
  for (const taking of takings) {
    const own = ownOf(taking)
    for (const step of ['issued', 'toppedUp', 'returned'] as const) own[step] += taking[step]
  }
  const doubtful: Own[] = []
  for (const need of needsOfPlans(books, material, planIds, matIds, counting)) {
    const own = Object.assign(ownOf(need), need)
    const ready = given(own) - need.forMade
    own.rest = own.issued ? restOf(need, ready) : need.needed
    if (own.issued && (ready < 0 || (back(own) && own.rest))) doubtful.push(own)
  }
  for (const since of madeSince(books, material, doubtful, counting)) {
    const own = ownOf(since)
    const leftThen = Math.max(given(since) - (own.forMade - since.forMade), 0)
    const givenSince = given(own) - given(since)
    // Whoever has brought some back lacks nothing for what was made before; else that is still to get its own.
    own.rest = restOf(since.returned ? own : since, leftThen + givenSince - since.forMade)
  }
  return sku => all.get(keyOf(sku)) ?? new Map()
}

type Own = Lack & PlanNeed
const noNeed = {needed: 0, loss: 0, forMade: 0, forRest: 0, rest: 0}
const placeIn = (own: Sku & {planId: number}) => placeOf(own.planId, own)

const restOf = ({forRest}: Pick<PlanNeed, 'forRest'>, ready: number) => Math.max(forRest - Math.max(ready, 0), 0)

/** What came back of what was issued: first comes what was topped up. */
const back = ({toppedUp, returned}: Taken) => Math.max(returned - toppedUp, 0)
const given = (taken: Taken) => taken.issued - back(taken)

/** Since when the books tell what lies ready of a SKU for a plan, by the id of a bill, and what was taken before that. */
type Turn = Sku & Taken & {planId: number; since: number}

const isValid = sql`num > 0 and (select flag from materialIssue where id = billId) is not -1`
const bySku = sql`forBill, part, spec1, spec2`

/** Who brings some back has all that he needs for what is made by then, however little that took. */
const sinceReturned = (isAsked: Sql): Sql => sql`
  select ${bySku}, last + 1 since, sum(iif(step = 'issued', num, 0)) issued,
    sum(iif(step = 'toppedUp', num, 0)) toppedUp, sum(iif(step = 'returned', num, 0)) returned
  from progress_move join (select ${bySku}, max(billId) last from progress_move
    where ${isAsked} and step = 'returned' and ${isValid} group by ${bySku}) using(${bySku})
  where step in ('issued', 'toppedUp', 'returned') and billId <= last group by ${bySku}`

/** What was made before the first issue has used none of that: its own has still to be entered. */
const sinceIssued = (isAsked: Sql): Sql => sql`
  select * from (select ${bySku}, min(billId) since, 0 issued, 0 toppedUp, 0 returned from progress_move
    where ${isAsked} and step = 'issued' and ${isValid} group by ${bySku}) turn
  where since > (select billId from progress_move made
    where made.forBill = turn.forBill and step in ('cut', 'received', 'again', 'stockedIn') order by id limit 1)`

/** What plans need of these SKUs, where only that counts as made which was since the books tell of them. */
function madeSince(books: Books, material: Material, asked: Own[], counting: Counting): (PlanNeed & Turn)[] {
  const turnsOf = (owns: Own[], turns: (isAsked: Sql) => Sql) => {
    if (!owns.length) return []
    const places = JSON.stringify(owns.map(({planId, matId, spec1, spec2}) => [planId, matId, spec1, spec2]))
    const isAsked = sql`(${bySku}) in
      (select value ->> 0, value ->> 1, value ->> 2, value ->> 3 from json_each(${places}))`
    return books.db.all<Turn>(sql`select forBill planId, part matId, turn.* from (${turns(isAsked)}) turn`)
  }
  const [returned = [], others = []] = [true, false].map(isBack => asked.filter(own => back(own) > 0 === isBack))
  const turns = [...turnsOf(returned, sinceReturned), ...turnsOf(others, sinceIssued)]
  return roundsOf(turns).flatMap(round => {
    const part = doneBetween([...round.values()].map(([turn]) => turn))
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
      return !other || other.since === turn.since
    }
    const round = rounds.find(isFitting) ?? new Map()
    if (!rounds.includes(round)) rounds.push(round)
    round.set(turn.planId, [...(round.get(turn.planId) ?? []), turn])
  }
  return rounds
}
