import {anyOf, type Db, type Row, type Sql, sql} from '../store/db'

/**
 * Each colour and size of some plans, with what was ordered (`num`) and what has come into stock (`delivered`). `which`
 * says whose: sql`in (…)` for their ids.
 */
export const planProgress = (which: Sql) => sql`
  (select planId, spec1Id, spec2Id, sum(num) num, sum(delivered) delivered from (
    select billId planId, spec1Id, spec2Id, num, 0 delivered from producePlan_products where billId ${which}
    union all select line.producePlanId, spec1Id, spec2Id, 0, num
      from planStockIn_details line join planStockIn bill on bill.id = line.billId
      where line.producePlanId ${which} and bill.flag > 0)
  group by planId, spec1Id, spec2Id)`

export type Delivery = {planId: number; delivered: number; rest: number}

/** What of whole plans has come into stock, and what is still to come. */
export const deliveriesOf = (db: Db, plans: Row[]) =>
  new Map(
    db
      .all<Delivery>(sql`select planId, sum(delivered) delivered, sum(max(num - delivered, 0)) rest
        from ${planProgress(anyOf(plans.map(plan => plan.id)))} group by planId`)
      .map(delivery => [delivery.planId, delivery]),
  )
