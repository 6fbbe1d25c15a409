/*
 * Fills a database with a year of purchases and holds the two helpers that the other fillers
 * share. One order, one purchase-in and one payment go through `books.save`; `countTo` then makes
 * a table of numbers, and `copier` joins it with those first rows in one insert per table. Copy i
 * has the ids of the first plus i times 64, so links between records hold by arithmetic. The
 * counter must exist before anything is copied, and `last_id` is raised once the copies are in.
 */
import type {Books} from '../server/store/books'
import {type Db, sql} from '../server/store/db'

export const billCount = 100_000

/** Makes copies of rows, one for each `i` of the table `counter`; `changes` says how the i-th differs, by column. */
export const copier =
  (db: Db, changes: Record<string, string>) =>
  (table: string, which: string, more: Record<string, string> = {}) => {
    // Ledger rows are inserted without an id, which leaves their numbering to the database.
    const isLedger = table.endsWith('_move')
    const columns = db
      .all(sql`select name from pragma_table_info(${table})`)
      .map(column => column.name as string)
      .filter(column => !(isLedger && column === 'id'))
    // What is given for this one table wins over what holds for all tables; a column named in
    // neither is copied as it is.
    const values = columns.map(column => more[column] ?? changes[column] ?? `t.${column}`)
    db.exec(
      `insert into "${table}"(${columns.join()}) select ${values.join()} from counter, "${table}" t where ${which}`,
    )
  }

/**
 * For a count of 3 it yields 1, 2, 3. The table's name is fixed, so one counter must be dropped
 * before the next is made on the same connection.
 */
export const countTo = (count: number) => `create temp table counter(i integer primary key);
  with recursive c(i) as (select 1 union all select i + 1 from c where i < ${count}) insert into counter select i from c`
/** More than the ids of one order, its purchase-in and its payment. */
const stride = 64

/**
 * A factory after a busy year: orders, purchase-ins of ten lines and payments, with all that they have booked. The first
 * of each is entered as the app would; the others are its copies, five minutes apart, since entering them one by one
 * would take an hour.
 */
