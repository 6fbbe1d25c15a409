import {ServerBillType} from '@/core/enums'
import {anyOf, type Db, type Row, sql} from '../store/db'
import {sum} from '../store/num'
import {Refusal} from '../store/refusal'
import {finishedWork} from './processProgress'

/** Of one colour and size: what of each stock-in had come through the last process by then. */
type Resting = {finished: number; byBill: Map<number, number>}

/**
 * What came into stock because it was finished, by colour and size. Where unfinished garments may come in, some came early:
 * these rest on nothing, and use up nothing of what is finished later.
 */
export function restingStock(db: Db, planId: number, processId: number): Map<string, number> {
  const cells = restingByBill(db, planId, processId)
  return new Map([...cells].map(([cell, {byBill}]) => [cell, sum(byBill.values())]))
}

function restingByBill(db: Db, planId: number, processId: number) {
  const moves = db.all(sql`select billId, billType, step, spec1 || '_' || spec2 cell, num from progress_move
    where forBill = ${planId} and (step = 'stockedIn' or step = 'received' and part = ${processId}) order by id`)
  const bundles = db.all(sql`select max(log.id) doneBy, spec1Id || '_' || spec2Id cell, num
    from bundle join bundleLog log on log.bundleId = bundle.id and log.flag > 0
    where producePlanId = ${planId} and bundle.flag > 0 and produceFlag = 2 group by bundle.id`)
  const cells = new Map<string, Resting>()
  for (const {billId, billType, step, cell, num} of moves) {
    const {finished, byBill} = cells.get(cell) ?? {finished: 0, byBill: new Map<number, number>()}
    // Whole garments that were made elsewhere came finished.
    const isFinished = step === 'received' || billType === ServerBillType.BILL_TYPE_MAT_PRODUCT_PUR_BILL
    const done = isFinished ? finished + num : finished
    cells.set(cell, {finished: done, byBill})
    if (step === 'received') continue
    const before = byBill.get(billId) ?? 0
    const inBundles = bundles.map(bundle => (bundle.cell === cell && bundle.doneBy < billId ? bundle.num : 0))
    const free = Math.max(0, done + sum(inBundles) - sum(byBill.values()))
    byBill.set(billId, Math.max(0, before + Math.min(num, free)))
  }
  return cells
}

/**
 * Garments came into stock because their last process was done: its receipt isn't taken back or lowered before they are, or
 * they would be received and stocked in once more. What came in before a receipt never rests on that.
 */
export function refuseStockedIn(db: Db, changes: Row[], nameOf: (id: number) => string) {
  const received = changes.filter(change => change.step === 'received')
  if (!received.some(change => change.num < 0)) return
  for (const [planId, ofPlan] of Map.groupBy(received, change => change.forBill as number)) {
    const work = finishedWork(db, planId)
    const last = ofPlan.filter(change => change.part === work?.processId)
    if (!work || !last.length) continue
    const resting = restingByBill(db, planId, work.processId)
    for (const [cell, ofCell] of Map.groupBy(last, change => `${change.spec1}_${change.spec2}`)) {
      const byBill = resting.get(cell)?.byBill ?? new Map<number, number>()
      if (sum(ofCell.map(change => change.num)) >= 0 || sum(byBill.values()) <= (work.cells.get(cell) ?? 0)) continue
      // Also one from before this receipt: the one on which it rested may have been taken back since, because of this.
      const stocked = [...byBill].flatMap(([id, num]) => (num ? id : []))
      const bill = db.get(sql`select max(id) id from planStockIn where id ${anyOf(stocked)}`)?.id
      const [{spec1 = 0, spec2 = 0} = {}] = ofCell
      if (bill)
        throw new Refusal(
          `${[planId, spec1, spec2].map(nameOf).join(' ')} 已经入库，请先作废生产入库单${nameOf(bill)}`,
          'done',
        )
    }
  }
}
