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
import {addTaken, butRounding, keyOf, netTaken, type Sku, type Taken} from './planMaterials'
import {type Lack, placeOf, type Rule, stillToIssue} from './stillToIssue'

const {accMul, toFixed} = numberUtil

/** In ten-thousandths of the stock unit; what is awaited and still to buy in those of the purchase unit. */
export type Share = Taken & {
  needed: number
  /** Which part of that was added for what gets lost. */
  loss: number
  inStock: number
  awaited: number
  /** Still to issue. */
  rest: number
  /** What of the stock this plan may take. */
  free: number
  /** For whom the others are kept: whoever has most of it first. */
  heldFor: () => {planId: number; billNo: string; num: number}[]
  /** Below 0 when there is more than enough. */
  short: number
  /** What somebody has to buy for it, in the stock unit. */
  lack: number
  toBuy: number
}

/** What a plan still has to be given of a SKU, and what was bought for that: `came` lies in stock, `bought` is all of it. */
type Claim = Lack & {plan: UsingPlan; came: number; bought: number}

/**
 * How much plans may have of each SKU. What was bought for a plan is its own; all else goes first to those that began to
 * need it first. Only running plans take anything away from others. Of several plans each has a share only of what it needs
 * or was given.
 */
export function sharesOf(
  books: Books,
  material: Material,
  planIds: number[],
  skus: Sku[],
  rule?: Rule,
): (planId: number, sku: Sku) => Share | undefined {
  const asked = new Set(planIds)
  const matIds = [...new Set(skus.map(sku => sku.matId))]
  const using = plansUsing(books, material, planIds, matIds)
  const last = using.findLastIndex(({id}) => asked.has(id))
  const lines = boughtForPlans(
    books,
    material,
    matIds,
    using.map(({id}) => id),
  )
  const buyers = new Set(lines.map(line => line.planId))
  // Whoever comes later, and for whom nothing was bought, takes nothing away.
  const plans = using.filter(({id}, i) => i <= last || buyers.has(id))
  const lacksOf = stillToIssue(books, material, plans, matIds, {planIds: asked, rule})
  const boughtOf = Map.groupBy(lines, keyOf)
  const stockOf = Map.groupBy(skuStock(books, material, {matIds}), keyOf)
  const unitOf = unitsOfSkus(books, material, skus)
  const shares = new Map<string, Share>()

  for (const sku of new Map(skus.map(sku => [keyOf(sku), sku])).values()) {
    const {perUnit, isWhole, isBoughtWhole} = unitOf(sku.matId)
    const inStock = sum((stockOf.get(keyOf(sku)) ?? []).map(at => at.num))
    const bought = (boughtOf.get(keyOf(sku)) ?? []).map(line => ({
      ...line,
      coming: toInt(toFixed(accMul(fromInt(line.awaited, 4), perUnit), 4), 4),
    }))
    const boughtFor = new Map(bought.map(line => [line.planId, line]))
    const lacks = lacksOf(sku)
    // Of many plans few use the same.
    const isMeant = (id: number) => asked.has(id) && (asked.size === 1 || lacks.has(id))
    const unit = isWhole ? 10_000 : 100
    let left = inStock
    const claims = plans.flatMap((plan): Claim[] => {
      const lack = lacks.get(plan.id) ?? nothing
      if (!lack.rest && !isMeant(plan.id)) return []
      const {received = 0, coming = 0} = boughtFor.get(plan.id) ?? {}
      const rest = Math.ceil((lack.issued ? butRounding(lack.rest) : lack.rest) / unit) * unit
      // Some of what came may have gone back to its supplier, or lack at a count: those before keep theirs.
      const came = Math.max(Math.min(received - netTaken(lack), left, rest), 0)
      if (plan.isRunning) left -= came
      return [{...lack, plan, rest, came, bought: Math.min(came + coming, rest)}]
    })
    const running = claims.filter(({plan}) => plan.isRunning)
    const [allCame, allBought] = [sum(running.map(({came}) => came)), sum(running.map(({bought}) => bought))]
    const all = inStock + sum(bought.map(line => line.coming))
    const awaited = sum(bought.map(line => line.awaited))
    /** What those before lack beyond what was bought for them. */
    let theirs = 0
    for (const claim of claims) {
      const {plan, rest, came, bought: own, needed, loss, issued, toppedUp, returned} = claim
      const part = plan.isRunning ? 1 : 0
      if (isMeant(plan.id)) {
        const free = Math.max(inStock - (allCame - part * came) - theirs, came)
        const reach = Math.max(all - (allBought - part * own) - theirs, own)
        const lack = Math.max(rest - reach, 0)
        shares.set(placeOf(plan.id, sku), {
          ...{needed, loss, issued, toppedUp, returned, inStock, awaited, rest, free, lack},
          heldFor: () => holders(running, claim, inStock - free),
          short: rest - free,
          toBuy: lack ? toInt(stillToBuy(fromInt(lack, 4), perUnit, isBoughtWhole), 4) : 0,
        })
      }
      theirs += part * openOf(claim)
    }
  }
  return (planId, sku) => shares.get(placeOf(planId, sku))
}

const nothing: Lack = {...addTaken([]), needed: 0, loss: 0, rest: 0}

/** For which nothing was bought yet. */
const openOf = ({rest, bought}: Claim) => rest - bought

/** For whom that much of the stock is kept: what was bought for somebody first, then what those before lack. */
function holders(running: Claim[], own: Claim, held: number) {
  let left = held
  const take = (num: number) => {
    const part = Math.max(Math.min(num, left), 0)
    left -= part
    return part
  }
  const others = running.filter(claim => claim !== own)
  const kept = new Map(others.map(claim => [claim, take(claim.came)]))
  const place = running.indexOf(own)
  for (const claim of running.slice(0, Math.max(place, 0)))
    kept.set(claim, (kept.get(claim) ?? 0) + take(openOf(claim)))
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
