import type {Material} from '../fixed/goods'
import {issued, returned} from '../kinds/inventory/materialIssue'
import {orderedFor} from '../ledger/purchases'
import type {Books} from '../store/books'
import {type Row, sql} from '../store/db'
import type {Proposed} from '../store/proposed'
import type {Sent} from '../store/sent'
import type {Need} from './materialNeeds'
import {keyOf, netTaken, type Sku} from './planMaterials'
import {ruleOf} from './stillToIssue'

/** What a bill for a SKU rests on: that so much of it is lacking, and that nobody else has done the same meanwhile. */
const [lacking, done] = ['lacking', 'done']

/** What an order for a plan proposes: others may buy the same, for whatever plan, or the plan may need less. */
export function proposedToBuy({db}: Books, material: Material, planId: number, needs: Need[]): Proposed {
  const toBuy = needs.map(need => [`${lacking} ${keyOf(need)}`, need.toBuy] as const)
  const ordered = orderedFor(db, material, planId).map(sku => [`${done} ${keyOf(sku)}`, -sku.num] as const)
  return new Map([...toBuy, ...ordered])
}

export const boughtKeys = (skus: Sku[]): string[] =>
  skus.flatMap(sku => [`${lacking} ${keyOf(sku)}`, `${done} ${keyOf(sku)}`])

/** The rule that somebody has chosen, if any: accessories can be issued for what was cut or knitted. */
export const countedBy = (sent: Sent) => ruleOf(sent.int('accessoriesTakenStrategy'))

const [out, settings] = ['out', 'settings']

/** An issue goes by what the plan still lacks and may have, a top-up by what was given so far, a return by what is out. */
export function proposedToTake({db, who}: Books, needs: Need[]): Proposed {
  // A switch that has cloth kept in another unit makes other quantities of the same figures. Its version only grows.
  const ver = db.get(sql`select ifnull(sum(ver), 0) ver from parameter where factoryId = ${who.factoryId}
    and code in ('enable_fabric_pur_in_unit_conversion', 'enable_accessories_pur_in_unit_conversion')`)?.ver
  const figures = needs.flatMap(need => [
    [`${lacking} ${keyOf(need)}`, Math.max(0, Math.min(need.rest, need.free))] as const,
    [`${done} ${keyOf(need)}`, -need.issued - need.toppedUp] as const,
    [`${out} ${keyOf(need)}`, netTaken(need)] as const,
  ])
  return new Map([...figures, [settings, -ver]])
}

/** Of these, what a bill of a kind rests on. */
export function takenKeys(inoutType: number, lines: Row[]): string[] {
  const [isFirst, isBack] = [inoutType === issued, inoutType === returned]
  const figures = [...(isFirst ? [lacking] : []), isBack ? out : done]
  const skus = lines
    .filter(({num}) => Number(num))
    .map(({matId, spec1Id, spec2Id}) => keyOf({matId, spec1: spec1Id || 0, spec2: spec2Id || 0}))
  return [settings, ...skus.flatMap(sku => figures.map(figure => `${figure} ${sku}`))]
}
