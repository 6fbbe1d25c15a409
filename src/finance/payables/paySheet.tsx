import {observer} from 'mobx-react-lite'
import {View} from 'react-native'
import {Figures} from '@/component/basics/figures'
import {Group} from '@/component/basics/group'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {inputRow} from '@/component/forms/form-store'
import {EditStore, type SaveRequest} from '@/component/screens/edit-screen'
import {editSheet} from '@/component/screens/edit-sheet'
import {FinApi} from '@/core/api'
import {numberUtil, yuan} from '@/core/numberUtil'
import {store} from '@/core/store'
import {sum} from '@/core/sum'
import {accountRow} from '../accounts/accountRow'
import type {FinAccount} from '../accounts/accountStores'
import {amountNamed} from '../passedOver'
import type {FinBillDetailStore} from './payablesStore'
import type {TraderAcct} from './traders'

type Payment = {
  /** Whom it goes to, and what of that the user sees. */
  payables: FinBillDetailStore
  /** It settles the bills of the days shown; otherwise it goes to the trader as he is. */
  isSettlement?: boolean
}

type Key = 'acctId' | 'totalMoney' | 'favorMoney' | 'remark'

/** A sum of money for a supplier or factory. */
@store
export class PayStore extends EditStore<Key> {
  protected readonly isFinal = true
  protected readonly headerName = 'mainBean'
  payment = {} as Payment
  /** The trader's totals as the user knows them. The list behind may have heard of another payment meanwhile. */
  private known: Partial<TraderAcct> = {}

  constructor(private finApi: FinApi) {
    super()
  }
  setPayment(payment: Payment) {
    this.payment = payment
    this.known = payment.payables.vuzavadInfo
  }
  /** What was paid ahead is enough, or returns are: no money goes out. */
  get isCovered() {
    const {isSettlement, payables} = this.payment
    return !!isSettlement && !payables.restCovered
  }
  private get owed() {
    return -(this.known.balMoney || 0)
  }
  /** Of all days: returns from before those that are settled lessen it. */
  get owedInAll() {
    return Math.max(this.owed, 0)
  }
  /** What is paid above that. Of some days no more is taken than is owed for them: the save says so. */
  get surplus() {
    const {isSettlement, payables} = this.payment
    const paid = sum((['totalMoney', 'favorMoney'] as const).map(key => this.itemPropsForKey<string>(key, 'value')))
    if (paid <= 0 || (isSettlement && paid > payables.restCovered)) return 0
    return Math.max(numberUtil.minus(paid, this.owedInAll), 0)
  }
  protected rows() {
    const {isSettlement, payables} = this.payment
    const {aheadMoney = 0} = payables.vuzavadInfo
    if (this.isCovered) return [inputRow<Key>('remark', '备注')]
    const mayComeBack = isSettlement ? payables.restCovered < 0 : aheadMoney > 0
    return [
      accountRow(),
      inputRow('totalMoney', '本次付款', '', {
        // Money that comes back is typed below 0.
        keyboardType: mayComeBack ? 'numbers-and-punctuation' : 'numeric',
        isRequired: true,
        missing: '请选择账户，并输入付款金额!',
      }),
      inputRow('favorMoney', '优惠', '', {keyboardType: 'numeric'}),
      inputRow('remark', '备注'),
    ]
  }
  protected content() {
    const {payables, isSettlement} = this.payment
    const {trader, covered} = payables
    if (isSettlement && !covered.isOpen) throw new Error('没有需要结算的订单')
    const {name: bankName, acctNo: bankCard} = this.itemPropsForKey<FinAccount>('acctId', 'chosen') ?? {}
    return {
      mainBean: {totalMoney: '0', ...this.params, ...trader, bankName, bankCard},
      seen: this.known.lastId,
      owedMoney: this.owed,
      ...(isSettlement && {
        startBillTime: covered.range?.from,
        endBillTime: covered.range?.to,
        owedMoney: covered.sum?.restMoney,
        owedInAll: this.owed,
      }),
    }
  }
  protected request(content: object, hashKey: string) {
    return {jsonParam: this.withHeader(content, {hashKey})}
  }
  protected write({jsonParam}: SaveRequest) {
    return this.finApi.savePayBill({jsonParam})
  }
  protected get basis() {
    const {tradeMoney, paidMoney, balMoney} = this.known
    return [tradeMoney, paidMoney, balMoney, this.payment.payables.covered.sum?.restMoney]
  }
  /** Somebody has paid since the user last saw it, or less is owed: he looks again before more money goes out. */
  protected async renew() {
    const {isCovered} = this
    const {payables, isSettlement} = this.payment
    await payables.refresh()
    if (isSettlement) await payables.readCovered()
    this.setPayment(this.payment)
    // What was paid ahead is no longer enough, or is now.
    if (isCovered !== this.isCovered) this.show()
    const [paid, rest] = isSettlement
      ? [payables.covered.sum?.paidMoney, payables.restCovered]
      : [this.known.paidMoney, this.owed]
    return `账款刚刚有变动：已付${yuan(paid)}，未付${yuan(rest)}，请核对后再付款`
  }
}

