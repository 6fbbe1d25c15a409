import {anyOf, type Db, type Row, type Sql, sql} from '../store/db'
import {allProgress, planProgress} from './planProgress'
import type {Step} from './post'

/**
 * Each colour and size of some plans by process and processor: what is or was with him (`sent`, less what he handed on to
 * another), what came back (`received`, of which `qualified`), and what is still `awaited`. `which` says whose plans.
 */
export const processCells = (which: Sql, from = allProgress) => sql`
  (select *, max(sent - received, 0) awaited from
    (select forBill planId, part processId, holder processorId, spec1 spec1Id, spec2 spec2Id,
      sum(iif(step = 'sent', num, 0)) - sum(iif(step = 'handedOn', num, 0)) sent,
      sum(iif(step = 'received', num, 0)) received, sum(iif(step = 'received' and quality = 1, num, 0)) qualified
    from ${from} where forBill ${which} and step in ('sent', 'handedOn', 'received')
    group by forBill, part, holder, spec1, spec2)
  where sent > 0 or received > 0)`

/** Of the process of a plan that `line` names. A card needs this for twenty plans at once: the index has it in order. */
const summed = (step: Step) => sql`
  (select ifnull(sum(num), 0) from progress where forBill = line.billId and step = ${step} and part = line.processId)`

export type ProcessTotals = {planId: number; processId: number; processName: string; sent: number; received: number}

/** Each process of some plans in their order, also those of which nothing was sent out yet. */
export const processTotals = (db: Db, planIds: Iterable<number>): ProcessTotals[] =>
  db.all(sql`
    select line.billId planId, process.id processId, process.name processName,
      ${summed('sent')} - ${summed('handedOn')} sent, ${summed('received')} received
    from producePlan_processes line join process on process.id = line.processId
    where line.billId ${anyOf(planIds)} order by line.id`)

/** A bundle that a worker has, and one that has gone through all processes. */
const [inHands, bundleDone] = [1, 2]
/** As `bundleLog` says it. */
const handedIn = 3

export type ProcessorTotals = {
  processId: number
  processorId: number
  name: string
  /** 3 a factory, 1 a worker. */
  processorTypeId: number
  sent: number
  received: number
  awaited: number
}

/** Whoever does a process of a plan, with his part of it. */
export const processorTotals = (db: Db, planId: number): ProcessorTotals[] =>
  db.all(sql`
    select processId, processorId, name, processorTypeId, sum(sent) sent, sum(received) received, sum(awaited) awaited
    from ${processCells(sql`= ${planId}`)} join processor on processor.id = processorId
    group by processId, processorId order by processId, processorId`)

/**
 * Bundles by process and cell. `begun` came into a worker's hands, without what was defective before; `good` and `flawed`
 * were handed in. `which` says of which bundles.
 */
export const houseCells = (planId: number, which = sql`true`) => sql`
  (select processId, spec1Id, spec2Id, sum(begun) begun, sum(good) good, sum(flawed) flawed from (
    select processId, spec1Id, spec2Id, num - lag(log.defectNum, 1, 0) over (partition by bundleId order by log.id) begun,
      log.qualityNum good, log.defectNum flawed
    from bundleLog log join bundle on bundle.id = bundleId
    where producePlanId = ${planId} and ${which} and bundle.flag > 0 and log.flag > 0 and did = ${handedIn}
    union all select currentProcessId, spec1Id, spec2Id, num - defectNum, 0, 0 from bundle
    where producePlanId = ${planId} and ${which} and flag > 0 and produceFlag = ${inHands})
  group by processId, spec1Id, spec2Id)`

/** What one process has done of a colour and size; `isBegun` also where nothing of it is done yet. */
type Through = {isBegun: boolean; good: number; taken: number}

/**
 * Outside and in the house these are different pieces. Only those of the first process have all been cut: whoever cuts
 * outside brings back what is then entered as cut.
 */
function through(outside: Row = {}, house: Row = {}, cut = 0): Through {
  const {sent = 0, received = 0, qualified = 0} = outside
  const {begun = 0, good = 0, flawed = 0} = house
  const isBegun = !!(sent || received || begun || cut)
  if (!cut) return {isBegun, good: qualified + good, taken: sent + begun}
  return {isBegun, good: Math.max(qualified, cut - flawed), taken: sent + Math.max(cut - received, 0)}
}

/**
 * What of each colour and size is there for a process: the good pieces out of the nearest one before it in which any were,
 * or else what was ordered, less what was sent out, is worked on or is done in the house. Below 0 where more was.
 */
