import {type RowFrom, StatisticApi} from '@/core/api'
import {DocSvc} from '@/core/doc/docSvc'
import {permissionMap} from '@/core/permissionMap'
import {store} from '@/core/store'
import {figures, place, product, ranking} from './columns'
import {reportScreen} from './reportScreen'
import {daysAs, type Pictured, ReportStore} from './reportStore'

const {productSum, planSum, processOut} = permissionMap.statistics

type Leading = RowFrom<StatisticApi['productProduceRanking']>
type Planned = RowFrom<StatisticApi['summaryByProduct']>

/** What was ordered and came into stock, and the styles that lead. */
@store
export class ProductPlanSumStore extends ReportStore<Leading, Leading & Pictured> {
  constructor(
    private statisticApi: StatisticApi,
    private docSvc: DocSvc,
  ) {
    super()
  }
  get listRight() {
    return productSum.productRank
  }
  protected summarise() {
    return this.statisticApi.produceOverview({wrapper: true, ...daysAs('date', this.days)})
  }
  protected freshQuery() {
    return {wrapper: true, ...daysAs('date', this.days)}
  }
  protected request(query: object) {
    return this.statisticApi.productProduceRanking(query)
  }
  /** The first twenty are all of it. */
  protected isLast() {
    return true
  }
  protected rowsOf(data?: {rows?: Leading[]}) {
    return data?.rows?.map(row => ({
      ...row,
      code: row.matProductCode,
      name: row.matProductName,
      imageUrls: this.docSvc.getImageUrlsByArr(row.qzDocCaptions?.matProductImgIds),
    }))
  }
}

export const ProductPlanSumScreen = reportScreen(ProductPlanSumStore, {
  title: '生产计划汇总',
  caption: '款式生产排名',
  end: ({store: {source, total}}) => (total > source.length ? `共${total}款，这里是前${source.length}款` : undefined),
  figures: ({store: {summary}}) => [
    {title: '下单量', value: summary?.producePlanNum},
    {title: '合格量', value: summary?.qualifiedNum},
    {title: '次品量', value: summary?.defectNum},
    {title: '残品量', value: summary?.scrapNum},
  ],
  columns: () => [
    ranking,
    product('款式'),
    ...figures(['下单量', 'producePlanNum'], ['合格品', 'qualifiedNum'], ['次品', 'defectNum'], ['残品', 'scrapNum']),
  ],
})

/** By style: ordered, come into stock, still to come. */
@store
export class MatSumStore extends ReportStore<Planned, Planned & Pictured> {
  constructor(
    private statisticApi: StatisticApi,
    private docSvc: DocSvc,
  ) {
    super()
  }
  get listRight() {
    return planSum.planSumDetail
  }
  protected freshQuery() {
    const {searchedText} = this
    return {wrapper: true, ...daysAs('planTime', this.days), ...(searchedText && {productSearchToken: searchedText})}
  }
  protected request(query: object) {
    return this.statisticApi.summaryByProduct(query)
  }
  protected rowsOf(data?: {rows?: Planned[]}) {
    return data?.rows?.map(row => ({
      ...row,
      code: row.matProductCode,
      name: row.matProductName,
      imageUrls: this.docSvc.getImageUrlsByArr(row.qzDocCaptions?.productImgIds, row.productImgIds),
    }))
  }
}

export const MatSumScreen = reportScreen(MatSumStore, {
  title: '款式汇总',
  placeholder: '输入款号、名称搜索',
  figures: ({store: {summary}}) => [
    {title: '下单量', value: summary?.plannedNum},
    {title: '已入库', value: summary?.deliveryNum},
    {title: '待入库', value: summary?.deliveryDiffNum},
  ],
  columns: () => [
    place('序号'),
    product('款式'),
    ...figures(['下单量', 'plannedNum'], ['已入库', 'deliveryNum'], ['待入库', 'deliveryDiffNum']),
  ],
  onRow:
    ({navigation, store: {days}}) =>
    goodsItem =>
      navigation.push('MatSumDetailScreen', {goodsItem, billTimeGte: days.start, billTimeLte: days.end}),
})

/** What was sent out and has come back, by factory. */
@store
export class ProcessOutStore extends ReportStore<RowFrom<StatisticApi['processOutReceiveStaticsByVuzavad']>> {
  constructor(private statisticApi: StatisticApi) {
    super()
  }
  get listRight() {
    return processOut.vuzavadOut
  }
  protected summarise() {
    return this.statisticApi.processOutReceiveStatics({wrapper: true, ...daysAs('date', this.days)})
  }
  protected freshQuery() {
    return {wrapper: true, ...daysAs('date', this.days)}
  }
  protected request(query: object) {
    return this.statisticApi.processOutReceiveStaticsByVuzavad(query)
  }
}

export const ProcessOutScreen = reportScreen(ProcessOutStore, {
  title: '工序外发汇总',
  caption: '加工厂外发情况',
  figures: ({store: {summary}}) => [
    {title: '外发量', value: summary?.outSum},
    {title: '接收量', value: summary?.receiveSum},
  ],
  columns: () => [
    place('序号'),
    {title: '加工厂', key: 'processingVuzavadName', width: 118},
    ...figures(['外发量', 'outNum'], ['接收量', 'receiveNum']),
  ],
})
