/*
 * Checks what a list does with business that lies outside the days above it. Three answers are
 * tried: with proposedDays naming the day column, open rows come whatever their date; without it
 * the days hold strictly; and openSince or thereUntil tells how far open or booked business
 * reaches beyond them. The example data is moved a year back, or single bills are dated ahead, so
 * that the last thirty days miss them. Each test builds a factory of its own, so changed dates
 * don't leak into another.
 */
import {expect, test} from 'vitest'
import {seed} from '../../server/seed'
import {type Row, sql} from '../../server/store/db'
import {today} from '../../server/time'
import {testFactory} from './factory'
import {purchasing} from './purchases'

/** The example factory, all of whose business happened a year earlier. */
function lastYear() {
  const factory = testFactory(':memory:', seed)
  const {db} = factory
  // Pairs of table and day column. Every day that the lists below filter by has to be moved, or
  // rows would still fall into the last month and the expected zeros would fail.
  const days = [
    ...['producePlan', 'processOutBill', 'salesOrder', 'outsourceProduceBill', 'bundle', 'bill'].map(of => [
      of,
      'billTime',
    ]),
    ...['fabricPurOrder', 'accessoriesPurOrder'].map(of => [of, 'purTime']),
    ...[
      ['producePlan', 'effectiveTime'],
      ['salesOrder', 'orderTime'],
      ['orderDemand', 'partnerOrderDate'],
    ],
  ]
  // Takes one from the year and keeps the rest of the text, time included: '2024-03-05 10:00'
  // becomes '2023-03-05 10:00'. The brackets matter, since || binds tighter than minus in SQLite.
  // Empty days stay empty, and null ones are skipped too, as null <> '' isn't true.
  for (const [table, day] of days)
    db.exec(`update ${table} set ${day} = (substr(${day}, 1, 4) - 1) || substr(${day}, 5) where ${day} <> ''`)
  return factory
}

/**
 * Thirty days with today among them. The upper end carries a time because days are compared as
 * text: '2024-03-05 10:00' sorts after the bare '2024-03-05' and would drop out.
 */
const month = (day: string) => ({[`${day}Gte`]: today(-29), [`${day}Lte`]: `${today()} 23:59:59`})

/**
 * By operation: the column its days filter, what is sent along, and the test's own rule for an
 * open row, against which the server's choice is measured.
 */
type Lists = Record<string, {day: string; ask: Row; isOpen: (row: Row) => boolean}>

test('a list whose days nobody has chosen leaves out only what is finished; chosen ones hold', () => {
  const {ask, books} = lastYear()
  const isRunning = ({producePlanId}: Row) => books.find('producePlan', producePlanId).flag === 1
  const isAwaited = ({receiptFlag}: Row) => receiptFlag < 2
  const lists: Lists = {
    'produce-plan-findBill': {day: 'planTime', ask: {flags: '0,1,3'}, isOpen: ({flag}) => flag < 3},
    'fabric-pur-order-list': {day: 'purTime', ask: {flag: 1}, isOpen: isAwaited},
    'accessories-pur-order-list': {day: 'purTime', ask: {flag: 1}, isOpen: isAwaited},
    'client-order-demand-list': {day: 'partnerOrderDate', ask: {}, isOpen: ({flag}) => !flag},
    'process-out-bill-list': {day: 'billTime', ask: {flag: 1}, isOpen: row => isAwaited(row) && isRunning(row)},
    'outsource-produce-bill-list': {day: 'billTime', ask: {flag: 1}, isOpen: isAwaited},
    'produce-plan-cropping-bill-list': {day: 'billTime', ask: {}, isOpen: ({croppingFlag}) => croppingFlag < 2},
    'trade-sales-order-findBill': {
      day: 'orderTime',
      ask: {flag: 1},
      // Either side keeps an order open: goods still to send, or money that doesn't come out at
      // nought, which includes a negative rest.
      isOpen: ({sendNum, totalNum, restMoney}) => sendNum < totalNum || restMoney !== 0,
    },
    'fin-client-receivable-invoice': {day: 'orderTime', ask: {flag: 1}, isOpen: ({restMoney}) => restMoney !== 0},
  }
  for (const [operation, {day, ask: sent, isOpen}] of Object.entries(lists)) {
    // Asked without days and without paging, this is the full set from which the expected rows are
    // picked.
    const all = ask(operation, {...sent, pageSize: 0}).rows as Row[]
    const open = all.filter(isOpen).map(({id}) => id)
    // Without an open row the comparisons below would hold for an empty list as well. The
    // operation stands beside the value so that a failure names the list.
    expect([open.length > 0, operation]).toEqual([true, operation])
    const proposed = ask(operation, {...sent, ...month(day), proposedDays: day, pageNo: 1, pageSize: 20})
    // Ids are compared in order, so the proposed list must also sort like the full one. It works
    // as long as the open rows fit on one page of 20.
    expect([operation, proposed.total, proposed.rows.map(({id}: Row) => id)]).toEqual([operation, open.length, open])
    // The same days without proposedDays count as chosen, and everything is a year old.
    expect([operation, ask(operation, {...sent, ...month(day)}).total]).toEqual([operation, 0])
  }
  // Of all of them together some are finished, and none that is void is open.
  const owed = (sent: Row) => ask('fin-client-receivable-invoice', {...month('orderTime'), ...sent}).sum.restMoney
  expect(owed({flag: 1})).toBe(0)
  expect(owed({flag: 1, proposedDays: 'orderTime'})).toBeGreaterThan(0)
  expect(ask('fabric-pur-order-list', {flag: -1, ...month('purTime'), proposedDays: 'purTime'}).total).toBe(0)
})

