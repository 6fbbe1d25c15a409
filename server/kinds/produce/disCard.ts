import {cellKey} from '@/core/cell'
import {ServerBillType} from '@/core/enums'
import {cellsOf} from '../../ledger/planProgress'
import type {Books} from '../../store/books'
import {namesOf} from '../../store/captions'
import {type Db, sql} from '../../store/db'
import {code, pieces, ref, text} from '../../store/fields'
import {record} from '../../store/kind'
import {Refusal} from '../../store/refusal'
import {garmentCell} from '../material/cell'
import {planFor} from './planState'
import {idOfCode} from './ticketCode'

/**
 * Distribution cards that were printed at once. Each goes with a bundle to the factories and comes back with it; the code
 * on it names its line.
 */
export const disCard = record({
  title: '分发卡',
  voids: true,
  fields: {
    producePlanId: ref('producePlan', {need: '生产计划', once: true, partOf: true}),
    fabricName: text(),
  },
  lines: {
    cards: {
      ...garmentCell(),
      num: pieces({amount: '外发数量'}),
      /** In place of a lost one, or for more than was ordered: it takes nothing from what still needs a card. */
      isExtra: code({0: '否', 1: '是'}),
    },
    processes: {
      processId: ref('process', {need: '工序', retired: true}),
      processingVuzavadId: ref('processingFactory', {need: '加工厂'}),
    },
  },
})

/** So begins the code on a card. */
export const disCardTicket = 'FFK'

/** "第12扎": cards count on through their plan, so that no two of its bundles have one number. */
export const bundleNos = (db: Db, planId: number): Map<number, number> =>
  new Map(
    db
      .all(sql`select card.id from disCard_cards card join disCard on disCard.id = billId
        where producePlanId = ${planId} order by billId, card.id`)
      .map(({id}, i) => [id, i + 1]),
  )

/** The card of this factory with that code, and its plan. */
export function cardWith(books: Books, code: string) {
  const {db, who} = books
  const card = db.get<{
    id: number
    producePlanId: number
    spec1Id: number
    spec2Id: number
    num: number
    flag: number
  }>(sql`
    select card.id, producePlanId, spec1Id, spec2Id, num, flag from disCard_cards card join disCard on disCard.id = billId
    where card.id = ${idOfCode(books, disCardTicket, code) ?? 0} and factoryId = ${who.factoryId}`)
  if (!card) throw new Refusal('这不是本厂的分发卡')
  if (card.flag < 0) throw new Refusal('这张分发卡的生产计划已作废')
  return card
}

disCard.rules = {
  work({producePlanId}, {cards}, books) {
    planFor(books, producePlanId, ServerBillType.BILL_TYPE_PROCESS_OUT_BILL)
    const ordered = new Set(cellsOf(books.db, producePlanId).map(cell => cellKey(cell.spec1Id, cell.spec2Id)))
    const other = cards.find(card => !ordered.has(cellKey(card.spec1Id, card.spec2Id)))
    if (!other) return
    const names = namesOf(books.db, 'dict', [other.spec1Id ?? 0, other.spec2Id ?? 0])
    throw new Refusal(`生产计划里没有${[...names.values()].join(' ')}`)
  },
}
