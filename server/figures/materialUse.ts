import {numberUtil} from '@/core/numberUtil'
import type {Material} from '../fixed/goods'
import type {Span} from '../kinds/material/usageFields'
import {planState} from '../kinds/produce/planState'
import {allProgress} from '../ledger/planProgress'
import type {Books} from '../store/books'
import {anyOf, sql} from '../store/db'
import {sum, toInt} from '../store/num'
import {allDone, type Done, doneBetween, madeOf} from './made'
import {makersOf, total} from './makers'
import {
  addTaken,
  butRounding,
  canComeBack,
  gramsOfPlans,
  keyOf,
  netTaken,
  type Sku,
  type Taking,
  takingsOf,
  type Usage,
  usagesOf,
} from './planMaterials'
import {type Cell, needed, used} from './usage'

const {toFixed} = numberUtil

/** `used` is what has gone into the garments that this holder has made, without loss. */
export type Use = Taking & {
  used: number
  /** What that needed, with loss. */
  usedUp: number
  /** The plan still has pieces to make: what lies ready for them isn't lost. */
  isOpen: boolean
}

/** By how much more was taken than used, as a fraction of what was used; nothing can be said while pieces are to be made. */
export function attritionOf(uses: Use[]): number | undefined {
  if (uses.some(({isOpen}) => isOpen)) return
  const [taken, used] = [sum(uses.map(netTaken)), sum(uses.map(use => use.used))]
  return used ? toFixed((taken - used) / used, 4) : undefined
}

type Asked = {
  /** Garments made in some days have used cloth that was perhaps taken before. */
  part?: Done
  matIds?: number[]
}

/** What became of the material that was issued for some plans: by plan, SKU and holder. */
export function materialUse(
  books: Books,
  material: Material,
  planIds: number[],
  {part = allDone, matIds}: Asked = {},
): Use[] {
  const takings = takingsOf(books, material, planIds, allProgress, matIds)
  const inPart = part === allDone ? takings : takingsOf(books, material, planIds, part.moves, matIds)
  const placeOf = (taking: Taking) => [taking.planId, taking.holder, keyOf(taking)].join()
  const moved = new Map(inPart.map(taking => [placeOf(taking), taking]))
  const plans = books.referred('producePlan', takings, 'planId')
  const made = madeOf(books.db, material, plans.keys(), part)
  const isOpen = (planId: number) =>
    plans.get(planId)?.flag === planState.producing && !!made.get(planId)?.some(cell => cell.made < cell.ordered)
  const skuOf = (planId: number, sku: Sku) => `${planId}_${keyOf(sku)}`
  const usages = new Map(
    [...usagesOf(books, material, plans.keys(), 'producePlan', matIds)].flatMap(([planId, lines]) => [
      ...Map.groupBy(lines, line => skuOf(planId, line)),
    ]),
  )
  const grams = material === 'fabric' ? gramsOfPlans(books, [...plans.values()]) : undefined
  const always = makersOf(books, material, made, part)
  /** Who has used what a plan took only between two turns. */
  const between = new Map<string, typeof always>()
  function makersIn(planId: number, {cameAt: since, wentAt}: Span) {
    if (!since && !wentAt) return always
    const key = [planId, since, wentAt].join()
    const time = [{planId, since, until: wentAt || undefined}]
    const all = doneBetween(time, {material})
    const own = part === allDone ? all : doneBetween(time, {material, done: part})
    const makers =
      between.get(key) ?? makersOf(books, material, madeOf(books.db, material, [planId], own, all), own, all)
    between.set(key, makers)
    return makers
  }
  return [...Map.groupBy(takings, taking => skuOf(taking.planId, taking))].flatMap(([sku, sharing]) => {
    const [{planId = 0} = {}] = sharing
    const spans = [...Map.groupBy(usages.get(sku) ?? [], ({cameAt, wentAt}) => `${cameAt} ${wentAt}`).values()].map(
      lines => ({
        lines,
        cells: makersIn(planId, lines[0] as Usage)(sharing, lines),
      }),
    )
    return sharing.map(taking => {
      const own = spans.flatMap(({lines, cells}) => lines.map(line => ({line, cells: cells.get(taking.holder) ?? []})))
      const all = (of: (line: Usage, cells: Cell[]) => number) =>
        toInt(toFixed(total(own.map(({line, cells}) => of(line, cells))), 4), 4)
      const {issued, toppedUp, returned} = moved.get(placeOf(taking)) ?? addTaken([])
      return {
        ...taking,
        issued,
        toppedUp,
        returned,
        used: all((line, cells) => used(line, cells, grams?.get(planId))),
        usedUp: all((line, cells) => needed(line, cells, null, grams?.get(planId))),
        isOpen: isOpen(planId),
      }
    })
  })
}

/**
 * What lies at a factory for its running plans, by SKU: what it was given, less what its garments needed. For one plan all
 * that it was given and hasn't brought back: how much its garments took only the factory knows.
 */
export function heldBy(books: Books, material: Material, matIds: number[], holder: number, planId = 0) {
  const skus = new Map(
    books.db
      .all<Sku & {id: number}>(sql`select * from sku where matId ${anyOf(matIds)}`)
      .map(sku => [keyOf(sku), sku.id]),
  )
  const held = planId
    ? takingsOf(books, material, [planId], allProgress, matIds).flatMap(taking =>
        taking.holder === holder ? {...taking, num: canComeBack(taking)} : [],
      )
    : usesOf(books, material, matIds, holder).map(use => ({...use, num: leftOf(use)}))
  return [...Map.groupBy(held, keyOf)].map(([key, own]) => ({
    skuId: skus.get(key) ?? 0,
    matId: own[0]?.matId ?? 0,
    num: sum(own.map(({num}) => num)),
  }))
}

/** The same at all factories together. */
export const heldByAll = (books: Books, material: Material, matIds: number[]) =>
  usesOf(books, material, matIds)
    .filter(use => use.holder)
    .map(use => ({matId: use.matId, num: leftOf(use)}))

/** What of both materials a factory still has. */
export function leftAt(books: Books, holder: number): number[] {
  const matIds = books.db.all<{part: number}>(sql`select distinct part from progress
    where holder = ${holder} and step in ('issued', 'toppedUp') and num > 0`)
  const held = (['fabric', 'accessories'] as const).flatMap(material =>
    heldBy(
      books,
      material,
      matIds.map(({part}) => part),
      holder,
    ),
  )
  return [...new Set(held.filter(({num}) => num > 0).map(({matId}) => matId))]
}

/** What it was given, less what its garments needed. */
export const leftOf = (use: Use) => butRounding(netTaken(use) - use.usedUp)

/** In running plans, by one factory or by all. */
function usesOf(books: Books, material: Material, matIds: number[], holder?: number) {
  const who = holder === undefined ? sql`true` : sql`holder = ${holder}`
  const plans = books.db.all<{id: number}>(sql`
    select distinct forBill id from progress join producePlan plan on plan.id = forBill
    where ${who} and step in ('issued', 'toppedUp') and part ${anyOf(matIds)} and flag = ${planState.producing}`)
  const planIds = plans.map(({id}) => id)
  return materialUse(books, material, planIds, {matIds}).filter(use => holder === undefined || use.holder === holder)
}
