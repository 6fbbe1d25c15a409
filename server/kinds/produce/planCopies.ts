import {cellsOf} from '../../ledger/planProgress'
import type {Books} from '../../store/books'
import {name, sql} from '../../store/db'
import type {RecordOf} from '../../store/kind'
import {lineTable} from '../../store/tables'
import {insert, newId} from '../../store/write'
import {isFor, type UsageLine} from '../material/usageFields'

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
  copyLines(books, plan, 'fabrics', ordered.filter(isNewColor))
  copyLines(books, plan, 'accessories', ordered.filter(isNewCell))

  const {spec2FabricWeightMapping: weights} = books.find('style', plan.productId)
  const own = plan.spec2FabricWeightMapping
  const added = ordered.flatMap(({spec2Id}) => (own && !own[spec2Id] && weights?.[spec2Id] ? spec2Id : []))
  if (!added.length) return
  const more = Object.fromEntries(added.map(size => [size, weights?.[size]]))
  books.change('producePlan', plan.id, {spec2FabricWeightMapping: {...own, ...more}})
}

function copyLines(
  books: Books,
  {id, productId}: RecordOf<'producePlan'>,
  list: 'fabrics' | 'accessories',
  cells: Cell[],
) {
  const known = books.lines('producePlan', list, id) as UsageLine[]
  const lacking = cells.filter(cell => !known.some(line => isFor(line, cell)))
  if (!lacking.length) return
  const lines = books.lines('style', list, productId).filter(line => lacking.some(cell => isFor(line, cell)))
  for (const line of lines) insert(books.db, lineTable('producePlan', list), {...line, id: newId(books.db), billId: id})
}
