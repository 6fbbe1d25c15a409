/*
 * Reports a factory's piece-work wages for one month: a sum per worker, and for a single worker
 * the work by day or by style, process and price. Every operation turns the year and month of the
 * request into a range of days, lets `wages` supply the paid work in it and leaves grouping and
 * totals to `report`. The sum per worker also queries `wageLine` for work that had no price and
 * adds it as text to the totals.
 */
import {permissionMap} from '@/core/permissionMap'
import {wages} from '../../ledger/wages'
import type {Operations} from '../../request/operation'
import type {Books} from '../../store/books'
import {sql} from '../../store/db'
import {someOf} from '../../store/names'
import {fromInt} from '../../store/num'
import {Refusal} from '../../store/refusal'
import {cents, exact, idOf, qty, report} from '../../store/report'
import type {Sent} from '../../store/sent'

const {workerSalary} = permissionMap.workbench.fin

type Month = {start: string; end: string}

/**
 * The range is compared as text, so day 31 serves as the end of every month: 2024-02 gives
 * `2024-02-01` to `2024-02-31 23:59:59`, and no day of February sorts after that. This needs years
 * of four digits and months of two: without the padding `2024-3` would sort after `2024-12`.
 */
function monthOf(sent: Sent): Month {
  const [year, month] = [sent.int('year'), sent.int('month')]
  if (year < 2000 || year > 2999 || month < 1 || month > 12) throw new Refusal('请选择月份')
  const start = `${year}-${String(month).padStart(2, '0')}`
  return {start: `${start}-01`, end: `${start}-31 23:59:59`}
}

/** All paid work of the month that is asked for. */
function ofMonth(sent: Sent, {who}: Books) {
  const {start, end} = monthOf(sent)
  return wages(who.factoryId, start, end)
}

/**
 * Styles that were worked on without any price, and processes whose own begins later, with the pieces of that work: nothing
 * else says why a worker gets less than he expects. Of a style with prices the other processes are not piece-work.
 */
function unpricedWork({db, who}: Books, {start, end}: Month) {
  // The first day with a price above 0 in the style's valid prices, or null without one. A price
  // without a start date counts as '', which sorts before every day. `productId` comes from the
  // query around it, and `which` can narrow it to one process.
  const pricedFrom = (which = sql``) => sql`(select min(ifnull(startDate, ''))
    from piecePrice prices join piecePrice_details line on line.billId = prices.id
    where prices.factoryId = ${who.factoryId} and matProductId = productId and prices.flag = 1 and price > 0 ${which})`
  // Pieces are summed per style, process and day first, so entries that cancel out vanish. Say
  // process A is priced from 1 March and B from 10 March: work on B on 5 March is listed with its
  // process, work on 20 February under the style alone. A process C without a price gives null for
  // `isLater` and is left out once the style has prices.
  const work = db.all(sql`
    with done as (
      select productId, processId, substr(at, 1, 10) day, sum(num) num from wageLine
      where factoryId = ${who.factoryId} and at between ${start} and ${end} and flag > 0 and price = 0
      group by productId, processId, day having sum(num) > 0),
    unpriced as (
      select *, ifnull(${pricedFrom()} <= day, 0) isPriced, ${pricedFrom(sql`and line.processId = done.processId`)} > day isLater
      from done)
    select style.label || iif(isPriced, ' ' || process.name, '') name, sum(num) num
    from unpriced join style on style.id = productId join process on process.id = processId
    where isLater or not isPriced group by productId, iif(isPriced, processId, 0) order by name`)
  return someOf(work.map(({name, num}) => `${name}（${fromInt(num, 4)}件）`))
}

/**
 * Unlike the salary per worker, these totals are not rounded: there a sum of 12345 becomes 123
 * cents and 12350 becomes 124.
 */
const nums = {num: qty`sum(num)`, total: exact`sum(total)`}

export const wageOperations = {
  'qz-fact-erp-fin-staffSalary-staffSalary': {
    right: workerSalary,
    run(sent, books) {
      const answer = report(books, sent, {
        columns: {
          staffId: idOf('staff')`workerId`,
          totalNum: qty`sum(num)`,
          // Each is paid whole cents, and the month comes to what all are paid.
          salary: cents`(sum(total) + 50) / 100`,
        },
        from: ofMonth(sent, books),
        group: sql`workerId`,
        order: sql`sum(total) desc, workerId`,
        sum: ['totalNum', 'salary'],
      })
      // Goes beside the totals, as it belongs to no single worker; an empty text leaves the key
      // out.
      const unpriced = unpricedWork(books, monthOf(sent))
      return {...answer, sum: {...answer.sum, ...(unpriced && {unpriced})}}
    },
  },
  'qz-fact-erp-fin-staffSalary-staffSalaryDetailByDay': {
    right: workerSalary.detail,
    run: (sent, books) =>
      report(books, sent, {
        columns: {date: sql`substr(at, 1, 10)`, ...nums},
        from: ofMonth(sent, books),
        where: [sql`workerId = ${sent.id('staffId')}`],
        group: sql`substr(at, 1, 10)`,
        order: sql`substr(at, 1, 10)`,
        sum: ['num', 'total'],
      }),
  },
  'qz-fact-erp-fin-staffSalary-staffSalaryDetailByProduct': {
    right: workerSalary.detail,
    // Grouping by price as well gives a process whose price changed within the month one row for
    // each price.
    run: (sent, books) =>
      report(books, sent, {
        columns: {
          matProductCode: sql`style.label`,
          processName: sql`process.name`,
          price: qty`work.price`,
          ...nums,
        },
        from: sql`${ofMonth(sent, books)} work join style on style.id = productId join process on process.id = processId`,
        where: [sql`workerId = ${sent.id('staffId')}`],
        group: sql`productId, processId, work.price`,
        order: sql`style.label, process.id, work.price`,
        sum: ['num', 'total'],
      }),
  },
} satisfies Operations
