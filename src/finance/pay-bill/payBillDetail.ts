import {DetailStore, detailScreen, type Id} from '@/component/screens/detail-screen'
import {FinApi, type FullAnswered} from '@/core/api'
import {yuan} from '@/core/numberUtil'
import {store} from '@/core/store'

/** What of a payment came out of what was paid ahead, or went into it: with that its lines add up. */
export function aheadFigure({aheadMoney = 0, totalMoney}: {aheadMoney?: number; totalMoney?: number | null} = {}) {
  if (!aheadMoney) return []
  const cameOut = Number(totalMoney) < 0 ? '退回预付' : '预付抵扣'
  return [{title: aheadMoney > 0 ? '转入预付' : cameOut, value: yuan(Math.abs(aheadMoney))}]
}

type PayBill = FullAnswered<'providerPayBill'>

@store
export class PayBillDetailStore extends DetailStore<
  PayBill['mainBean'] & {aheadMoney?: number},
  PayBill['details'][number]
> {
  constructor(private finApi: FinApi) {
    super()
  }
  protected read(id: Id) {
    return this.finApi.payBillDetail({id, wrapper: true})
  }
}

export const PayBillDetailScreen = detailScreen(PayBillDetailStore, {
  title: '付款单详情',
  figures: ({store: {record}}) => [
    {title: '付款金额', value: yuan(record?.totalMoney)},
    {title: '优惠', value: yuan(record?.favorMoney), isRed: true},
    ...aheadFigure(record),
  ],
  facts: () => [
    {type: 'billno', title: '批次', key: 'billNo'},
    {type: 'normal', title: '收款方', key: 'qzCaption.traderId'},
    {type: 'normal', title: [{title: '收款银行'}, {}], key: ['bankName', 'bankCard']},
    {type: 'normal', title: '付款账户', key: 'qzCaption.acctId'},
    {type: 'normal', title: '备注', key: 'remark'},
    {type: 'normal', title: '操作时间', key: 'billTime', dateFormat: 'YYYY-MM-DD'},
  ],
  lines: {
    title: '结算详情',
    card: () => [
      {type: 'billno', title: '批次', key: 'relBillNo'},
      {type: 'normal', title: '源单类型', key: 'qzCaption.origBillType'},
      {type: 'normal', title: '应付金额', key: 'settlementMoney', valuePrefix: '¥'},
      {type: 'normal', title: '已付金额', key: 'payMoney', valuePrefix: '¥'},
      {type: 'normal', title: '优惠', key: 'favorMoney', valuePrefix: '¥'},
    ],
  },
})
