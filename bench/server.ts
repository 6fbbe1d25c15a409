/*
 * Measures how much processor time the server's answers take, on a freshly filled database in a
 * temporary folder. The fills run first, because the queries sent later are built from the ids
 * they return. Most questions go straight to the API function on this thread, without HTTP, so
 * that the thread's own processor time is their cost; only the crowd of phones comes over the
 * network. Each result goes to judge, which prints it beside its line and may end the run red. The
 * measurements share one database and some of them write to it, so their order matters.
 */
import {fork} from 'node:child_process'
import {once} from 'node:events'
import {mkdtempSync, rmSync} from 'node:fs'
import {tmpdir} from 'node:os'
import {startServer} from '../server/main'
import {operations} from '../server/ops'
import {serverOf, startSession} from '../server/people/sessions'
import {createApi} from '../server/request/api'
import {Books} from '../server/store/books'
import {type Row, sql} from '../server/store/db'
import {today} from '../server/time'
import {billCount, fill} from './fill'
import {barePlans, fillPlans, planCount} from './fillPlans'
import {fillSales, saleCount} from './fillSales'
import {bundleCount, fillWork, workCount} from './fillWork'
import {fillWorkshop} from './fillWorkshop'
import {judge} from './judge'

/** In milliseconds: what a screen opens with, and what adds up a year. */
const [aScreen, aYear] = [50, 300]

/**
 * A folder of its own for each run, so the fills start from a new database; the last line removes
 * it.
 */
const data = mkdtempSync(`${tmpdir()}/bench-`)
const {url, house, close} = await startServer({data})
const {db} = house
/**
 * Has no condition, so it must run before the fills: it takes the first member of staff that the
 * new server knows. The session, the books and the bare queries all use this person's factory.
 */
const owner = db.get(sql`select id, factoryId from staff`) as {id: number; factoryId: number}
const sessionId = startSession(db, owner)
/**
 * Answers in this process and without a promise: when it returns, the work is done, and taken()
 * before and after encloses all of it.
 */
const answer = createApi(house, operations)
const books = new Books(house, serverOf(owner.factoryId, owner.id))
const {providers, fabrics, warehouses, colors} = fill(books)
/**
 * The order of the fills is fixed by what they hand on: plans need the fabrics of the first fill,
 * and the work below needs a plan.
 */
const {plan, newest} = fillPlans(books, fabrics)
const {style, client, store} = fillSales(books)
const {bundle, processId, worker} = fillWork(books, plan)

/** What the processor took of this thread until now, in milliseconds: whoever else wants it doesn't count. */
function taken() {
  // Node counts in microseconds: 3,000 of user and 500 of system time become 3.5 milliseconds.
  // Only differences between two calls mean anything.
  const {user, system} = process.threadCpuUsage()
  return (user + system) / 1000
}

/**
 * What each run takes, in milliseconds; the candidates take turns, so that both meet the same weather. A turn has several
 * runs: the system's count of a thread's time is too coarse for one.
 */
function costs(turns: number, ...works: (() => void)[]): number[] {
  // Together with the turns this gives the number of calls: 2 turns are 20 runs of each work, 30
  // turns are 300.
  const runs = 10
  const times = works.map(() => 0)
  for (let turn = 0; turn < turns; turn++)
    works.forEach((work, i) => {
      // The clock is read around the ten runs and not around each, so a work must bear being
      // repeated at once. One that can be done only once has to be timed without this function, as
      // the bundles are.
      const start = taken()
      for (let run = 0; run < runs; run++) work()
      times[i] = (times[i] ?? 0) + taken() - start
    })
  // The mean of one run, in the order in which the works were given: 600 ms over 30 turns of 10
  // runs are 2 ms.
  return times.map(time => time / turns / runs)
}

const [trader, fabric] = [providers[3], fabrics[35]]
/**
 * The bill of this fabric's newest movement, so that the question for one bill in its flow has
 * something to find. Without any movement it is undefined, and JSON would leave it out.
 */
const bought = db.get(sql`select billId from stock_move where matId = ${fabric} order by time desc`)?.billId
const page = {pageNo: 1, pageSize: 20, wrapper: true}
/**
 * Thirty days, today included. The key becomes a pair of bounds: purTime gives purTimeGte and
 * purTimeLte. The upper one carries a time of day, so that what was booked today falls within it.
 */
