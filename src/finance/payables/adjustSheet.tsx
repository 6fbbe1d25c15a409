import {observer} from 'mobx-react-lite'
import {Figures} from '@/component/basics/figures'
import {dateRow, inputRow} from '@/component/forms/form-store'
import {EditStore, type SaveRequest} from '@/component/screens/edit-screen'
import {editSheet} from '@/component/screens/edit-sheet'
import {FinApi} from '@/core/api'
import {DateUtils} from '@/core/date'
import {numberUtil, yuan} from '@/core/numberUtil'
import {store} from '@/core/store'
import {plainNumber} from '@/core/typedNumber'
import type {TraderAcct} from './traders'

type Trader = Pick<TraderAcct, 'traderId' | 'traderType' | 'balMoney' | 'lastId'>

const refusal = '请输入调整金额!'

/** What is owed and no bill tells of; below 0 it lessens the debt. */
@store
class AdjustStore extends EditStore<'billTime' | 'money' | 'remark'> {
  protected readonly isFinal = true
  trader = {} as Trader

  constructor(private finApi: FinApi) {
    super()
  }
  setTrader(trader: Trader) {
    this.trader = trader
  }
  /** What he is owed now. */
  get owedNow() {
    return -(this.trader.balMoney || 0)
  }
  protected rows() {
    return [
      dateRow('billTime', '日期', DateUtils.currentDate()),
      inputRow('money', '调整金额', '', {
        keyboardType: 'numbers-and-punctuation',
        placeholder: '扣款请输入负数',
        autoFocus: true,
        isRequired: true,
        missing: refusal,
        refuse: text => (Number(plainNumber(text)) ? undefined : refusal),
      }),
      inputRow('remark', '备注'),
    ]
  }
  /** What he will be owed. */
  get owed() {
    return numberUtil.plus(this.owedNow, Number(plainNumber(this.itemPropsForKey('money', 'value') || '0') ?? 0))
  }
  protected content() {
    const {traderId, traderType, lastId: seen} = this.trader
    return {traderId, traderType, seen, ...this.params}
  }
  /** Somebody else may have adjusted the same. */
  protected async renew() {
    const {traderId, traderType} = this.trader
    const {data} = await this.finApi.finTraderAcctList({wrapper: true, traderId, traderType})
    this.setTrader({...this.trader, ...data?.rows[0]})
    return `刚刚有人调整过账款：现在未付${yuan(this.owedNow)}，请核对后再调整`
  }
  protected write(request: SaveRequest) {
    return this.finApi.updateBalanceAdjust(request)
  }
}

/** Says which sign deducts. */
const Owed = observer(({store}: {store: AdjustStore}) => (
  <Figures
    figures={[
      {title: '现在未付', value: yuan(store.owedNow)},
      {title: '调整后未付', value: yuan(store.owed), isRed: true},
    ]}
  />
))

export const adjustBalance = editSheet<AdjustStore, {id: number}, Trader>(AdjustStore, {
  title: '账款调整',
  maskClosable: false,
  setUp: ({store, params}) => store.setTrader(params),
  sums: ({store}) => <Owed store={store} />,
  save: '确认调整',
  saved: '操作成功!',
})
