import {type Db, sql} from '../store/db'
import {newId, update} from '../store/write'

/** What was ordered of a plan came to `total` by the save `since`, from less than the one before has. */
export type Raise = {total: number; since: number}

/**
 * Plans get cloth in the order in which they came to need as much as they do. What is put right, or taken back, gives a plan
 * the place that it had with so much.
 */
function raisedTo(total: number, before: Raise[], save: () => number): Raise[] {
  const lower = before.filter(raise => raise.total < total)
  return [...lower, {total, since: before[lower.length]?.since ?? save()}]
}

/** After each save by which something was ordered, or less. */
export function keepPlace(db: Db, planId: number) {
  const {total, raises} = db.get<{total: number; raises: string | null}>(sql`select raises,
      (select ifnull(sum(num), 0) from progress where forBill = producePlan.id and step = 'ordered') total
    from producePlan where id = ${planId}`) ?? {total: 0, raises: null}
  update(db, 'producePlan', {id: planId, raises: raisedTo(total, JSON.parse(raises ?? '[]'), () => newId(db))})
}

/** The same for all plans that were there before it was kept. */
export function carryPlacesOver(db: Db) {
  const saves = db.all<{planId: number; added: number}>(sql`select forBill planId, sum(num) added from progress_move
    where step = 'ordered' group by forBill, billId, at order by max(id)`)
  const plans = new Map<number, Raise[]>()
  for (const {planId, added} of saves) {
    const before = plans.get(planId) ?? []
    plans.set(
      planId,
      raisedTo((before.at(-1)?.total ?? 0) + added, before, () => newId(db)),
    )
  }
  for (const [id, raises] of plans) update(db, 'producePlan', {id, raises})
}
