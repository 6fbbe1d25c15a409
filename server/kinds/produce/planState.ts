import {ServerBillType} from '@/core/enums'
import type {Books} from '../../store/books'
import {Refusal} from '../../store/refusal'

/** The states beside -1, void. */
export const planState = {notEffective: 0, producing: 1, finished: 3}

/** What was still outside when a plan was finished: garments, and material that was left over. */
const late: number[] = [
  ServerBillType.BILL_TYPE_PROCESS_RECEIVE_BILL,
  ServerBillType.BILL_TYPE_PRODUCE_PLAN_INV_BILL,
  ServerBillType.BILL_TYPE_FABRIC_TAKEN_BILL_REFUND,
  ServerBillType.BILL_TYPE_ACCESSORIES_TAKEN_BILL_REFUND,
]

/** The plan for which a bill of this type is made or changed, or a bundle handed on; refused if it no longer takes it. */
export function planFor(books: Books, planId: number, type: ServerBillType | 'bundle') {
  const plan = books.find('producePlan', planId)
  if (plan.flag < 0) throw new Refusal(`生产计划${plan.billNo}已作废`, 'closed')
  if (plan.flag === planState.notEffective) throw new Refusal(`生产计划${plan.billNo}未生效，请先让它生效`, 'closed')
  if (plan.flag === planState.finished && type !== 'bundle' && !late.includes(type))
    throw new Refusal(`生产计划${plan.billNo}已结束`, 'closed')
  return plan
}
