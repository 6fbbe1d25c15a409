import {type Db, type Sql, sql} from '../store/db'
import {sum} from '../store/num'
import {Refusal} from '../store/refusal'

/** One process of a plan at one processor. */
export type Place = {producePlanId: number; processId: number; processVuzavadId: number}

/** One colour and size of a bill by which he was sent something, and the bills that have used it, by their ids. */
export type Sent = {
  id: number
  billId: number
  cell: string
  num: number
  price: number | null
  received: number
  handedOn: number
  usedBy: Map<number, string>
}
type Use = Pick<Sent, 'billId' | 'cell' | 'num' | 'price'> & {title: string; as: 'received' | 'handedOn'}

export const openOf = ({num, received, handedOn}: Sent) => num - received - handedOn

const linesOf = <T>(db: Db, kind: 'Out' | 'Receive', where: Sql) => {
  const tables = {
    Out: sql`'委外加工单' || billNo title from processOutBill bill join processOutBill_details line on billId = bill.id`,
    Receive: sql`'委外接收单' || billNo title
      from processReceiveBill bill join processReceiveBill_details line on billId = bill.id`,
  }
  return db.all<T>(sql`select line.id, billId, spec1Id || '_' || spec2Id cell, num, price, ${tables[kind]}
    where ${where} order by billId, line.id`)
}

/**
 * What came back from a processor, and what he handed on to others, names no bill. In the order in which things happened it
 * goes to the oldest that still has some open, at first to those of the receipt's own price: so pieces that were sent out
 * again to be mended are kept apart from new ones. What is too much waits for his next one. So what is open adds up to what
 * he still has. `voided` is looked at as if it were still valid.
 */
export function allotted(db: Db, {producePlanId, processId, processVuzavadId}: Place, voided = 0): Sent[] {
  const ofWork = sql`producePlanId = ${producePlanId} and processId = ${processId}`
  const here = sql`${ofWork} and processVuzavadId = ${processVuzavadId}`
  const onwards = sql`${ofWork} and fromProcessVuzavadId = ${processVuzavadId} and flag > 0`
  const sent = linesOf<Sent>(db, 'Out', sql`${here} and (flag > 0 or bill.id = ${voided})`).map(line => ({
    ...line,
    received: 0,
    handedOn: 0,
    usedBy: new Map(),
  }))
  const uses: Use[] = [
    ...linesOf<Use>(db, 'Receive', sql`${here} and flag > 0`).map(use => ({...use, as: 'received' as const})),
    // Its price is what the other gets.
    ...linesOf<Use>(db, 'Out', onwards).map(use => ({...use, price: null, as: 'handedOn' as const})),
  ]
  for (const ofCell of Map.groupBy([...sent, ...uses], line => line.cell).values()) {
    const [open, left]: [Sent[], Use[]] = [[], []]
    for (const line of ofCell.sort((a, b) => a.billId - b.billId)) {
      if ('usedBy' in line) {
        for (const use of left) take(line, use)
        open.push(line)
      } else {
        const ofPrice = open.filter(({price}) => price !== null && price === line.price)
        for (const one of [...ofPrice, ...open]) take(one, line)
        left.push(line)
      }
    }
  }
  return sent
}

function take(line: Sent, use: Use) {
  const taken = Math.min(use.num, openOf(line))
  if (taken <= 0) return
  line[use.as] += taken
  line.usedBy.set(use.billId, use.title)
  use.num -= taken
}

/**
 * Each bill's lines say what of it has come back or was handed on: lists and reports go by them. Answers the bills whose own
 * state is another now.
 */
export function keepLines(db: Db, place: Place) {
  const kept = new Map(
    db
      .all(sql`select line.id, receiptNum, handedOnNum, receiptFlag
        from processOutBill bill join processOutBill_details line on billId = bill.id
        where producePlanId = ${place.producePlanId} and processId = ${place.processId}
          and processVuzavadId = ${place.processVuzavadId}`)
      .map(line => [line.id as number, line]),
  )
  return [...Map.groupBy(allotted(db, place), line => line.billId)].flatMap(([id, lines]) => {
    for (const {id, received, handedOn} of lines)
      if (kept.get(id)?.receiptNum !== received || kept.get(id)?.handedOnNum !== handedOn)
        db.run(
          sql`update processOutBill_details set receiptNum = ${received}, handedOnNum = ${handedOn} where id = ${id}`,
        )
    const receiptFlag = lines.some(line => line.usedBy.size) ? (lines.some(openOf) ? 1 : 2) : 0
    return kept.get(lines[0]?.id ?? 0)?.receiptFlag === receiptFlag ? [] : {id, receiptFlag}
  })
}

/** Whoever was sent something, and for what. */
export const placesOf = (db: Db, which = sql`true`) =>
  db.all<Place>(sql`select distinct producePlanId, processId, processVuzavadId from processOutBill
    where flag > 0 and ${which}`)

/** What came back went to the oldest bill, whatever the price. */
export function allotAnew(db: Db) {
  for (const place of placesOf(db))
    for (const {id, receiptFlag} of keepLines(db, place))
      db.run(sql`update processOutBill set receiptFlag = ${receiptFlag} where id = ${id}`)
}

/** What was sent stays as it is while later bills rest on it, and on no other: of two that were entered for one either can go. */
export function refuseUsed(db: Db, bill: Place & {id: number; billNo: string}) {
  const cells = Map.groupBy(allotted(db, bill, bill.id), line => line.cell)
  const used = [...cells.values()].flatMap(lines => {
    const own = lines.filter(line => line.billId === bill.id)
    const openElsewhere = sum(lines.map(line => (own.includes(line) ? 0 : openOf(line))))
    return sum(own.map(line => line.received + line.handedOn)) > openElsewhere ? own : []
  })
  const names = new Set(used.flatMap(line => [...line.usedBy.values()]))
  if (names.size)
    throw new Refusal(`委外加工单${bill.billNo}已接收或转交，请先作废${[...names].join('、')}`, 'referred')
}
