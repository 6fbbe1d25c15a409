import {cellKey} from '@/core/cell'
import {type Cell, flow} from '../../ledger/flow'
import {cellsOf, type PlanCell} from '../../ledger/planProgress'
import type {Books} from '../../store/books'
import {nameOfAny} from '../../store/names'
import {fromInt, sum} from '../../store/num'
import {leftOrDone, type Proposed} from '../../store/proposed'
import {lineOfEach, Question, Refusal} from '../../store/refusal'
import {parameterValue} from '../basedata/parameter'

const bySwitch = '请先在“功能设置”中开启“未完成工序可直接入库”'

export const isUnlimited = (books: Books) => parameterValue(books, 'process_plan_can_inv_by_unlimited') === '1'

/**
 * How much of each colour and size of a plan may come into stock: no more than was ordered, and than has come through its
 * last process, unless the factory allows it. Of whole garments that come (`isMadeElsewhere`) no process tells.
 */
export function stockInLimits(books: Books, planId: number, isMadeElsewhere = false) {
  const isFree = isUnlimited(books)
  const {processes, cells} = flow(books.db, planId)
  const last = isMadeElsewhere ? undefined : processes.at(-1)
  return ({spec1Id, spec2Id}: Cell): {upTo?: number; forMore?: string} => {
    const cell = cells.find(cell => cell.spec1Id === spec1Id && cell.spec2Id === spec2Id)
    if (!cell?.ordered) throw new Refusal('生产计划里没有这个颜色和尺码')
    if (isFree) return {}
    const done = cell.stockedIn + cell.room
    if (!last || done >= cell.ordered) return {upTo: cell.ordered, forMore: `要超数入库，${bySwitch}`}
    return {upTo: done, forMore: `工序“${last.processName}”还没有完成这么多。要先入库，${bySwitch}`}
  }
}

/**
 * Flawed garments that are mended come through the last process once more. Those that were stocked in as defective are in
 * stock already; but a few new ones may have gone out with them.
 */
export function askAboutMended(books: Books, planId: number, lines: Cell[]) {
  if (books.sure?.includes(planId) !== false || isUnlimited(books)) return
  const {db} = books
  const came = new Set(lines.map(keyOf))
  const twice = flow(db, planId).cells.flatMap(cell => {
    const {again = 0} = cell.works.at(-1) ?? {}
    const num = Math.min(again, again - cell.room)
    return num > 0 && came.has(keyOf(cell)) ? {...cell, num} : []
  })
  if (!twice.length) return
  const named = lineOfEach(
    twice,
    ({spec1Id, spec2Id, num}) => `${nameOfAny(db, spec1Id)} ${nameOfAny(db, spec2Id)} ${fromInt(num, 4)}件`,
  )
  const lists = ['这些是返修回来的，不是新做的：', ...named, '次品已经入库的，修好后请用“返厂”转为合格品']
  throw new Question(lists.join('\n'), {
    ids: [planId],
    first: {id: planId, billNo: nameOfAny(db, planId), type: 'plan'},
  })
}

/**
 * What a plan's stock-in begins with: `open` can come in now, `finished` has come through the last process and isn't in stock
 * yet. Of what is open `defective` and `scrap` were entered as such on their way.
 */
export function stockInProposal(books: Books, planId: number, cells: PlanCell[], isFree = isUnlimited(books)) {
  const {processes, cells: flows} = flow(books.db, planId)
  const byCell = new Map(flows.map(cell => [keyOf(cell), cell.proposed]))
  const proposed = cells.map(cell => {
    const {done, free} = byCell.get(keyOf(cell)) ?? {}
    const {defective = 0, scrap = 0, good = 0} = (isFree ? free : done) ?? {}
    return {open: sum([good, defective, scrap]), finished: sum(Object.values(done ?? {})), defective, scrap}
  })
  return {lastProcess: isFree ? undefined : processes.at(-1)?.processName, proposed}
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
