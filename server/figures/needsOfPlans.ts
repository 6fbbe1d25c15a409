import {isYarnMade} from '@/core/material/specs'
import type {Material} from '../fixed/goods'
import {handling} from '../fixed/states'
import {planState} from '../kinds/produce/planState'
import type {Books} from '../store/books'
import {anyOf, join, name, type Sql, sql} from '../store/db'
import {allDone, cutCells, type Done, madeCells} from './made'
import {type Sku, usageColumns, usageTable} from './planMaterials'
import {turnsOf} from './turns'
import {productionOf} from './usage'

/** Since when the plan at hand needs as much as it does. */
const lastRaise = sql`json_extract(raises, '$[#-1].since')`

export type UsingPlan = {id: number; billNo: string; isRunning: number; accessoriesTakenStrategy: number | null}

/**
 * Running plans that use some of these materials, and these plans whatever their state. Whoever began to need as much first
 * stands first. The plus: a plan has few lines, a button many.
 */
export const plansUsing = ({db, who}: Books, material: Material, planIds: number[], matIds: number[]) =>
  db.all<UsingPlan>(sql`select id, billNo, flag = ${planState.producing} isRunning, accessoriesTakenStrategy
    from producePlan plan
    where id ${anyOf(planIds)} or (factoryId = ${who.factoryId} and flag = ${planState.producing}
      and exists (select 1 from ${usageTable(material)}
        where billId = plan.id and +${name(`${material}Id`)} ${anyOf(matIds)}))
    order by ifnull(${lastRaise}, 0), id`)

/** Of what usages are shares: the kilograms that a garment weighs, where it is knitted of yarn. */
function weightOf(books: Books, material: Material): Sql | undefined {
  const production = productionOf(books)
  const [isAlways, isEver] = [isYarnMade(production, 1), isYarnMade(production, 2)]
  if (material === 'accessories' || !isEver) return
  const weight = sql`ifnull(json_extract(ifnull(plan.spec2FabricWeightMapping, style.spec2FabricWeightMapping),
    '$."' || cell.spec2 || '"'), 0) / 1000.0`
  return isAlways ? weight : sql`iif(ifnull(nullif(plan.productionType, 0), style.productionType) = 2, ${weight}, 1)`
}

/** In ten-thousandths of the stock unit, with loss. */
export type PlanNeed = Sku & {
  planId: number
  needed: number
  /** Which part of that is loss. */
  loss: number
  /** For the pieces that are made, and for those that aren't yet. */
  forMade: number
  forRest: number
}

export type Counting = {
  /** The plans of which it matters what is made. */
  made: number[]
  /** What counts as made, in place of all that ever was. */
  part?: Done
  /** Accessories that are issued for what is made of the fabric: there may be more of it than was ordered. */
  byFabric?: number[]
  /** Those for which they are counted by that alone. */
  onlyByFabric?: number[]
}

/** What each of many plans needs of some materials. */
export function needsOfPlans(
  books: Books,
  material: Material,
  planIds: number[],
  matIds: number[],
  {made, part, byFabric = [], onlyByFabric = []}: Counting,
): PlanNeed[] {
  const isAsked = new Set(matIds)
  if (part) return reckonNeeds(books, material, planIds, {made, part, byFabric, onlyByFabric}, matIds)

  // Each plan's are kept until something is booked of it: every list of plans asks for those of all that are running.
  const sets = [made, byFabric, onlyByFabric].map(ids => new Set(ids))
  const states = new Map(
    statesOf(books, material, planIds).map(({id, state}) => [id, [...sets.map(set => set.has(id)), state].join()]),
  )
  const make = (changed: number[]) => {
    const [ofMade = [], ofFabric = [], ofFabricOnly = []] = sets.map(set => changed.filter(id => set.has(id)))
    const counting = {made: ofMade, byFabric: ofFabric, onlyByFabric: ofFabricOnly}
    return Map.groupBy(reckonNeeds(books, material, changed, counting), need => need.planId)
  }
  const needs = books.db.recallEach(`needs of ${material} ${books.who.factoryId}`, {states, told: toldByState, make})
  return [...needs.values()].flat().filter(({matId}) => isAsked.has(matId))
}

/**
 * What has to do with a plan's pieces changes its state: all that is booked of them, here and outside, and what they weigh. A
 * bundle says by which record it was cut, and that whose place it takes, when it is booked.
 */
const toldByState = ['progress', 'progress_move', 'bundleLog', 'producePlan', 'bundle', 'cuttingRecord']

