import {DeliverDetailScreen} from './delivery'
import {DeliverRecordDetailScreen} from './delivery-list/record'
import {DeliverRecordScreen} from './delivery-list/records'
import {DeliverScreen} from './delivery-list/waiting'
import {AddOrderScreen} from './order'
import {OrderDetailScreen} from './order-detail'
import {OrderListScreen} from './order-list'
import {BalanceScreen} from './settlement'

export const salesScreens = {
  AddOrderScreen: () => AddOrderScreen,
  OrderListScreen: () => OrderListScreen,
  OrderDetailScreen: () => OrderDetailScreen,
  BalanceScreen: () => BalanceScreen,
  DeliverScreen: () => DeliverScreen,
  DeliverDetailScreen: () => DeliverDetailScreen,
  DeliverRecordScreen: () => DeliverRecordScreen,
  DeliverRecordDetailScreen: () => DeliverRecordDetailScreen,
}
