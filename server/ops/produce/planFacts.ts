import {type Mark, marksByPlan} from '../../figures/materialMarks'
import {states} from '../../fixed/states'
import {parameterValue} from '../../kinds/basedata/parameter'
import {planState} from '../../kinds/produce/planState'
import {rings} from '../../ledger/flow'
import {planTotals} from '../../ledger/planProgress'
import type {Books} from '../../store/books'
import {captioned, pictured, telling} from '../../store/captions'
import {anyOf, type Row, sql} from '../../store/db'
import {fromInt} from '../../store/num'

type Shown = {matProductCode: string; matProductName: string; productImgIds: string}

/** What of its style a plan's card shows. */
function shownOf({db}: Books, plans: Row[]) {
  const rows = db.all<Shown & {id: number}>(sql`
    select producePlan.id, code matProductCode, name matProductName, ifnull(imgIds, '') productImgIds
    from producePlan join style on style.id = productId where producePlan.id ${anyOf(plans.map(plan => plan.id))}`)
  return new Map(rows.map(row => [row.id, row]))
}

/**
 * Styles with several open plans: where a style has one plan only, these are from the time before, and only their numbers
 * tell them apart.
 */
function severalPlansOf(books: Books, plans: Row[]): Set<number> {
  if (parameterValue(books, 'produce_plan_replenish_mode') !== '1') return new Set()
  const styles = books.db.all(sql`select productId from producePlan where factoryId = ${books.who.factoryId}
    and productId ${anyOf(plans.map(plan => plan.productId))} and flag in (0, 1) group by productId having count(*) > 1`)
  return new Set(styles.map(style => style.productId))
}

/** What the header doesn't hold itself: the style, and how far the plan has come. */
export function addFacts<R extends Row>(plans: R[], books: Books) {
  const shown = shownOf(books, plans)
  const marks = marksByPlan(
    books,
    plans.map(plan => plan.id),
  )
  const several = severalPlansOf(books, plans)
  const totals = planTotals(books.db, plans)
  return telling(plans, plan => {
    const {ordered = 0, stockedIn = 0, rest = 0} = totals.get(plan.id) ?? {}
    const deliveryFlag = stockedIn ? (rest ? 1 : 2) : 0
    const {productImgIds, ...style} = shown.get(plan.id) as Shown
    return {
      ...style,
      ...(marks.get(plan.id) as Record<Mark, number>),
      planNo: String(plan.billNo),
      isOneOfSeveral: several.has(plan.productId),
      planTime: String(plan.billTime),
      processesFlowId: Number(plan.processesFlowId ?? 0),
      plannedNum: fromInt(ordered, 4),
      deliveryNum: fromInt(stockedIn, 4),
      deliveryDiffNum: fromInt(rest, 4),
      deliveryFlag,
      ...(plan.qzCaption && captioned(plan, {deliveryFlag: states.receiptFlag[deliveryFlag]})),
      ...pictured(plan, 'productImgIds', productImgIds, books.who),
    }
  })
}

/** Only plans in production have rings. */
export const hasRings = ({flag}: Row) => flag === planState.producing || flag === planState.finished

/** The processes of plans in their order: how many pieces went into each, and how many are through, here or outside. */
export function addProcesses<R extends Row>(plans: R[], {db}: Books, which = (_plan: Row) => true) {
  const byPlan = rings(
    db,
    plans.filter(which).map(plan => plan.id),
  )
  return telling(plans, ({id}) => ({
    processProgress: (byPlan.get(id) ?? []).map(({processId, processName, into, through}) => ({
      processId,
      processName,
      outNum: fromInt(into, 4),
      actualNum: fromInt(through, 4),
    })),
  }))
}
