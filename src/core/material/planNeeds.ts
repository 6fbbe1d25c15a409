import type {AnswerOf, ProduceApi} from '@/core/api'
import {MaterialType} from '@/core/enums'
import {numberUtil} from '@/core/numberUtil'
import {type LineContext, lineOfRow, type MaterialSkuLine, type PlanNeed} from './skuLine'
import {isMeasured} from './units'

/**
 * A plan's needs in an answer. An order sends `seen` back, an issue `seenTaken`: nobody buys or hands out what somebody
 * else has just bought or handed out.
 */
export function needsIn(data: AnswerOf<ProduceApi['producePlanDetail']> | undefined, isAccessories: boolean) {
  const list = isAccessories ? 'accessories' : 'fabrics'
  return {skus: data?.[list], seen: data?.[`${list}Seen`], seenTaken: data?.[`${list}TakenSeen`]}
}

/**
 * What a plan needs of its fabrics or accessories, each with what is still to buy. Accessories that are issued by another
 * rule are bought by it, too.
 */
export async function planNeeds(api: ProduceApi, id: unknown, isAccessories: boolean, rule?: number) {
  const asked = {id, partBit: isAccessories ? 8 : 4, wrapper: 'true', accessoriesTakenStrategy: rule}
  const {data} = await api.producePlanDetail(asked)
  const {skus, ...seen} = needsIn(data, isAccessories)
  if (!skus) throw new Error('没有取到用料明细，请稍后重试')
  return {skus, ...seen, hasTaken: skus.some(({actualDosage}) => !!Number(actualDosage))}
}

type Need = PlanNeed & {stdDosage?: number; accessoriesDosage?: number}

/** Still to issue; what a server doesn't work out is what is needed less what was given. */
export function stillToIssue({restNum, stdDosage = 0, actualDosage = 0}: Need): number {
  if (restNum !== undefined) return Number(restNum)
  // Below 0 where a factory gave back for this plan what it had left of another: that is no reason to give it more.
  return numberUtil.ceilToFixed(Math.max(0, numberUtil.minus(stdDosage, Math.max(0, Number(actualDosage)))), 2)
}

/** The same, as far as the stock isn't kept for others: of what is counted in pieces whole ones. */
export function toIssueNow(need: Need): number {
  const [rest, free] = [stillToIssue(need), Number(need.freeNum ?? Number.POSITIVE_INFINITY)]
  if (free >= rest) return rest
  return Math.max(0, isMeasured(need.qzCaption?.numUnit) ? free : Math.floor(free))
}

/** What production has not got yet. */
export const linesToIssue = (needs: Need[], context: LineContext): MaterialSkuLine[] =>
  needs.map(need => {
    const {stdDosage = 0, accessoriesDosage = 0} = need
    const num = numberUtil.toFixed(toIssueNow(need), 2)
    const isAccessories = context.materialType === MaterialType.Accessories
    return {...lineOfRow(need, context, {num}), dosage: String(isAccessories ? accessoriesDosage : stdDosage)}
  })
