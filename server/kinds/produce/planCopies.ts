import {isYarnMade} from '@/core/material/specs'
import {cloth} from '../../fixed/goods'
import {cellsOf} from '../../ledger/planProgress'
import type {Books} from '../../store/books'
import {name, type Row, sql} from '../../store/db'
import {idsIn} from '../../store/fields'
import type {RecordOf} from '../../store/kind'
import {lineTable} from '../../store/tables'
import {insert, newId} from '../../store/write'
import {parameterValue} from '../basedata/parameter'
import {isFor, isInUse, type Span, type UsageLine} from '../material/usageFields'

/** Plans that were made before their style had processes take them over. */
export function equipPlans(books: Books, style: {id: number}) {
  const plans = books.db.all(sql`select id, ver from producePlan
    where factoryId = ${books.who.factoryId} and productId = ${style.id} and flag in (0, 1)
    and not exists (select 1 from producePlan_processes line where line.billId = producePlan.id)`)
  if (!plans.length || !books.lines('style', 'processes', style.id).length) return
  for (const {id, ver} of plans) books.save('producePlan', {mainBean: {id, ver}}, {keepsAll: true})
}

type Flow = {id: number; processesFlowId: number | null; processPrice: number}

/**
 * A process that was forgotten is one of the plans' too: they go on with their style's own flow until anything of them is
 * begun. `old` is the style as they know it.
 */
export function followStyle(books: Books, old: Flow, style: Flow, processes: {processId: number}[]) {
  const wanted = [...new Set(processes.map(line => line.processId))]
  const plans = books.db.all(sql`select id, processPrice from producePlan plan
    where factoryId = ${books.who.factoryId} and productId = ${style.id} and flag in (0, 1)
    and ifnull(processesFlowId, 0) in (0, ${old.processesFlowId ?? 0})
    and exists (select 1 from producePlan_processes line where line.billId = plan.id)
    and not exists (select 1 from progress where forBill = plan.id and step in ('cut', 'sent', 'stockedIn') and num > 0)`)
  for (const {id, processPrice} of plans) {
    const own = books.lines('producePlan', 'processes', id).map(line => line.processId)
    if (own.join() === wanted.join()) continue
    const table = lineTable('producePlan', 'processes')
    books.db.run(sql`delete from ${name(table)} where billId = ${id}`)
    for (const processId of wanted) insert(books.db, table, {id: newId(books.db), billId: id, processId})
    books.change('producePlan', id, {
      processesFlowId: style.processesFlowId,
      // Another price was agreed for this plan alone.
      processPrice: processPrice === old.processPrice ? style.processPrice : processPrice,
    })
  }
}

/** The same once what was begun of a plan is void: its style may have got others meanwhile. */
export function followAgain(books: Books, planId: number) {
  const style = books.find('style', books.find('producePlan', planId).productId)
  followStyle(books, style, style, books.lines('style', 'processes', style.id))
}

type Cell = {spec1Id: number; spec2Id: number}

/**
 * What garments take that are ordered of a plan for the first time, as their style says it now: the plan knows nothing of
 * colours and sizes that its style got later. What it has stays its own.
 */
export function copyUsages(books: Books, plan: RecordOf<'producePlan'>, ordered: Cell[]) {
  const before = cellsOf(books.db, plan.id).filter(cell => cell.ordered)
  const isNewColor = ({spec1Id}: Cell) => before.every(cell => cell.spec1Id !== spec1Id)
  const isNewCell = ({spec1Id, spec2Id}: Cell) =>
    before.every(cell => cell.spec1Id !== spec1Id || cell.spec2Id !== spec2Id)
  const gotFabrics = copyLines(books, plan, 'fabrics', ordered.filter(isNewColor))
  copyLines(books, plan, 'accessories', ordered.filter(isNewCell))

  const {spec2FabricWeightMapping: weights, productionType} = books.find('style', plan.productId)
  if (gotFabrics && !plan.productionType)
    books.change('producePlan', plan.id, {productionType: productionType || cloth})
  const own = plan.spec2FabricWeightMapping
  const added = ordered.flatMap(({spec2Id}) => (own && !own[spec2Id] && weights?.[spec2Id] ? spec2Id : []))
  if (!added.length) return
  const more = Object.fromEntries(added.map(size => [size, weights?.[size]]))
  books.change('producePlan', plan.id, {spec2FabricWeightMapping: {...own, ...more}})
}

type Usages = 'fabrics' | 'accessories'
type Copied = UsageLine & Span & {id: number}

/**
 * From now on the plan takes what its style says today. What goes keeps its lines for the pieces that were made by then, and
 * what comes counts for the others. Another usage of the same is a correction and counts for all; so does the first fabric
 * of a colour, which nobody had entered yet.
 */
