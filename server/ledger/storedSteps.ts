import {cellKey} from '@/core/cell'
import {type Db, sql} from '../store/db'
import {type Booked, bookedOf, type Cell, type CellFlow} from './flow'

/** What no sum can tell later: it is stored with the booking, by the figures before that. */
export type StoredStep = 'begun' | 'again' | 'early'

const atLeast0 = (num: number) => Math.max(num, 0)

/** What was cut here of new cloth; the rest has got its tickets after it came back from whoever cut it. */
export const begunByCutting = ({withoutTickets}: CellFlow, num: number) => ({begun: atLeast0(num - withoutTickets)})

/** What is sent out is repaired (`again`), or there already, or its factory has cut it itself (`begun`). */
export function begunBySending({works, inWork}: CellFlow, processId: number, num: number) {
  const work = works.find(work => work.processId === processId)
  if (!work || work.isCutting) return {}
  const isAgain = num <= work.flawed && num !== work.waiting
  return isAgain ? {again: num} : {begun: atLeast0(work.into + num - inWork)}
}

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
    if (numOf(main) === num) return {begun: numOf('begun'), again: numOf('again'), early: numOf('early')}
    before ??= bookedOf(db, [planId], {cell: main === 'cut' ? cell : undefined, without: id}).get(planId) as Booked
    return asNew(before.figures(cell), num)
  }
}

/** As rows of progress, but for those that come to nothing. */
export const asMoves = <T extends object>(stored: Stored, move: T) =>
  (Object.entries(stored) as [StoredStep, number][]).flatMap(([step, num]) => (num ? {...move, step, num} : []))
