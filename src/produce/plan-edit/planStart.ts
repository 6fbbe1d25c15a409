import type {Id} from '@/component/forms/form-store'
import type {Answered, ProduceApi} from '@/core/api'
import type {PlanNeed} from '@/core/material/skuLine'
import type {ProductFull} from '@/material'
import {ProducePlanFlag} from '../plan-item/planRow'
import type {OrderInfo} from './orders'

/** `recordSeq` is that of its last order. */
type Plan = Answered<'producePlan'> & {recordSeq: number; plannedNum: number}

/** What the form begins with. */
export type PlanStart = {
  plan?: Plan
  /** What that plan takes of fabric, where it was made from the fabric at hand. */
  needs?: PlanNeed[]
  order?: OrderInfo
  style?: ProductFull
}

export const isByFabric = ({inputType}: Plan) => String(inputType) === '2'

const isOpen = (flag?: number) => flag === ProducePlanFlag.notEffective || flag === ProducePlanFlag.inProduction

/** Fails where nothing can be added to it any more. */
export async function readPlan(api: ProduceApi, id: Id): Promise<Plan> {
  const {data} = await api.producePlanDetail({id, partBit: 3, wrapper: true})
  if (!data?.producePlan) throw new Error('没有找到这个生产计划')
  const {flag, billNo, qzCaption} = data.producePlan
  if (isOpen(flag)) return data.producePlan
  throw new Error(`生产计划${billNo}${qzCaption?.flag}，不能再下单`)
}

export const readNeeds = async (api: ProduceApi, id: Id): Promise<PlanNeed[]> =>
  (await api.producePlanDetail({id, partBit: 4, wrapper: true})).data?.fabrics ?? []

/** The plan to which further orders for a style are added. */
export const lastPlanOf = async (api: ProduceApi, matProductId: Id): Promise<Id | undefined> =>
  (await api.lastValidProducePlanByProductId({matProductId})).data?.lastProducePlanId
