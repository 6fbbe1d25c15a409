import type {Material} from '../fixed/goods'
import {allProgress} from '../ledger/planProgress'
import {anyOf, type Db, type Sql, sql} from '../store/db'
import {fromInt} from '../store/num'
import type {Cell} from './usage'

/** What a process uses, as it is marked. */
const materialBits = {fabric: 1, accessories: 2}

/**
 * The processes of some plans in which a material was used or that tell of it: the one that uses it, and those after it, in
 * their order. Of several that are marked so it is for accessories the last one; for fabric, or if none is marked, the one
 * that most pieces went through. Cutting records tell of the first process.
 */
const tellingProcesses = (material: Material, which: Sql): Sql => {
  const isLater = material === 'accessories' ? sql`iif(isMarked, id, 0)` : sql`0`
  const cut = sql`(select ifnull(sum(num), 0) from progress where forBill = billId and step = 'cut')`
  const isFirst = sql`line.id = (select min(id) from producePlan_processes first where first.billId = line.billId)`
  return sql`(with flow as materialized
      (select line.id, billId planId, processId, (ifnull(consumerMatTypeBit, 0) & ${materialBits[material]}) > 0 isMarked,
        (select ifnull(sum(num), 0) from progress
          where forBill = billId and step = 'received' and part = processId) received,
        ${material === 'fabric' ? cut : sql`0`} cut, ${isFirst} isFirst
      from producePlan_processes line join process on process.id = processId where billId ${which}),
    user as (select planId, id from
      (select *, row_number() over
        (partition by planId order by isMarked desc, ${isLater} desc, max(received, iif(isFirst, cut, 0)) desc, id) place from flow)
      where place = 1)
    select flow.* from flow join user on user.planId = flow.planId and flow.id >= user.id)`
}

/**
 * The one process in which a whole plan has used a material: that which uses it, or the next from which something came
 * back. What was cut in the house is told by cutting records.
 */
export function usingProcesses(db: Db, material: Material, planIds: Iterable<number>): Map<number, Using> {
  const rows = db.all<Using>(sql`select planId, processId, isMarked, received, cut
    from ${tellingProcesses(material, anyOf(planIds))} order by id`)
  return new Map(
    [...Map.groupBy(rows, row => row.planId)].flatMap(([planId, [user, ...later]]) => {
      const using = user && (user.received || user.cut) ? user : later.find(process => process.received)
      return using ? [[planId, using]] : []
    }),
  )
}

type Using = {planId: number; processId: number; isMarked: number; received: number; cut: number}

/**
 * The garments of some plans in which a material was used, as `num` of `spec1Id` and `spec2Id`: of each colour and size
 * the most of what was cut, came back from the process that uses it or a later one, and was stocked in. Not everybody
 * tells of each step. Cutting uses fabric alone.
 */
export function madeCells(material: Material, which: Sql, from = allProgress): Sql {
  const done = (table: Sql) => sql`(select ifnull(sum(num), 0) from ${table} done where done.forBill = cell.forBill
    and done.step = way.step and done.part = way.part and done.spec1 = cell.spec1 and done.spec2 = cell.spec2)`
  const told = (step: 'stockedIn' | 'cut') => sql`select id, ${step}, 0 from producePlan plan where id ${which}
    and exists (select 1 from progress where forBill = plan.id and step = ${step} and num > 0)`
  const ofCell = sql`from way where way.planId = cell.forBill`
  // By all that was ever done, so that weeks add up to their month.
  const num =
    from === allProgress
      ? sql`(select max(${done(allProgress)}) ${ofCell})`
      : sql`(select ${done(sql`day`)} ${ofCell} order by ${done(allProgress)} desc, way.step, way.part limit 1)`
  return sql`(with way as materialized
      (select planId, 'received' step, processId part from ${tellingProcesses(material, which)} where received > 0
      union all ${told('stockedIn')} ${material === 'fabric' ? sql`union all ${told('cut')}` : sql``})
      ${from === allProgress ? sql`` : sql`, day as materialized (select * from ${from} where forBill ${which})`}
    select forBill planId, spec1 spec1Id, spec2 spec2Id, num ordered, ifnull(${num}, 0) num from progress cell
    where forBill ${which} and step = 'ordered')`
}

export function madeOf(db: Db, material: Material, planIds: Iterable<number>, from = allProgress): Map<number, Cell[]> {
  const cells = db.all<{planId: number; spec1Id: number; spec2Id: number; num: number}>(
    sql`select * from ${madeCells(material, anyOf(planIds), from)}`,
  )
  const made = cells.flatMap(({num, ...cell}) => (num ? {...cell, pieces: fromInt(num, 4)} : []))
  return Map.groupBy(made, cell => cell.planId)
}
