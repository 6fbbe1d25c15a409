/*
 * Adds up work that was given out to be processed: how much went out, how much came back, how much
 * is still awaited, cut by process, processor or style. `worked` builds one subquery from
 * out-bills and moves, `cut` groups it into a report, and `seen` sets a right and `noRows` beside
 * that report. The last operation skips `worked` and sums the progress cells of chosen plans. The
 * SQL pieces meet through bare column names such as planId, processId, sent and awaited, so a
 * column renamed in the subquery breaks the joins and sums outside it.
 */
import {ServerBillType} from '@/core/enums'
import {permissionMap} from '@/core/permissionMap'
import {factory} from '../../kinds/process/work'
import {processCells} from '../../ledger/processProgress'
import {movesIn} from '../../ledger/progressRange'
import {noRows, type Operations, type Right} from '../../request/operation'
import type {Books} from '../../store/books'
import {join, type Sql, sql} from '../../store/db'
import {among, rangeOf} from '../../store/list'
import {idOf, pictures, qty, report, type Shown} from '../../store/report'
import type {Sent} from '../../store/sent'
import {plansIn, sumsOnly} from './production'

const {statistics, dashboard} = permissionMap

/** Of one style: its plans are chosen before anything is added up. */
function ofStyle(sent: Sent): Sql {
  // A request that names no style gives an empty list, and `true` then keeps the `where` in
  // `worked` complete and lets every plan through.
  const conditions = among(sent, 'matProductId', sql`productId`)
  return conditions.length ? sql`planId in (select id from producePlan where ${join(conditions, ' and ')})` : sql`true`
}

/**
 * Whatever is cut which way, by plan, process and whoever does it: what the bills of the days have sent out, less what was
 * handed on of it and stands on another's bill; what of it is still out today, and what came back in these days.
 */
const worked = (books: Books, sent: Sent, name: string) => sql`
  (select planId, processId, processorId, sum(sent) sent, sum(received) received, sum(awaited) awaited from
    (select producePlanId planId, processId, processVuzavadId processorId, num - handedOnNum sent, 0 received,
      num - handedOnNum - receiptNum awaited
    from processOutBill bill join processOutBill_details on billId = bill.id
    where ${join([sql`factoryId = ${books.who.factoryId} and flag > 0`, ...rangeOf(sent, name, sql`billTime`)], ' and ')}
    union all select forBill, part, holder, 0, num, 0
    from ${movesIn(books, sent, name, [ServerBillType.BILL_TYPE_PROCESS_RECEIVE_BILL])} where step = 'received')
  where ${ofStyle(sent)}
  group by planId, processId, processorId having sum(sent) <> 0 or sum(received) <> 0) work`

/**
 * The plan must be joined first, since productId is taken from it. Both are inner joins: work
 * whose plan or style has no row drops out of the sums too, even in cuts that show no style.
 */
const styled = sql`join producePlan plan on plan.id = planId join style on style.id = productId`
/**
 * A cut that shows these has to group by style.id, else one group would hold several styles and no
 * single name.
 */
const style = {
  matProductId: sql`style.id`,
  matProductCode: sql`style.code`,
  matProductName: sql`style.name`,
  matProductImgIds: pictures`style.imgIds`,
  productImgIds: pictures`style.imgIds`,
}
/**
 * Within this module the name hides Node's global `process`.
 */
const process = {processId: idOf('process')`processId`, processName: sql`process.name`}
const processor = {
  processVuzavadId: idOf('processor')`processorId`,
  processVuzavadName: sql`processor.name`,
  processingVuzavadName: sql`processor.name`,
  processorTypeId: sql`processorTypeId`,
}
/**
 * Rests on a column processId from whatever stands before it, be it `worked` or `processCells`.
 */
const byProcess = sql`join process on process.id = processId`
const byProcessor = sql`join processor on processor.id = processorId`

const out = qty`sum(sent)`
const back = qty`sum(received)`
/**
 * Not `out` less `back`. A bill line of 100 with 20 handed on and 50 received counts 80 sent and
 * 30 awaited; if only 10 of those 50 came back within the days, `back` shows 10.
 */
const awaited = qty`sum(awaited)`

