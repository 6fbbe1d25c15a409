import {BalanceAdjustDetailScreen} from './balance-adjust'
import {PayBillDetailScreen, PayBillScreen} from './pay-bill'

export const financeScreens = {
  PayBillScreen: () => PayBillScreen,
  PayBillDetailScreen: () => PayBillDetailScreen,
  BalanceAdjustDetailScreen: () => BalanceAdjustDetailScreen,
}
