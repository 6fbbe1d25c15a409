import Pencil from 'lucide-react-native/icons/pencil'
import {DefaultTheme} from '@/component/basics/theme'
import {filterOf, isVoidRow, openDaysRow} from '@/component/lists/search-filter-store'
import {BillListStore, billListScreen, type Seen} from '@/component/screens/bill-list'
import {type Answered, OrderApi} from '@/core/api'
import {permissionMap} from '@/core/permissionMap'
import {store} from '@/core/store'

const {saleOrder} = permissionMap.workbench.order

type SalesOrder = Answered<'salesOrder'> & {
  orderNo?: string
  sendNum?: number
  restMoney?: number
  editable?: 0 | 1
}

@store
export class OrderListStore extends BillListStore<SalesOrder> {
  protected rights = saleOrder
  readonly filterStore = filterOf(() => [openDaysRow('orderTime'), isVoidRow()])

  constructor(private orderApi: OrderApi) {
    super()
  }
  mayEdit({editable}: SalesOrder) {
    return editable === 1 && this.may(saleOrder.update)
  }
  protected request(query: object) {
    return this.orderApi.orderList(query)
  }
  protected invalidate(seen: Seen) {
    return this.orderApi.deleteOrder(seen)
  }
}

const bold = {type: 'boldValue'} as const
const red = {color: DefaultTheme.colors.redColor}

export const OrderListScreen = billListScreen(OrderListStore, {
  title: '订单',
  noun: '订单',
  placeholder: '输入客户名称、订单批次号搜索',
  question: '确认作废该订单吗？',
  invalidated: '操作成功!',
  screen: () => 'OrderDetailScreen',
  card: () => [
    {type: 'boldValue', key: 'qzCaption.clientId'},
    {type: 'billno', title: '订单批次', key: 'orderNo'},
    {type: 'normal', title: '交货日期', key: 'plannedDeliveryDate', dateFormat: 'YYYY-MM-DD'},
    {
      type: 'boldValue',
      seperate: true,
      title: [
        {title: '应收金额', valuePrefix: '¥', ...bold},
        {title: '待收', valuePrefix: '¥', valueStyle: red, ...bold},
      ],
      key: ['settlementMoney', 'restMoney'],
    },
    {
      type: 'boldValue',
      seperate: true,
      title: [
        {title: '总数', ...bold},
        {title: '已发', ...bold},
      ],
      key: ['totalNum', 'sendNum'],
    },
    {
      type: 'bottom',
      seperate: true,
      title: [{title: '操作人'}, {title: '操作时间', dateFormat: 'YYYY-MM-DD HH:mm'}],
      key: ['qzCaption.createdBy', 'updatedDate'],
    },
  ],
  menu: (order, {store, navigation, refresh}) => [
    store.mayEdit(order) && {
      title: '编辑',
      icon: Pencil,
      onPress: () => navigation.push('AddOrderScreen', {id: String(order.id), completionHandler: refresh}),
    },
  ],
  add: ({store, navigation, reload}) =>
    store.canAdd
      ? {title: '新增订单', open: () => navigation.push('AddOrderScreen', {completionHandler: reload})}
      : undefined,
})
