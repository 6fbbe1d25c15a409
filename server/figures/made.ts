import type {Material} from '../fixed/goods'
import {handling} from '../fixed/states'
import {isCutting, isKnitting} from '../ledger/flow'
import {allProgress} from '../ledger/planProgress'
import {anyOf, type Db, type Sql, sql} from '../store/db'
import {usageColumns, usageTable} from './planMaterials'

/** The steps are those of bundles. What is cut elsewhere of what was sent out to be sewn has begun before it comes back. */
type Booked = {moves: Sql; steps: Sql; withBegun?: boolean}
/** What was done of plans: all of it, or in a part of the time, perhaps with all that was before and until its end. */
export type Done = Booked & {before?: Booked; until?: Booked}
export const allDone: Done = {moves: allProgress, steps: sql`bundleLog`}

/**
 * What was made of some plans since a bill, or until one, by their ids; perhaps only of what was `done` in some days. Where
 * these are turns to another `material`, whoever had only the one before has made of that what comes back from him later.
 */
export function doneBetween(
  parts: {planId: number; since: number; until?: number}[],
  {done, material}: {done?: Done; material?: Material} = {},
): Done {
  const asked = sql`(select value ->> 'planId' planId, value ->> 'since' since, ifnull(value ->> 'until', 1e18) until
    from json_each(${JSON.stringify(parts)}))`
  // What was cut is entered bundle by bundle. A record that puts another one right stands in its place.
  const place = sql`ifnull((select nullif(replaces, 0) from bundle join cuttingRecord record on record.id = recordId
    where bundle.id = move.billId), move.billId)`
  const isMovedBy = (at: Sql) =>
    material ? sql`(${place} < ${at} or ${isOfOthers(material, at)})` : sql`${place} < ${at}`
  const isStepBy = (at: Sql) => sql`id < ${at}`
  const {moves, steps} = done ?? {moves: sql`progress_move`, steps: sql`bundleLog`}
  // Crossed, so that SQLite begins with the few parts, and doesn't go through them for each row.
  const doneWhere = (isIn: (isBy: (at: Sql) => Sql) => Sql) => ({
    moves: sql`(select move.* from ${asked} cross join ${moves} move on forBill = planId where ${isIn(isMovedBy)})`,
    steps: sql`(select step.* from ${asked} cross join ${steps} step on producePlanId = planId where ${isIn(isStepBy)})`,
  })
  const [since, until] = [sql`since`, sql`until`]
  return {
    ...doneWhere(isBy => sql`not ${isBy(since)} and ${isBy(until)}`),
    ...(!done && {
      before: {...doneWhere(isBy => isBy(since)), withBegun: !!material},
      until: {...doneWhere(isBy => isBy(until)), withBegun: !!material},
    }),
  }
}

/**
 * Whether pieces were with somebody when their plan went over to other materials, `at` that turn or before, who had some of
 * those that went and, when the pieces came back, none of those that came.
 */
function isOfOthers(material: Material, at: Sql): Sql {
  const lines = sql`(select billId, cameAt, wentAt, ${usageColumns[material]} from ${usageTable(material)})`
  const had = (isMeant: Sql) => sql`exists (select 1 from progress_move given join ${lines} line
    on line.billId = forBill and matId = part and line.spec1 = given.spec1 and line.spec2 = given.spec2 and ${isMeant}
    where forBill = move.forBill and holder = move.holder and given.billId < move.billId
      and step in ('issued', 'toppedUp', 'returned')
    group by part having sum(iif(step = 'returned', -num, num)) > 0)`
  return sql`(move.step = 'received' and exists (
    select 1 from (select distinct cameAt turn from ${lines} where billId = move.forBill and cameAt between 1 and ${at})
    where (select sum(iif(step = 'sent', num, -num)) from progress_move own where forBill = move.forBill
        and part = move.part and spec1 = move.spec1 and spec2 = move.spec2 and holder = move.holder
        and step in ('sent', 'handedOn', 'received') and billId < turn) > 0
      and ${had(sql`wentAt between 1 and turn`)} and not ${had(sql`cameAt >= turn`)}))`
}

