import {planState} from '../../kinds/produce/planState'
import type {Books} from '../../store/books'
import {addCaptions, addPictures} from '../../store/captions'
import {anyOf, name, type Row, type Sql, sql} from '../../store/db'
import type {Table} from '../../store/kind'
import {infoOf} from '../../store/tables'
import {toWire} from '../../store/wire'

/** For the app's compiler: what `addWork` adds, and whether a bill may still be changed. */
export type WorkFacts = {
  producePlanNo: string
  processName: string
  matProductId: number
  matProductCode: string
  matProductName: string
  matProductImgIds: string
  editable: 0 | 1
  qzDocCaptions?: {matProductImgIds?: Record<string, string[]>[]}
}

/** What bills of outsourced work say of their plan, its style and the process. */
export function addWork(bills: Row[], books: Books) {
  const plans = books.referred('producePlan', bills, 'producePlanId')
  const styles = books.referred('style', [...plans.values()], 'productId')
  const processes = books.referred('process', bills, 'processId')
  for (const bill of bills) {
    const plan = plans.get(bill.producePlanId)
    const style = styles.get(plan?.productId ?? 0)
    Object.assign(bill, {
      producePlanNo: plan?.billNo ?? '',
      processName: processes.get(bill.processId)?.name ?? '',
      matProductId: style?.id,
      matProductCode: style?.code ?? '',
      matProductName: style?.name ?? '',
      matProductImgIds: style?.imgIds ?? '',
    })
    if (style?.imgIds) addPictures(bill, 'matProductImgIds', books.who)
  }
}

/** Which of these outsourcing bills may still be changed: nothing of them has come back, and their plan goes on. */
export function addOpen(bills: Row[], books: Books) {
  const plans = books.referred('producePlan', bills, 'producePlanId')
  for (const bill of bills) {
    const isGoing = plans.get(bill.producePlanId)?.flag === planState.producing
    bill.editable = bill.flag > 0 && !bill.receiptFlag && isGoing ? 1 : 0
  }
}

/** Which of these receive bills may: nothing was paid on them. */
export function addUnpaid(bills: Row[], {db}: Books) {
  const paid = db.all(
    sql`select id from invoice where id ${anyOf(bills.map(bill => bill.id))} and (paid <> 0 or favor <> 0)`,
  )
  const settled = new Set(paid.map(invoice => invoice.id))
  for (const bill of bills) bill.editable = bill.flag > 0 && !settled.has(bill.id) ? 1 : 0
}

type Work = {planId: number; processId: number; processorId?: number; billId?: number}

/**
 * The last of what was sent, or came back, of a process. Forms send it back as `seen`: whoever fills one while somebody
 * else books the same pieces is told. What the bill that is changed (`billId`) has booked itself is no news.
 */
export function lastMove(
  {db}: Books,
  {planId, processId, processorId = 0, billId = 0}: Work,
  steps: ('sent' | 'received')[],
) {
  const wanted: Sql = anyOf([...steps, 'handedOn'])
  // What was never sent after all can't come back either.
  return db.get(sql`select ifnull(max(id), 0) last from progress_move
    where forBill = ${planId} and part = ${processId} and (step ${wanted} or step = 'sent' and num < 0)
      and ${processorId} in (0, holder) and billId <> ${billId}`)?.last
}

/** The lines of a page of bills, as each bill alone answers them. */
export function linesByBill(books: Books, table: Table, bills: Row[]): Map<number, Row[]> {
  const [list] = infoOf(table).lists
  if (!list) return new Map()
  const rows = books.db.all(sql`select * from ${name(list.table)}
    where billId ${anyOf(bills.map(bill => bill.id))} order by billId, id`)
  addCaptions(books.db, list.columns, rows, books.who)
  return new Map(
    [...Map.groupBy(rows, line => line.billId as number)].map(([billId, lines]) => [
      billId,
      lines.map(line => ({id: line.id, ...toWire(list.columns, line)})),
    ]),
  )
}