/**
 * `group` also ends the `order by`, where it settles ties of outNum, so it must be a plain list of
 * columns: a `having` behind it would break the query.
 */
type Cut<C> = {
  columns: C
  joins: Sql
  group: Sql
  /** The request's name for its days. */
  range?: string
  /**
   * Conditions fixed by the cut itself, whatever the request filters by.
   */
  where?: Sql[]
}

/** One way to cut the same numbers. */
const cut =
  <C extends Record<string, Sql | Shown>>({columns, joins, group, range = 'billTime', where}: Cut<C>) =>
  (sent: Sent, books: Books) =>
    report(books, sent, {
      columns: {...columns, outNum: out, receiveNum: back, diffNum: awaited},
      from: sql`${worked(books, sent, range)} ${joins}`,
      filters: {processId: sql`processId`, processVuzavadId: sql`processorId`},
      where,
      group,
      order: sql`outNum desc, ${group}`,
      sum: ['outNum', 'receiveNum', 'diffNum'],
    })

const seen = <Answer>(right: Right | Right[], run: (sent: Sent, books: Books) => Answer) => ({
  right,
  others: noRows,
  run,
})

/**
 * Shared by the totals and the rows by processor, so that both count alike. Their requests give
 * the days as `date`, not `billTime`.
 */
const byVuzavad = cut({
  columns: processor,
  joins: sql`${byProcessor} ${styled}`,
  group: sql`processorId`,
  range: 'date',
})
const dash = dashboard.progress

/**
 * Entries made with `cut` choose bills and moves by day; the last one chooses plans by day. Work
 * sent out in May for a plan of March shows under May in the former, under March in the latter.
 */
export const processStatistics = {
  'qz-fact-report-trade-processOutReceiveStatics': {
    right: statistics.processOut,
    others: {outSum: 0, receiveSum: 0},
    // Only `sum` is used here, so a page of one row is enough.
    run(sent, books) {
      const {sum} = byVuzavad(sumsOnly(sent), books)
      return {outSum: sum?.outNum, receiveSum: sum?.receiveNum}
    },
  },
  'qz-fact-report-trade-processOutReceiveStaticsByVuzavad': seen(statistics.processOut.vuzavadOut, byVuzavad),
  'qz-fact-erp-process-out-bill-processOutReceiveDiffByProcess': seen(
    dash,
    cut({columns: process, joins: sql`${byProcess} ${styled}`, group: sql`processId`}),
  ),
  'qz-fact-erp-process-out-bill-processOutReceiveDiffByVuzavad': seen(
    dash,
    cut({columns: processor, joins: sql`${byProcessor} ${styled}`, group: sql`processorId`}),
  ),
  'qz-fact-erp-process-out-bill-processOutReceiveDetailDiffByProduct': seen(
    dash,
    cut({columns: {...processor, ...style}, joins: sql`${byProcessor} ${styled}`, group: sql`processorId, style.id`}),
  ),
  'qz-fact-erp-process-out-bill-vuzavadOutReceiveDetailByProduct': seen(
    dash,
    cut({columns: {...process, ...style}, joins: sql`${byProcess} ${styled}`, group: sql`style.id, processId`}),
  ),
  'qz-fact-erp-process-out-bill-summaryByVuzavadAndProduct': seen(
    statistics.vuzavadStatistics,
    cut({
      columns: {...processor, ...style},
      joins: sql`${byProcessor} ${styled}`,
      group: sql`processorId, style.id`,
      // The house's own workers are no factories.
      where: [sql`processorTypeId = ${factory}`],
    }),
  ),
  // Behind a style of the plans of some days: all that was ever done for these.
  'qz-fact-erp-process-out-bill-summaryByProcessAndProFact': seen(statistics.planSum.planSumDetail, (sent, books) =>
    report(books, sent, {
      columns: {...process, ...processor, totalNum: out, receiptNum: back, tobeNum: awaited},
      from: sql`${processCells(plansIn(sent, books, 'billTime'))} ${byProcess} ${byProcessor} ${styled}`,
      where: among(sent, 'matProductId', sql`productId`),
      group: sql`processId, processorId`,
      order: sql`processId, processorId`,
    }),
  ),
} satisfies Operations
