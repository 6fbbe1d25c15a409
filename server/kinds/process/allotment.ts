import type {Books} from '../../store/books'
import {type Sql, sql} from '../../store/db'
import {Refusal} from '../../store/refusal'
import {lineTable} from '../../store/tables'
import {update} from '../../store/write'

/** One process of a plan at one processor. */
export type Place = {producePlanId: number; processId: number; processVuzavadId: number}

/** One colour and size of a bill by which he was sent something, and the bills that have used it, by their ids. */
export type Sent = {id: number; billId: number; cell: string; num: number; received: number; handedOn: number} & {
  usedBy: Map<number, string>
}
type Use = {billId: number; title: string; cell: string; num: number; as: 'received' | 'handedOn'}

const linesOf = <T>({db}: Books, kind: 'Out' | 'Receive', title: string, where: Sql) => {
  const tables = {
    Out: sql`processOutBill bill join processOutBill_details line on line.billId = bill.id`,
    Receive: sql`processReceiveBill bill join processReceiveBill_details line on line.billId = bill.id`,
  }
  return db.all<T>(sql`select line.id, billId, ${title} || billNo title, spec1Id || '_' || spec2Id cell, num
    from ${tables[kind]} where ${where} order by billId, line.id`)
}

/**
 * What came back from a processor, and what he handed on to others, names no bill. In the order in which it happened it
 * goes to the oldest that still has some open; what is too much waits for his next one. So what is open adds up to what he
 * still has. `voided` is looked at as if it were still valid.
 */
export function allotted(books: Books, {producePlanId, processId, processVuzavadId}: Place, voided = 0): Sent[] {
  const ofWork = sql`producePlanId = ${producePlanId} and processId = ${processId}`
  const here = sql`${ofWork} and processVuzavadId = ${processVuzavadId} and (flag > 0 or bill.id = ${voided})`
  const onwards = sql`${ofWork} and fromProcessVuzavadId = ${processVuzavadId} and flag > 0`
  const sent = linesOf<Sent>(books, 'Out', '', here).map(line => ({
    ...line,
    received: 0,
    handedOn: 0,
    usedBy: new Map(),
  }))
  const uses: Use[] = [
    ...linesOf<Use>(books, 'Receive', '委外接收单', here).map(use => ({...use, as: 'received' as const})),
    ...linesOf<Use>(books, 'Out', '委外加工单', onwards).map(use => ({...use, as: 'handedOn' as const})),
  ]
  const open = Map.groupBy(sent, line => line.cell)
  for (const {billId, title, cell, num, as} of uses.sort((a, b) => a.billId - b.billId)) {
    let left = num
    for (const line of open.get(cell) ?? []) {
      const taken = Math.min(left, line.num - line.received - line.handedOn)
      if (taken <= 0) continue
      line[as] += taken
      line.usedBy.set(billId, title)
      left -= taken
    }
  }
  return sent
}

/** Each bill's lines and state say what of it has come back or was handed on: lists and reports go by them. */
export function keepStates(books: Books, place: Place) {
  for (const [billId, lines] of Map.groupBy(allotted(books, place), line => line.billId)) {
    const kept = new Map(books.lines('processOutBill', 'details', billId).map(line => [line.id, line]))
    for (const {id, received: receiptNum, handedOn: handedOnNum} of lines) {
      const old = kept.get(id)
      if (old?.receiptNum !== receiptNum || old.handedOnNum !== handedOnNum)
        update(books.db, lineTable('processOutBill', 'details'), {id, receiptNum, handedOnNum})
    }
    const isOpen = lines.some(line => line.received + line.handedOn < line.num)
    const receiptFlag = lines.some(line => line.usedBy.size) ? (isOpen ? 1 : 2) : 0
    if (books.find('processOutBill', billId).receiptFlag !== receiptFlag) books.touch(billId, {receiptFlag})
  }
}

/** What was sent stays as it is while later bills rest on it. */
export function refuseUsed(books: Books, bill: Place & {id: number; billNo: string}) {
  const used = allotted(books, bill, bill.id).filter(line => line.billId === bill.id)
  const names = new Set(used.flatMap(line => [...line.usedBy.values()]))
  if (names.size)
    throw new Refusal(`委外加工单${bill.billNo}已接收或转交，请先作废${[...names].join('、')}`, 'referred')
}