const statesOf = (books: Books, material: Material, planIds: number[]) =>
  books.db.all<{id: number; state: string}>(sql`select id,
      ifnull((select max(id) from progress_move where forBill = plan.id), 0)
      || (select ' ' || count(*) || ' ' || ifnull(max(id), 0) from bundleLog
        where producePlanId = plan.id and did = ${handling.back} and flag > 0)
      ${weightOf(books, material) ? sql`|| ' ' || ifnull(productionType, 0) || ifnull(spec2FabricWeightMapping, '')` : sql``} state
    from producePlan plan where id ${anyOf(planIds)}`)

function reckonNeeds(
  books: Books,
  material: Material,
  planIds: number[],
  {made, part = allDone, byFabric = [], onlyByFabric = []}: Counting,
  matIds?: number[],
): PlanNeed[] {
  const which = anyOf(planIds)
  const turns = JSON.stringify(turnsOf(books, material, planIds))
  const weight = weightOf(books, material)
  const ofCell = (table: Sql) => sql`${table} on ${table}.planId = cell.forBill
    and ${table}.spec1Id = cell.spec1 and ${table}.spec2Id = cell.spec2`
  const cell = sql`
    select forBill planId, cell.spec1, cell.spec2, ifnull(made.num, 0) made, ifnull(made.made, 0) upTo,
      ${weight ?? sql`1`} weight,
      max(ifnull(byFabric.num, 0), iif(forBill ${anyOf(onlyByFabric)}, 0, cell.num)) pieces
    from progress cell
      ${weight ? sql`join producePlan plan on plan.id = forBill join style on style.id = productId` : sql``}
      left join ${ofCell(sql`made`)} left join ${ofCell(sql`byFabric`)}
    where forBill ${which} and step = 'ordered'`

  // Those that were made before a plan went over to other materials have taken what it had until then.
  const madeBy = (at: Sql) => sql`(select num from turn
    where turn.planId = cell.planId and at = ${at} and turn.spec1 = cell.spec1 and turn.spec2 = cell.spec2)`
  const taking = sql`
    select planId, spec1, spec2, weight, cameAt, wentAt, max(min(pieces, last) - first, 0) pieces,
      max(min(upTo, last) - max(upTo - made, first), 0) made
    from (select cell.*, cameAt, wentAt, ifnull(${madeBy(sql`cameAt`)}, 0) first,
        iif(wentAt, ifnull(${madeBy(sql`wentAt`)}, 0), 1e18) last
      from cell join (select distinct billId, cameAt, wentAt from ${usageTable(material)} where billId ${which}) on billId = planId)`

  // As usage lines ask for them: of one colour or all, of one size or all.
  const [one, two, any] = [sql`spec1 + 0`, sql`spec2 + 0`, sql`0 + 0`]
  const colors = [one, any].map(spec1 => [spec1, any] as const)
  const sizes = [one, any].map(spec1 => [spec1, two] as const)
  const garments = [...colors, ...(material === 'accessories' ? sizes : [])].map(
    ([spec1, spec2]) => sql`select planId, cameAt, wentAt, ${spec1} spec1, ${spec2} spec2,
      sum(pieces * weight) pieces, sum(made * weight) made, sum(max(pieces - made, 0) * weight) rest
      from taking group by planId, cameAt, wentAt, ${spec1}, ${spec2}`,
  )
  const loss = sql`ifnull(attrition, 0) / 1e6`
  const amount = (pieces: Sql, times = sql`(1 + ${loss})`) =>
    sql`cast(round(sum(${pieces} * (dosage / 1e6) * ${times})) as integer)`
  return books.db.all<PlanNeed>(sql`
    with made as materialized (select * from ${madeCells(material, anyOf(made), part)}),
      byFabric as materialized (select * from ${cutCells(anyOf(byFabric))}),
      cell as materialized (${cell}),
      turn as materialized (select value ->> 'planId' planId, value ->> 'at' at, value ->> 'spec1' spec1,
        value ->> 'spec2' spec2, value ->> 'num' num from json_each(${turns})),
      taking as materialized (${taking}),
      garments as materialized (${join(garments, ' union all ')})
    select planId, matId, usage.spec1, usage.spec2, ${amount(sql`pieces`)} needed, ${amount(sql`pieces`, loss)} loss,
      ${amount(sql`made`)} forMade, ${amount(sql`rest`)} forRest
    from (select billId, cameAt, wentAt, dosage, attrition, productSpec1Id, ${usageColumns[material]} from ${usageTable(material)}
        where billId ${which} and ${matIds ? sql`+${name(`${material}Id`)} ${anyOf(matIds)}` : sql`true`}) usage
      join garments on planId = billId and garments.cameAt = usage.cameAt and garments.wentAt = usage.wentAt
        and garments.spec1 = ifnull(productSpec1Id, 0)
        and garments.spec2 = ifnull(productSpec2Id, 0)
    group by planId, matId, usage.spec1, usage.spec2`)
}