/** Whether a process uses it. */
const uses = {fabric: isCutting, accessories: sql`(ifnull(consumerMatTypeBit, 0) & 2)`}

/** Of each plan its first process, if cloth becomes pieces in it. */
const cuttings = (which: Sql, isMeant = isCutting): Sql => sql`
  (select billId, processId from (select billId, processId, min(id) from producePlan_processes where billId ${which}
    group by billId) join process on process.id = processId where ${isMeant})`

/** What the house has made of new cloth: by its cutting records, or what its knitters have handed in. */
const cutHere = (which: Sql, {moves, steps}: Booked): Sql => sql`
  select forBill planId, spec1, spec2, num from ${moves} where forBill ${which} and step = 'begun' and part = 0
    and forBill not in (select billId from ${cuttings(which, isKnitting)})
  union all select producePlanId, spec1Id, spec2Id, begun from ${steps}
    where producePlanId ${which} and did = ${handling.back} and flag > 0
      and (producePlanId, processId) in ${cuttings(which, isKnitting)}`

/**
 * Pieces of some plans that were cut, have come through a process or into stock, as `num` by `step`, `part`, colour and size.
 * What was mended has come through its process once. Cutting uses fabric alone: some is cut here, some by others.
 */
const doneOf = (material: Material, which: Sql, done: Booked): Sql => sql`
  (select planId, step, part, spec1, spec2, sum(num) num from (
    select forBill planId, iif(step = 'again', 'received', step) step, part, spec1, spec2,
      iif(step = 'again', -num, num) num
    from ${done.moves} where forBill ${which} and step in ('received', 'again', 'stockedIn')
    ${
      material === 'fabric'
        ? sql`union all select forBill, step, 0, spec1, spec2, num from ${done.moves} where forBill ${which} and step = 'cut'
            and forBill not in (select billId from ${cuttings(which, isKnitting)})
          union all select planId, 'begun', 0, spec1, spec2, num from (${cutHere(which, done)})
          union all select forBill, 'begun', 0, spec1, spec2, iif(step = 'again', -num, num) from ${done.moves}
          where forBill ${which} and ((step = 'begun' and part > 0 and ${done.withBegun ? 1 : 0})
            or (step in ('received', 'again') and (forBill, part) in ${cuttings(which)}))`
        : sql``
    }
    union all select producePlanId, 'received', processId, spec1Id, spec2Id, begun from ${done.steps}
      where producePlanId ${which} and did = ${handling.back} and flag > 0)
  group by planId, step, part, spec1, spec2)`

/**
 * The processes of some plans that tell in how many garments a material is: from the one on that uses it. Of several that do,
 * or of all if none does, that is the first for fabric and the last for accessories: whoever begins with a garment may still
 * lack some.
 */
const tellingOf = (material: Material, which: Sql): Sql => {
  const user = material === 'fabric' ? sql`min` : sql`max`
  return sql`(select planId, processId from (select line.id, billId planId, processId,
      ifnull(${user}(iif(${uses[material]}, line.id, null)) over (partition by billId),
        ${user}(line.id) over (partition by billId)) user
    from producePlan_processes line join process on process.id = processId where billId ${which}) where id >= user)`
}

type Process = {planId: number; processId: number; isUser: number; isCutting: number}

/**
 * The processes of each plan that tell who has used a material, in the order in which they are asked: the one that uses it,
 * and those after it. Where no process is said to use accessories, these are all but the cutting.
 */
export function processesOfUse(db: Db, material: Material, planIds: Iterable<number>) {
  const isFabric = material === 'fabric'
  const rows = db.all<Process>(sql`select billId planId, processId, ${isCutting} isCutting, ${uses[material]} isUser
    from producePlan_processes line join process on process.id = processId where billId ${anyOf(planIds)}
    order by billId, line.id`)
  return new Map(
    [...Map.groupBy(rows, row => row.planId)].map(([planId, processes]) => {
      const [first] = processes
      const users = processes.filter(({isUser}) => isUser)
      const user = isFabric ? users[0] : (users.at(-1) ?? processes[first?.isCutting ? 1 : 0])
      const order = processes.slice(user ? processes.indexOf(user) : 0).map(({processId}) => processId)
      return [planId, {order, cutting: isFabric && first?.isCutting ? first.processId : undefined}]
    }),
  )
}