const month = (key: string) => ({[`${key}Gte`]: today(-29), [`${key}Lte`]: `${today()} 23:59:59`})
/** Nobody has chosen them: whatever is open is there, too. */
const proposed = (key: string) => ({...month(key), proposedDays: key})
/**
 * The same pair of bounds for 365 days, today included.
 */
const year = (key: string) => ({[`${key}Gte`]: today(-364), [`${key}Lte`]: `${today()} 23:59:59`})

/** As their screen asks for them. */
const purchases = {...page, flag: 1, ...proposed('purTime')}
/**
 * The dashboard's questions take six rows a page instead of twenty.
 */
const few = {...page, pageSize: 6}
const plans = {...page, flags: '0,1', extendPartBit: 16, ...proposed('planTime')}

const stock = {pageNo: 1, pageSize: 10, numType: '0'}
const waiting = {...page, ...month('orderTime')}
const open = {...waiting, clientId: client, productId: style, invId: store}

/** Of the last whole month. */
const [paidYear, paidMonth] = today(-31).split('-').map(Number)
/**
 * Both are numbers by now: a month written 03 is sent as 3.
 */
const wages = {...page, year: paidYear, month: paidMonth}

/** What screens ask for as they open, are searched, or look back on a year. */
const screens: [title: string, operation: string, sent: Row, limit?: number][] = [
  ['purchase-ins', 'fabric-pur-bill-list', purchases],
  [
    'purchase-ins of a supplier',
    'fabric-pur-bill-list',
    {...page, flag: 1, ...month('purTime'), searchToken: '供应商7'},
  ],
  ['purchase-ins, line by line', 'fabric-pur-bill-detail-list', {...page, flag: 1, ...month('purTime')}],
  ['purchase-ins of an order', 'fabric-pur-bill-list', {relBillId: 1, pageSize: 0, wrapper: true}],
  ['open purchase orders', 'fabric-pur-order-list', {...page, flag: 1, receiptFlags: '0,1', ...proposed('purTime')}],
  ['last prices', 'fabric-pur-order-getBatchLastPrice', {fabricIds: fabric, providerId: trader}],
  ['fabrics', 'mat-fabric-list', {...page, flag: 1}],
  ['a fabric’s stock', 'inv-fabricInvSkuRealTime', {matIds: fabric, pageSize: 0}],
  ['payables by trader', 'fin-trader-acct-list', {...page, traderType: 2}],
  ['a trader’s account', 'fin-trader-acct-list', {traderType: 2, traderId: trader, wrapper: true}],
  [
    'his payables',
    'fin-provider-payable-invoice',
    {...page, traderId: trader, traderType: 2, flag: 1, ...month('billTime')},
  ],
  ['his payments', 'fin-provider-pay-bill-list', {...page, traderId: trader, traderType: 2, ...month('billTime')}],
  ['receivables', 'fin-client-receivable-invoice', {...page, flag: 1, payFlags: '0,1', ...proposed('orderTime')}],
  ['payments', 'fin-provider-pay-bill-list', {...page, flag: 1, ...month('billTime')}],
  ['accounts', 'fin-account-list', page],
  ['account flow', 'fin-account-flow-list', {...page, ...month('billTime')}],
  ['home: stock', 'inv-invRealTimeSum', {}],
  ['home: what is due', 'overdue-getOverdueList', {pageSize: 1, wrapper: true}],
  ['plans', 'produce-plan-findBill', plans],
  ['plans not yet bought for', 'produce-plan-findBill', {...plans, fabricPurFlag: '0', accessoriesTakenFlag: '0'}],
  ['plans of a client', 'produce-plan-findBill', {...plans, searchToken: '客户7'}],
  ['a plan and its fabric', 'produce-plan-getFull', {id: plan, partBit: 7, wrapper: true}],
  ['what the newest of 800 plans may have of their cloth', 'produce-plan-getFull', {id: newest, partBit: 4}],
  ['a style by its code, of 50,000 variants', 'inv-real-time-listSkuByMatProduct', {...stock, searchToken: 'V1234'}],
  ['styles in stock', 'inv-real-time-listByMatProduct', {...stock, pageSize: 20}],
  ['a style’s flow', 'inv-listForMatProductSpu', {...page, matId: style, ...month('billTime')}],
  ['a bill in a fabric’s flow', 'inv-fabricInvSkuInoutFlow', {matId: fabric, billId: bought}],
  ['a fabric’s flow', 'inv-listForFabricSpu', {...page, matId: fabric, ...month('billTime')}],
  ['sales orders', 'trade-sales-order-findBill', {...page, flag: 1, ...proposed('orderTime')}],
  ['what is to be delivered, by style', 'trade-sales-order-det-listWaitDeliverBySpu', waiting],
  ['the same by client', 'trade-sales-order-det-listWaitDeliverByClient', waiting],
  ['a client’s open lines', 'trade-sales-order-det-waitDeliverDetailByClientAndSpu', open],
  ['outsourcing bills', 'process-out-bill-list', {...page, flag: 1, receiptFlags: '0,1', ...proposed('billTime')}],
  ['what came back', 'process-receive-bill-list', {...page, flag: 1, searchToken: '加工厂7', ...month('billTime')}],
  [
    'what to send out',
    'process-receive-bill-detail-getShouldOutNumForProcess',
    {producePlanId: plan, processId, wrapper: true},
  ],
  ['cut sheets', 'produce-plan-cropping-bill-list', {...page, croppingFlags: '0,1', ...proposed('billTime')}],
  ['bundles', 'produce-plan-findPackage', {...page, flag: 1, orderBy: '', ...month('billTime')}],
  ['bundles of a worker', 'produce-plan-findPackage', {...page, flag: 1, searchToken: '工人7', ...month('billTime')}],
  ['a bundle’s track', 'produce-cropping-record-log', {packageId: bundle, wrapper: true}],
  ['wages', 'fin-staffSalary-staffSalary', wages],
  ['a worker’s wages by style', 'fin-staffSalary-staffSalaryDetailByProduct', {...wages, staffId: worker}],
  ['a year of purchase-ins', 'fabric-pur-bill-list', {...page, ...year('purTime')}, aYear],
  [
    'a year of a trader',
    'fin-provider-payable-invoice',
    {...page, traderId: trader, flag: 1, ...year('billTime')},
    aYear,
  ],
  ['a year of account flow', 'fin-account-flow-list', {...page, ...year('billTime')}, aYear],
  [
    'dashboard: a year of processes',
    'process-out-bill-processOutReceiveDiffByProcess',
    {...few, ...year('billTime')},
    aYear,
  ],
  [
    'dashboard: a year of factories',
    'process-out-bill-processOutReceiveDiffByVuzavad',
    {...few, ...year('billTime')},
    aYear,
  ],
  ['dashboard: a year of styles', 'produce-plan-summaryByProduct', {...few, flag: 1, ...year('planTime')}, aYear],
  ['a year of styles, ranked', '/qz-fact-report-produce-productProduceRanking', {...few, ...year('billTime')}, aYear],
  ['a year’s overview', '/qz-fact-report-produce-produceOverview', {...few, ...year('billTime')}, aYear],
  [
    'a year of fabric at factories',
    'trade-report-vuzavadTakenRefundForFabricSummary',
    {...page, ...year('billTime')},
    aYear,
  ],
  ['a year’s statement', 'fin-report-trader-statement-pdf-get', {traderId: trader, ...year('billTime')}, aYear],
]

