import {anyOf, type Db, type Row, type Sql, sql} from '../store/db'

/** Each colour and size of some plans, with what was ordered and stocked in. `which` says whose: sql`in (…)`. */
export const planProgress = (which: Sql) => sql`
  (select forBill planId, spec1 spec1Id, spec2 spec2Id, sum(iif(step = 'ordered', num, 0)) ordered,
    sum(iif(step = 'stockedIn', num, 0)) stockedIn
  from progress where forBill ${which} and step in ('ordered', 'stockedIn')
  group by forBill, spec1, spec2 having ordered > 0 or stockedIn > 0)`

export type PlanCell = {id: number; spec1Id: number; spec2Id: number; ordered: number; stockedIn: number}

/** The cells of one plan in the order of its style's colours and sizes; `id` is that of the style's SKU. */
export const cellsOf = (db: Db, planId: number) =>
  db.all<PlanCell>(sql`
    select sku.id, cell.spec1Id, cell.spec2Id, ordered, stockedIn from ${planProgress(sql`= ${planId}`)} cell
    join producePlan plan on plan.id = planId join style on style.id = productId
    join style_skus sku on sku.billId = productId and sku.spec1Id = cell.spec1Id and sku.spec2Id = cell.spec2Id
    order by instr(',' || spec1Ids || ',', ',' || cell.spec1Id || ','),
      instr(',' || spec2Ids || ',', ',' || cell.spec2Id || ',')`)

/** Of whole plans. `rest` is still to come: a cell with too many never hides another that is missing. */
export type PlanTotals = {planId: number; ordered: number; stockedIn: number; rest: number}

export const planTotals = (db: Db, plans: Row[]) =>
  new Map(
    db
      .all<PlanTotals>(sql`select planId, sum(ordered) ordered, sum(stockedIn) stockedIn,
          sum(max(ordered - stockedIn, 0)) rest
        from ${planProgress(anyOf(plans.map(plan => plan.id)))} group by planId`)
      .map(totals => [totals.planId, totals]),
  )
