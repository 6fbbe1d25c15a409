/*
 * Receipts from clients, built by `payment`: with `cash: 1`, what settles bills raises the
 * account.
 */
import {ServerBillType} from '@/core/enums'
import {payment, traderTypes} from './payment'

export const clientPayBill = payment({
  title: '收款单',
  type: ServerBillType.BILL_TYPE_CLIENT_PAY_BILL,
  prefix: 'SK',
  trader: '客户',
  traderTypes: [traderTypes.client],
  cash: 1,
  surplus: '多收的钱请在“预付款”中录入',
})
