import {stillToBuy} from '@/core/material/arithmetic'
import {isMeasured, yieldOf} from '@/core/material/units'
import {numberUtil} from '@/core/numberUtil'
import type {Material} from '../fixed/goods'
import {conversionSettings, unitsOf} from '../kinds/material/units'
import {boughtForPlans} from '../ledger/purchases'
import {skuStock} from '../ledger/stockFigures'
import type {Books} from '../store/books'
import {namesOf} from '../store/captions'
import type {Row} from '../store/db'
import {fromInt, sum, toInt} from '../store/num'
import {plansUsing, type UsingPlan} from './needsOfPlans'
import {keyOf, netTaken, type Sku, type Taken} from './planMaterials'
import {type Rule, stillToIssue} from './stillToIssue'

const {accMul, ceilToFixed, toFixed} = numberUtil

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
  const lines = boughtForPlans(
    books,
    material,
    matIds,
    using.map(({id}) => id),
  )
  const buyers = new Set(lines.map(line => line.planId))
  // Whoever comes later, and for whom nothing was bought, takes nothing away.
  const plans = using.filter(({id}, i) => i <= place || buyers.has(id))
  const lackOf = stillToIssue(books, material, plans, matIds, {planId, rule})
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
