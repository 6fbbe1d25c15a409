/*
 * Payments to suppliers and factories, built by `payment`: with `cash: -1` the total leaves the
 * account.
 */
import {ServerBillType} from '@/core/enums'
import {payment, traderTypes} from './payment'

export const providerPayBill = payment({
  title: '付款单',
  type: ServerBillType.BILL_TYPE_PROVIDER_PAY_BILL,
  prefix: 'FK',
  trader: '收款方',
  traderTypes: [traderTypes.supplier, traderTypes.factory],
  cash: -1,
  surplus: '多付的钱请用“直接付款”',
})
