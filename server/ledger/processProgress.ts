import {anyOf, type Db, type Sql, sql} from '../store/db'
import {allProgress} from './planProgress'
import type {Step} from './post'

/**
 * Each colour and size of some plans by process and processor: what is or was with him (`sent`, less what he handed on to
 * another), what came back (`received`), and what is still `awaited`. `which` says whose plans.
 */
export const processCells = (which: Sql, from = allProgress) => sql`
  (select *, max(sent - received, 0) awaited from
    (select forBill planId, part processId, holder processorId, spec1 spec1Id, spec2 spec2Id,
      sum(iif(step = 'sent', num, 0)) - sum(iif(step = 'handedOn', num, 0)) sent,
      sum(iif(step = 'received', num, 0)) received
    from ${from} where forBill ${which} and step in ('sent', 'handedOn', 'received')
    group by forBill, part, holder, spec1, spec2)
  where sent > 0 or received > 0)`

/** Of the process of a plan that `line` names. A card needs this for twenty plans at once: the index has it in order. */
const summed = (step: Step) => sql`
  (select ifnull(sum(num), 0) from progress where forBill = line.billId and step = ${step} and part = line.processId)`

type ProcessTotals = {planId: number; processId: number; processName: string; sent: number; received: number}

/** Each process of some plans in their order, also those of which nothing was sent out yet. */
export const processTotals = (db: Db, planIds: Iterable<number>): ProcessTotals[] =>
  db.all(sql`
    select line.billId planId, process.id processId, process.name processName,
      ${summed('sent')} - ${summed('handedOn')} sent, ${summed('received')} received
    from producePlan_processes line join process on process.id = line.processId
    where line.billId ${anyOf(planIds)} order by line.id`)

type ProcessorTotals = {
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
