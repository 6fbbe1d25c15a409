import {anyOf, type Db, type Row, type Sql, sql} from '../store/db'

/** All that was ever done. For a range of days: `movesIn` of `progressRange.ts`. */
export const allProgress = sql`progress`

/** Each colour and size of some plans, with what was ordered, cut and stocked in. `which` says whose: sql`in (…)`. */
export const planProgress = (which: Sql, from = allProgress) => sql`
  (select forBill planId, spec1 spec1Id, spec2 spec2Id, sum(iif(step = 'ordered', num, 0)) ordered,
    sum(iif(step = 'cut', num, 0)) cut, sum(iif(step = 'stockedIn', num, 0)) stockedIn
  from ${from} where forBill ${which} and step in ('ordered', 'cut', 'stockedIn')
  group by forBill, spec1, spec2 having ordered > 0 or cut > 0 or stockedIn > 0)`

/** What was ordered of void plans until they were: the ledger has taken it back. */
const orderedOfVoid = (which: Sql) => sql`
  (select planId, substr(record.createdDate, 1, 10) day, spec1Id, spec2Id, num from producePlan plan
    join planRecord record on planId = plan.id and isWithdrawn is not 1 join planRecord_details on billId = record.id
    where plan.flag < 0 and plan.id ${which})`

/** The same with what is still to come. A void plan says what was ordered, and nothing else. */
const shownProgress = (which: Sql) => sql`
  (select *, max(ordered - stockedIn, 0) rest from ${planProgress(which)}
  union all select planId, spec1Id, spec2Id, sum(num), 0, 0, 0 from ${orderedOfVoid(which)}
    group by planId, spec1Id, spec2Id)`

/** `rest` is still to come: a cell with too many never hides another that is missing. */
export type PlanCell = {
  id: number
  spec1Id: number
  spec2Id: number
  ordered: number
  cut: number
  stockedIn: number
  rest: number
}

/** Rows of a style's colours and sizes in its own order of them. */
export const byStyle = sql`instr(',' || spec1Ids || ',', ',' || cell.spec1Id || ','),
  instr(',' || spec2Ids || ',', ',' || cell.spec2Id || ',')`

/** The cells of one plan in the order of its style's colours and sizes; `id` is that of the style's SKU. */
export const cellsOf = (db: Db, planId: number) =>
  db.all<PlanCell>(sql`
    select sku.id, cell.spec1Id, cell.spec2Id, ordered, cut, stockedIn, rest from ${shownProgress(sql`= ${planId}`)} cell
    join producePlan plan on plan.id = planId join style on style.id = productId
    join style_skus sku on sku.billId = productId and sku.spec1Id = cell.spec1Id and sku.spec2Id = cell.spec2Id
    order by ${byStyle}`)

/** Of whole plans. */
export type PlanTotals = {planId: number; ordered: number; stockedIn: number; rest: number}

export const planTotals = (db: Db, plans: Row[]) =>
  new Map(
    db
      .all<PlanTotals>(sql`select planId, sum(ordered) ordered, sum(stockedIn) stockedIn,
          sum(rest) rest
        from ${shownProgress(anyOf(plans.map(plan => plan.id)))} group by planId`)
      .map(totals => [totals.planId, totals]),
  )

type Step = 'ordered' | 'cut' | 'stockedIn'

/** What one step has come to on one day, by colour and size; what a later void or edit took back isn't counted. */
export const cellsOfDay = (db: Db, planId: number, step: Step, day: string) =>
  db.all<{spec1Id: number; spec2Id: number; num: number}>(sql`
    select spec1 spec1Id, spec2 spec2Id, sum(num) num from progress_move
    where forBill = ${planId} and step = ${step} and time between ${day} and ${`${day} 23:59:59`}
    group by spec1, spec2 having sum(num) <> 0
    union all select spec1Id, spec2Id, sum(num) from ${orderedOfVoid(sql`= ${planId}`)}
    where day = ${day} and ${step} = 'ordered' group by spec1Id, spec2Id`)

/** What was ordered and stocked in on each day on which something was. */
export const planDays = (planId: number) => sql`
  (select day, sum(iif(step = 'ordered', num, 0)) ordered, sum(iif(step = 'stockedIn', num, 0)) stockedIn
  from progress_move where forBill = ${planId} and step in ('ordered', 'stockedIn')
  group by day having ordered <> 0 or stockedIn <> 0
  union all select day, sum(num), 0 from ${orderedOfVoid(sql`= ${planId}`)} group by day)`
