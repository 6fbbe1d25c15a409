import type {Material} from '../fixed/goods'
import {issued, returned, toppedUp} from '../kinds/inventory/materialIssue'
import {orderedFor} from '../ledger/purchases'
import type {Books} from '../store/books'
import {type Row, sql} from '../store/db'
import {leftOrDone, type Proposed} from '../store/proposed'
import type {Sent} from '../store/sent'
import type {Need} from './materialNeeds'
import {keyOf, netTaken} from './planMaterials'

/** What an order for a plan proposes: others may buy the same, for whatever plan, or the plan may need less. */
export function proposedToBuy({db}: Books, material: Material, planId: number, needs: Need[]): Proposed {
  const toBuy = new Map(needs.map(need => [keyOf(need), need.toBuy]))
  const ordered = new Map(orderedFor(db, material, planId).map(sku => [keyOf(sku), sku.num]))
  const skus = [...new Set([...toBuy.keys(), ...ordered.keys()])]
  return new Map(skus.map(sku => [sku, leftOrDone(toBuy.get(sku) ?? 0, ordered.get(sku) ?? 0)]))
}

const byMade = 2

/** Accessories can be issued for what was cut or knitted in place of what was ordered. */
export const countedBy = (sent: Sent) => (sent.int('accessoriesTakenStrategy') === byMade ? 'made' : 'ordered')

const settings = 'settings'

/** An issue goes by what the plan has not got yet, a top-up by what was given so far, a return by what is still out. */
export function proposedToTake({db, who}: Books, needs: Need[]): Proposed {
  // A switch that has cloth kept in another unit makes other quantities of the same figures. Its version only grows.
  const ver = db.get(sql`select ifnull(sum(ver), 0) ver from parameter where factoryId = ${who.factoryId}
    and code in ('enable_fabric_pur_in_unit_conversion', 'enable_accessories_pur_in_unit_conversion')`)?.ver
  const figures = needs.flatMap(need => {
    const [key, taken] = [keyOf(need), netTaken(need)]
    return [
      [`${issued} ${key}`, leftOrDone(need.needed - Math.max(0, taken), need.issued + need.toppedUp)] as const,
      [`${toppedUp} ${key}`, -need.issued - need.toppedUp] as const,
      [`${returned} ${key}`, taken] as const,
    ]
  })
  return new Map([...figures, [settings, -ver]])
}

/** Of these, what a bill of a kind rests on. */
export const takenKeys = (inoutType: number, lines: Row[]): string[] => [
  settings,
  ...lines.flatMap(({matId, spec1Id, spec2Id, num}) =>
    Number(num) ? [`${inoutType} ${keyOf({matId, spec1: spec1Id || 0, spec2: spec2Id || 0})}`] : [],
  ),
]
