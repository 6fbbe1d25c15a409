import type {ProduceApi} from '@/core/api'
import {MaterialType} from '@/core/enums'
import {numberUtil} from '@/core/numberUtil'
import {type LineContext, lineOfRow, type MaterialSkuLine, type PlanNeed} from './skuLine'

/**
 * A plan's needs in an answer. An order sends `seen` back, an issue `seenTaken`: nobody buys or hands out what somebody
 * else has just bought or handed out.
 */
export function needsIn(data: any, isAccessories: boolean) {
  const list = isAccessories ? 'accessories' : 'fabrics'
  return {
    skus: data?.[list] as PlanNeed[] | undefined,
    seen: data?.[`${list}Seen`] as string | undefined,
    seenTaken: data?.[`${list}TakenSeen`] as string | undefined,
  }
}

/** What a plan needs of its fabrics or accessories, each with what is still to buy. */
export async function planNeeds(api: ProduceApi, id: unknown, isAccessories: boolean) {
  const {data} = await api.producePlanDetail({id, partBit: isAccessories ? 8 : 4, wrapper: 'true'})
  const {skus, ...seen} = needsIn(data, isAccessories)
  if (!skus) throw new Error('没有取到用料明细，请稍后重试')
  return {skus, ...seen, hasTaken: skus.some(({actualDosage}) => !!Number(actualDosage))}
}

type Need = PlanNeed & {stdDosage?: number; accessoriesDosage?: number}

/** What production has not got yet. */
export const linesToIssue = (needs: Need[], context: LineContext): MaterialSkuLine[] =>
  needs.map(need => {
    const {stdDosage = 0, actualDosage = 0, accessoriesDosage = 0} = need
    const num = numberUtil.toFixed(Math.max(0, numberUtil.minus(stdDosage, actualDosage)), 2)
    const isAccessories = context.materialType === MaterialType.Accessories
    return {...lineOfRow(need, context, {num}), dosage: String(isAccessories ? accessoriesDosage : stdDosage)}
  })