/**
 * The garments of some plans in which a material was used, as `made` of `spec1Id` and `spec2Id`: of each colour and size
 * the most of what was cut, came through the process that uses it or a later one, and was stocked in. Not everybody tells of
 * each step. `num` is what of that was in a part of the time.
 */
export function madeCells(material: Material, which: Sql, part = allDone, all = allDone): Sql {
  const most = (done: Booked) => sql`select planId, step, part, spec1, spec2, max(num) num
    from ${doneOf(material, which, done)}
    where step <> 'received' or (planId, part) in ${tellingOf(material, which)}
    group by planId, spec1, spec2`
  const {before, until} = part
  // What was made by a bill stays made, whoever tells of more later. In days, whoever tells of most in all tells of each, so
  // that weeks add up to their month.
  // What came back again after it was mended was sent by bills that may not be asked: there are no more pieces than that.
  const inPart =
    before && until
      ? sql`, before as materialized (${most(before)}),
        now as materialized (select planId, spec1, spec2,
            max(min(until.num, made.num) - ifnull(before.num, 0), 0) num
          from made join (${most(until)}) until using(planId, spec1, spec2) left join before using(planId, spec1, spec2))`
      : sql`, within as materialized (select * from ${doneOf(material, which, part)}),
        now as materialized (select made.planId, made.spec1, made.spec2, min(made.num, within.num) num
          from made join within using(planId, step, part, spec1, spec2))`
  const isAll = part === all
  return sql`(with made as materialized (${most(all)}) ${isAll ? sql`` : inPart}
    select forBill planId, cell.spec1 spec1Id, cell.spec2 spec2Id, cell.num ordered, ifnull(made.num, 0) made,
      ifnull(${isAll ? sql`made` : sql`now`}.num, 0) num
    from progress cell left join made on made.planId = forBill and made.spec1 = cell.spec1 and made.spec2 = cell.spec2
      ${isAll ? sql`` : sql`left join now on now.planId = forBill and now.spec1 = cell.spec1 and now.spec2 = cell.spec2`}
    where forBill ${which} and cell.step = 'ordered')`
}

/** All that is cut of the fabric: also what a factory was sent to sew, and cuts itself, before that comes back. */
export function cutCells(which: Sql): Sql {
  const all = {...allDone, withBegun: true}
  return madeCells('fabric', which, all, all)
}

/** In ten-thousandths; `cut` is what of them was cut or knitted in the house. */
export type MadeCell = Record<'planId' | 'spec1Id' | 'spec2Id' | 'ordered' | 'made' | 'num' | 'cut', number>

/** The same by plan. Where `all` is a part of the time itself, only that counts. */
export function madeOf(db: Db, material: Material, planIds: Iterable<number>, part = allDone, all = allDone) {
  const which = anyOf(planIds)
  const inAll = sql`(select planId, spec1Id, spec2Id, ordered, own.num made,
      iif(cell.made, cast(round(1.0 * own.num * cell.num / cell.made) as integer), 0) num
    from ${madeCells(material, which, part, all)} cell
    join (select planId, spec1Id, spec2Id, num from ${madeCells(material, which, all)}) own using(planId, spec1Id, spec2Id))`
  return Map.groupBy(
    db.all<MadeCell>(sql`
      with cut as materialized (select planId, spec1 spec1Id, spec2 spec2Id, sum(num) cut
        from (${cutHere(which, all)}) where ${material} = 'fabric' group by planId, spec1, spec2)
      select cell.*, ifnull(cut, 0) cut from ${all === allDone ? madeCells(material, which, part) : inAll} cell
        left join cut using(planId, spec1Id, spec2Id)`),
    cell => cell.planId,
  )
}