/**
 * A screen without a limit of its own is held to 50 ms. The title is only for the output; the
 * operation and what is sent make the request.
 */
function measureScreen([title, operation, sent, limit = aScreen]: (typeof screens)[number]) {
  // Most operations are written without their common prefix. A leading slash marks a full key: it
  // is cut off and nothing is put before the rest.
  const ask = () =>
    answer({apiKey: operation.startsWith('/') ? operation.slice(1) : `qz-fact-erp-${operation}`, sessionId, ...sent})
  // Asked once before the clock runs. A refusal would be answered quickly and pass for a fast
  // screen, so any code but 0 stops the whole benchmark; this call also keeps first-time work out
  // of the measurement.
  const {code, msg} = ask()
  if (code) throw new Error(`${title}: ${msg}`)
  // Turning the answer into JSON is counted, as a phone would have to be sent it. A year's
  // question gets 10 runs, any other 20.
  const [time = 0] = costs(limit === aYear ? 1 : 2, () => JSON.stringify(ask()))
  judge(title, time, limit)
}

/** After all others, which have to do with plans of one cloth each. */
function measureWorkshop() {
  const {workshop, cloths} = fillWorkshop(books, fabrics, colors)
  // Two of the cloths, joined by a comma as one text, are asked for; the plans of all the others
  // are there to be passed over.
  const sent = {proFactId: workshop, matIds: cloths.slice(0, 2).join()}
  const title = 'what a workshop with 300 plans of 50 cloths has of two'
  measureScreen([title, 'inv-pro-fact-invSkuRealTime-getFabricInvNum', sent])
}

