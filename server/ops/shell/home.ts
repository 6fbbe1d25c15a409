/*
 * Answers the figures of the home page: stock on hand, bills that are due, and how many styles of
 * client orders wait to be handled. Stock is summed by kind of goods and, for materials, by unit,
 * and each figure is filled only for those with the right to it. For due bills, the queries in
 * `dueBills` that the user may see are joined into one, sorted and paged by `report`, and then
 * given their total texts.
 */
import {permissionMap} from '@/core/permissionMap'
import type {Material} from '../../fixed/goods'
import {fabricName} from '../../kinds/basedata/parameter'
import {conversionSettings, unitsOf} from '../../kinds/material/units'
import {dueSales} from '../../ledger/deliveries'
import {planProgress} from '../../ledger/planProgress'
import {dueWork} from '../../ledger/processProgress'
import {dueOrders} from '../../ledger/purchases'
import {anyFunction, noRows, type Operations, type Right} from '../../request/operation'
import type {Books} from '../../store/books'
import {type Db, join, name, type Row, type Sql, sql} from '../../store/db'
import {fromInt} from '../../store/num'
import {qty, report} from '../../store/report'
import {today} from '../../time'
import {unmatchedStyles, waitingStyles} from '../produce/orderDemands'
import {orderTotals} from '../purchase/facts'
import {readers} from '../purchase/readers'
import {orderReaders} from '../sales/orders'

/** From so many days before its day a bill is pointed out. */
const daysAhead = 7

const {stock} = permissionMap.homePage

/**
 * Each such query must give name, number, day and quantity in this order: they are joined with
 * `union all`, which matches columns by position. The day `until` itself is included.
 */
type Due = (factoryId: number, until: string) => Sql

const duePlans: Due = (factoryId, until) => {
  // This is a condition, not a whole query: `planProgress` sets it behind a column of its own.
  const due = sql`in (select id from producePlan
    where factoryId = ${factoryId} and flag in (0, 1) and plannedDeliveryDate <= ${until})`
  // The largest gap decides, not the sum. With 10 and 10 ordered and 12 and 8 stocked in, the sum
  // would show nothing missing, but the second row still lacks 2, so the plan stays.
  return sql`select '生产计划' bizTypeName, billNo, plannedDeliveryDate day, totalNum from producePlan
    join (select planId, sum(ordered) totalNum, max(ordered - stockedIn) missing
      from ${planProgress(due)} group by planId) on planId = id where missing > 0`
}

/**
 * The open bills whose day is near or past, one query for each kind: what they are called, number, day, quantity. Each
 * is for those who may see its list.
 */
const dueBills: {due: Due; readers: Right[]}[] = [
  {due: duePlans, readers: [anyFunction]},
  {due: dueOrders('fabric'), readers: readers.fabric.orders},
  {due: dueOrders('accessories'), readers: readers.accessories.orders},
  {due: dueWork, readers: [anyFunction]},
  {due: dueSales, readers: orderReaders},
]

/** Qualified goods in the factory's own warehouses. */
function stockByType(db: Db, factoryId: number) {
  // Stock whose holder has no row in `inventory` drops out through the join. A type without stock
  // is missing from the map, and the caller makes it 0.
  const rows = db.all(sql`select matType, sum(num) num from stock join inventory on inventory.id = holder
    where stock.factoryId = ${factoryId} and quality = 1 group by matType`)
  return new Map(rows.map((row: Row) => [row.matType, fromInt(row.num, 4)]))
}

/** Metres and kilograms don't add up: what there is of a kind of material, by the unit in which it is kept. */
function stockByUnit(books: Books, material: Material) {
  const settings = conversionSettings(books)
  const [table, matType] = [name(material), material === 'fabric' ? 1 : 2]
  // Grouped by material, not by unit, because the unit is only known once `unitsOf` has seen the
  // whole record.
  const rows = books.db.all(sql`select ${table}.*, sum(num) inStock from stock
    join inventory on inventory.id = holder join ${table} on ${table}.id = matId
    where stock.factoryId = ${books.who.factoryId} and quality = 1 and matType = ${matType} group by ${table}.id`)
  const nums = new Map<number, number>()
  for (const {inStock, ...record} of rows as Row[]) {
    // Materials without a stock unit are gathered under 0, which is named with an empty text
    // below.
    const unit = Number(unitsOf(material, record, settings).stockUnit ?? 0)
    // Two fabrics kept in the same unit, with 120 and 30 in stock, come to 150.
    nums.set(unit, (nums.get(unit) ?? 0) + inStock)
  }
  // Units whose sum is zero are left out.
  return [...nums]
    .filter(([, num]) => num)
    .map(([unit, num]) => ({num: fromInt(num, 4), unit: unit ? books.find('dict', unit).codeName : ''}))
}

export const homeOperations = {
  'qz-fact-erp-inv-invRealTimeSum': {
    right: [stock.fabric, stock.accessories, stock.clothing],
    others: {fabricInvNum: 0, accessoriesInvNum: 0, matProductInvNum: 0},
    run(_sent, books) {
      const {db, who} = books
      const nums = stockByType(db, who.factoryId)
      // Without the right the figure is 0, just as if there were no stock; the lists by unit are
      // left out altogether.
      const num = (right: Right, matType: number) => (who.may(right) && nums.get(matType)) || 0
      return {
        ...(who.may(stock.fabric) && {fabricInvNums: stockByUnit(books, 'fabric')}),
        ...(who.may(stock.accessories) && {accessoriesInvNums: stockByUnit(books, 'accessories')}),
        fabricInvNum: num(stock.fabric, 1),
        accessoriesInvNum: num(stock.accessories, 2),
        matProductInvNum: num(stock.clothing, 3),
      }
    },
  },
  'qz-fact-erp-overdue-getOverdueList': {
    right: anyFunction,
    others: noRows,
    run(sent, books) {
      const {who} = books
      // A bill due in two days has 2, one due today 0, one three days late -3.
      const daysLeft = sql`cast(julianday(day) - julianday(${today()}) as integer)`
      // Plans and work ask for the same right as this operation, so at least one query remains;
      // with none, the brackets in `from` would be empty and the SQL invalid.
      const seen = dueBills.filter(({readers}) => readers.some(who.may))
      const {rows, total} = report(books, sent, {
        columns: {
          bizTypeName: sql`replace(bizTypeName, '面料', ${fabricName(books)})`,
          billNo: sql`billNo`,
          surplusDays: daysLeft,
          totalNum: qty`totalNum`,
        },
        from: sql`(${join(
          seen.map(({due}) => due(who.factoryId, today(daysAhead))),
          ' union all ',
        )})`,
        // What is due now can still be done something about: what was late a year ago would hide it.
        order: sql`abs(${daysLeft}), day, billNo`,
      })
      // Looked up only for the rows that `report` gave back. A bill number without an entry gets
      // an undefined `totalText`.
      const totals = orderTotals(
        rows.map(({billNo}) => billNo),
        books,
      )
      return {rows: rows.map(row => ({...row, totalText: totals.get(row.billNo)})), total}
    },
  },
  'qz-fact-erp-client-order-demand-getWaitHandleSpuCount': {
    right: permissionMap.workbench.order.shoporder,
    others: {val: 0},
    run(_sent, books) {
      // `count(*)` gives a row even when nothing waits, so `n` is then 0 and the sum still holds.
      const matched = books.db.get(sql`select count(*) n from ${waitingStyles(books.who.factoryId)}`)?.n
      return {val: matched + unmatchedStyles(books)}
    },
  },
} satisfies Operations
