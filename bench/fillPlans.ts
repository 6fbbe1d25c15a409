/*
 * Fills a database with a year of production plans, and reads one page of them in plain SQL. One
 * plan and its record are saved through `books`, its progress is posted to the ledger under two
 * ids set aside by hand, and `copier` multiplies all of it in one transaction. Flags and ledger
 * moves depend on the copy's number, which makes the newest plans differ from the older ones.
 * `barePlans` needs nothing from `fillPlans` but the database.
 */
import {type Posting, post} from '../server/ledger/post'
import type {Books} from '../server/store/books'
import {anyOf, type Db, type Row, type Sql, sql} from '../server/store/db'
import {today} from '../server/time'
import {copier, countTo} from './fill'

export const planCount = 20_000
/** More than the ids of one plan with its lines and its record. */
const stride = 64
/** So many of the newest are in the making, with what was sent out, came back and was stocked in; older ones are done. */
const running = 800

/** Plans of a year, of 40 styles in 12 cells each. The first is entered as the app would, the others are its copies. */
export function fillPlans(books: Books, fabrics: number[]) {
  const {db, who} = books
  const make = (count: number, save: (i: number) => {id: number}) => Array.from({length: count}, (_, i) => save(i).id)
  const [colors, sizes] = [
    make(3, i => books.save('dict', {mainBean: {typeId: '601', codeName: `颜色${i}`}})),
    make(4, i => books.save('dict', {mainBean: {typeId: '605', codeName: `尺码${i}`}})),
  ]
  const processes = make(4, i => books.save('process', {mainBean: {name: `工序${i}`}}))
  const details = processes.map(processId => ({processId}))
  const processesFlowId = books.save('processFlow', {mainBean: {name: '全流程'}, details}).id
  const specs = {spec1Ids: colors.join(), spec2Ids: sizes.join(), processesFlowId}
  const [part = 0] = fabrics
  // All of one cloth: what one plan may have of it depends on all others.
  const usages = colors.map(productSpec1Id => ({fabricId: part, productSpec1Id, dosage: 1.5, attrition: 0.04}))
  // The styles are built alike, so their ids are expected to be evenly spaced, which `other`
  // relies on. They also share their processes and cloth, so a plan's copied lines fit whichever
  // style the copy gets.
  const styles = make(40, i =>
    books.save('style', {
      mainBean: {code: `K${i}`, name: `款${i}`, ...specs},
      processes: details,
      fabrics: usages,
    }),
  )
  const clients = make(50, i => books.save('client', {mainBean: {name: `客户${i}`}}))
  const factory = books.save('processingFactory', {mainBean: {name: '加工厂', typeId: 1}}).id

  const mainBean = {productId: styles[0], clientId: clients[0], plannedDeliveryDate: today(30)}
  const {id} = books.save('producePlan', {mainBean})
  // 3 colours by 4 sizes are 12 cells of 50, or 600 garments.
  const cells = colors.flatMap(spec1Id => sizes.map(spec2Id => ({spec1Id, spec2Id, num: 50})))
  const record = books.save('planRecord', {mainBean: {planId: id}, details: cells}).id
  books.setFlag('producePlan', id, 1)
  // Two postings get ids by hand: 20 past the record is beyond its twelve lines and still within
  // the range that is shifted. No other record may be saved until `last_id` is raised, or it could
  // get the same ids.
  const [out, last] = [record + 20, record + stride / 2]
  // The ledger counts in ten-thousandths: 400,000 are 40 of a cell's 50 pieces.
  const move = {forBill: id, holder: factory, num: 400_000}
  // Seven moves for each cell, 84 in all. Inside, `part` is a process and hides the cloth of that
  // name. The fourth process gets no moves, so its sums in `barePlans` are null.
  const progress: Posting['progress'] = cells.flatMap(({spec1Id: spec1, spec2Id: spec2}) => [
    {...move, spec1, spec2, holder: 0, step: 'stockedIn', quality: 1},
    ...processes.slice(0, 3).flatMap(part => [
      {...move, spec1, spec2, part, step: 'sent' as const},
      {...move, spec1, spec2, part, step: 'received' as const, quality: 1 as const},
    ]),
  ])
  // Here `part` is the cloth again, given out for the plan as a whole and so without colour or
  // size.
  const issued: Posting['progress'] = [{...move, part, spec1: 0, spec2: 0, step: 'issued'}]
  post(db, {id: out, factoryId: who.factoryId, type: 4000, time: today()}, {progress: issued}, String)
  post(db, {id: out + 1, factoryId: who.factoryId, type: 6100, time: today()}, {progress}, String)

  // Unlike in `fill`, `part` isn't shifted: cloths and processes are shared by all plans.
  const copied = (column: string) =>
    `iif(t.${column} between ${id} and ${last}, t.${column} + i * ${stride}, t.${column})`
  // `%` and `*` rank the same and go from left to right: of 40 styles copy 41 gets the second, as
  // 41 % 40 is 1.
  const other = (column: string, ids: number[]) =>
    `iif(t.${column} = ${ids[0]}, ${ids[0]} + i % ${ids.length} * ${(ids[1] ?? 0) - (ids[0] ?? 0)}, t.${column})`
  // At 26 minutes apart, 20,000 copies reach back some 361 days.
  const moment = `datetime('now', '+8 hours', '-' || ((${planCount} - i) * 26) || ' minutes')`
  const copy = copier(db, {
    ...Object.fromEntries(['id', 'billId', 'planId', 'forBill'].map(it => [it, copied(it)])),
    ...Object.fromEntries(['billTime', 'createdDate', 'updatedDate', 'time', 'at'].map(it => [it, moment])),
    productId: other('productId', styles),
    clientId: other('clientId', clients),
    billNo: `t.billNo || '-' || i`,
  })
  // True from copy 19,201 on.
  const isRunning = `i > ${planCount - running}`
  db.transaction(() => {
    db.exec(countTo(planCount))
    copy('producePlan', `id = ${id}`, {flag: `iif(${isRunning}, 1, 3)`})
    copy('producePlan_processes', `billId = ${id}`)
    copy('producePlan_fabrics', `billId = ${id}`)
    copy('planRecord', `id = ${record}`)
    copy('planRecord_details', `billId = ${record}`)
    copy('bill', `id = ${id}`)
    // `and` binds tighter than `or`: the record's moves are copied for every plan, those of the
    // two postings just for the running ones.
    copy('progress_move', `t.billId = ${record} or t.billId in (${out}, ${out + 1}) and ${isRunning}`)
    db.exec(`update last_id set id = ${last + (planCount + 1) * stride}; drop table counter`)
  })
  // The newest is copy 20,000, which is among the running.
  return {plan: id, newest: id + planCount * stride, clients}
}

