import {cellKey} from '@/core/cell'
import {type Cell, cellFlow, processesOf} from '../../ledger/flow'
import {anyOf, type Db, sql} from '../../store/db'
import {idsIn} from '../../store/fields'
import {sum} from '../../store/num'
import {mostNamed, Refusal, withEach} from '../../store/refusal'
import {bundleNos} from '../produce/disCard'

type Card = {id: number; cell: string; label: string; num: number}
type Bill = {id: number; billNo: string; processId: number; cards: string; cardFlaws: string | null}
/** Cards of one colour and size came with a receipt that was lowered by so many pieces since, which may still come. */
type Receipt = {billNo: string; lowered: number}
/** A process, by card: the good pieces `before` it, and the receipt with which it came back from it `last`. */
type Step = {processId: number; before: Map<number, number>; last: Map<number, Receipt>}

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
 * A card comes back from each process once; again only for as many pieces as its receipt was lowered by since. Which of several
 * cards these were on nobody knows: whichever comes first.
 */
const offered = ({before, last}: Step, id: number) => Math.min(before.get(id) ?? 0, last.get(id)?.lowered ?? Infinity)

/**
 * What became of a plan's distribution cards, process by process. Receipts may have been corrected since: they say how many
 * flawed pieces there were, and the scan on which cards.
 */
function followCards(db: Db, planId: number) {
  const cards = cardsOf(db, planId)
  const bills = db.all<Bill>(sql`select id, billNo, processId, cards, cardFlaws from processReceiveBill
    where producePlanId = ${planId} and flag > 0 and cards <> '' order by id`)
  const lines =
    db.all(sql`select billId, spec1Id || '_' || spec2Id cell, sum(num) num, sum(iif(qualityFlag > 1, num, 0)) flawed
    from processReceiveBill_details where billId ${anyOf(bills.map(({id}) => id))} group by 1, 2`)
  let good = new Map([...cards.values()].map(({id, num}) => [id, num]))
  const steps = (processesOf(db, sql`= ${planId}`).get(planId) ?? []).map(({processId}) => {
    const step: Step = {processId, before: good, last: new Map()}
    const flaws = new Map<number, number>()
    for (const bill of bills.filter(bill => bill.processId === processId)) {
      const noted: Record<string, number> = JSON.parse(bill.cardFlaws ?? '{}')
      const scanned = idsIn(bill.cards).flatMap(id => cards.get(id) ?? [])
      for (const [cell, same] of Map.groupBy(scanned, card => card.cell)) {
        const {num = 0, flawed = 0} = lines.find(line => line.billId === bill.id && line.cell === cell) ?? {}
        const nums = new Map(same.map(({id}) => [id, offered(step, id)]))
        for (const [id, brought] of nums) {
          const found = same.length > 1 ? Math.min((Number(noted[id]) || 0) * 10_000, flawed) : flawed
          // Where all of it has come again, what was found in it now is all that counts.
          flaws.set(id, (brought === good.get(id) ? 0 : (flaws.get(id) ?? 0)) + found)
          const earlier = step.last.get(id)
          if (earlier) earlier.lowered = Math.max(0, earlier.lowered - brought)
        }
        const receipt = {billNo: bill.billNo, lowered: Math.max(0, sum(nums.values()) - num)}
        for (const {id} of same) step.last.set(id, receipt)
      }
    }
    good = new Map([...good].map(([id, num]) => [id, Math.max(0, num - (flaws.get(id) ?? 0))]))
    return step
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
  const awaited = steps.filter((_, place) => works[place]?.outside)
  const from = awaited.find(step => !step.last.has(id)) ?? awaited.findLast(step => offered(step, id))
  return from ? offered(from, id) : (good.get(id) ?? 0)
}

type Scanned = {producePlanId: number; processId: number; cards: string | null}

/** Refused are cards that came back from this process before, unless their pieces were taken out of that receipt again. */
export function refuseSameCards(
  db: Db,
  {producePlanId, processId, cards: scanned}: Scanned,
  lines: (Cell & {num: number})[],
) {
  const ids = idsIn(scanned)
  if (!ids.length) return
  if (new Set(ids).size < ids.length) throw new Refusal('有分发卡重复，请删除后重试')
  const {cards, steps} = followCards(db, producePlanId)
  const step = steps.find(step => step.processId === processId)
  if (!step) return
  const cameBack = Map.groupBy(
    ids.filter(id => step.last.has(id)),
    id => step.last.get(id) as Receipt,
  )
  const keeps = ([{lowered}, again]: [Receipt, number[]]) => {
    const cell = cards.get(again[0] ?? 0)?.cell
    const others = ids.filter(id => cards.get(id)?.cell === cell && !again.includes(id))
    const received = sum(lines.flatMap(line => (cellKey(line.spec1Id, line.spec2Id) === cell ? line.num : [])))
    return !lowered || received - sum(others.map(id => offered(step, id))) > lowered
  }
  withEach([...cameBack].filter(keeps), ([{billNo}, same]) => {
    const labels = same.flatMap(id => cards.get(id)?.label ?? [])
    const names = `${labels.slice(0, mostNamed).join('、')}${labels.length > mostNamed ? `等${labels.length}张` : ''}`
    const refused = Object.fromEntries(same.map(id => [id, `委外接收单${billNo}已经接收`]))
    throw new Refusal(`委外接收单${billNo}已经接收了这些分发卡：${names}`, 'done', {refused})
  })
}
