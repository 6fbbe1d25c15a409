import {states} from '../../fixed/states'
import {code, day, pieces, qty, ref} from '../../store/fields'
import {bill} from '../../store/kind'
import {sum} from '../../store/num'
import {garmentCell} from '../material/cell'

/** Garments of a plan that somebody makes elsewhere from beginning to end. No screen makes one; what comes is stocked in. */
export const outsourceProduceBill = bill({
  title: '待入库单',
  type: 0,
  prefix: 'WF',
  isFinal: true,
  fields: {
    producePlanId: ref('producePlan', {need: '生产计划', search: true}),
    exceptDeliveryDate: day({title: '预计交期', order: true}),
    totalNum: qty({computed: true, order: true}),
    /** With `order` the index has it: lists filter by it. */
    receiptFlag: code(states.receiptFlag, {computed: true, order: true}),
  },
  lines: {
    details: {
      ...garmentCell({key: true}),
      num: pieces({amount: '数量'}),
    },
  },
})

outsourceProduceBill.rules = {
  work(bill, {details}) {
    bill.totalNum = sum(details.map(line => line.num))
  },
}
