import {cellsOf} from '../../ledger/planProgress'
import {finishedWork} from '../../ledger/processProgress'
import type {Books} from '../../store/books'
import {Refusal} from '../../store/refusal'
import {parameterValue} from '../basedata/parameter'

type Cell = {spec1Id: number; spec2Id: number}

const bySwitch = '请先在“功能设置”中开启“未完成工序可直接入库”'

/**
 * How much of each colour and size of a plan may come into stock: no more than was ordered, and than has come through its
 * last process, unless the factory allows it. `isMadeElsewhere`: whole garments come, of which no process tells.
 */
export function stockInLimits(books: Books, planId: number, isMadeElsewhere = false) {
  const isUnlimited = parameterValue(books, 'process_plan_can_inv_by_unlimited') === '1'
  const ordered = new Map(cellsOf(books.db, planId).map(cell => [keyOf(cell), cell.ordered]))
  const work = isUnlimited || isMadeElsewhere ? undefined : finishedWork(books.db, planId)
  return (cell: Cell): {upTo?: number; forMore?: string} => {
    const upTo = ordered.get(keyOf(cell))
    if (!upTo) throw new Refusal('生产计划里没有这个颜色和尺码')
    if (isUnlimited) return {}
    const done = work?.cells.get(keyOf(cell)) ?? 0
    if (!work || done >= upTo) return {upTo, forMore: `要超数入库，${bySwitch}`}
    return {upTo: done, forMore: `工序“${work.process}”还没有完成这么多。要先入库，${bySwitch}`}
  }
}

const keyOf = ({spec1Id, spec2Id}: Cell) => `${spec1Id}_${spec2Id}`
