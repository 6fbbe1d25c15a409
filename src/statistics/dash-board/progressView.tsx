import {observer} from 'mobx-react-lite'
import {useEffect, useMemo} from 'react'
import {View} from 'react-native'
import {r} from '@/component/basics/theme'
import type {Nothing} from '@/component/lists/empty-view'
import {RefreshListView} from '@/component/lists/refresh-list-view'
import {type AppNavigation, useAppNavigation} from '@/component/screens/navigation'
import {useFresh} from '@/component/screens/screen/useFresh'
import {localizeKey} from '@/core/i18n'
import {useGlobalData, useLocalStore, withLocalStore} from '@/core/inject'
import {UserStore} from '@/core/session/userStore'
import {wayTo} from '@/entries/wayTo'
import {onBack} from '@/platform/back'
import type {ChartRow} from '../charts/axis'
import {type ChartCardProps, ChartCardView} from '../charts/chartCardView'
import {nothingInDays} from '../reports/nothingInDays'
import {DashDateRangeView, timesOf} from './dateRangeView'
import {showProcessProgress} from './processDetail'
import {ProductInfoView, picturesOf} from './productInfoView'
import {type CardKey, DashProgressStore} from './progressStore'
import {showStyleProgress} from './styleDetail'

const outAndBack = () => [
  {title: localizeKey('outSourceNum'), color: '#FFD1AD', key: 'outNum'},
  {title: localizeKey('receiveNum'), color: '#FF9F54', key: 'receiveNum'},
]

const styleName = (row: ChartRow) => (
  <ProductInfoView
    productInfo={{
      imageUrl: picturesOf(row, 'productImgIds'),
      productCode: row.matProductCode,
      productName: row.matProductName,
    }}
  />
)

/** How each card differs; `query` is what it sends beside the page. */
function cardOf(key: CardKey, store: DashProgressStore, navigation: AppNavigation): ChartCardProps {
  const {days, statisticApi} = store
  const nothing = (ever: Nothing) => nothingInDays({days, onWiden: store.reload, ever})
  const sentOut = nothing({hint: '工序外发后，这里会自动汇总'})
  const billTimes = timesOf(days, 'billTime')
  const planTimes = timesOf(days, 'planTime')
  const cards: Record<CardKey, ChartCardProps> = {
    process: {
      title: localizeKey('processName'),
      legends: outAndBack(),
      request: statisticApi.processOutReceiveDiffByProcess,
      requestPrams: billTimes,
      typeKey: 'qzCaption.processId',
      nothing: sentOut,
      onClickItem: itemInfo => showProcessProgress({type: 'process', itemInfo, params: billTimes}),
    },
    processVuzavad: {
      title: localizeKey('processVuzavad'),
      legends: outAndBack(),
      request: statisticApi.processOutReceiveDiffByVuzavad,
      requestPrams: billTimes,
      typeKey: 'qzCaption.processVuzavadId',
      nothing: sentOut,
      onClickItem: itemInfo => showProcessProgress({type: 'processProvider', itemInfo, params: billTimes}),
    },
    mat: {
      title: localizeKey('mat'),
      legends: [
        {title: localizeKey('productionNum'), color: '#FFD1AD', key: 'plannedNum'},
        {title: localizeKey('purInNum'), color: '#FF9F54', key: 'deliveryNum'},
      ],
      request: statisticApi.summaryByProduct,
      requestPrams: {orderBy: 'plannedNum desc', flag: 1, ...planTimes},
      renderType: styleName,
      nothing: nothing({hint: '下单后，这里会自动汇总', way: wayTo('processOrdering', navigation)}),
      typeWidth: r(100),
      splitNumber: 5,
      onClickItem: productInfo => showStyleProgress({productInfo, params: planTimes}),
    },
  }
  return cards[key]
}

/** What was sent out against what has come back: by process, by factory, by style. */
export const DashProgressView = withLocalStore(
  observer(() => {
    const store = useLocalStore<DashProgressStore>()
    const userStore = useGlobalData(UserStore)
    const navigation = useAppNavigation()
    const {source, scrollKey} = store
    // Each card reads its own figures anew; those of new days are other cards.
    useFresh(() => store.days.hasMovedOn() && store.reload())
    const cards = useMemo(() => source.map(key => ({key, ...cardOf(key, store, navigation)})), [source])
    useEffect(() => {
      if (scrollKey === 'contianer') return
      return onBack(() => {
        store.updateScrollKey(scrollKey)
        userStore.setHideBottomBar(false)
        return true
      })
    }, [store, userStore, scrollKey])
    const card = ({key, ...props}: (typeof cards)[number]) => (
      <ChartCardView key={key} {...props} canScroll={key === scrollKey} onExpand={() => store.updateScrollKey(key)} />
    )
    return (
      <View style={{flex: 1}}>
        <DashDateRangeView days={store.days} onChange={store.reload} />
        {scrollKey === 'contianer' ? (
          <RefreshListView
            data={cards}
            renderItem={({item}) => card(item)}
            onHeaderRefresh={store.reload}
            footerNoMoreDataText=""
          />
        ) : (
          cards.filter(({key}) => key === scrollKey).map(card)
        )}
      </View>
    )
  }),
  DashProgressStore,
)
