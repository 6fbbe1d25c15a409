import {Figures} from '@/component/basics/figures'
import {Group} from '@/component/basics/group'
import {inputRow} from '@/component/forms/form-store'
import {EditStore, type SaveRequest} from '@/component/screens/edit-screen'
import {editSheet} from '@/component/screens/edit-sheet'
import {FinApi} from '@/core/api'
import {store} from '@/core/store'
import {accountRow} from '../accounts/accountRow'
import {yuan} from './traders'

export type Payment = {
  trader: {traderId: number; traderType: number}
  /** The bills that it settles; without them it goes to the trader as he is. */
  bills?: {startBillTime: string; endBillTime: string}
  sums?: {settlementMoney?: number; paidMoney?: number; restMoney?: number}
}

/** A sum of money for a supplier or factory. */
@store
class PayStore extends EditStore<'acctId' | 'totalMoney' | 'favorMoney' | 'remark'> {
  protected readonly isFinal = true
  protected readonly headerName = 'mainBean'
  payment = {} as Payment

  constructor(private finApi: FinApi) {
    super()
  }
  setPayment(payment: Payment) {
    this.payment = payment
  }
  protected rows() {
    const numeric = {keyboardType: 'numeric'} as const
    return [
      accountRow(),
      inputRow('totalMoney', '本次付款', '', {
        ...numeric,
        isRequired: true,
        missing: '请选择账户，并输入付款金额!',
      }),
      inputRow('favorMoney', '优惠', '', numeric),
      inputRow('remark', '备注'),
    ]
  }
  protected content() {
    const {trader, bills} = this.payment
    return {mainBean: {...this.params, ...trader}, ...bills}
  }
  protected request(content: object, hashKey: string) {
    return {jsonParam: this.withHeader(content, {hashKey})}
  }
  protected write({jsonParam}: SaveRequest) {
    return this.finApi.savePayBill({jsonParam})
  }
}

export const pay = editSheet<PayStore, {id: number}, Payment>(PayStore, {
  title: '结算金额',
  setUp: ({store, params}) => store.setPayment(params),
  save: ({params}) => (params.bills ? '确认结算' : '确认付款'),
  saved: '操作成功!',
  below: ({params: {sums}}) =>
    sums && (
      <Group>
        <Figures
          style={{padding: 12}}
          figures={[
            {title: '总金额', value: yuan(sums.settlementMoney)},
            {title: '已付', value: yuan(sums.paidMoney)},
            {title: '未付', value: yuan(sums.restMoney), isRed: true},
          ]}
        />
      </Group>
    ),
})