test('what is dated ahead is there, as long as nobody has chosen days', () => {
  const {ask, books} = testFactory(':memory:', seed)
  const [order] = books.where('fabricPurOrder', {flag: 1})
  // Three days ahead lies past the upper end of month(), so chosen days miss this order.
  books.db.run(sql`update fabricPurOrder set purTime = ${today(3)} where id = ${order?.id}`)
  const has = (sent: Row) =>
    ask('fabric-pur-order-list', {...month('purTime'), ...sent}).rows.some(({id}: Row) => id === order?.id)
  expect([has({}), has({proposedDays: 'purTime'})]).toEqual([false, true])
})

test('what was booked on a day to come is told of where it lies beyond the days above a list, also once it is paid', () => {
  const {ask, header, line, red, supplier} = purchasing()
  const [week, year] = [7, 365].map(today) as [string, string]
  const enter = (purTime: string) =>
    ask('fabric-pur-bill-saveBill', {jsonParam: {mainBean: {...header, purTime}, details: [line(red, 1)]}})
  enter(today())
  const payables = (billTimeLte: string) =>
    ask('fin-provider-payable-invoice', {
      traderId: supplier,
      flag: 1,
      billTimeGte: today(-29),
      billTimeLte,
      pageSize: 20,
    })
  // Nothing is booked after today yet, so there is nothing to tell.
  expect(payables(today()).thereUntil).toBeUndefined()
  // Who looks at days gone by is told of what is open since.
  expect(payables(today(-1)).thereUntil).toBe(today())
  for (const day of [week, year]) enter(day)
  // Of the two days ahead the farther one is told, not the next one.
  expect(payables(today()).thereUntil).toBe(year)
  const acctId = ask('fin-account-save', {jsonParam: {name: '现金', acctNo: '1', typeId: 0}}).id
  ask('fin-provider-pay-bill-saveFull', {
    jsonParam: {mainBean: {traderId: supplier, traderType: 2, acctId, totalMoney: 60}},
  })
  // The payment names no bills. Even after it the last day is still told, and the days up to today
  // still show one row.
  expect([payables(today(-1)).thereUntil, payables(today()).rows.length]).toEqual([year, 1])
  const {rows, thereUntil} = payables(year)
  // With the end moved to that last day the three bills are in the list and nothing lies beyond.
  expect([rows.length, thereUntil]).toEqual([3, undefined])
})

test('where days stand above a list, it says since when older business is open', () => {
  const {ask} = lastYear()
  const lists: [string, string, Row][] = [
    ['produce-plan-findPackage', 'billTime', {flag: 1}],
    ['fin-provider-payable-invoice', 'billTime', {flag: 1}],
    ['trade-sales-order-det-listWaitDeliverBySpu', 'orderTime', {}],
    ['trade-sales-order-det-listWaitDeliverByClient', 'orderTime', {}],
  ]
  for (const [operation, day, sent] of lists) {
    const {rows, openSince} = ask(operation, {...sent, ...month(day), pageNo: 1, pageSize: 20})
    // The days are ISO text, so < compares them by date. A missing openSince would make this false
    // and fail.
    expect([operation, rows, openSince < today(-29)]).toEqual([operation, [], true])
    const from = (first: string) => ask(operation, {...sent, [`${day}Gte`]: first, [`${day}Lte`]: today(), pageSize: 0})
    const widened = from(openSince)
    // openSince has to be usable as the new first day: from there on rows appear, and nothing
    // older is left to tell of.
    expect([operation, widened.rows.length > 0, widened.openSince]).toEqual([operation, true, undefined])
  }
})
