import {cellKey} from '@/core/cell'
import {cellsOf, type PlanCell} from '../../ledger/planProgress'
import {finishedWork, flawedWork} from '../../ledger/processProgress'
import {restingStock} from '../../ledger/stockedIn'
import type {Books} from '../../store/books'
import {sum} from '../../store/num'
import {leftOrDone, type Proposed} from '../../store/proposed'
import {Refusal} from '../../store/refusal'
import {parameterValue} from '../basedata/parameter'

type Cell = {spec1Id: number; spec2Id: number}

const bySwitch = '请先在“功能设置”中开启“未完成工序可直接入库”'

export const isUnlimited = (books: Books) => parameterValue(books, 'process_plan_can_inv_by_unlimited') === '1'

/**
 * How much of each colour and size of a plan may come into stock: no more than was ordered, and than has come through its
 * last process, unless the factory allows it. `isMadeElsewhere`: whole garments come, of which no process tells.
 */
export function stockInLimits(books: Books, planId: number, isMadeElsewhere = false) {
  const isFree = isUnlimited(books)
  const ordered = new Map(cellsOf(books.db, planId).map(cell => [keyOf(cell), cell.ordered]))
  const work = isFree || isMadeElsewhere ? undefined : finishedWork(books.db, planId)
  const early = work && earlyPieces(books, planId, work.processId)
  return (cell: Cell): {upTo?: number; forMore?: string} => {
    const upTo = ordered.get(keyOf(cell))
    if (!upTo) throw new Refusal('生产计划里没有这个颜色和尺码')
    if (isFree) return {}
    const done = sum([work?.cells.get(keyOf(cell)) ?? 0, early?.get(keyOf(cell)) ?? 0])
    if (!work || done >= upTo) return {upTo, forMore: `要超数入库，${bySwitch}`}
    return {upTo: done, forMore: `工序“${work.process}”还没有完成这么多。要先入库，${bySwitch}`}
  }
}

/** What came into stock while unfinished garments could: it uses up nothing of what has been finished since. */
function earlyPieces({db}: Books, planId: number, processId: number) {
  const resting = restingStock(db, planId, processId)
  return new Map(
    cellsOf(db, planId).map(cell => [keyOf(cell), Math.max(0, cell.stockedIn - (resting.get(keyOf(cell)) ?? 0))]),
  )
}

/**
 * What a plan's stock-in begins with, by the same limits: `open` is still to come, `finished` has come through the last
 * process and isn't in stock yet. Of what is open `defective` and `scrap` were entered as such on their way.
 */
export function stockInProposal(books: Books, planId: number, cells: PlanCell[], isFree = isUnlimited(books)) {
  const work = finishedWork(books.db, planId)
  const early = work && !isFree ? earlyPieces(books, planId, work.processId) : undefined
  const flawed = work ? flawedWork(books.db, planId) : []
  const proposed = cells.map(({ordered, stockedIn, ...cell}) => {
    const done = work ? sum([work.cells.get(keyOf(cell)) ?? 0, early?.get(keyOf(cell)) ?? 0]) : ordered
    const finished = Math.max(0, (isFree ? done : Math.min(done, ordered)) - stockedIn)
    const open = isFree ? Math.max(0, ordered - stockedIn) : finished
    const ofQuality = (quality: 2 | 3) =>
      flawed.find(line => line.quality === quality && keyOf(line) === keyOf(cell))?.num ?? 0
    const scrap = Math.min(ofQuality(3), open)
    return {open, finished, scrap, defective: Math.min(ofQuality(2), open - scrap)}
  })
  return {lastProcess: work?.process, proposed}
}

/** Stands among what was proposed: whether the switch was on. */
export const byFreeStockIn = 'free'

/** What the form shows of a cell: what is still to come, and what of it is made. */
export const stockInKeys = (cell: string) => [cell, `made ${cell}`]

/** The same for whoever saves it later, by the switch as it was when the form was opened. */
export function proposedStockIn(books: Books, planId: number, isFree = isUnlimited(books)): Proposed {
  const cells = cellsOf(books.db, planId)
  const {proposed} = stockInProposal(books, planId, cells, isFree)
  const figures = proposed.flatMap(({open, finished}, i) => {
    const {stockedIn, ...cell} = cells[i] as PlanCell
    const [all, made] = stockInKeys(keyOf(cell)) as [string, string]
    return [[all, leftOrDone(open, stockedIn)] as const, [made, leftOrDone(finished, stockedIn)] as const]
  })
  return new Map([...figures, [byFreeStockIn, Number(isFree)]])
}

const keyOf = ({spec1Id, spec2Id}: Cell) => cellKey(spec1Id, spec2Id)
