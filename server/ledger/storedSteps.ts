import {cellKey} from '@/core/cell'
import {type Db, sql} from '../store/db'
import {atLeast0, type Booked, bookedOf, type Cell, type CellFlow} from './flow'

/**
 * What no sum can tell later: it is stored with the booking, by the figures before that.
 * - `begun`: cut of new cloth, by a cutting record or by a factory that was only sent the sewing
 * - `again`: flawed pieces that are sent out to be repaired
 * - `kept`: sent for sewing to the factory that has cut them, and has them still
 * - `loose`: sent for sewing without tickets, after others have cut them outside
 * - `early`: came into stock before they were finished
 */
const storedAs = ['begun', 'again', 'loose', 'kept', 'early'] as const
export type StoredStep = (typeof storedAs)[number]

/** What was cut here of new cloth; the rest has got its tickets after it came back from whoever cut it. */
export const begunByCutting = ({withoutTickets}: CellFlow, num: number) => ({begun: atLeast0(num - withoutTickets)})

/** What is sent out is all to be repaired; or its factory cuts it itself, as far as nobody else has cut so many. */
export function begunBySending({works, inWork, withoutTickets}: CellFlow, {processId, holder, num}: SentOut): Stored {
  const place = works.findIndex(work => work.processId === processId)
  const [before, work] = [works[place - 1], works[place]]
  if (!work || work.isCutting) return {}
  if (num <= work.flawed && num !== work.waiting) return {again: num}
  const begun = atLeast0(work.into + num - inWork)
  if (!before?.isCutting) return {begun}
  const kept = Math.min(num - begun, atLeast0(before.stillWith(holder) - work.stillWith(holder)))
  const others = num - begun - kept
  // Of those that lie here the ones without tickets go first. More than that come straight from whoever cut them.
  const withTickets = atLeast0(Math.min(others, work.waiting) - withoutTickets)
  return {begun, kept, loose: others - withTickets}
}
type SentOut = {processId: number; holder: number; num: number}

/** What comes into stock before it is finished. */
export const earlyBy = ({room, works}: CellFlow, num: number) => (works.length ? {early: atLeast0(num - room)} : {})

type Stored = {[step in StoredStep]?: number}
type Of = {id: number; planId: number; step: 'cut' | 'sent' | 'stockedIn'}

/**
 * For each colour and size of a bill what is stored with it. A number that stays keeps that, a changed one is taken as new,
 * by the figures without this bill.
 */
export function storedSteps(db: Db, {id, planId, step: main}: Of, asNew: (flow: CellFlow, num: number) => Stored) {
  const rows = db.all(sql`select step, spec1 || '_' || spec2 cell, sum(num) num from progress_move
    where billId = ${id} and forBill = ${planId} group by step, spec1, spec2`)
  let before: Booked | undefined
  return (cell: Cell, num: number): Stored => {
    const key = cellKey(cell.spec1Id, cell.spec2Id)
    const own = rows.filter(row => row.cell === key)
    const numOf = (step: string) => own.find(row => row.step === step)?.num ?? 0
    if (numOf(main) === num) return Object.fromEntries(storedAs.map(step => [step, numOf(step)]))
    before ??= bookedOf(db, [planId], {cell: main === 'cut' ? cell : undefined, without: id}).get(planId) as Booked
    return asNew(before.figures(cell), num)
  }
}

/** As rows of progress, but for those that come to nothing. Only what somebody has kept is his. */
export const asMoves = <T extends object>(stored: Stored, move: T & {holder?: number}) =>
  (Object.entries(stored) as [StoredStep, number][]).flatMap(([step, num]) =>
    num ? {...move, holder: step === 'kept' ? (move.holder ?? 0) : 0, step, num} : [],
  )
