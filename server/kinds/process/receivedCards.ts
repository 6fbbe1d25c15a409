import {cellKey} from '@/core/cell'
import {type Cell, cellFlow, processesOf} from '../../ledger/flow'
import {anyOf, type Db, sql} from '../../store/db'
import {idsIn} from '../../store/fields'
import {sum} from '../../store/num'
import {Refusal, withEach} from '../../store/refusal'
import {bundleNos} from '../produce/disCard'

type Card = {id: number; cell: string; label: string; num: number}
type Bill = {id: number; billNo: string; processId: number; cards: string; cardFlaws: string | null}
/** Cards of one colour and size in one receipt, what each brought, and how many pieces of which may come again. */
type Brought = {bill: Bill; cards: Map<number, number>; lowered: number; missing: number[]}

const cardsOf = (db: Db, planId: number) => {
  const nos = bundleNos(db, planId)
  const rows = db.all(sql`select card.id, spec1Id, spec2Id, spec1.codeName || ' ' || spec2.codeName name, num
    from disCard_cards card join disCard on disCard.id = billId join dict spec1 on spec1.id = spec1Id
      join dict spec2 on spec2.id = spec2Id where producePlanId = ${planId}`)
  return new Map(
    rows.map(({id, spec1Id, spec2Id, name, num}): [number, Card] => [
      id,
      {id, num, cell: cellKey(spec1Id, spec2Id), label: `第${nos.get(id)}扎 ${name} ${num / 10_000}件`},
    ]),
  )
}

/**
 * A receipt may have been lowered since it was scanned. If by the pieces and flaws of just one of its cards, that one is still
 * to come; otherwise nobody knows which: `missing` may come again.
 */
function lowered(nums: Map<number, number>, noted: Record<string, number>, received: {num: number; flawed: number}) {
  const ids = [...nums.keys()]
  const flaws = new Map(ids.map(id => [id, ids.length > 1 ? (Number(noted[id]) || 0) * 10_000 : received.flawed]))
  const [lost, lostFlaws] = [sum(nums.values()) - received.num, sum(flaws.values()) - received.flawed]
  const fitting = ids.filter(id => nums.get(id) === lost && flaws.get(id) === lostFlaws)
  const gone = fitting.length === 1 ? fitting : []
  return {
    lowered: Math.max(0, lost),
    missing: gone.length ? gone : ids,
    flaws: new Map([...flaws].map(([id, num]) => [id, gone.includes(id) ? 0 : Math.min(num, received.flawed)])),
  }
}

type Line = {billId: number; cell: string; num: number; flawed: number}

/** What receipts of one process have brought with cards, each of which had so many good pieces `before` it. */
function broughtBy(bills: Bill[], lines: Line[], cards: Map<number, Card>, before: Map<number, number>) {
  const brought: Brought[] = []
  const flaws = new Map<number, number>()
  for (const bill of bills) {
    const noted: Record<string, number> = JSON.parse(bill.cardFlaws ?? '{}')
    const scanned = idsIn(bill.cards).flatMap(id => cards.get(id) ?? [])
    for (const [cell, same] of Map.groupBy(scanned, card => card.cell)) {
      const {num = 0, flawed = 0} = lines.find(line => line.billId === bill.id && line.cell === cell) ?? {}
      const nums = new Map(same.map(({id}) => [id, offered(brought, id, before)]))
      const {flaws: found, ...left} = lowered(nums, noted, {num, flawed})
      for (const [id, more] of found) {
        const earlier = brought.findLast(other => other.cards.has(id))
        if (earlier) earlier.lowered -= nums.get(id) ?? 0
        // All of it has come again: what was found in it now is all that counts.
        flaws.set(id, (nums.get(id) === before.get(id) ? 0 : (flaws.get(id) ?? 0)) + more)
      }
      brought.push({bill, cards: nums, ...left})
    }
  }
  return {brought, flaws}
}