/** A day's bundles go to one worker and back: nobody else is answered meanwhile. */
function measureBundles() {
  // The first colour and size ordered in the plan, under the names that a cutting record's line
  // expects.
  const [cell] = db.all(
    sql`select spec1 spec1Id, spec2 spec2Id from progress where forBill = ${plan} and step = 'ordered'`,
  )
  // One line stands for all thousand bundles. The cast below switches off type checking for the
  // whole record, so a renamed field would only show when this runs.
  const preDetails = [{...cell, num: 1, packageCount: 1000}]
  const {id: recordId} = books.save('cuttingRecord', {mainBean: {relBillId: plan}, preDetails} as never)
  // Only the bundles of the record just saved, not those that the fill made.
  const packageIds = books.where('bundle', {recordId}).map(({id}) => id)
  const work = {packageIds, workerId: worker, processId, anyway: true}
  // The order matters: the second operation hands in the very bundles that the first has handed
  // out.
  for (const [title, operation, jsonParam] of [
    ['1,000 bundles handed out', 'takenAwayPackage', work],
    ['1,000 bundles handed in', 'returnPackage', packageIds.map(packageId => ({packageId, qualityNum: 1}))],
  ] as const) {
    // Timed once and without costs(), because each operation changes the bundles and could not be
    // repeated on the same ones. The 300 ms of a year's question serve as its line.
    const start = taken()
    const {code, msg} = answer({apiKey: `qz-fact-erp-produce-plan-${operation}`, sessionId, jsonParam})
    if (code) throw new Error(`${title}: ${msg}`)
    judge(title, taken() - start, aYear)
  }
}

/**
 * Compares the list's whole way through the API with the plain SQL for the same kind of page. Both
 * sides produce JSON, so the ratio shows what the server adds to the database.
 */
function compareLists() {
  const query = {apiKey: 'qz-fact-erp-fabric-pur-bill-list', sessionId, ...page}
  const bare = () => {
    // Does the least such a page needs: 20 bills, newest first, with three names each, and below
    // it the count of all.
    const rows = db.all(sql`select bill.*, (select name from provider where id = providerId) providerName,
      (select name from inventory where id = invId) invName, (select name from staff where id = bill.createdBy) createdName
      from fabricPurBill bill where factoryId = ${owner.factoryId} order by billTime desc, id desc limit 20`)
    const total = db.get(sql`select count(*) n from fabricPurBill where factoryId = ${owner.factoryId}`)
    return JSON.stringify({rows, total})
  }
  // The defaults satisfy the type checker; costs() returns one number for each work.
  const [ours = 0, sqlite = 1] = costs(30, () => JSON.stringify(answer(query)), bare)
  // A ratio and no time, so it depends less on the machine: 3 ms against 2 ms is 1.5, which is
  // over the line of 1.2 but fails the run only beyond 2.4.
  judge('20 bills, against bare SQLite', ours / sqlite, 1.2, 'times')
}

/** With all that their cards show: quantities, marks and the rings of their processes. */
function comparePlans() {
  const query = {apiKey: 'qz-fact-erp-produce-plan-findBill', sessionId, ...plans}
  // Gets the same filter as the API's question, so that both look for the same plans.
  const bare = () => JSON.stringify(barePlans(db, owner.factoryId, plans))
  const [ours = 0, sqlite = 1] = costs(30, () => JSON.stringify(answer(query)), bare)
  judge('20 plans with their rings, against bare SQLite', ours / sqlite, 2, 'times')
}

