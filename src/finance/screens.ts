import {BalanceAccountFlowScreen} from './account-flow'
import {BalanceAccountDetailScreen, BalanceAccountScreen} from './accounts'
import {BalanceAdjustDetailScreen} from './balance-adjust'
import {ProductPurinDetailScreen} from './garment-purchase'
import {PayBillDetailScreen, PayBillScreen} from './pay-bill'
import {FinBillDetailScreen, FinBillScreen} from './payables'
import {PrepaymentListScreen, PrepaymentScreen} from './prepayment'
import {ReceiveBillBalanceDetailScreen} from './receipt-detail'
import {ReceiveBillScreen} from './receivables'
import {AccountsPayableScreen, WriteOffListScreen} from './samples'
import {FinBillBlanceScreen, ReceiveBillBalanceScreen} from './settlement'
import {CheckBillScreen} from './statement'

export const financeScreens = {
  FinBillScreen: () => FinBillScreen,
  FinBillDetailScreen: () => FinBillDetailScreen,
  FinBillBlanceScreen: () => FinBillBlanceScreen,
  PayBillScreen: () => PayBillScreen,
  PayBillDetailScreen: () => PayBillDetailScreen,
  BalanceAdjustDetailScreen: () => BalanceAdjustDetailScreen,
  ProductPurinDetailScreen: () => ProductPurinDetailScreen,
  ReceiveBillScreen: () => ReceiveBillScreen,
  ReceiveBillBalanceScreen: () => ReceiveBillBalanceScreen,
  ReceiveBillBalanceDetailScreen: () => ReceiveBillBalanceDetailScreen,
  CheckBillScreen: () => CheckBillScreen,
  BalanceAccountScreen: () => BalanceAccountScreen,
  BalanceAccountDetailScreen: () => BalanceAccountDetailScreen,
  BalanceAccountFlowScreen: () => BalanceAccountFlowScreen,
  PrepaymentListScreen: () => PrepaymentListScreen,
  PrepaymentScreen: () => PrepaymentScreen,
  AccountsPayableScreen: () => AccountsPayableScreen,
  WriteOffListScreen: () => WriteOffListScreen,
}