export function leftFor(db: Db, planId: number, processId: number): {spec1Id: number; spec2Id: number; num: number}[] {
  const flow = db.all(sql`select processId id, ifnull(consumerMatTypeBit, 0) & 1 usesCloth
    from producePlan_processes line join process on process.id = processId where billId = ${planId} order by line.id`)
  const placeOf = (row: Row) => [row.processId, row.spec1Id, row.spec2Id].join()
  const rowsOf = (from: Sql) => new Map(db.all(from).map(row => [placeOf(row), row]))
  const outside = rowsOf(sql`select processId, spec1Id, spec2Id, sum(sent) sent, sum(received) received,
    sum(qualified) qualified from ${processCells(sql`= ${planId}`)} group by processId, spec1Id, spec2Id`)
  const house = rowsOf(sql`select * from ${houseCells(planId)}`)
  const before = flow.slice(
    0,
    Math.max(
      flow.findIndex(({id}) => id === processId),
      0,
    ),
  )
  return db.all(sql`select * from ${planProgress(sql`= ${planId}`)}`).map(({spec1Id, spec2Id, ordered, cut}) => {
    const workOf = (id: number) => {
      const place = placeOf({processId: id, spec1Id, spec2Id})
      const isCutting = id === flow[0]?.id && flow[0]?.usesCloth
      return through(outside.get(place), house.get(place), isCutting ? cut : 0)
    }
    const last = before.map(({id}) => workOf(id)).findLast(({isBegun}) => isBegun)
    return {spec1Id, spec2Id, num: (last ? last.good : ordered) - workOf(processId).taken}
  })
}

/** What of each colour and size can still be sent out to a process. */
export const toSend = (db: Db, planId: number, processId: number) =>
  leftFor(db, planId, processId).map(cell => ({...cell, num: Math.max(cell.num, 0)}))

export type FinishedWork = {processId: number; process: string; cells: Map<string, number>}

/**
 * What of each colour and size has come through the last process of a plan: back from whoever did it, in bundles that are
 * done, or from somebody who made the whole garment. Nothing where a plan has no processes.
 */
export function finishedWork(db: Db, planId: number): FinishedWork | undefined {
  const last = processTotals(db, [planId]).at(-1)
  if (!last) return
  const rows = db.all(sql`select spec1 || '_' || spec2 cell, sum(num) num from (
      select spec1, spec2, num from progress
        where forBill = ${planId} and step = 'received' and part = ${last.processId}
      union all select spec1Id, spec2Id, num from bundle
        where producePlanId = ${planId} and flag > 0 and produceFlag = ${bundleDone}
      union all select spec1, spec2, num from progress join outsourceProduceBill bill on bill.id = forBill
        where producePlanId = ${planId} and step = 'stockedIn')
    group by spec1, spec2`)
  return {processId: last.processId, process: last.processName, cells: new Map(rows.map(({cell, num}) => [cell, num]))}
}

/**
 * What of each colour and size has come through the last process with flaws, by quality, and isn't in stock yet. Nothing
 * where a plan has no processes.
 */
export function flawedWork(db: Db, planId: number) {
  const last = processTotals(db, [planId]).at(-1)?.processId ?? 0
  return db.all<{spec1Id: number; spec2Id: number; quality: 2 | 3; num: number}>(sql`
    select spec1 spec1Id, spec2 spec2Id, quality, sum(num) num from (
      select spec1, spec2, quality, iif(step = 'stockedIn', -num, num) num from progress
        where forBill = ${planId} and (step = 'received' and part = ${last} or step = 'stockedIn')
      union all select spec1Id, spec2Id, 2, defectNum from bundle
        where producePlanId = ${planId} and flag > 0 and produceFlag = ${bundleDone}
      union all select spec1, spec2, quality, num from progress join outsourceProduceBill bill on bill.id = forBill
        where producePlanId = ${planId} and step = 'stockedIn')
    where quality in (2, 3) group by spec1, spec2, quality having sum(num) > 0`)
}

/**
 * The same as `processCells` for each day on which something moved: what a void has taken back isn't counted. What somebody
 * handed on was sent to him on another day: it stands by itself.
 */
export const processDays = (planId: number) => sql`
  (select day, part processId, holder processorId, spec1 spec1Id, spec2 spec2Id,
    sum(iif(step = 'sent', num, 0)) sent, sum(iif(step = 'handedOn', num, 0)) handedOn,
    sum(iif(step = 'received', num, 0)) received
  from progress_move where forBill = ${planId} and step in ('sent', 'handedOn', 'received')
  group by day, part, holder, spec1, spec2 having sent <> 0 or handedOn <> 0 or received <> 0)`

/**
 * Valid bills of outsourced work of which something is still to come back, until a day. Finishing their plan is the only
 * end of those of which some pieces are lost.
 */
export const dueWork = (factoryId: number, until: string): Sql => sql`
  select '委外加工' bizTypeName, bill.billNo, deliveryDate day, totalNum from processOutBill bill
    join producePlan plan on plan.id = producePlanId and plan.flag = 1
  where bill.factoryId = ${factoryId} and bill.flag > 0 and receiptFlag in (0, 1) and deliveryDate <= ${until}`
