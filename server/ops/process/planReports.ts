/*
 * Reports what was sent out, came back and is still awaited for the processes of one plan. The
 * reports by colour and size share `cellSums` and differ in the column they sum and in whether
 * they read the whole plan or one day. The trade reports give rows by process, by process and
 * processor, and by day as well. All of them only read, and take their figures from the ledger's
 * process queries.
 */
import type {Cell} from '../../figures/styleInfo'
import {processCells, processDays, processorTotals, processTotals} from '../../ledger/processProgress'
import {anyFunction, type Operations} from '../../request/operation'
import type {Books} from '../../store/books'
import {type Sql, sql} from '../../store/db'
import {rangeOf} from '../../store/list'
import {fromInt, sum} from '../../store/num'
import {idOf, qty, report} from '../../store/report'
import {Sent} from '../../store/sent'
import {cells, dayOf} from '../produce/planReports'

type Sums = {sent: number; received: number; awaited: number}
/**
 * Shared by the reports by process and by processor, so that their three sums carry the same names
 * and are converted alike.
 */
const nums = ({sent, received, awaited}: Sums) => ({
  outSum: fromInt(sent, 4),
  receiveSum: fromInt(received, 4),
  diffNum: fromInt(awaited, 4),
})

const planOf = (sent: Sent, books: Books) => books.find('producePlan', sent.id('producePlanId')).id

/** One number of a process by colour and size, of all who do it or of one. */
const cellSums = (num: Sql, {db}: Books, from: Sql, sent: Sent, where = sql`true`) =>
  db.all<
    Cell & {num: number}
  >(sql`select spec1Id, spec2Id, sum(${num}) num from ${from} where processId = ${sent.id('processId')}
    and ${sent.id('processingVuzavadId')} in (0, processorId) and ${where} group by spec1Id, spec2Id`)

/**
 * `num` is the column of `processCells` to sum. A `processingVuzavadId` of 0 fits every row, since
 * 0 is in (0, processorId); with 7 only the rows of processor 7 count.
 */
const inAll = (num: Sql) =>
  cells('details', (planId, sent, books) => cellSums(num, books, processCells(sql`= ${planId}`), sent))
/**
 * The same sums over `processDays`, kept to the one day that the request names.
 */
const onDay = (num: Sql) =>
  cells('details', (planId, sent, books) => cellSums(num, books, processDays(planId), sent, sql`day = ${dayOf(sent)}`))

export const processReportOperations = {
  'qz-fact-erp-process-out-bill-detail-processOutDetailByPlan': inAll(sql`sent`),
  'qz-fact-erp-process-receive-processReceiveDetailByPlan': inAll(sql`received`),
  'qz-fact-erp-process-processReceiveDiffByPlan': inAll(sql`awaited`),
  'qz-fact-erp-process-out-bill-processSendToVuzavadSummaryByDate': onDay(sql`sent`),
  'qz-fact-erp-process-receive-processReceiveForVuzavadSummaryByDate': onDay(sql`received`),

  /** What was sent to one of them and has come back. */
  'qz-fact-erp-process-out-bill-detail-processFinishNumByPlan': cells('details', (planId, sent, {db}) =>
    db
      .all<
        Cell & {num: number; received: number}
      >(sql`select spec1Id, spec2Id, sent num, received from ${processCells(sql`= ${planId}`)}
        where processId = ${sent.id('processId')} and processorId = ${sent.id('processVuzavadId')}`)
      .map(({received, ...cell}) => ({...cell, finishNum: fromInt(received, 4)})),
  ),

  'qz-fact-report-trade-processOutReceiveByProducePlan': {
    right: anyFunction,
    run(sent, books) {
      const planId = planOf(sent, books)
      const processors = processorTotals(books.db, planId)
      // A process is left out when nothing was sent and nothing received; either one is enough to
      // keep it.
      const rows = processTotals(books.db, [planId])
        .filter(({sent, received}) => sent || received)
        .map(({processId, processName, ...sums}) => {
          // What is awaited is added up from the processors, so it agrees with the report that
          // lists them singly. If two await 5 and 3 for this process and a third 4 for another,
          // the array is 5, 3, 0 and the sum 8.
          const awaited = processors.map(row => (row.processId === processId ? row.awaited : 0))
          return {processId, processName, ...nums({...sums, awaited: sum(awaited)})}
        })
      return {rows, total: rows.length}
    },
  },
  'qz-fact-report-trade-processAndVuzavadOutReceiveByProducePlan': {
    right: anyFunction,
    run(sent, books) {
      const planId = planOf(sent, books)
      const byProcess = Map.groupBy(processorTotals(books.db, planId), row => row.processId)
      // Walking `processTotals` keeps its order of processes; one without processors gives an
      // empty array and so no row.
      const rows = processTotals(books.db, [planId]).flatMap(({processId, processName}) =>
        (byProcess.get(processId) ?? []).map(({processorId, name, processorTypeId, ...sums}) => ({
          processId,
          processName,
          processingVuzavadId: processorId,
          processingVuzavadName: name,
          processorTypeId,
          ...nums(sums),
        })),
      )
      return {rows, total: rows.length}
    },
  },
  'qz-fact-report-trade-processAndVuzavadAndDateOutReceiveByProducePlan': {
    right: anyFunction,
    run(sent, books) {
      const {startDate, endDate} = sent.fields
      const planId = planOf(sent, books)
      // Gives one row for each day, process and processor. `rangeOf` is handed the two dates under
      // names built from `day`, hence the new `Sent`. For a day written 2024-03-05, `date` is
      // 03-05. Within a process the rows of one processor stay together, in order of day.
      return report(books, sent, {
        columns: {
          day: sql`day`,
          date: sql`substr(day, 6)`,
          processId: idOf('process')`processId`,
          processName: sql`process.name`,
          processingVuzavadId: idOf('processor')`processorId`,
          processingVuzavadName: sql`processor.name`,
          processorTypeId: sql`processorTypeId`,
          outSum: qty`sum(sent)`,
          handedOnSum: qty`sum(handedOn)`,
          receiveSum: qty`sum(received)`,
        },
        from: sql`${processDays(planId)} join process on process.id = processId
          join processor on processor.id = processorId`,
        where: rangeOf(new Sent({dayGte: startDate, dayLte: endDate}), 'day', sql`day`),
        group: sql`day, processId, processorId`,
        // As they follow each other in the plan.
        order: sql`(select id from producePlan_processes line where billId = ${planId} and line.processId = process.id),
          processorId, day`,
      })
    },
  },
} satisfies Operations
