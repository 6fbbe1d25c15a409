import {wFactor} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {PagedStore} from '@/component/lists/paged-store'
import type {DataTableColumn} from '@/component/quantities/data-table-view'
import {atRight} from '@/component/quantities/data-table-view/column'
import {cellFont} from '@/component/quantities/data-table-view/fit'
import {listScreen} from '@/component/screens/list-screen'
import {needing} from '@/component/screens/screen/needing'
import {StatisticApi} from '@/core/api'
import {BizParamsStore} from '@/core/bizParamsStore'
import {DocSvc} from '@/core/doc/docSvc'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {store} from '@/core/store'
import {useTextScale} from '@/platform/text-scale'
import {figures, place, product, ranking} from './columns'
import {reportScreen} from './reportScreen'
import {daysAs, ReportStore} from './reportStore'

const {fabricSum, accessoriesSum} = permissionMap.statistics

/** What was ordered, came in and went into production, of the main material or of accessories. */
@store
export class FabricSumStore extends ReportStore {
  isFabric = true

  constructor(
    private statisticApi: StatisticApi,
    private docSvc: DocSvc,
    private permissionSvc: PermissionSvc,
    private bizParamsStore: BizParamsStore,
  ) {
    super()
  }
  setIsFabric(isFabric: boolean) {
    this.isFabric = isFabric
  }
  get name() {
    return this.isFabric ? this.bizParamsStore.mainMaterialName : '辅料'
  }
  get listRight() {
    return this.isFabric ? fabricSum.fabrictRank : accessoriesSum.accessoriesRank
  }
  get canShowDetail() {
    const {id} = this.isFabric ? fabricSum.fabrictDetail : accessoriesSum.accessoriesDetail
    return this.permissionSvc.hasPermission(id)
  }
  protected summarise() {
    const {fabricStaticsSum, accessoriesStaticsSum} = this.statisticApi
    return (this.isFabric ? fabricStaticsSum : accessoriesStaticsSum)({wrapper: true, ...daysAs('date', this.days)})
  }
  protected freshQuery() {
    return {wrapper: true, ...daysAs('date', this.days)}
  }
  protected request(query: object) {
    const {fabricStaticsDetails, accessoriesStaticsDetails} = this.statisticApi
    return (this.isFabric ? fabricStaticsDetails : accessoriesStaticsDetails)(query)
  }
  protected rowsOf(data: any) {
    return data?.rows?.map((row: any) => ({
      ...row,
      code: row.batchingCode,
      name: row.batchingName,
      imageUrls: this.docSvc.getImageUrlsByArr(row.qzDocCaptions?.batchingImgIds),
      purOrders: this.ordersOf(row),
    }))
  }
  /** Cloth that is kept in another unit than it is bought in says which one is meant; so does what came in several. */
  private ordersOf({purOrderSum, purOrders = [], fabricType, isOtherUnit, qzCaption}: any): string[] {
    const isOther = isOtherUnit || (this.bizParamsStore.isEnableFabricPurInUnitConversion && Number(fabricType) === 1)
    if (purOrders.length > 1) return purOrders.map(({num, unit}: any) => `${num}${unit}`)
    const unit = purOrders[0]?.unit || qzCaption?.purchaseFabricNumUnitId
    return [isOther && purOrderSum ? `${purOrderSum}${unit ?? ''}` : String(purOrderSum ?? 0)]
  }
}

const sums = figures(['采购量', 'purOrderSum'], ['入库量', 'purInSum'], ['生产用量', 'takenOutSum'])

type OrdersProps = {column: DataTableColumn; texts: string[]}

/** Each unit in a line of its own. */
function Orders({column, texts}: OrdersProps) {
  const textScale = useTextScale()
  return texts.map(text => (
    <Txt
      key={text}
      figures
      numberOfLines={1}
      style={[atRight, cellFont(column, text, 14, {scale: wFactor, textScale})]}
    >
      {text}
    </Txt>
  ))
}
const orders = (column: DataTableColumn) => (row: {purOrders: string[]}) => (
  <Orders column={column} texts={row.purOrders} />
)

