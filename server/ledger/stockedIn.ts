import {type Db, type Row, sql} from '../store/db'
import {Refusal} from '../store/refusal'
import {type Cell, cellFlow} from './flow'

/** The last stock-in of a colour and size that came in because it was finished. */
export const lastStockIn = (db: Db, planId: number, {spec1Id, spec2Id}: Cell): string | undefined =>
  db.get(sql`select billNo from progress_move move join planStockIn bill on bill.id = billId
    where forBill = ${planId} and spec1 = ${spec1Id} and spec2 = ${spec2Id} and step in ('stockedIn', 'early')
    group by billId having sum(iif(step = 'early', -num, num)) > 0 order by billId desc limit 1`)?.billNo

/**
 * Garments came into stock because their last process was done: its receipt isn't taken back or lowered before they are, or
 * they would be received and stocked in once more.
 */
export function refuseStockedIn(db: Db, changes: Row[], nameOf: (id: number) => string) {
  const received = changes.filter(change => change.step === 'received')
  if (!received.some(change => change.num < 0)) return
  const cells = Map.groupBy(received, ({forBill, part, spec1, spec2}) => [forBill, part, spec1, spec2].join())
  for (const [{forBill = 0, part = 0, spec1 = 0, spec2 = 0, num = 0} = {}, ...others] of cells.values()) {
    if (others.reduce((sum, change) => sum + change.num, num) >= 0) continue
    const cell = {spec1Id: spec1, spec2Id: spec2}
    const {works, room} = cellFlow(db, forBill, cell)
    const billNo = works.at(-1)?.processId === part && room < 0 && lastStockIn(db, forBill, cell)
    if (billNo)
      throw new Refusal(
        `${[forBill, spec1, spec2].map(nameOf).join(' ')} 已经入库，请先作废生产入库单${billNo}`,
        'done',
      )
  }
}
