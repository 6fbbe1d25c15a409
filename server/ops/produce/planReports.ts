/*
 * Answers questions about how far a plan has come: amounts by colour and size, by day, of
 * materials, and of processes sent out. The grid operations are built by `cells`, which finds the
 * plan, lets a passed-in function fetch the amounts and adds the description of the style. The
 * progress operation merges what `materialProgress` gives for fabric and for accessories with the
 * list from `processProgress`. These helpers work on stored amounts and convert them with
 * `fromInt` last, as they build the answer.
 */
import {type Bought, boughtFor} from '../../figures/bought'
import {sumsByUnit} from '../../figures/goodsFacts'
import {addTaken, type Taken, takingsOf} from '../../figures/planMaterials'
import {type Cell, type StyleInfo, styleInfo} from '../../figures/styleInfo'
import type {Material} from '../../fixed/goods'
import {cellsOf, cellsOfDay, type PlanCell, planDays} from '../../ledger/planProgress'
import {processorTotals, processTotals} from '../../ledger/processProgress'
import {anyFunction, type Operations, type SignedIn} from '../../request/operation'
import type {Books} from '../../store/books'
import {sql} from '../../store/db'
import {rangeOf} from '../../store/list'
import {fromInt, sum} from '../../store/num'
import {qty, report} from '../../store/report'
import {Sent} from '../../store/sent'
import {dateFrom} from '../../store/wire'

type InfoName = 'simpleProductInfo' | 'simpleProduceInfo'

/** One of a plan's numbers by colour and size, with the style that the grid is drawn of. */
export const cells = <
  List extends 'details' | 'rows',
  Num extends Cell & {num: number},
  Info extends InfoName = 'simpleProductInfo',
>(
  list: List,
  numsOf: (planId: number, sent: Sent, books: Books) => Num[],
  info?: Info,
) =>
  ({
    right: anyFunction,
    run(sent, books) {
      const {id, productId} = books.find('producePlan', sent.id('producePlanId'))
      const nums = numsOf(id, sent, books)
      // Converted copies for the answer; `styleInfo` below gets the unconverted `nums`, so
      // converting in place would change what it sees.
      const rows = nums.map(row => ({...row, num: fromInt(row.num, 4)}))
      return {[info ?? 'simpleProductInfo']: styleInfo(books, productId, nums), [list]: rows} as Record<
        Info,
        StyleInfo
      > &
        Record<List, Num[]>
    },
  }) satisfies SignedIn

/**
 * Takes the choice of amount first and gives back a function of the shape that `cells` calls;
 * `_sent` is there for that shape alone. With `cell => cell.rest`, a cell with 100 ordered and 70
 * left yields `num` 70.
 */
export const numOf = (num: (cell: PlanCell) => number) => (planId: number, _sent: Sent, books: Books) =>
  cellsOf(books.db, planId).map(cell => ({spec1Id: cell.spec1Id, spec2Id: cell.spec2Id, num: num(cell)}))

/**
 * Keeps ten characters, the length of a year-month-day date, so that a time behind it doesn't
 * reach `cellsOfDay`.
 */
export const dayOf = (sent: Sent) => dateFrom(sent.text('date'), '日期').slice(0, 10)

function materialProgress(books: Books, material: Material, planId: number) {
  // Used twice, over all lines and by `sumsByUnit` for its groups, so that both sums are reckoned
  // alike; the same holds for `takenOf`.
  const boughtOf = (lines: Bought[]) => ({
    totalNum: fromInt(sum(lines.map(({ordered}) => ordered)), 4),
    receiptNum: fromInt(sum(lines.map(({received}) => received)), 4),
  })
  const takenOf = (takings: Taken[]) => {
    const {issued, toppedUp, returned} = addTaken(takings)
    return {takenNum: fromInt(issued, 4), replenishNum: fromInt(toppedUp, 4), refundNum: fromInt(returned, 4)}
  }
  const bought = boughtFor(books, material, planId)
  const takings = takingsOf(books, material, [planId])
  // The material is part of the key: 'fabric' gives `fabricPurOrderSum` and
  // `fabricTakenDistribution`. That lets the caller spread the results for both materials into one
  // object without one overwriting the other.
  return {
    [`${material}PurOrderSum`]: {
      ...boughtOf(bought),
      ...sumsByUnit(books, material, bought, boughtOf, 'purchaseUnit'),
    },
    [`${material}TakenDistribution`]: {...takenOf(takings), ...sumsByUnit(books, material, takings, takenOf)},
  }
}

/** The processes that were sent out, each with whoever does it. */
function processProgress(books: Books, planId: number) {
  const {db} = books
  const processors = processorTotals(db, planId)
  const byProcess = Map.groupBy(processors, row => row.processId)
  const nums = ({sent, received}: {sent: number; received: number}) => ({
    outNum: fromInt(sent, 4),
    finishNum: fromInt(received, 4),
  })
  // The order and the sums of a process come from `processTotals`, not from adding up `details`. A
  // process without a row in `processorTotals` is left out.
  return processTotals(db, [planId])
    .filter(({processId}) => byProcess.has(processId))
    .map(({processId, processName, ...sums}) => ({
      processId,
      processName,
      ...nums(sums),
      details: byProcess.get(processId)?.map(({processorId, name, ...own}) => ({
        processingVuzavadId: processorId,
        processingVuzavadName: name,
        ...nums(own),
      })),
    }))
}

export const planReportOperations = {
  'qz-fact-erp-produce-plan-record-produceRecordDetail': cells(
    'details',
    numOf(cell => cell.ordered),
  ),
  'qz-fact-report-produce-producePlanInvDiff': cells(
    'details',
    numOf(cell => cell.rest),
  ),
  'qz-fact-erp-produce-plan-record-recordDetailByDate': cells('rows', (planId, sent, {db}) =>
    cellsOfDay(db, planId, 'ordered', dayOf(sent)),
  ),
  'qz-fact-report-trade-planAndInvInStatisticByDate': {
    right: anyFunction,
    run(sent, books) {
      const {id} = books.find('producePlan', sent.id('producePlanId'))
      // `rangeOf` is asked for the prefix 'day', so the two dates are handed to it under the names
      // `dayGte` and `dayLte` in a `Sent` of their own.
      const {startDate, endDate} = sent.fields
      return report(books, sent, {
        columns: {day: sql`day`, date: sql`substr(day, 6)`, planNum: qty`ordered`, invInNum: qty`stockedIn`},
        from: planDays(id),
        where: rangeOf(new Sent({dayGte: startDate, dayLte: endDate}), 'day', sql`day`),
        order: sql`day`,
      })
    },
  },
  'qz-fact-report-produce-getProduceProgressDetails': {
    right: anyFunction,
    run(sent, books) {
      const {id} = books.find('producePlan', sent.id('id'))
      return {
        ...materialProgress(books, 'fabric', id),
        ...materialProgress(books, 'accessories', id),
        outProcessProgress: processProgress(books, id),
      }
    },
  },
} satisfies Operations