/** Why no money goes out. */
export function whyNothing({sum: {restMoney = 0} = {}, isOpen}: FinBillDetailStore['covered']) {
  if (restMoney) return `全部用预付款抵扣：${yuan(restMoney)}，不用再付款`
  return isOpen ? '应付和应退正好相抵，不用付款' : '这些单据已经结清，不用再付款'
}

/** What is settled, whatever the list behind was narrowed to. */
const Covered = observer(({payables}: {payables: FinBillDetailStore}) => {
  const {covered, days, vuzavadInfo, restCovered} = payables
  const {from = '', to = ''} = covered.range ?? {}
  const {settlementMoney, paidMoney, favorMoney, restMoney = 0} = covered.sum ?? {}
  const {aheadMoney} = vuzavadInfo
  return (
    <Group>
      <View style={{padding: r(12), gap: 10}}>
        <Txt size={13} color={DefaultTheme.colors.secondaryInfoColor}>
          {days.areAll ? '全部单据' : `${from.slice(0, 10)} 至 ${to.slice(0, 10)} 的全部单据`}
        </Txt>
        <Figures
          figures={[
            {title: '总金额', value: yuan(settlementMoney)},
            {title: '已付', value: yuan(paidMoney)},
            ...(favorMoney ? [{title: '优惠', value: yuan(favorMoney)}] : []),
            ...(aheadMoney && restMoney > 0 ? [{title: '预付', value: yuan(aheadMoney)}] : []),
            {title: '未付', value: yuan(restCovered), isRed: true},
          ]}
        />
        {!restCovered && (
          <Txt size={13} figures>
            {whyNothing(covered)}
          </Txt>
        )}
      </View>
    </Group>
  )
})

/** 96110 for 961.10 is noticed before it has left, and a return that these days don't show. */
export function questionOf({surplus, owedInAll, payment, itemPropsForKey}: PayStore) {
  if (!surplus) return ''
  const [money, favor] = [
    itemPropsForKey<string>('totalMoney', 'value'),
    itemPropsForKey<string>('favorMoney', 'value'),
  ]
  const paid = amountNamed({title: '本次付款', money: money || 0, favor})
  return payment.isSettlement
    ? `${paid}，总共未付只有${yuan(owedInAll)}：其他日期还有应退的款项。确认付款吗？`
    : `${paid}，未付只有${yuan(owedInAll)}。多出的${yuan(surplus)}将作为预付款，确认付款吗？`
}

export const pay = editSheet<PayStore, {id: number}, Payment>(PayStore, {
  title: '结算金额',
  setUp: ({store, params}) => store.setPayment(params),
  save: ({params}) => (params.isSettlement ? '确认结算' : '确认付款'),
  question: ({store}) => questionOf(store),
  saved: '操作成功!',
  below: ({params: {payables, isSettlement}}) => isSettlement && <Covered payables={payables} />,
})
