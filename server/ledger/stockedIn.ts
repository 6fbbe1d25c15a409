import {cellKey} from '@/core/cell'
import {ServerBillType} from '@/core/enums'
import {type Db, type Row, sql} from '../store/db'
import {sum} from '../store/num'
import {Refusal} from '../store/refusal'
import {finishedWork} from './processProgress'

/**
 * Garments came into stock because their last process was done: its receipt isn't taken back or lowered before they are, or
 * they would be received and stocked in once more.
 */
export function refuseStockedIn(db: Db, receiptId: number, changes: Row[], nameOf: (id: number) => string) {
  const received = changes.filter(change => change.step === 'received')
  if (!received.some(change => change.num < 0)) return
  for (const [planId, ofPlan] of Map.groupBy(received, change => change.forBill as number)) {
    const work = finishedWork(db, planId)
    const last = ofPlan.filter(change => change.part === work?.processId)
    for (const [cell, ofCell] of Map.groupBy(last, change => cellKey(change.spec1, change.spec2))) {
      if (sum(ofCell.map(change => change.num)) >= 0) continue
      const [{spec1 = 0, spec2 = 0} = {}] = ofCell
      const stockIns = db.all<{billId: number; billType: number; num: number}>(sql`
        select billId, billType, sum(num) num from progress_move
        where forBill = ${planId} and step = 'stockedIn' and spec1 = ${spec1} and spec2 = ${spec2}
        group by billId having sum(num) > 0 order by billId`)
      if (sum(stockIns.map(bill => bill.num)) <= (work?.cells.get(cell) ?? 0)) continue
      const resting = stockIns.findLast(
        ({billId, billType}) =>
          billType === ServerBillType.BILL_TYPE_PRODUCE_PLAN_INV_BILL &&
          (billId > receiptId || !mayComeInEarly(db, planId)),
      )
      if (resting)
        throw new Refusal(
          `${[planId, spec1, spec2].map(nameOf).join(' ')} 已经入库，请先作废生产入库单${nameOf(resting.billId)}`,
          'done',
        )
    }
  }
}

/** Then what came into stock before a receipt doesn't rest on it. */
const mayComeInEarly = (db: Db, planId: number) =>
  !!db.get(sql`select 1 from parameter join producePlan plan on plan.factoryId = parameter.factoryId
    where plan.id = ${planId} and code = 'process_plan_can_inv_by_unlimited' and val = '1'`)