export function fill(books: Books) {
  const {db} = books
  const make = (count: number, save: (i: number) => {id: number}) => Array.from({length: count}, (_, i) => save(i).id)
  const account = books.save('finAccount', {mainBean: {typeId: 3, name: '基本户', acctNo: '6222'}}).id
  const colors = make(10, i => books.save('dict', {mainBean: {typeId: '13002', codeName: `色号${i}`}}))
  const providers = make(50, i => books.save('provider', {mainBean: {name: `供应商${i}`, typeId: 1}}))
  const warehouses = make(5, i => books.save('inventory', {mainBean: {name: `面料仓${i}`, typeId: 1}}))
  const details = colors.map(colorId => ({colorId}))
  const fabrics = make(200, i =>
    books.save('fabric', {mainBean: {code: `F${i}`, name: `面料${i}`, typeId: 1, price: 20}, details}),
  )

  const lines = colors.map(colorId => ({fabricId: fabrics[0], colorId, num: '12.5', price: '18.4'}))
  const header = {providerId: providers[0], invId: warehouses[0], remark: '加急'}
  const order = books.save('fabricPurOrder', {mainBean: header, details: lines})
  const received = {...header, relBillId: order.id, relBillVer: order.ver}
  const bill = books.save('fabricPurBill', {mainBean: received, details: lines})
  const {totalSum, ver} = books.find('fabricPurBill', bill.id)
  const payment = {relBillId: bill.id, relBillVer: ver, payMoney: totalSum / 100}
  const mainBean = {traderId: providers[0], acctId: account}
  // Half a stride leaves room for the payment's line. The sum must stay below the order's id plus
  // 64, where the copies begin, since `id <= last` has to leave them out. Older records in these
  // tables would be chosen too, but keep their ids and collide.
  const last = books.save('providerPayBill', {mainBean, details: [payment]}).id + stride / 2

  /** The i-th copy points at the i-th copies, and at another record of those that were chosen from. */
  const copied = (column: string) =>
    `iif(t.${column} between ${order.id} and ${last}, t.${column} + i * ${stride}, t.${column})`
  // Expects evenly spaced ids. The whole-number division i / 1000 moves the choice on after every
  // thousand copies: without it the copies with an order, i = 5, 10, 15, would all fall on the
  // first warehouse, as 7 * 5 % 5 is 0.
  const other = (column: string, [first = 0, second = 0, ...more]: number[]) =>
    `iif(t.${column} = ${first}, ${first} + ${second - first} * ((i * 7 + i / 1000) % ${more.length + 2}), t.${column})`
  // In UTC+8. The last copy is of now, the first 99,999 * 5 minutes earlier, some 347 days.
  const moment = `datetime('now', '+8 hours', '-' || ((${billCount} - i) * 5) || ' minutes')`
  const changes: Record<string, string> = {
    ...Object.fromEntries(['id', 'billId', 'relBillId', 'relBillDetId', 'forBill', 'part'].map(it => [it, copied(it)])),
    ...Object.fromEntries(['billTime', 'createdDate', 'updatedDate', 'time', 'at'].map(it => [it, moment])),
    ...Object.fromEntries(['providerId', 'traderId', 'owner'].map(it => [it, other(it, providers)])),
    ...Object.fromEntries(['fabricId', 'matId'].map(it => [it, other(it, fabrics)])),
    ...Object.fromEntries(['invId', 'holder'].map(it => [it, other(it, warehouses)])),
    purTime: `date(${moment})`,
    deliveryDate: `date(${moment})`,
    billNo: `t.billNo || '-' || i`,
  }
  const copy = copier(db, changes)

  // 20,000 copies have an order and 90,000 a payment. As 25 is a multiple of 5, the 4,000 open
  // ones are among those with an order; their lines ask for twice what came in.
  const [ordered, paid, isOpen] = ['i % 5 = 0', 'i % 10 > 0', 'i % 25 = 0']
  const of = (table: string, column: string) => `${column} in (select id from ${table} where id <= ${last})`
  db.transaction(() => {
    db.exec(countTo(billCount))
    copy('fabricPurOrder', `id <= ${last} and ${ordered}`, {receiptFlag: `iif(${isOpen}, 1, 2)`})
    copy('fabricPurOrder_details', `billId <= ${last} and ${ordered}`, {num: `iif(${isOpen}, 2, 1) * num`})
    // Where no order was copied there is nothing to point at, so the link is emptied.
    copy('fabricPurBill', `id <= ${last}`, {relBillId: `iif(${ordered}, ${changes.relBillId}, null)`})
    copy('fabricPurBill_details', `billId <= ${last}`, {relBillDetId: `iif(${ordered}, ${changes.relBillDetId}, null)`})
    copy('providerPayBill', `id <= ${last} and ${paid}`)
    copy('providerPayBill_details', `billId <= ${last} and ${paid}`)
    // `ID` in capitals holds the column's place, so that replacing it spares the `id` inside the
    // subqueries. `and` binds tighter than `or`: each condition limits just its own kind of bill.
    const isMade = `(${of('fabricPurBill', 'ID')} or ${of('fabricPurOrder', 'ID')} and ${ordered} or ${of('providerPayBill', 'ID')} and ${paid})`
    copy('bill', isMade.replaceAll('ID', 't.id'))
    copy('stock_move', of('fabricPurBill', 't.billId'))
    copy('progress_move', `${of('fabricPurBill', 't.billId')} and ${ordered}`)
    copy('money_move', `(${of('fabricPurBill', 't.billId')} or ${of('providerPayBill', 't.billId')} and ${paid})`)
    // Copy 10 has no payment, so nothing of it is paid and the whole sum is left.
    copy('invoice', 'true', {paid: `iif(${paid}, paid, 0)`, rest: `iif(${paid}, 0, traded)`})
    // Ids given out later must begin above those of the last copy.
    db.exec(`update last_id set id = ${last + (billCount + 1) * stride}; drop table counter`)
  })
  return {providers, fabrics, warehouses, colors}
}
