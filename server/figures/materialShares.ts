import {stillToBuy} from '@/core/material/arithmetic'
import {isMeasured, yieldOf} from '@/core/material/units'
import {numberUtil} from '@/core/numberUtil'
import type {Material} from '../fixed/goods'
import {conversionSettings, unitsOf} from '../kinds/material/units'
import {boughtForPlans} from '../ledger/purchases'
import {skuStock} from '../ledger/stockFigures'
import type {Books} from '../store/books'
import {namesOf} from '../store/captions'
import {type Row, sql} from '../store/db'
import {fromInt, sum, toInt} from '../store/num'
import {needsOfPlans, type PlanNeed, plansUsing, type UsingPlan} from './needsOfPlans'
import {addTaken, keyOf, netTaken, type Sku, type Taken, takingsOf} from './planMaterials'

const {accMul, ceilToFixed, toFixed} = numberUtil

/** By what accessories are issued: as many as were ordered, or as were made of the fabric. */
export type Rule = 'ordered' | 'made'
const byMade = 2

/** In ten-thousandths of the stock unit; what is awaited and still to buy in those of the purchase unit. */
export type Share = Taken & {
  needed: number
  inStock: number
  awaited: number
  /** Still to issue. */
  rest: number
  /** What of the stock this plan may take. */
  free: number
  /** For whom the rest is kept: whoever has most of it first. */
  heldFor: {planId: number; billNo: string; num: number}[]
  /** Below 0 when there is more than enough. */
  short: number
  toBuy: number
}

/** What a plan still has to be given of a SKU, and what was bought for that: `came` lies in stock, `bought` is all of it. */
type Claim = Taken & {plan: UsingPlan; needed: number; rest: number; came: number; bought: number}

/**
 * How much a plan may have of each SKU. What was bought for a plan is its own; all else goes first to those that began to
 * need it first.
 */
export function sharesOf(books: Books, material: Material, planId: number, skus: Sku[], rule?: Rule): Share[] {
  const matIds = [...new Set(skus.map(sku => sku.matId))]
  const using = plansUsing(books, material, planId, matIds)
  const place = using.findIndex(({id}) => id === planId)
  const lines = boughtForPlans(books, material, matIds, idsOf(using))
  const buyers = new Set(lines.map(line => line.planId))
  // Whoever comes later, and for whom nothing was bought, takes nothing away.
  const plans = using.filter(({id}, i) => i <= place || buyers.has(id))
  const lackOf = lacking(books, material, plans, matIds, {planId, rule})
  const boughtOf = Map.groupBy(lines, keyOf)
  const stockOf = Map.groupBy(skuStock(books, material, {matIds}), keyOf)
  const unitOf = unitsOfSkus(books, material, skus)

  return skus.map(sku => {
    const {perUnit, isWhole, isBoughtWhole} = unitOf(sku.matId)
    const inStock = sum((stockOf.get(keyOf(sku)) ?? []).map(at => at.num))
    const bought = (boughtOf.get(keyOf(sku)) ?? []).map(line => ({
      ...line,
      coming: toInt(toFixed(accMul(fromInt(line.awaited, 4), perUnit), 4), 4),
    }))
    const claims = plans.map((plan): Claim => {
      const lack = lackOf(plan.id, sku)
      const {received = 0, coming = 0} = bought.find(line => line.planId === plan.id) ?? {}
      const rest = toInt(ceilToFixed(fromInt(lack.rest, 4), isWhole ? 0 : 2), 4)
      const came = Math.max(Math.min(received - netTaken(lack), inStock, rest), 0)
      return {...lack, plan, rest, came, bought: Math.min(came + coming, rest)}
    })
    const own = claims.find(({plan}) => plan.id === planId) as Claim
    const before = claims.slice(0, claims.indexOf(own))
    const others = claims.filter(claim => claim !== own)
    const theirs = sum(before.map(openOf))
    const free = Math.max(inStock - sum(others.map(claim => claim.came)) - theirs, own.came)
    const all = inStock + sum(bought.map(line => line.coming))
    const reach = Math.max(all - sum(others.map(claim => claim.bought)) - theirs, own.bought)
    const {needed, issued, toppedUp, returned, rest} = own
    return {
      ...{needed, issued, toppedUp, returned, inStock, rest, free},
      awaited: sum(bought.map(line => line.awaited)),
      heldFor: holders(others, before, inStock - free),
      short: rest - free,
      toBuy: toInt(stillToBuy(fromInt(rest - reach, 4), perUnit, isBoughtWhole), 4),
    }
  })
}

