import {numberUtil} from '@/core/numberUtil'
import type {Material} from '../fixed/goods'
import {allProgress} from '../ledger/planProgress'
import {processCells} from '../ledger/processProgress'
import type {Books} from '../store/books'
import {anyOf, type Row, type Sql, sql} from '../store/db'
import {fromInt, sum, toInt} from '../store/num'
import {madeOf, materialBits} from './made'
import {addTaken, gramsOfPlans, keyOf, type Sku, type Taking, takingsOf, usagesOf} from './planMaterials'
import {type Cell, used} from './usage'

const {toFixed} = numberUtil

/** `used` is what has gone into the garments that this holder has made, without loss. */
export type Use = Taking & {used: number}

/** By how much more was taken than used, as a fraction of what was used. */
export const attritionOf = (taken: number, used: number) => (used ? toFixed((taken - used) / used, 4) : 0)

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
  const usages = usagesOf(books, material, plans.keys())
  const back = garmentsOf(books, material, [...plans.keys()], from)
  const made = madeOf(books.db, material, plans.keys(), from)
  const grams = material === 'fabric' ? gramsOfPlans(books, [...plans.values()]) : undefined
  const houses = ownWorkshops(books)
  const skuOf = (planId: number, sku: Sku) => `${planId}_${keyOf(sku)}`
  const holders = Map.groupBy(takings, taking => skuOf(taking.planId, taking))
  return takings.map(taking => {
    const {planId, holder} = taking
    const isOwn = houses.has(holder)
    const sharing = holders.get(skuOf(planId, taking)) ?? []
    const backFrom = (processorId: number) => back.get(`${planId}_${processorId}`) ?? []
    // What the house has made is what others who had this material didn't.
    const others = sharing.flatMap(({holder}) => (houses.has(holder) ? [] : backFrom(holder)))
    const cells = isOwn ? without(made.get(planId) ?? [], others) : backFrom(holder)
    const lines = (usages.get(planId) ?? []).filter(line => keyOf(line) === keyOf(taking))
    const all = lines.reduce((all, line) => all + used(line, cells, grams?.get(planId)), 0)
    // Nobody says in which workshop: several share what was made by what they were given.
    const given = ({issued, toppedUp}: Taking) => issued + toppedUp
    const shared = isOwn ? sum(sharing.filter(other => houses.has(other.holder)).map(given)) : 0
    const {issued, toppedUp, returned} = moved.get(placeOf(taking)) ?? addTaken([])
    return {
      ...taking,
      issued,
      toppedUp,
      returned,
      used: toInt(toFixed(shared ? (all * given(taking)) / shared : all, 4), 4),
    }
  })
}

/** Material that left the warehouse for nobody in particular is used in the house, too. */
function ownWorkshops({db, who}: Books): Set<number> {
  const own = db.all(sql`select id from processingFactory where factoryId = ${who.factoryId} and typeId = 2`)
  return new Set([0, ...own.map(({id}) => id)])
}

const without = (cells: Cell[], others: Cell[]): Cell[] =>
  cells.map(({pieces, ...cell}) => {
    const same = others.filter(({spec1Id, spec2Id}) => spec1Id === cell.spec1Id && spec2Id === cell.spec2Id)
    return {...cell, pieces: Math.max(0, pieces - sum(same.map(other => other.pieces)))}
  })

/** The garments in which factories have used material, by plan and factory: what came back in the process that uses it. */
function garmentsOf({db}: Books, material: Material, planIds: number[], from: Sql): Map<string, Cell[]> {
  const which = anyOf(planIds)
  const cellOf = ({spec1Id, spec2Id, num}: Row): Cell => ({spec1Id, spec2Id, pieces: fromInt(num, 4)})
  const receivedIn = (some: Sql) =>
    db.all(sql`select cell.*, received num, ifnull(consumerMatTypeBit, 0) & ${materialBits[material]} isMarked
    from ${processCells(which, some)} cell join process on process.id = processId where received <> 0`)
  const received = receivedIn(allProgress)
  const inDays = from === allProgress ? received : receivedIn(from)

  const placeOf = (row: Row) => [row.planId, row.processorId, row.processId].join()
  const cells = Map.groupBy(inDays, placeOf)
  const made = new Map<string, Cell[]>()
  for (const [key, rows] of Map.groupBy(received, row => `${row.planId}_${row.processorId}`)) {
    const processes = [...Map.groupBy(rows, row => row.processId).values()].map(cells => ({
      ...cells[0],
      num: sum(cells.map(cell => cell.num)),
    }))
    // Of all that ever came back, so that weeks add up to their month.
    const using = usingProcess(processes, process => process.num)
    made.set(key, (using ? (cells.get(placeOf(using)) ?? []) : []).map(cellOf))
  }
  return made
}

/** Which process uses a material: of several that are marked so, or if none is, the one with the most pieces. */
function usingProcess(processes: Row[], pieces: (process: Row) => number): Row | undefined {
  const marked = processes.filter(process => process.isMarked)
  return (marked.length ? marked : processes).toSorted((a, b) => pieces(b) - pieces(a))[0]
}
