import {stillToIssue, toIssueNow} from '@/core/material/planNeeds'
import {type LineContext, lineOfRow, type MaterialSkuLine, type PlanNeed} from '@/core/material/skuLine'
import {isMeasured} from '@/core/material/units'
import {type Numeric, notKnown, numberUtil} from '@/core/numberUtil'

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

export type NeedRow = PlanNeed & {
  stdDosage?: number
  takenNum?: number
  lastTakenBatchNo?: string
  /** All that the plan was given. */
  takenBatchNos?: string[]
}

/** `isPrepared`: with what is still lacking as its quantity. */
export function lineOfNeed(need: NeedRow, context: LineContext, isPrepared: boolean): NeedLine {
  const {stdDosage = 0, actualDosage = 0, takenNum = 0, lastTakenBatchNo = '', qzCaption = {}} = need
  return {
    ...lineOfRow(need, context, {num: isPrepared ? String(toIssueNow(need)) : ''}),
    stockUnitName: qzCaption.numUnit ?? '',
    purchaseUnitName: qzCaption.purchaseNumUnitId ?? '',
    stdDosage: String(numberUtil.ceilToFixed(stdDosage, 2)),
    actualDosage: String(actualDosage),
    takenNum: String(takenNum),
    restNum: String(stillToIssue(need)),
    lastTakenBatchNos: lastTakenBatchNo.split(','),
  }
}

/**
 * What is proposed of a need where so much lies in the chosen warehouse: the rest waits for the next one. All of it where
 * that isn't known yet.
 */
export function proposedFrom({num, stockUnitName}: NeedLine, invNum: Numeric): string {
  if (!num) return ''
  if (invNum === notKnown) return num
  const there = isMeasured(stockUnitName) ? Number(invNum ?? 0) : Math.floor(Number(invNum ?? 0))
  return String(Math.max(0, Math.min(Number(num), there)))
}

/** What a plan was given can come back: a line for each batch of it, so that none loses its dye. */
export function linesToReturn(need: NeedRow, context: LineContext, isByBatch: boolean): NeedLine[] {
  const {takenNum = 0, takenBatchNos = []} = need
  // What rounding has left is nothing.
  if (takenNum < 0.01) return []
  const line = lineOfNeed(need, context, false)
  return isByBatch && takenBatchNos.length ? takenBatchNos.map(batchNo => ({...line, batchNo})) : [line]
}
