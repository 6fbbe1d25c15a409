import {StyleSheet, View} from 'react-native'
import {Card} from '@/component/basics/card'
import {Figures, widestOf} from '@/component/basics/figures'
import {Press} from '@/component/basics/press'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {DropSelector} from '@/component/choosers/drop-selector'
import {PagedStore} from '@/component/lists/paged-store'
import {listScreen} from '@/component/screens/list-screen'
import {FinApi} from '@/core/api'
import {yuan} from '@/core/numberUtil'
import {store} from '@/core/store'
import {wayTo} from '@/entries/wayTo'
import {TraderType} from '@/partner'

/** What somebody has delivered or worked in all, what of that is paid, and what is not. */
export type TraderAcct = {
  traderId: number
  traderName: string
  traderType: TraderType
  traderSubType?: number
  tradeMoney?: number
  paidMoney?: number
  favorMoney?: number
  /** What of that was paid for no bill yet. */
  aheadMoney?: number
  balMoney?: number
  /** What was entered since has a higher id. */
  lastId?: number
}

type Owed = {total?: number; paid?: number; favor?: number; rest?: number}

/** What was given up is told where there is any: without it the others wouldn't add up. */
export const owedFigures = ({total, paid, favor, rest}: Owed) => [
  {title: '总金额', value: yuan(total)},
  {title: '已付金额', value: yuan(paid)},
  ...(favor ? [{title: '优惠', value: yuan(favor)}] : []),
  {title: '未付金额', value: yuan(rest), isRed: true},
]

export const figuresOf = ({tradeMoney, paidMoney, favorMoney, balMoney}: Partial<TraderAcct>) =>
  owedFigures({total: tradeMoney, paid: paidMoney, favor: favorMoney, rest: balMoney && -balMoney})

@store
export class FinBillStore extends PagedStore<TraderAcct> {
  /** Processing factories, otherwise suppliers. */
  isVuzavad = true

  constructor(private finApi: FinApi) {
    super()
  }
  setIsVuzavad(isVuzavad: boolean) {
    this.isVuzavad = isVuzavad
  }
  get widest() {
    return widestOf(this.source.map(figuresOf))
  }
  protected params() {
    return {traderType: this.isVuzavad ? TraderType.processingVuzavad : TraderType.provider}
  }
  protected request(query: object) {
    return this.finApi.finTraderAcctList(query)
  }
}

const kinds = ['加工厂', '供应商']

/** Whom the factory owes money. */
export const FinBillScreen = listScreen(FinBillStore, {
  noun: ({store}) => `应付${kinds[store.isVuzavad ? 0 : 1]}的账款`,
  nothing: ({store, navigation}) =>
    store.isVuzavad
      ? {hint: '接收委外加工后，会出现在这里', way: wayTo('processOutSourcePurIn', navigation)}
      : {hint: '采购入库后，会出现在这里', way: wayTo('fabricPurchase', navigation)},
  title: '应付',
  placeholder: '输入名称搜索',
  top: ({store, reload}) => (
    <View style={styles.kind}>
      <DropSelector
        options={kinds}
        chosen={store.isVuzavad ? 0 : 1}
        onSelect={place => {
          store.setIsVuzavad(!place)
          reload()
        }}
      />
    </View>
  ),
  row: (trader, {store, navigation, refresh}) => (
    <Card>
      <Press
        label={trader.traderName}
        onPress={() => navigation.push('FinBillDetailScreen', {vuzavadInfo: {...trader}, completionHandler: refresh})}
        style={styles.trader}
      >
        <Txt size={15} bold>
          {trader.traderName}
        </Txt>
        <Figures figures={figuresOf(trader)} among={store.widest} />
      </Press>
    </Card>
  ),
})

const styles = StyleSheet.create({
  kind: {
    flexDirection: 'row',
    paddingHorizontal: r(16),
    paddingTop: 4,
    backgroundColor: DefaultTheme.colors.primaryBackgroundColor,
  },
  trader: {padding: r(12), gap: 10},
})
