import {ServerBillType} from '@/core/enums'
import {money, ref, text} from '../../store/fields'
import {bill} from '../../store/kind'
import {Refusal} from '../../store/refusal'

/** What a client has paid before there is a bill. It counts in his account and statement, and is used up by what he settles next. */
export const advanceReceipt = bill({
  title: '预付款',
  type: ServerBillType.BILL_TYPE_ADVANCE_RECEIPT_BILL,
  prefix: 'YF',
  fields: {
    clientId: ref('client', {need: '客户', search: true}),
    money: money({need: '金额', order: true}),
    remark: text({search: true}),
  },
})

advanceReceipt.rules = {
  work(bill) {
    if (!bill.money) throw new Refusal('请输入金额')
  },
  post: ({clientId, money}) => ({money: [{account: 'paid', owner: clientId, cents: money}]}),
}
