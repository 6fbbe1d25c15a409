import type {ProduceApi} from '@/core/api'
import type {PlanNeed} from './skuLine'

/**
 * What a plan needs of its fabrics or accessories, each with what is still to buy. An order sends `seen` back: nobody
 * buys what somebody else has just bought.
 */
export async function planNeeds(api: ProduceApi, id: unknown, isAccessories: boolean) {
  const {data} = await api.producePlanDetail({id, partBit: isAccessories ? 8 : 4, wrapper: 'true'})
  const skus: PlanNeed[] | undefined = isAccessories ? data?.accessories : data?.fabrics
  if (!skus) throw new Error('没有取到用料明细，请稍后重试')
  const seen: number | undefined = isAccessories ? data.accessoriesSeen : data.fabricsSeen
  return {skus, seen, hasTaken: skus.some(({actualDosage}) => !!Number(actualDosage))}
}