/** A card comes back from each process once; again only for as many pieces as its receipt was lowered by since. */
function offered(brought: Brought[], id: number, before: Map<number, number>) {
  const [last, num = 0] = [brought.findLast(({cards}) => cards.has(id)), before.get(id)]
  return last ? (last.missing.includes(id) ? Math.min(num, last.lowered) : 0) : num
}

/**
 * What became of a plan's distribution cards, process by process: how many good pieces each had `before` it, and what its
 * receipts `brought`. One may have been corrected since: it says how many flawed pieces there were, and the scan on which
 * cards.
 */
function followCards(db: Db, planId: number) {
  const cards = cardsOf(db, planId)
  const bills = db.all<Bill>(sql`select id, billNo, processId, cards, cardFlaws from processReceiveBill
    where producePlanId = ${planId} and flag > 0 and cards <> '' order by id`)
  const lines =
    db.all<Line>(sql`select billId, spec1Id || '_' || spec2Id cell, sum(num) num, sum(iif(qualityFlag > 1, num, 0)) flawed
    from processReceiveBill_details where billId ${anyOf(bills.map(({id}) => id))} group by 1, 2`)
  let good = new Map([...cards.values()].map(({id, num}) => [id, num]))
  const steps = (processesOf(db, sql`= ${planId}`).get(planId) ?? []).map(({processId}) => {
    const before = good
    const ofProcess = bills.filter(bill => bill.processId === processId)
    const {brought, flaws} = broughtBy(ofProcess, lines, cards, before)
    good = new Map([...before].map(([id, num]) => [id, Math.max(0, num - (flaws.get(id) ?? 0))]))
    return {processId, before, brought}
  })
  return {cards, good, steps}
}

/**
 * The pieces that a card brings back, as in a bundle without those that were flawed before: nobody is paid for these at the
 * next process. It doesn't say from which it comes: from the first that still has some of its colour and size, and not it.
 */
export function offeredBy(db: Db, planId: number, {id, ...cell}: Cell & {id: number}): number {
  const {good, steps} = followCards(db, planId)
  const {works} = cellFlow(db, planId, cell)
  const from = steps.find(({brought, before}, place) => works[place]?.outside && offered(brought, id, before))
  return from ? offered(from.brought, id, from.before) : (good.get(id) ?? 0)
}

type Receipt = {producePlanId: number; processId: number; cards: string | null}

/** Refused are cards that came back from this process before, unless their pieces were taken out of that receipt again. */
export function refuseSameCards(
  db: Db,
  {producePlanId, processId, cards: scanned}: Receipt,
  lines: (Cell & {num: number})[],
) {
  const ids = idsIn(scanned)
  if (!ids.length) return
  if (new Set(ids).size < ids.length) throw new Refusal('有分发卡重复，请删除后重试')
  const {cards, steps} = followCards(db, producePlanId)
  const {brought = [], before = new Map<number, number>()} = steps.find(step => step.processId === processId) ?? {}
  const keeps = ({cards: nums, lowered: left}: Brought) => {
    const [cell] = [...nums.keys()].map(id => cards.get(id)?.cell)
    const same = ids.filter(id => cards.get(id)?.cell === cell)
    const again = same.filter(id => nums.has(id))
    const others = sum(same.map(id => (nums.has(id) ? 0 : (before.get(id) ?? 0))))
    const received = sum(lines.flatMap(line => (cellKey(line.spec1Id, line.spec2Id) === cell ? line.num : [])))
    return again.some(id => !offered(brought, id, before)) || (again.length > 0 && received - others > left)
  }
  withEach(brought.filter(keeps), ({bill, cards: nums}) => {
    const names = ids.flatMap(id => (nums.has(id) ? (cards.get(id)?.label ?? []) : [])).join('、')
    throw new Refusal(`委外接收单${bill.billNo}已经接收了这些分发卡，请删除后重试：${names}`, 'done')
  })
}
