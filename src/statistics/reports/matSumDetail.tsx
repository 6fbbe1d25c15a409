import {observer} from 'mobx-react-lite'
import {ScrollView, View} from 'react-native'
import {Page} from '@/component/basics/page'
import {r} from '@/component/basics/theme'
import {GroupByView, type GroupColumn} from '@/component/lists/group-by-view'
import {ProductLine} from '@/component/pictures/product-line'
import {atRight} from '@/component/quantities/data-table-view/column'
import {NavigationHeader} from '@/component/screens/navigation-header'
import {useAt} from '@/component/screens/screen'
import {needing} from '@/component/screens/screen/needing'
import {useFresh} from '@/component/screens/screen/useFresh'
import {useLoading} from '@/component/screens/screen/useLoading'
import {type RowFrom, StatisticApi} from '@/core/api'
import {withLocalStore} from '@/core/inject'
import {store} from '@/core/store'
import {daysAs} from './reportStore'

type Row = RowFrom<StatisticApi['summaryByProcessAndProFact']>

/** One style's work: by process, and by whoever does it. */
@store
export class MatSumDetailStore {
  sourceData: Row[] = []

  constructor(private statisticApi: StatisticApi) {}

  async fetchPlanSumDetailData({goodsItem, billTimeGte: start, billTimeLte: end}: any) {
    const {data} = await this.statisticApi.summaryByProcessAndProFact({
      wrapper: true,
      ...daysAs('billTime', {start, end}),
      pageNo: 1,
      pageSize: 0,
      matProductId: goodsItem.productId,
    })
    this.show(data?.rows)
  }
  private show(rows: Row[] = []) {
    this.sourceData = rows
  }
}

const underTitle = {...atRight, paddingRight: 8}
const figure = {width: 55, textStyle: underTitle, valueTextStyle: underTitle}

const uiConfig: GroupColumn<Row>[] = [
  {title: '工序', key: 'processName', width: 72},
  {title: '加工厂', key: 'qzCaption.processVuzavadId', width: 112},
  {title: '外发', key: 'totalNum', ...figure},
  {title: '已收', key: 'receiptNum', ...figure},
  {title: '待收', key: 'tobeNum', ...figure},
]

export const MatSumDetailScreen = needing(
  ['goodsItem'],
  withLocalStore(
    observer(() => {
      const {store, params} = useAt<MatSumDetailStore>()
      const {refresh, failure, outdated} = useLoading(() => store.fetchPlanSumDetailData(params))
      useFresh(refresh)
      const {matProductCode, matProductName, imageUrls} = params.goodsItem
      return (
        <Page>
          <NavigationHeader titleItem="工序详情" />
          {failure || (
            <ScrollView>
              {outdated}
              <View style={{padding: r(12)}}>
                <ProductLine product={{code: matProductCode, name: matProductName, imageUrls}} />
              </View>
              <GroupByView
                manageKeyBoard={false}
                rowHeight={50}
                groupRowMinHeight={50}
                config={{uiConfig, rows: store.sourceData}}
              />
            </ScrollView>
          )}
        </Page>
      )
    }),
    MatSumDetailStore,
  ),
)
