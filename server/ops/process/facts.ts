import {planState} from '../../kinds/produce/planState'
import {flow} from '../../ledger/flow'
import {processCells} from '../../ledger/processProgress'
import type {Books} from '../../store/books'
import {addCaptions, pictured, telling} from '../../store/captions'
import {anyOf, type Db, name, type Row, sql} from '../../store/db'
import type {FullAnswered, ListsOf, Table} from '../../store/kind'
import {cellsIn, leftOrDone, type Proposed} from '../../store/proposed'
import type {Sent} from '../../store/sent'
import {infoOf} from '../../store/tables'
import {toWire} from '../../store/wire'

/** What bills of outsourced work say of their plan, its style and the process. */
export function addWork<R extends Row>(bills: R[], books: Books) {
  const plans = books.referred('producePlan', bills, 'producePlanId')
  const styles = books.referred('style', [...plans.values()], 'productId')
  const processes = books.referred('process', bills, 'processId')
  return telling(bills, bill => {
    const plan = plans.get(bill.producePlanId)
    const style = styles.get(plan?.productId ?? 0)
    return {
      producePlanNo: plan?.billNo ?? '',
      processName: processes.get(bill.processId)?.name ?? '',
      matProductId: style?.id,
      matProductCode: style?.code ?? '',
      matProductName: style?.name ?? '',
      ...pictured(bill, 'matProductImgIds', style?.imgIds, books.who),
    }
  })
}

/** Which of these outsourcing bills may still be changed: their plan goes on. Of what has come back only day and remark can. */
export function addOpen<R extends Row>(bills: R[], books: Books) {
  const plans = books.referred('producePlan', bills, 'producePlanId')
  return telling(bills, ({flag, producePlanId}) => ({
    editable: flag > 0 && plans.get(producePlanId)?.flag === planState.producing ? 1 : 0,
  }))
}

/** Any valid receive bill may: one that was paid never comes to less than that. */
export const addEditable = <R extends Row>(bills: R[]) => telling(bills, ({flag}) => ({editable: flag > 0 ? 1 : 0}))

/** `own`: the lines of the bill that is changed. What it has booked itself it may book again. */
type Work = {planId: number; processId: number; own?: Row[]}

/** Where a form is opened for a bill that is changed. */
export function ownLines(sent: Sent, books: Books): Row[] {
  const {kind, id} = sent.has('billId') ? books.bill(sent.id('billId')) : {}
  return kind === 'processOutBill' || kind === 'processReceiveBill' ? books.lines(kind, 'details', id ?? 0) : []
}

/** What of each colour and size can still be sent out for a process of a plan; flawed pieces can be sent back for it. */
export const toSend = (db: Db, planId: number, processId: number) =>
  flow(db, planId).cells.map(({spec1Id, spec2Id, works}) => {
    const {toSend: num = 0, flawed = 0} = works.find(work => work.processId === processId) ?? {}
    return {spec1Id, spec2Id, num, flawed}
  })

/** The same for a form, which tells by it what has changed since. */
export function proposedToSend({db}: Books, {planId, processId, own = []}: Work): Proposed {
  const rows = db.all(sql`select spec1Id, spec2Id, sent num from ${processCells(sql`= ${planId}`)}
    where processId = ${processId}`)
  const [sent, open, mine] = [cellsIn(rows), cellsIn(toSend(db, planId, processId)), cellsIn(own)]
  const numOf = (cell: string) => {
    const [left = 0, done = 0, again = 0] = [open, sent, mine].map(cells => cells.get(cell))
    return leftOrDone(left + again, done - again)
  }
  return new Map([...new Set([...sent.keys(), ...open.keys()])].map(cell => [cell, numOf(cell)]))
}

/** What a factory or worker still has of it; below 0 where more came back than he got. */
export const proposedToReceive = (
  {db}: Books,
  {planId, processId, processorId, own = []}: Work & {processorId: number},
): Proposed =>
  cellsIn([
    ...db.all(sql`select spec1Id, spec2Id, sent - received num from ${processCells(sql`= ${planId}`)}
      where processId = ${processId} and processorId = ${processorId}`),
    ...own,
  ])

type LineOf<T extends Table> = FullAnswered<T>[keyof ListsOf<T>] extends (infer L)[] ? L : never

/** The lines of a page of bills, as each bill alone answers them, with what `more` tells of them. */
export function linesByBill<T extends Table, L = LineOf<T>>(
  books: Books,
  table: T,
  bills: Row[],
  more = (lines: LineOf<T>[]) => lines as unknown[] as L[],
): Map<number, L[]> {
  const [list] = infoOf(table).lists
  if (!list) return new Map()
  const rows = books.db.all(sql`select * from ${name(list.table)}
    where billId ${anyOf(bills.map(bill => bill.id))} order by billId, id`)
  addCaptions(books.db, list.columns, rows, books.who)
  const lines = more(rows.map(line => ({id: line.id, ...toWire(list.columns, line)}) as LineOf<T>))
  return Map.groupBy(lines, (_line, place) => rows[place]?.billId)
}

/** The same of bills of which each is about goods of one type. */
export const linesOfGoods = <T extends Table, L>(
  books: Books,
  table: T,
  bills: Row[],
  more: (lines: LineOf<T>[], matType: number, books: Books) => L[],
): Map<number, L[]> =>
  new Map(
    [...Map.groupBy(bills, ({matType}) => matType)].flatMap(([matType, alike]) => [
      ...linesByBill(books, table, alike, lines => more(lines, matType, books)),
    ]),
  )
