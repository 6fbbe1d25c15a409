import {ServerBillType} from '@/core/enums'
import {defective} from '../fixed/goods'
import {anyOf, type Db, type Row, sql} from '../store/db'
import {sum} from '../store/num'
import {insert} from '../store/write'
import {now} from '../time'
import {atLeast0, Booked, type CellFlow, flowSteps, handlings, processesOf} from './flow'
import {added} from './post'
import {following} from './tables'

/**
 * What no sum can tell later: it is stored with the booking, by the figures before that.
 * - `begun`: cut of new cloth, by a cutting record or by a factory that was only sent the sewing
 * - `again`: flawed pieces that are sent out to be repaired
 * - `kept`: sent for sewing to the factory that has cut them, and has them still
 * - `loose`: sent for sewing without tickets, after others have cut them outside
 * - `early`: came into stock before they were finished
 */
type Stored = {[step in (typeof following)[number] | 'early']?: number}

/**
 * What is sent out is to be repaired, all of it or what is more than waits there or was ever cut, if that many became flawed:
 * by any receipt, since it may be entered later. Else its factory cuts itself what nobody has cut.
 */
function begunBySending({works, ordered, inWork, withoutTickets}: CellFlow, move: Row, moves: Row[]): Stored {
  const {part, holder, num: all} = move
  const place = works.findIndex(work => work.processId === part)
  const [before, work] = [works[place - 1], works[place]]
  if (!work || work.isCutting) return {}
  const {unsent, canKeep} = work.of(holder)
  const back = Math.min(unsent, all)
  const [into, waiting] = [work.into - back, work.waiting + back]
  // Whoever cuts them gets them new.
  const flawed = canKeep < all ? work.flawed : 0
  // Scrap goes no further.
  const there = inWork - sum(works.slice(0, place).map(({scrap}) => scrap))
  // Whoever has cut some himself also cuts the others that were ordered.
  const more = atLeast0(into + all - Math.max(there, work.begun && ordered))
  const mended = more <= flawed || more <= foundOf(work.outside, move, moves) - work.again ? more : 0
  // All flawed ones go with all that wait, or some go alone, unless just as many wait.
  const isClear = all === waiting + flawed || (all <= flawed && all !== waiting)
  const again = isClear ? Math.min(all, flawed) : mended
  const num = all - again
  const begun = num && atLeast0(into + num - there)
  if (!before?.isCutting) return {again, begun}
  const kept = Math.min(num - begun, canKeep)
  const others = num - begun - kept
  // Of those that lie here the ones without tickets go first. More than that come straight from whoever cut them.
  const here = waiting + (before.isKnitting ? before.inHands : 0)
  const withTickets = atLeast0(Math.min(others, here) - withoutTickets)
  return {again, begun, kept, loose: others - withTickets}
}

/** Flawed pieces that he can have been sent: of later receipts only those that bring what was outside by then. */
function foundOf(outside: number, sent: Row, moves: Row[]) {
  const isSame = ({part, spec1, spec2}: Row) => part === sent.part && spec1 === sent.spec1 && spec2 === sent.spec2
  const receipts = moves.filter(move => move.step === 'received' && isSame(move))
  const backBy = (until: number) => sumOf(receipts.filter(({billId}) => billId > sent.billId && billId <= until))
  return sumOf(receipts.filter(({billId, quality}) => quality === defective && backBy(billId) <= outside))
}
const sumOf = (rows: Row[]) => sum(rows.map(({num}) => num))

/** What comes into stock before it is finished. */
export const earlyBy = ({room, works}: CellFlow, num: number) => (works.length ? atLeast0(num - room) : 0)

/**
 * Since when a receipt changes what follows from others: if any are flawed in it, what had seemed to be cut anew was sent out
 * to be mended.
 */
export const sinceMended = (
  db: Db,
  {id, producePlanId, processId}: {id: number; producePlanId: number; processId: number},
) =>
  db.get(sql`select min(billId) first from progress_move
    where forBill = ${producePlanId} and part = ${processId} and billId < ${id} and step in ('begun', 'again') and exists (
      select 1 from progress_move where forBill = ${producePlanId} and billId = ${id} and quality = ${defective})`)
    ?.first ?? id

export type Followed = {
  /** The first bill, or step of a bundle, that was entered, taken back or put right. */
  since: number
  /** Bills once stored nothing of their moment: what they had let into stock isn't known either. */
  isOlder?: boolean
}

/**
 * What is stored with a booking follows from what is valid before it, in the order of ids: what was taken back has never been,
 * and what was put right was right at once. Books what has changed by that, and answers the plan as it is now.
 */
export function followBookings(db: Db, planId: number, {since, isOlder = false}: Followed): Booked {
  const plan = new Booked(processesOf(db, sql`= ${planId}`).get(planId) ?? [])
  const moves = db.all(sql`select iif(billId < ${since}, 0, billId) billId, billType, factoryId, forBill,
      iif(billId < ${since}, '', time) time, step, part, spec1, spec2, holder, quality, sum(num) num
    from progress_move where forBill = ${planId} and step ${anyOf(flowSteps)}
    group by 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11 having sum(num) <> 0`)
  const bills = Map.groupBy([...moves, ...handlings(db, sql`= ${planId}`, since)], row => row.billId as number)
  for (const [billId, rows] of [...bills].sort(([a], [b]) => a - b)) {
    const stored = billId ? rows.filter(({step}) => following.includes(step)) : []
    const booked = rows.filter(row => !stored.includes(row))
    const wanted = billId ? [...followingOf(plan, booked, moves), ...(isOlder ? letIn(plan, booked) : [])] : []
    for (const row of [...booked, ...wanted]) plan.add(row)
    const before = stored.map(move => ({...move, num: -move.num}))
    for (const move of added([...wanted, ...before], ['time', 'step', 'part', 'spec1', 'spec2', 'holder'], 'num'))
      insert(db, 'progress_move', {...move, at: now()})
  }
  return plan
}

const cellOf = ({spec1, spec2}: Row) => ({spec1Id: spec1, spec2Id: spec2})

function followingOf(plan: Booked, booked: Row[], moves: Row[]): Row[] {
  const isHandedOn = booked.some(({step}) => step === 'handedOn')
  return booked.flatMap(move => {
    const figures = () => plan.figures(cellOf(move))
    // Others have got their tickets after they came back from whoever cut them.
    if (move.step === 'cut') return asMoves(move, {begun: atLeast0(move.num - figures().withoutTickets)})
    return move.step === 'sent' && !isHandedOn ? asMoves(move, begunBySending(figures(), move, moves)) : []
  })
}

function letIn(plan: Booked, booked: Row[]): Row[] {
  const own = booked.filter(
    ({step, billType}) => step === 'stockedIn' && billType === ServerBillType.BILL_TYPE_PRODUCE_PLAN_INV_BILL,
  )
  return added(own, ['spec1', 'spec2'], 'num').flatMap(move =>
    asMoves(move, {early: earlyBy(plan.figures(cellOf(move)), move.num)}),
  )
}

/** Without those that come to nothing. Only what somebody has kept is his. */
const asMoves = (move: Row, stored: Stored): Row[] =>
  Object.entries(stored).flatMap(([step, num]) =>
    num ? {...move, step, num, holder: step === 'kept' ? move.holder : 0, quality: 0} : [],
  )
