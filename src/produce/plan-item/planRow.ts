import type {PictureAddresses} from '@/core/doc/docSvc'

export enum ProducePlanFlag {
  invalidated = -1,
  notEffective = 0,
  inProduction = 1,
  finished = 3,
}

/** One process of a plan: how many pieces went into it, here or outside, and how many are through. */
export type ProcessProgress = {
  processId: number
  processName: string
  outNum?: number | string
  actualNum?: number | string
}

/** What a sheet or a question about a plan says of it: "MS7101 · 横机织片 · SC2701020007". */
export const nameOfPlan = (
  {matProductCode, planNo}: Partial<Pick<PlanRow, 'matProductCode' | 'planNo'>>,
  processName?: string,
) => [matProductCode, processName, planNo].filter(Boolean).join(' · ')

/** A production plan as lists show it. */
export type PlanRow = {
  id: number
  planNo: string
  /** Its style has other open plans, though it should have one only. */
  isOneOfSeveral?: boolean
  ver?: number
  flag: ProducePlanFlag
  productId: number
  matProductCode: string
  matProductName: string
  /** 1: processes are sent out to factories; 2: made in house. */
  produceMethod?: number
  plannedNum?: number | string
  deliveryNum?: number | string
  deliveryDiffNum?: number | string
  plannedDeliveryDate?: string
  planTime?: string
  accessoriesTakenStrategy?: number
  /** 0 while the material is still to be purchased or taken. */
  fabricPurFlag?: number
  fabricTakenFlag?: number
  accessoriesPurFlag?: number
  accessoriesTakenFlag?: number
  processProgress?: ProcessProgress[]
  productImgIds?: string
  qzCaption?: {createdBy?: string; deliveryFlag?: string}
  qzDocCaptions?: {productImgIds?: PictureAddresses[]}
}
