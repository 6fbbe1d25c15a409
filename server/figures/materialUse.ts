import {numberUtil} from '@/core/numberUtil'
import type {Material} from '../fixed/goods'
import {planState} from '../kinds/produce/planState'
import {allProgress} from '../ledger/planProgress'
import type {Books} from '../store/books'
import {anyOf, type Db, name, type Row, type Sql, sql} from '../store/db'
import {fromInt, sum, toInt} from '../store/num'
import {allDone, type Done, madeOf, usingProcesses} from './made'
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
  const {made, unfinished} = madeOf(books.db, material, plans.keys(), part)
  const skuOf = (planId: number, sku: Sku) => `${planId}_${keyOf(sku)}`
  const usages = new Map(
    [...usagesOf(books, material, plans.keys(), 'producePlan', matIds)].flatMap(([planId, lines]) => [
      ...Map.groupBy(lines, line => skuOf(planId, line)),
    ]),
  )
  const grams = material === 'fabric' ? gramsOfPlans(books, [...plans.values()]) : undefined
  const usersOf = garmentsOf(books, material, takings, made, part)
  return [...Map.groupBy(takings, taking => skuOf(taking.planId, taking))].flatMap(([sku, sharing]) => {
    const [{planId = 0} = {}] = sharing
    const lines = usages.get(sku) ?? []
    const garments = usersOf(sharing)
    return sharing.map(taking => {
      const {cells, share} = garments(taking)
      const all = (of: (line: Usage) => number) =>
        toInt(toFixed(lines.reduce((all, line) => all + of(line), 0) * share, 4), 4)
      const {issued, toppedUp, returned} = moved.get(placeOf(taking)) ?? addTaken([])
      return {
        ...taking,
        issued,
        toppedUp,
        returned,
        used: all(line => used(line, cells, grams?.get(planId))),
        usedUp: all(line => needed(line, cells, null, grams?.get(planId))),
        isOpen: unfinished.has(planId) && plans.get(planId)?.flag === planState.producing,
      }
    })
  })
}

const ownWorkshop = 2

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

const leftOf = (use: Use) => butRounding(netTaken(use) - use.usedUp)

/** In running plans, by one factory or by all. */
function usesOf(books: Books, material: Material, matIds: number[], holder?: number) {
  const who = holder === undefined ? sql`true` : sql`holder = ${holder}`
  const plans = books.db.all<{id: number}>(sql`
    select distinct forBill id from progress join producePlan plan on plan.id = forBill
    where ${who} and step in ('issued', 'toppedUp') and part ${anyOf(matIds)} and flag = ${planState.producing}`)
  const planIds = plans.map(({id}) => id)
  return materialUse(books, material, planIds, {matIds}).filter(use => holder === undefined || use.holder === holder)
}

/** Who isn't of the house. Material that left the warehouse for nobody in particular is used there, too, as by its workers. */
function outsideFactories({db, who}: Books): Set<number> {
  const outside = db.all(sql`select id from processingFactory where factoryId = ${who.factoryId}
    and typeId is not ${ownWorkshop}`)
  return new Set(outside.map(({id}) => id as number))
}

/** Garments of one colour and size that came back from somebody. */
type Back = {planId: number; holder: number; spec1Id: number; spec2Id: number; num: number}

/**
 * In which garments those who were given a material have used it. Asked with all that were given the same SKU for one
 * plan, then for each of them.
 */