const idsOf = (plans: UsingPlan[]) => plans.map(({id}) => id)

/** For which nothing was bought yet. */
const openOf = ({rest, bought}: Claim) => rest - bought

/** For whom that much of the stock is kept: what was bought for somebody first, then what those before lack. */
function holders(others: Claim[], before: Claim[], held: number): Share['heldFor'] {
  let left = held
  const take = (num: number) => {
    const part = Math.max(Math.min(num, left), 0)
    left -= part
    return part
  }
  const kept = new Map(others.map(claim => [claim, take(claim.came)]))
  for (const claim of before) kept.set(claim, (kept.get(claim) ?? 0) + take(openOf(claim)))
  const plans = [...kept].flatMap(([{plan}, num]) => (num ? {planId: plan.id, billNo: plan.billNo, num} : []))
  return plans.sort((a, b) => b.num - a.num)
}

const placeOf = (planId: number, sku: Sku) => `${planId}_${keyOf(sku)}`

/** What each of these plans needs of a SKU, was given, and still has to be given. */
function lacking(
  books: Books,
  material: Material,
  plans: UsingPlan[],
  matIds: number[],
  asked: {planId: number; rule?: Rule},
) {
  const takings = Map.groupBy(takingsOf(books, material, idsOf(plans)), taking => placeOf(taking.planId, taking))
  const takenOf = (planId: number, sku: Sku) => addTaken(takings.get(placeOf(planId, sku)) ?? [])
  const isByFabric = ({id, accessoriesTakenStrategy}: UsingPlan) =>
    material === 'accessories' &&
    (id === asked.planId && asked.rule ? asked.rule === 'made' : accessoriesTakenStrategy === byMade)
  const counting = {
    byFabric: idsOf(plans.filter(isByFabric)),
    onlyByFabric: asked.rule === 'made' ? asked.planId : 0,
  }
  const given = new Set([...takings.values()].flat().map(({planId}) => planId))
  const found = needsOfPlans(books, material, idsOf(plans), matIds, {...counting, made: [...given]})
  const needs = new Map(found.map(need => [placeOf(need.planId, need), need]))

  // What was made before any was issued used none of that.
  const isEarly = (need: PlanNeed) => {
    const {issued, returned} = takenOf(need.planId, need)
    return issued > 0 && issued - returned < need.forMade
  }
  for (const early of Map.groupBy(found.filter(isEarly), keyOf).values()) {
    const {matId, spec1, spec2} = early[0] as Sku
    const made = early.map(({planId}) => planId)
    const from = sql`(select * from progress_move move where id > (select min(issue.id) from progress_move issue
      where issue.forBill = move.forBill and issue.step = 'issued' and part = ${matId} and spec1 = ${spec1}
        and spec2 = ${spec2} and (select flag from materialIssue where id = issue.billId) is not -1))`
    for (const need of needsOfPlans(books, material, made, [matId], {...counting, made, from}))
      if (keyOf(need) === keyOf(early[0] as Sku)) needs.set(placeOf(need.planId, need), need)
  }

  return (planId: number, sku: Sku) => {
    const {needed = 0, forMade = 0, forRest = 0} = needs.get(placeOf(planId, sku)) ?? {}
    const taken = takenOf(planId, sku)
    const ready = Math.max(taken.issued - taken.returned - forMade, 0)
    return {...taken, needed, rest: taken.issued ? Math.max(forRest - ready, 0) : needed}
  }
}

/** What one purchase unit of a material brings, and whether it is counted in pieces. */
function unitsOfSkus(books: Books, material: Material, skus: Sku[]) {
  const records: Map<number, Row> = books.referred(material, skus, 'matId')
  const settings = conversionSettings(books)
  const units = new Map([...records].map(([id, record]) => [id, unitsOf(material, record, settings)]))
  const ids = [...units.values()].flatMap(({stockUnit, purchaseUnit}) => [Number(stockUnit), Number(purchaseUnit)])
  const names = namesOf(books.db, 'dict', ids.filter(Boolean))
  const isCounted = (unit: unknown) => !isMeasured(names.get(Number(unit)))
  return (matId: number) => {
    const {stockUnit, purchaseUnit, isConverted = false, rate} = units.get(matId) ?? {}
    // What nobody can convert, nobody can buy: the order says so.
    const perUnit = yieldOf({isConverted, rate}, fromInt(records.get(matId)?.airGap ?? 0, 6))
    return {perUnit, isWhole: isCounted(stockUnit), isBoughtWhole: isCounted(purchaseUnit)}
  }
}