/** The same page in bare SQLite: plans with their names and sums, their processes with theirs, and how many there are. */
export function barePlans(db: Db, factoryId: number, {planTimeGte: from = '', planTimeLte: to = ''}: Row) {
  // Page and count share this condition, so that they agree. Times are compared as text: an upper
  // bound that is a mere date leaves out what has a time on that day.
  const where = sql`plan.factoryId = ${factoryId} and plan.flag in (0, 1)
    and plan.billTime >= ${from} and plan.billTime <= ${to}`
  const isTaken = sql`exists (select 1 from progress where forBill = plan.id and step = 'issued' and num > 0)`
  // The table comes as a piece of SQL, because a table's name can't be bound as a value.
  const isBought = (table: Sql) => sql`exists (select 1 from ${table} where producePlanId = plan.id and flag > 0)`
  // The id decides between plans of the same time, which keeps the page's order fixed.
  const rows = db.all(sql`select plan.*, style.code, style.name, style.imgIds,
      (select name from client where id = clientId) clientName, (select name from staff where id = plan.createdBy) makerName,
      (select name from processFlow where id = plan.processesFlowId) flowName,
      (select sum(num) from progress where forBill = plan.id and step = 'ordered') ordered,
      (select sum(num) from progress where forBill = plan.id and step = 'stockedIn') stockedIn,
      ${isTaken} isTaken, ${isBought(sql`fabricPurOrder`)} hasFabric, ${isBought(sql`accessoriesPurOrder`)} hasAccessories
    from producePlan plan join style on style.id = productId
    where ${where} order by plan.billTime desc, plan.id desc limit 20`)
  // Fits only into a query that calls the plan's process `line`. It adds up all colours, sizes and
  // holders.
  const sum = (step: string) =>
    sql`(select sum(num) from progress where forBill = line.billId and step = ${step} and part = line.processId)`
  // One query for all plans of the page; `billId` tells which plan a row belongs to.
  const rings =
    db.all(sql`select line.billId, process.id, process.name, ${sum('sent')} sent, ${sum('received')} received
    from producePlan_processes line join process on process.id = line.processId
    where line.billId ${anyOf(rows.map(row => row.id))} order by line.id`)
  return {rows, rings, total: db.get(sql`select count(*) n from producePlan plan where ${where}`)}
}