function garmentsOf(
  books: Books,
  material: Material,
  takings: Taking[],
  made: ReadonlyMap<number, Cell[]>,
  part: Done,
) {
  const {db} = books
  const planIds = new Set(takings.map(taking => taking.planId))
  const using = [...usingProcesses(db, material, planIds).values()].map(({planId, processId}) => [planId, processId])
  const ofUse = sql`(select value ->> 0, value ->> 1 from json_each(${JSON.stringify(using)}))`
  const came = ({moves}: Done) => {
    const rows =
      db.all<Back>(sql`select forBill planId, holder, spec1 spec1Id, spec2 spec2Id, sum(num) num from ${moves}
      where forBill ${anyOf(planIds)} and step = 'received' and (forBill, part) in ${ofUse}
      group by forBill, holder, spec1, spec2 having sum(num) <> 0`)
    return Map.groupBy(rows, row => row.planId)
  }
  const ever = came(allDone)
  const inPart = part === allDone ? ever : came(part)
  const giversOf = handedOn(db, planIds, ofUse)
  const outside = outsideFactories(books)
  // Whatever of the material it was, also if only some of it is asked for.
  const atHome = new Set(
    db
      .all(sql`select distinct forBill from progress join ${name(material)} material on material.id = part
        where forBill ${anyOf(planIds)} and step in ('issued', 'toppedUp') and num > 0
          and holder not ${anyOf(outside)}`)
      .map(({forBill}) => forBill as number),
  )

  /** By whose material is in them: his own, or that of whoever handed the work on to him, if he was given none. */
  function usedBy(planId: number, given: Set<number>) {
    const byUser = (rows: Back[] = []) =>
      Map.groupBy(
        rows.flatMap(row => giversOf(row, given)),
        row => row.holder,
      )
    const back = byUser(inPart.get(planId))
    // Factories work with cloth of their own, too.
    const others = [...back].filter(([holder]) => outside.has(holder) && (material === 'fabric' || given.has(holder)))
    return {
      users: new Set(byUser(ever.get(planId)).keys()),
      outside: new Map([...back].map(([holder, rows]) => [holder, cellsOf(rows)])),
      inHouse: without(made.get(planId) ?? [], cellsOf(others.flatMap(([, rows]) => rows))),
    }
  }
  // Most materials of a plan are with the same people.
  const known = new Map<string, ReturnType<typeof usedBy>>()

  return (sharing: Taking[]) => {
    const planId = sharing[0]?.planId ?? 0
    const given = new Set(sharing.map(({holder}) => holder))
    const key = [planId, ...given].join()
    const garments = known.get(key) ?? usedBy(planId, given)
    known.set(key, garments)
    // Where the house was given nothing, what it cut stands under others, such as who sews it.
    const own = sharing.filter(({holder, issued}) =>
      atHome.has(planId) ? !outside.has(holder) : issued && !garments.users.has(holder),
    )
    // Nobody says in which workshop: several share what was made by what they were given.
    const all = sum(own.map(({issued, toppedUp}) => issued + toppedUp))
    return (taking: Taking) =>
      own.includes(taking)
        ? {cells: garments.inHouse, share: all ? (taking.issued + taking.toppedUp) / all : 1}
        : {cells: garments.outside.get(taking.holder) ?? [], share: 1}
  }
}

const cellsOf = (rows: Back[]): Cell[] => rows.map(({num, ...cell}) => ({...cell, pieces: fromInt(num, 4)}))

/** Parts garments that came back by who had handed their work on, and so up to somebody who was `given` material. */
function handedOn(db: Db, planIds: Iterable<number>, ofUse: Sql) {
  const work = db.all(sql`select producePlanId planId, processVuzavadId holder, ifnull(fromProcessVuzavadId, 0) giver,
      spec1Id, spec2Id, receiptNum + handedOnNum num
    from processOutBill bill join processOutBill_details line on billId = bill.id
    where producePlanId ${anyOf(planIds)} and flag > 0 and (producePlanId, processId) in ${ofUse}
      and receiptNum + handedOnNum > 0`)
  const placeOf = ({planId, holder, spec1Id, spec2Id}: Row) => [planId, holder, spec1Id, spec2Id].join()
  const workOf = Map.groupBy(work, placeOf)
  return function parts(row: Back, given: Set<number>, passed: number[] = []): Back[] {
    const all = given.has(row.holder) ? [] : (workOf.get(placeOf(row)) ?? [])
    if (!all.some(({giver}) => giver)) return [row]
    const total = sum(all.map(({num}) => num))
    return all.flatMap(({giver, num}) => {
      const own = {...row, num: (row.num * num) / total}
      return giver && !passed.includes(giver) ? parts({...own, holder: giver}, given, [...passed, row.holder]) : [own]
    })
  }
}

const without = (cells: Cell[], others: Cell[]): Cell[] =>
  cells.map(({pieces, ...cell}) => {
    const same = others.filter(({spec1Id, spec2Id}) => spec1Id === cell.spec1Id && spec2Id === cell.spec2Id)
    return {...cell, pieces: Math.max(0, pieces - sum(same.map(other => other.pieces)))}
  })
