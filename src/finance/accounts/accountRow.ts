import {chooseRow} from '@/component/forms/form-store'
import {accountName, type FinAccount} from './accountStores'

/** Which of the factory's accounts the money goes through. */
export const accountRow = () =>
  chooseRow(
    'acctId',
    '账户',
    {},
    {
      isRequired: true,
      missing: '请选择账户，并输入付款金额!',
      placeholder: '请选择',
      chooseOn: {screen: 'BalanceAccountScreen'},
      named: (account: FinAccount) => ({id: account.id, name: accountName(account)}),
    },
  )
