import {dateRow, inputRow} from '@/component/forms/form-store'
import {EditStore, type SaveRequest} from '@/component/screens/edit-screen'
import {editSheet} from '@/component/screens/edit-sheet'
import {FinApi} from '@/core/api'
import {DateUtils} from '@/core/date'
import {store} from '@/core/store'
import {plainNumber} from '@/core/typedNumber'

type Trader = {traderId: number; traderType: number}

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
  protected rows() {
    return [
      dateRow('billTime', '日期', DateUtils.currentDate()),
      inputRow('money', '调整金额', '', {
        keyboardType: 'numbers-and-punctuation',
        autoFocus: true,
        isRequired: true,
        missing: refusal,
        refuse: text => (Number(plainNumber(text)) ? undefined : refusal),
      }),
      inputRow('remark', '备注'),
    ]
  }
  protected content() {
    return {...this.trader, ...this.params}
  }
  protected write(request: SaveRequest) {
    return this.finApi.updateBalanceAdjust(request)
  }
}

export const adjustBalance = editSheet<AdjustStore, {id: number}, Trader>(AdjustStore, {
  title: '账款调整',
  maskClosable: false,
  setUp: ({store, params}) => store.setTrader({traderId: params.traderId, traderType: params.traderType}),
  save: '确认调整',
  saved: '操作成功!',
})
