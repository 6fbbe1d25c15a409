import {cellKey} from '@/core/cell'
import {anyOf, type Db, sql} from '../../store/db'
import {idsIn} from '../../store/fields'
import {sum} from '../../store/num'
import {Refusal, withEach} from '../../store/refusal'
import {bundleNos} from '../produce/disCard'

type Card = {id: number; cell: string; label: string; num: number}
type Bill = {id: number; billNo: string; processId: number; cards: string; cardFlaws: string | null}
/** Cards of one colour and size in one receipt: what each brought, and by how much the receipt was lowered since. */
type Brought = {bill: Bill; cards: Map<number, number>; taken: number}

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

/** Whether a card that both have came back from that process only then. */
const isLater = (other: Bill, bill: Bill) => other.id > bill.id && other.processId === bill.processId

/**
 * The flawed pieces that a receipt has found in each of its cards of one colour and size. One by whose pieces and flaws the
 * receipt was lowered since is still to come, with all that it has.
 */
function flawsIn(nums: Map<number, number>, noted: Record<string, number>, received: {num: number; flawed: number}) {
  const [only, ...others] = nums.keys()
  if (only && !others.length) return new Map([[only, received.flawed]])
  const flaws = new Map([...nums.keys()].map(id => [id, (Number(noted[id]) || 0) * 10_000]))
  const [lost, lostFlaws] = [sum(nums.values()) - received.num, sum(flaws.values()) - received.flawed]
  const fitting = [...nums].filter(([id, num]) => num === lost && flaws.get(id) === lostFlaws)
  const [[gone = 0] = []] = fitting.length === 1 ? fitting : []
  return new Map([...flaws].map(([id, num]) => [id, id === gone ? 0 : Math.min(num, received.flawed)]))
}

/**
 * What became of a plan's distribution cards: `good` pieces are left in each, and each receipt says what they `brought`.
 * A receipt may have been corrected since: it says how many flawed pieces there were, and the scan on which cards.
 */
function followCards(db: Db, planId: number) {
  const cards = cardsOf(db, planId)
  const good = new Map([...cards.values()].map(({id, num}) => [id, num]))
  const bills = db.all<Bill>(sql`select id, billNo, processId, cards, cardFlaws from processReceiveBill
    where producePlanId = ${planId} and flag > 0 and cards <> '' order by id`)
  const lines =
    db.all(sql`select billId, spec1Id || '_' || spec2Id cell, sum(num) num, sum(iif(qualityFlag > 1, num, 0)) flawed
    from processReceiveBill_details where billId ${anyOf(bills.map(({id}) => id))} group by 1, 2`)
  const brought = bills.flatMap(bill => {
    const noted: Record<string, number> = JSON.parse(bill.cardFlaws ?? '{}')
    const scanned = idsIn(bill.cards).flatMap(id => cards.get(id) ?? [])
    return [...Map.groupBy(scanned, card => card.cell)].map(([cell, same]): Brought => {
      const {num = 0, flawed = 0} = lines.find(line => line.billId === bill.id && line.cell === cell) ?? {}
      const nums = new Map(same.map(({id}) => [id, good.get(id) ?? 0]))
      const isAgain = (id: number) => bills.some(other => isLater(other, bill) && idsIn(other.cards).includes(id))
      const flaws = flawsIn(nums, noted, {num, flawed})
      for (const [id, has] of nums) if (!isAgain(id)) good.set(id, Math.max(0, has - (flaws.get(id) ?? 0)))
      return {bill, cards: nums, taken: num}
    })
  })
  return {cards, good, brought}
}

/** What is still good in a card, as in a bundle: nobody is paid for the others at the next process. */
export const goodOf = (db: Db, planId: number, cardId: number) => followCards(db, planId).good.get(cardId) ?? 0

/** A card comes back from each process once, unless its pieces were taken out of that receipt again. */
export function refuseSameCards(db: Db, planId: number, processId: number, scanned: string | null) {
  const ids = idsIn(scanned)
  if (!ids.length) return
  if (new Set(ids).size < ids.length) throw new Refusal('有分发卡重复，请删除后重试')
  const {cards, brought} = followCards(db, planId)
  const ofProcess = brought.filter(({bill}) => bill.processId === processId)
  withEach(ofProcess, ({bill, cards: nums, taken}) => {
    const same = ids.filter(id => nums.has(id))
    if (!same.length) return
    const isAgain = (id: number) => ofProcess.some(other => other.bill.id > bill.id && other.cards.has(id))
    const gone = [...nums.keys()].filter(id => same.includes(id) || isAgain(id)).map(id => nums.get(id) ?? 0)
    if (sum(gone) <= sum(nums.values()) - taken) return
    const names = same.map(id => cards.get(id)?.label).join('、')
    throw new Refusal(`委外接收单${bill.billNo}已经接收了这些分发卡，请删除后重试：${names}`, 'done')
  })
}