/** Fifty lines of a purchase, as the app sends them. */
const purchase = (i: number) => ({
  mainBean: {providerId: providers[i % 50], invId: warehouses[0], remark: '加急', hashKey: `bench${i}`},
  details: fabrics
    .slice(0, 50)
    .map(fabricId => ({fabricId, colorId: colors[i % 10], originalNum: '12.5', num: '12.5', price: '18.4'})),
})

function measureSaves() {
  // Counted up by each save, so that each purchase has a hashKey of its own: bench1, bench2 and so
  // on.
  let i = 1
  const save = () => answer({apiKey: 'qz-fact-erp-fabric-pur-bill-saveBill', sessionId, jsonParam: purchase(i++)}).code
  // Tried once before timing, since a refusal would look like a very fast save.
  if (save() !== 0) throw new Error('a purchase was refused')
  // Whoever looks at the list after a save has it counted anew.
  const look = () => answer({apiKey: 'qz-fact-erp-fabric-pur-bill-list', sessionId, ...purchases})
  const lookAtPlans = () => answer({apiKey: 'qz-fact-erp-produce-plan-findBill', sessionId, ...plans})
  // What is bought changes what each running plan may have.
  const both = () => [save(), lookAtPlans()]
  // A save and the look at the plans form one work, so that each look finds something changed.
  // Taking off the mean of a save leaves the look: 12 ms less 4 ms are 8 ms.
  const [saved = 0, seen = 0, savedAndSeen = 0] = costs(20, save, look, both)
  judge('a save of 50 lines with all it books', saved, 10)
  judge('20 bills, after a save', seen, 5)
  judge('20 plans, after a save', savedAndSeen - saved, aScreen)
}

/** The phones are a process of their own: they take nothing of the server's but a processor. */
async function measureCrowd() {
  // Forking opens a channel for messages between the two processes; each message sent to it starts
  // one day of requests.
  const phones = fork(new URL('phones.ts', import.meta.url))
  // Twenty patterns that the phones use in turn. They replace the hashKey by one made of day,
  // phone and request, so no two requests save the same bill.
  const saves = Array.from({length: 20}, (_, i) => purchase(1e6 + i))
  async function crowd(day: number) {
    phones.send({url, sessionId, saves, purchases, day})
    const start = taken()
    // The reply doesn't say which day it belongs to, so days must run one after another. Waiting
    // starts in the same tick as the sending, so the reply can't be missed.
    const [{answered, errors, seconds, slowest}] = await once(phones, 'message')
    if (errors) throw new Error(`${errors} of ${answered} requests of 50 phones failed`)
    // The second figure is per second of this thread's time: 2,000 answers for 1,600 ms are 1,250
    // a second, however long the day took by the clock.
    return {byClock: answered / seconds, byProcessor: (answered / (taken() - start)) * 1000, slowest}
  }
  // The thread for readers starts with the first of them.
  for (const day of [1, 2]) await crowd(day)
  // Days 1 and 2 were only to warm up. Each has its own number because that goes into the
  // hashKeys; a repeated number would send known bills again.
  const days = [await crowd(3), await crowd(4), await crowd(5)]
  // The open channel would keep the other process alive.
  phones.disconnect()
  // The quickest day by the clock; its slowest answer and its processor figure are reported with
  // it, even if another day did better in those.
  const best = days.reduce((a, b) => (a.byClock > b.byClock ? a : b))
  const what = '50 phones, each fifth request a save of 50 lines'
  // By the clock the crowd can't fail the run; only the processor figure below can, when it falls
  // under 500 requests a second.
  judge(what, best.byClock, 1000, 'requests a second', true)
  judge('the slowest of their answers', best.slowest, 300, 'ms', true)
  judge('the same by what the main thread takes', best.byProcessor, 1000, 'requests a second')
}

console.log(`${billCount} purchase-ins with ${10 * billCount} movements, ${planCount} plans, ${saleCount} sales,
${workCount} outsourcing bills, ${bundleCount} bundles:`)
// The screens and comparisons come before everything that saves, so they meet the database as it
// was filled.
screens.forEach(measureScreen)
compareLists()
comparePlans()
measureSaves()
await measureCrowd()
measureBundles()
measureWorkshop()
// The server must let go of its files before their folder is removed.
await close()
rmSync(data, {recursive: true})
