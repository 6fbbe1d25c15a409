import {numberUtil} from '@/core/numberUtil'
import type {Material} from '../fixed/goods'
import {planState} from '../kinds/produce/planState'
import {allProgress} from '../ledger/planProgress'
import type {Books} from '../store/books'
import {anyOf, type Row, type Sql, sql} from '../store/db'
import {fromInt, sum, toInt} from '../store/num'
import {madeCells, madeOf, usingProcesses} from './made'
import {
  addTaken,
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

/**
 * What became of the material that was issued for some plans: by plan, SKU and holder. `from` may be what was done in
 * some days: garments made in them have used cloth that was perhaps taken before.
 */
export function materialUse(books: Books, material: Material, planIds: number[], from = allProgress): Use[] {
  const takings = takingsOf(books, material, planIds)
  const placeOf = (taking: Taking) => [taking.planId, taking.holder, keyOf(taking)].join()
  const moved = new Map(
    (from === allProgress ? takings : takingsOf(books, material, planIds, from)).map(taking => [
      placeOf(taking),
      taking,
    ]),
  )
  const plans = books.referred('producePlan', takings, 'planId')
  const open = unfinished(books, material, plans.keys())
  const usages = usagesOf(books, material, plans.keys())
  const garments = garmentsOf(books, material, [...plans.keys()], from)
  const grams = material === 'fabric' ? gramsOfPlans(books, [...plans.values()]) : undefined
  const houses = ownWorkshops(books)
  const skuOf = (planId: number, sku: Sku) => `${planId}_${keyOf(sku)}`
  const holders = Map.groupBy(takings, taking => skuOf(taking.planId, taking))
  // Where the house was given nothing, what it cut stands under others, such as who sews it.
  const atHome = new Set(takings.filter(({holder}) => houses.has(holder)).map(({planId}) => planId))
  return takings.map(taking => {
    const {planId, holder} = taking
    const sharing = holders.get(skuOf(planId, taking)) ?? []
    const own = sharing.filter(
      atHome.has(planId)
        ? other => houses.has(other.holder)
        : other => other.issued && !garments.isUser(planId, other.holder),
    )
    const isOwn = own.includes(taking)
    const cells = isOwn ? garments.inHouse(planId, sharing) : garments.by(planId, holder)
    const lines = (usages.get(planId) ?? []).filter(line => keyOf(line) === keyOf(taking))
    // Nobody says in which workshop: several share what was made by what they were given.
    const given = ({issued, toppedUp}: Taking) => issued + toppedUp
    const shared = isOwn ? sum(own.map(given)) : 0
    const part = shared ? given(taking) / shared : 1
    const all = (of: (line: Usage) => number) =>
      toInt(toFixed(lines.reduce((all, line) => all + of(line), 0) * part, 4), 4)
    const {issued, toppedUp, returned} = moved.get(placeOf(taking)) ?? addTaken([])
    return {
      ...taking,
      issued,
      toppedUp,
      returned,
      used: all(line => used(line, cells, grams?.get(planId))),
      usedUp: all(line => needed(line, cells, null, grams?.get(planId))),
      isOpen: open.has(planId),
    }
  })
}

const ownWorkshop = 2

/** What lies at a factory for its running plans, by SKU: what it was given, less what its garments needed. */
export function heldBy(books: Books, material: Material, matIds: number[], holder: number) {
  const skus = new Map(
    books.db
      .all<Sku & {id: number}>(sql`select * from sku where matId ${anyOf(matIds)}`)
      .map(sku => [keyOf(sku), sku.id]),
  )
  return [...Map.groupBy(usesOf(books, material, matIds, holder), keyOf)].map(([key, own]) => ({
    skuId: skus.get(key) ?? 0,
    matId: own[0]?.matId ?? 0,
    num: sum(own.map(leftOf)),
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

const leftOf = (use: Use) => Math.max(netTaken(use) - use.usedUp, 0)

/** In running plans, by one factory or by all. */
function usesOf(books: Books, material: Material, matIds: number[], holder?: number) {
  const who = holder === undefined ? sql`true` : sql`holder = ${holder}`
  const plans = books.db.all<{
    id: number
  }>(sql`select distinct forBill id from progress join producePlan plan on plan.id = forBill
    where ${who} and step in ('issued', 'toppedUp') and part ${anyOf(matIds)} and flag = ${planState.producing}`)
  return materialUse(
    books,
    material,
    plans.map(({id}) => id),
  ).filter(use => (holder === undefined || use.holder === holder) && matIds.includes(use.matId))
}

/** Material that left the warehouse for nobody in particular is used in the house, too. */
function ownWorkshops({db, who}: Books): Set<number> {
  const own = db.all(
    sql`select id from processingFactory where factoryId = ${who.factoryId} and typeId = ${ownWorkshop}`,
  )
  return new Set([0, ...own.map(({id}) => id)])
}

/** Running plans with pieces in which this material isn't used yet. */
const unfinished = ({db}: Books, material: Material, planIds: Iterable<number>) =>
  new Set(
    db
      .all(sql`select distinct planId from ${madeCells(material, anyOf(planIds))} join producePlan plan on plan.id = planId
        where num < ordered and flag = ${planState.producing}`)
      .map(({planId}) => planId as number),
  )

const without = (cells: Cell[], others: Cell[]): Cell[] =>
  cells.map(({pieces, ...cell}) => {
    const same = others.filter(({spec1Id, spec2Id}) => spec1Id === cell.spec1Id && spec2Id === cell.spec2Id)
    return {...cell, pieces: Math.max(0, pieces - sum(same.map(other => other.pieces)))}
  })

/**
 * In which garments a material was used: by a factory in what came back from it in the process that uses the material, by
 * the house in all others.
 */
function garmentsOf({db}: Books, material: Material, planIds: number[], from: Sql) {
  const using = usingProcesses(db, material, planIds)
  const made = madeOf(db, material, planIds, from)
  const rows =
    db.all(sql`select forBill planId, part processId, holder, typeId, spec1 spec1Id, spec2 spec2Id, sum(num) num
    from ${from} join processingFactory factory on factory.id = holder
    where forBill ${anyOf(planIds)} and step = 'received' group by forBill, part, holder, spec1, spec2`)
  const isUse = (row: Row) => row.processId === using.get(row.planId)?.processId
  const back = Map.groupBy(rows.filter(isUse), row => row.planId as number)
  const users = db.all(sql`select distinct forBill planId, part processId, holder from progress
    where forBill ${anyOf(planIds)} and step = 'received' and num > 0`)
  const isUser = new Set(users.filter(isUse).map(({planId, holder}) => `${planId}_${holder}`))
  const cellsOf = (planId: number, isMeant: (row: Row) => boolean): Cell[] =>
    (back.get(planId) ?? [])
      .filter(isMeant)
      .map(({spec1Id, spec2Id, num}) => ({spec1Id, spec2Id, pieces: fromInt(num, 4)}))
  return {
    /** Whether anything ever came back from it in that process. */
    isUser: (planId: number, holder: number) => isUser.has(`${planId}_${holder}`),
    by: (planId: number, holder: number) => cellsOf(planId, row => row.holder === holder),
    inHouse(planId: number, sharing: Taking[]) {
      // Factories work with fabric of their own, too; but who sews what was cut in the house has used none.
      const {isMarked = 0, cut = 0} = using.get(planId) ?? {}
      const isAny = material === 'fabric' && (!!isMarked || !cut)
      const isOther = ({typeId, holder}: Row) =>
        typeId !== ownWorkshop && (isAny || sharing.some(other => other.holder === holder))
      return without(made.get(planId) ?? [], cellsOf(planId, isOther))
    },
  }
}
