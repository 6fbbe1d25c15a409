import type {ProduceApi} from '@/core/api'

/** An operation of the table, and what else it is asked by. */
type Behind = [method: keyof ProduceApi, asked?: object]
type Numbers = {sum: Record<string, Behind>; day: Record<string, Behind>}

const toIssue = {inOutType: 0}
const toReturn = {inOutType: 2}

/**
 * Behind each number of a plan that can be tapped stand rows that add up to it: which operation answers them, for the
 * whole plan or one factory, and for one day. The names are those of the fields that hold the numbers.
 */
export const numbers = {
  product: {
    sum: {
      plannedNum: ['getProduceRecordDetail'],
      deliveryNum: ['getProducePlanInvDetail'],
      deliveryDiffNum: ['getProducePlanInvDiff'],
    },
    day: {planNum: ['recordDetailByDate'], invInNum: ['invInDetailByDate']},
  },
  fabric: {
    // What was topped up counts as taken; of a day the server adds it itself.
    sum: {send: ['fabricTakenByPlan', {inOutTypes: '0,1'}], refund: ['fabricTakenByPlan', {inOutTypes: '2'}]},
    day: {takenNum: ['vuzavadTakenBillDetail', toIssue], refundNum: ['vuzavadTakenBillDetail', toReturn]},
  },
  accessory: {
    sum: {send: ['accessoriesTakenByPlan', {inOutTypes: '0,1'}], refund: ['accessoriesTakenByPlan', {inOutTypes: '2'}]},
    day: {
      takenNum: ['accessoriesVuzavadTakenBillDetail', toIssue],
      refundNum: ['accessoriesVuzavadTakenBillDetail', toReturn],
    },
  },
  outSource: {
    sum: {
      outSum: ['getProcessOutDetailByPlan'],
      receiveSum: ['getProcessReceiveDetailByPlan'],
      diffNum: ['getProcessReceiveDiffByPlan'],
    },
    day: {
      outSum: ['processSendToVuzavadSummaryByDate'],
      receiveSum: ['processReceiveForVuzavadSummaryByDate'],
    },
  },
} satisfies Record<string, Numbers>

export type SectionKey = keyof typeof numbers
/** In all, or day by day. */
export type By = 'sum' | 'day'

/** Whom and what a number counts; of the plan as a whole, nothing. */
export type NumberRow = {
  processId?: number
  processName?: string
  processorTypeId?: number
  processingVuzavadId?: number
  processingVuzavadName?: string
  /** Beside material the factory has these names. */
  vuzavadId?: number
  vuzavadName?: string
  /** As it is shown, with its year where that isn't this one. */
  date?: string
  day?: string
  [number: string]: unknown
}

export type PlanNumber = {section: SectionKey; by: By; field: string; row?: NumberRow}

export const behind = ({section, by, field}: Omit<PlanNumber, 'row'>): Behind | undefined =>
  (numbers[section] as Numbers)[by][field]

/** The style comes with garments, so that they can be shown by colour and size. */
export type RowsBehind = {rows: any[]; style?: object}

export async function rowsBehind(
  api: ProduceApi,
  plan: {id: number; productId: number},
  {row = {}, ...number}: PlanNumber,
): Promise<RowsBehind> {
  const found = behind(number)
  if (!found) throw new Error(`没有${number.field}的明细`)
  const [method, asked] = found
  const {processId, processorTypeId, processingVuzavadId = row.vuzavadId, day} = row
  const {data} = await api[method]({
    producePlanId: plan.id,
    matProductId: plan.productId,
    processId,
    processorTypeId,
    processingVuzavadId,
    date: day,
    wrapper: true,
    ...asked,
  })
  return {rows: data.details ?? data.rows, style: data.simpleProductInfo ?? data.simpleProduceInfo}
}