export const FabricSumScreen = reportScreen(FabricSumStore, {
  title: ({store}) => `${store.name}汇总`,
  setUp: ({store, params}) => store.setIsFabric(params.isFabric !== false),
  caption: ({store}) => `${store.name}采购排名`,
  figures: ({store: {summary}}) => sums.map(({title, key}) => ({title, value: summary[key] ?? 0})),
  columns: ({store}) => [
    ranking,
    product(store.name),
    ...sums.map(column => (column.key === 'purOrderSum' ? {...column, cell: orders(column)} : column)),
  ],
  onRow: ({store, navigation}) =>
    store.canShowDetail
      ? ({batchingId: fabricId}) =>
          navigation.push('FabricSumDetailScreen', {
            isFabric: store.isFabric,
            billTimeGte: store.days.start,
            billTimeLte: store.days.end,
            fabricId,
          })
      : undefined,
})

type Asked = {isFabric?: boolean; fabricId?: number; billTimeGte: string; billTimeLte: string}

/** Into which styles a material went. */
@store
export class FabricSumDetailStore extends PagedStore<any, any> {
  private asked?: Asked

  constructor(
    private statisticApi: StatisticApi,
    private docSvc: DocSvc,
  ) {
    super()
  }
  setUp(asked: Asked) {
    this.asked = asked
  }
  protected freshQuery() {
    const {isFabric, fabricId, billTimeGte: start = '', billTimeLte: end = ''} = this.asked ?? {}
    const material = isFabric === false ? {accessoriesId: fabricId} : {fabricId}
    return {wrapper: true, ...material, ...daysAs('billTime', {start, end})}
  }
  protected request(query: object) {
    const {fabricDosageDetail, accessoriesDosageDetail} = this.statisticApi
    return (this.asked?.isFabric === false ? accessoriesDosageDetail : fabricDosageDetail)(query)
  }
  protected rowsOf(data: any) {
    return data?.rows?.map((row: any) => ({
      ...row,
      code: row.matProductCode,
      name: row.matProductName,
      imageUrls: this.docSvc.getImageUrlsByArr(row.qzDocCaptions?.matProductImgIds),
    }))
  }
  protected join(shown: any[], more: any[]) {
    return [...shown, ...more.map((row, place) => ({...row, index: shown.length + place + 1}))]
  }
}

export const FabricSumDetailScreen = needing(
  ['fabricId'],
  listScreen(FabricSumDetailStore, {
    title: '用料详情',
    noun: '用料记录',
    setUp: ({store, params}) => store.setUp(params),
    columns: () => [place('排名'), product('款式'), ...figures(['下单量', 'plannedNum'], ['生产用量', 'takenOutSum'])],
    busyPages: true,
  }),
)

/** The main material as a ranking, with fixed sample rows. */
@store
export class FabricStatisticsStore extends PagedStore<any, any> {
  constructor(readonly bizParamsStore: BizParamsStore) {
    super()
  }
  protected async request() {
    const row = {purchase: '418', purin: '16', produce: '8'}
    const rows = ['1', '1', '1', '4', '5', '6'].map(index => ({...row, index}))
    return {code: 0, data: {rows: [{...rows[0], code: 'A39039', name: '纯棉'}, ...rows.slice(1)]}}
  }
}

export const FabricStatisticsScreen = listScreen(FabricStatisticsStore, {
  title: ({store}) => `${store.bizParamsStore.mainMaterialName}汇总`,
  columns: ({store}) => [
    ranking,
    {...product(store.bizParamsStore.mainMaterialName), key: 'product'},
    ...figures(['采购量', 'purchase'], ['入库量', 'purin'], ['生产用量', 'produce']),
  ],
})
