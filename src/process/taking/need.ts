import {type LineContext, lineOfRow, type MaterialSkuLine, type PlanNeed} from '@/core/material/skuLine'
import {type Numeric, numberUtil} from '@/core/numberUtil'

/** What a plan needs of one colour or measure, and was given of it; the quantity is what is taken or returned. */
export type NeedLine = MaterialSkuLine & {
  stdDosage: string
  /** Given less what came back. */
  actualDosage: string
  takenNum: string
  restNum: string
  /** Given last time: the same dye goes on. */
  lastTakenBatchNos: string[]
}

export type NeedRow = PlanNeed & {stdDosage?: number; takenNum?: number; lastTakenBatchNo?: string}

const {ceilToFixed, minus} = numberUtil

/** `isPrepared`: with what is still lacking as its quantity. */
export function lineOfNeed(need: NeedRow, context: LineContext, isPrepared: boolean): NeedLine {
  const {stdDosage = 0, actualDosage = 0, takenNum = 0, lastTakenBatchNo = '', qzCaption = {}} = need
  // Below 0 where a factory gave back for this plan what it had left of another: that is no reason to give it more.
  const still = (given: Numeric) => String(ceilToFixed(Math.max(0, minus(stdDosage, Math.max(0, Number(given)))), 2))
  return {
    ...lineOfRow(need, context, {num: isPrepared ? still(actualDosage) : ''}),
    stockUnitName: qzCaption.numUnit ?? '',
    purchaseUnitName: qzCaption.purchaseNumUnitId ?? '',
    stdDosage: String(ceilToFixed(stdDosage, 2)),
    actualDosage: String(actualDosage),
    takenNum: String(takenNum),
    restNum: still(takenNum),
    lastTakenBatchNos: lastTakenBatchNo.split(','),
  }
}
