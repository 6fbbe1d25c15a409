import {ServerBillType} from '@/core/enums'
import {int, money, ref, text} from '../../store/fields'
import {bill} from '../../store/kind'
import {Refusal} from '../../store/refusal'
import {momentOf} from '../../time'

/** Raises or lowers what is owed to a trader, without goods or work: it is settled like any of his bills. */
export const balanceAdjust = bill({
  title: '账款调整',
  type: ServerBillType.BILL_TYPE_FIN_TRADER_BALANCE_ADJUST_BILL,
  prefix: 'TZ',
  isFinal: true,
  fields: {
    traderId: ref('trader', {need: '往来单位', search: true, retired: true}),
    traderType: int({title: '往来单位类型'}),
    money: money({need: '调整金额', signed: true, order: true}),
    remark: text({search: true}),
  },
})

balanceAdjust.rules = {
  work(bill) {
    if (!bill.money) throw new Refusal('请输入调整金额!')
    // The sheet asks for a day.
    bill.billTime = momentOf(bill.billTime.slice(0, 10))
  },
  post: ({id, traderId, money}) => ({
    money: [{account: 'traded', owner: traderId, forBill: id, cents: money}],
  }),
}
