import type {SkuRow} from '@/component/quantities/quantity-grid'
import type {SaveRequest} from '@/component/screens/edit-screen'

type Id = number | string

/** What is sent out or taken back: one process of one plan. */
export type Work = {producePlanId?: Id; processId?: Id}

/** What the sheet of a process brings; `id` is a bill that is changed. */
export type WorkParams = Work & {
  id?: Id
  processItem?: {processName?: string}
  /** 0 after the last process. */
  nextProcessId?: number
  isLastItem?: boolean
  /** What its head says of the plan, and that of the sheet to which it leads. */
  about?: string
  nextAbout?: string
}

export type Received = {
  productId: Id
  style: object
  /** All colours and sizes of which the factory was sent some. */
  cells: SkuRow[]
  lines: {qualityFlag: number; spec1Id: Id; spec2Id: Id; num: string}[]
}

/** What was saved in the sheet, and where it leads. */
export type WorkSaved = {id?: Id; next?: 'stockIn' | 'send'; received?: Received}

/** Both bills have a field in their header for the key that makes a save count once. */
export const withKey = ({mainBean, ...rest}: {mainBean?: object}, hashKey: string): SaveRequest => ({
  jsonParam: {...rest, mainBean: {...mainBean, hashKey}},
})
