/*
 * Compares the figures of one production plan with each other and fails where two ways of asking
 * for the same figure disagree. It takes the plan's own totals first, then fetches the rows behind
 * them and adds them up: for orders and stock, for fabric and accessories, and for the processes
 * done outside. The comparisons go through one helper, which also files the figure under its
 * label, and the labelled figures are handed back at the end.
 */
import {expect} from 'vitest'
import type {Row} from '../../server/store/db'
import {today} from '../../server/time'
import type {TestFactory} from './factory'

/**
 * Rounded to four decimals, so that 0.1 + 0.2 equals the 0.3 it is compared with. No rows give 0;
 * a row without the field makes the sum NaN.
 */
const total = (rows: Row[], field: string) => Math.round(rows.reduce((sum, row) => sum + row[field], 0) * 1e4) / 1e4

/**
 * Goes through all that the app shows of a plan. Behind each number that can be tapped stand rows that add up to it: by
 * colour and size, by day, by factory. Answers the numbers, so that a test can say which there were.
 */
export function checkPlanNumbers({answer, sessionId}: Pick<TestFactory, 'answer' | 'sessionId'>, planId: number) {
  // The fields come last in the request, so a caller can replace the plan id or another default.
  // An answer with a message fails under the operation's name before its data is used.
  const ask = (operation: string, fields: Row = {}): Row => {
    const {data, msg} = answer({
      apiKey: `qz-fact-${operation}`,
      sessionId,
      producePlanId: planId,
      wrapper: true,
      ...fields,
    })
    expect(msg, operation).toBe('')
    return data
  }
  const numbers: Row = {}
  /** Each way to ask for a number gives the same. */
  const same = (what: string, first: number, ...others: number[]) => {
    // The label stands in both arrays, so a failed comparison shows which figure it was.
    expect([what, ...others]).toEqual([what, ...others.map(() => first)])
    numbers[what] = first
  }
  // Rows say month and day only, so a year at a time is asked for.
  const years = [today(-365), today()].map(day => day.slice(0, 4))
  // The year is put back before the month and day, since the details by date are asked for with it
  // and the same day of two years would otherwise share a label.
  const byDay = (operation: string): Row[] =>
    years.flatMap(year =>
      ask(operation, {pageNo: 0, startDate: `${year}-01-01 00:00:00`, endDate: `${year}-12-31 23:59:59`}).rows.map(
        (row: Row) => ({...row, date: `${year}-${row.date}`}),
      ),
    )

  const [card] = ask('erp-produce-plan-findBill', {id: planId, extendPartBit: 16}).rows
  const {producePlan: plan, products, fabricsStatistics} = ask('erp-produce-plan-getFull', {id: planId, partBit: 67})
  const of = {matProductId: plan.productId}
  // Adds up one table of colours and sizes, which arrives as details or as rows. A row whose
  // colour the answer doesn't list fails here, although its pieces would fit the total.
  const cells = (operation: string, fields: Row = {}) => {
    const {details, rows, simpleProductInfo, simpleProduceInfo} = ask(operation, {...of, ...fields})
    const {spec1Ids} = simpleProductInfo ?? simpleProduceInfo
    for (const {spec1Id} of details ?? rows) expect(spec1Ids.split(',')).toContain(String(spec1Id))
    return total(details ?? rows, 'num')
  }

  const days = byDay('report-trade-planAndInvInStatisticByDate')
  const records = ask('erp-produce-plan-record-listByPlan', {planId, pageSize: 0}).rows
  // The records of a void plan fail the filter on the flag and would add up to 0, so plannedNum
  // stands in for their sum.
  same(
    'ordered',
    plan.plannedNum,
    card.plannedNum,
    total(products, 'num'),
    cells('erp-produce-plan-record-produceRecordDetail'),
    total(days, 'planNum'),
    // Those of a void plan are void with it.
    plan.flag < 0
      ? plan.plannedNum
      : total(
          records.filter(({flag}: Row) => flag > 0),
          'totalNum',
        ),
  )
  same(
    'stocked in',
    plan.deliveryNum,
    card.deliveryNum,
    total(products, 'deliveryNum'),
    cells('erp-trade-inv-produce-plan-producePlanInvDetail'),
    total(days, 'invInNum'),
  )
  same('to stock in', plan.deliveryDiffNum, card.deliveryDiffNum, cells('report-produce-producePlanInvDiff'))
  for (const {date, planNum, invInNum} of days) {
    same(`ordered on ${date}`, planNum, cells('erp-produce-plan-record-recordDetailByDate', {date}))
    same(`stocked in on ${date}`, invInNum, cells('erp-trade-inv-produce-plan-invInDetailByDate', {date}))
  }

  const progress = ask('report-produce-getProduceProgressDetails', {id: planId})
  for (const material of ['fabric', 'accessories']) {
    const {send, refund} = ask(`erp-${material}-taken-bill-summaryByProducePlan`)
    const lines = (inOutTypes: string) =>
      total(ask(`erp-trade-report-${material}TakenByPlan`, {inOutTypes}).rows, 'num')
    const factories = ask(`report-trade-${material}TakenDosageStatisticsGroupVuzavad`).rows
    const {takenNum, replenishNum, refundNum} = progress[`${material}TakenDistribution`]
    // Types 0 and 1 together are what was taken, type 2 is what came back. The progress answer
    // splits the first: 100 sent may stand there as 90 taken and 10 replenished.
    same(`${material} taken`, send, lines('0,1'), total(factories, 'takenNum'), takenNum + replenishNum)
    same(`${material} returned`, refund, lines('2'), total(factories, 'refundNum'), refundNum)
    const issues = byDay(`report-trade-${material}TakenDosageStatisticsGroupByProviderIdAndDate`)
    same(`${material} taken by day`, send, total(issues, 'takenNum'))
    const detail = `erp-trade-report-${material === 'fabric' ? 'vuzavad' : 'accessories-vuzavad'}TakenBillDetail`
    for (const {date, vuzavadId: processingVuzavadId, ...row} of issues)
      for (const [field, inOutType] of [
        ['takenNum', 0],
        ['refundNum', 2],
      ] as const) {
        const {rows} = ask(detail, {date, processingVuzavadId, inOutType})
        same(`${material} ${field} ${processingVuzavadId} ${date}`, row[field], total(rows, 'num'))
      }
    if (material === 'fabric') same('issued by the statistics', takenNum, fabricsStatistics.sendNum)
    const needs = ask('erp-produce-plan-getFull', {id: planId, partBit: material === 'fabric' ? 4 : 8})
    // Rounded like the totals, since a difference of decimals can miss by a tiny fraction. The
    // list's key depends on the material, so the first value is taken.
    same(`${material} with others`, Math.round((send - refund) * 1e4) / 1e4, total(Object.values(needs)[0], 'takenNum'))
  }

  const [byProcess, byFactory] = ['processOut', 'processAndVuzavadOut'].map(
    name => ask(`report-trade-${name}ReceiveByProducePlan`).rows as Row[],
  ) as [Row[], Row[]]
  const processDays = byDay('report-trade-processAndVuzavadAndDateOutReceiveByProducePlan')
  // Each field has the operation for its colours and sizes, then the one for a single day. An
  // empty second name ends the loop's turn before the days.
  const kinds = {
    outSum: [
      'erp-process-out-bill-detail-processOutDetailByPlan',
      'erp-process-out-bill-processSendToVuzavadSummaryByDate',
    ],
    receiveSum: [
      'erp-process-receive-processReceiveDetailByPlan',
      'erp-process-receive-processReceiveForVuzavadSummaryByDate',
    ],
    diffNum: ['erp-process-processReceiveDiffByPlan', ''],
  }
  for (const {processId, processName, ...row} of byProcess) {
    const ofProcess = (rows: Row[]) => rows.filter(other => other.processId === processId)
    for (const [field, [operation = '', dayOperation = '']] of Object.entries(kinds)) {
      same(`${processName} ${field}`, row[field], cells(operation, {processId}), total(ofProcess(byFactory), field))
      for (const {processingVuzavadId, ...one} of ofProcess(byFactory))
        same(
          `${processName} ${field} ${processingVuzavadId}`,
          one[field],
          cells(operation, {processId, processingVuzavadId}),
        )
      if (!dayOperation) continue
      const days = ofProcess(processDays)
      // The outSum of the days includes pieces handed on, that of the process doesn't: days of 12
      // with 2 handed on stand for 10.
      const handedOn = field === 'outSum' ? total(days, 'handedOnSum') : 0
      same(`${processName} ${field} by day`, row[field], total(days, field) - handedOn)
      for (const {date, processingVuzavadId, ...one} of ofProcess(processDays))
        same(
          `${processName} ${field} ${processingVuzavadId} ${date}`,
          one[field],
          cells(dayOperation, {processId, processingVuzavadId, date}),
        )
    }
  }
  return numbers
}
