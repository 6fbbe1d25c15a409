import {DefaultTheme} from '@/component/basics/theme'
import {billListScreen} from '@/component/screens/bill-list'
import {wayTo} from '@/entries/wayTo'
import {PayBillStore} from './payBillStores'

export {PayBillDetailScreen} from './payBillDetail'

const red = {color: DefaultTheme.colors.redColor}

/** Receipts from clients with `isRecBill`, otherwise payments to suppliers and factories. */
export const PayBillScreen = billListScreen(PayBillStore, {
  noun: ({store}) => (store.isRecBill ? '收款单' : '付款单'),
  title: ({store}) => (store.isRecBill ? '收款单' : '付款单'),
  nothing: ({store, navigation}) =>
    store.isRecBill
      ? {hint: '结算应收单后，会出现在这里', way: wayTo('receiveBill', navigation)}
      : {hint: '付款后，会出现在这里', way: wayTo('finBill', navigation)},
  setUp: ({store, params}) => store.setIsRecBill(!!params.isRecBill),
  placeholder: '请输入',
  question: '确认作废该订单吗？',
  invalidated: '操作成功!',
  screen: (_bill, {store}) => (store.isRecBill ? 'ReceiveBillBalanceDetailScreen' : 'PayBillDetailScreen'),
  card: (_bill, {store}) => [
    {type: 'billno', title: '批次', key: 'billNo'},
    {type: 'normal', title: '收款方', key: 'qzCaption.traderId'},
    {
      type: 'boldValue',
      seperate: true,
      title: [
        {title: store.isRecBill ? '收款金额' : '付款金额', type: 'boldValue', valuePrefix: '¥'},
        {title: '优惠', type: 'boldValue', valuePrefix: '¥', valueStyle: red},
      ],
      key: ['totalMoney', 'favorMoney'],
    },
    {type: 'bottom', title: '付款日期', key: 'billTime', dateFormat: 'YYYY-MM-DD'},
  ],
})