export function renewUsages(books: Books, plan: RecordOf<'producePlan'>, list: Usages) {
  const {db} = books
  const style = books.find('style', plan.productId)
  const productionType = style.productionType || cloth
  const isFabric = list === 'fabrics'
  const isMade = !!db.get(sql`select 1 from progress
    where forBill = ${plan.id} and step in ('cut', 'sent', 'stockedIn') and num > 0`)
  // What was counted in metres is no share of a weight.
  const isOfKind = !isFabric || plan.productionType === productionType
  const now = books.lines('style', list, style.id) as UsageLine[]
  const before = (isMade && isOfKind ? books.lines('producePlan', list, plan.id) : []) as Copied[]
  // One that says it for each size is compared with one that says it for all.
  const isBySize = [...now, ...before].some(line => line.productSpec2Id)
  const bySize = <Line extends UsageLine>(line: Line): Line[] =>
    isBySize && !line.productSpec2Id ? idsIn(style.spec2Ids).map(productSpec2Id => ({...line, productSpec2Id})) : [line]
  const [wanted, all] = [Map.groupBy(now.flatMap(bySize), goodsOf), Map.groupBy(before.flatMap(bySize), goodsOf)]
  const isYarn = isFabric && isYarnMade(parameterValue(books, 'type_of_production_item'), productionType)
  const [settled, known] = isYarn ? settledShares(all, wanted) : [[], all]

  const at = newId(db)
  const isFirst = (line: UsageLine) =>
    !isMade || !isOfKind || (isFabric && !before.some(other => isSameColor(other, line)))
  const kept = [...wanted].flatMap(([goods, lines]) => {
    const spans = new Map((known.get(goods) ?? []).map(({cameAt, wentAt}) => [cameAt, {cameAt, wentAt}]))
    if (![...spans.values()].some(isInUse)) spans.set(at, {cameAt: lines.some(isFirst) ? 0 : at, wentAt: 0})
    return [...spans.values()].flatMap(span => lines.map(line => ({...line, ...span})))
  })
  const gone = [...known].flatMap(([goods, lines]) =>
    wanted.has(goods) ? [] : lines.map(line => ({...line, wentAt: line.wentAt || at})),
  )
  const table = lineTable('producePlan', list)
  db.run(sql`delete from ${name(table)} where billId = ${plan.id}`)
  const past = settled.map(line => ({...line, wentAt: line.wentAt || at}))
  for (const line of [...kept, ...gone, ...past]) insert(db, table, {...line, id: newId(db), billId: plan.id})
  const {spec2FabricWeightMapping} = style
  books.change('producePlan', plan.id, isFabric ? {spec2FabricWeightMapping, productionType} : {})
}

type Lines<Line> = Map<string, Line[]>

/**
 * Yarns share the weight of a garment. Where others come or go, whoever stays with another share has had his own until then:
 * that is no correction. Answers such lines, and the others.
 */
function settledShares(known: Lines<Copied>, wanted: Lines<UsageLine>): [Copied[], Lines<Copied>] {
  const colorsOf = (one: Lines<UsageLine>, other: Lines<UsageLine>) =>
    [...one].flatMap(([goods, lines]) => (other.has(goods) ? [] : lines.map(line => line.productSpec1Id)))
  const inUse = new Map([...known].filter(([, lines]) => lines.some(isInUse)))
  const mixedAnew = new Set([...colorsOf(inUse, wanted), ...colorsOf(wanted, inUse)])
  const isSettled = (line: Copied) =>
    !isInUse(line) ||
    (mixedAnew.has(line.productSpec1Id) && wanted.get(goodsOf(line))?.some(({dosage}) => dosage !== line.dosage))
  const lines = [...known.values()].flat()
  return [
    lines.filter(isSettled),
    Map.groupBy(
      lines.filter(line => !isSettled(line)),
      goodsOf,
    ),
  ]
}

/** Of which goods a line is, and for which garments. */
const goodsOf = ({productSpec1Id, productSpec2Id, ...goods}: UsageLine & Row) =>
  [
    productSpec1Id,
    productSpec2Id,
    goods.fabricId ?? goods.accessoriesId,
    goods.colorId,
    goods.spec1Id,
    goods.spec2Id,
  ].join()

function copyLines(books: Books, {id, productId}: RecordOf<'producePlan'>, list: Usages, cells: Cell[]) {
  const known = (books.lines('producePlan', list, id) as Copied[]).filter(isInUse)
  const lacking = cells.filter(cell => !known.some(line => isFor(line, cell)))
  const lines = (books.lines('style', list, productId) as UsageLine[]).flatMap(line => {
    const own = lacking.filter(cell => isFor(line, cell))
    // Where the plan says it by size, one for all sizes would count twice for those that it has.
    const isBySize = !line.productSpec2Id && known.some(other => other.productSpec2Id && isSameColor(other, line))
    return isBySize ? own.map(({spec2Id}) => ({...line, productSpec2Id: spec2Id})) : own.length ? [line] : []
  })
  for (const line of lines) insert(books.db, lineTable('producePlan', list), {...line, id: newId(books.db), billId: id})
  return lines.length > 0
}

const isSameColor = (one: UsageLine, other: UsageLine) => one.productSpec1Id === other.productSpec1Id
