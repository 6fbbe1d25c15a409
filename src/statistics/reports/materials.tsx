import {r, wFactor} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {PagedStore} from '@/component/lists/paged-store'
import {atRight} from '@/component/quantities/data-table-view/column'
import {cellFont} from '@/component/quantities/data-table-view/fit'
import {listScreen} from '@/component/screens/list-screen'
import {needing} from '@/component/screens/screen/needing'
import {type RowFrom, StatisticApi} from '@/core/api'
import {BizParamsStore} from '@/core/bizParamsStore'
import {DocSvc} from '@/core/doc/docSvc'
import {sumIn} from '@/core/material/byUnit'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {store} from '@/core/store'
import {useTextScale} from '@/platform/text-scale'
import {figures, place, product, ranking} from './columns'
import {reportScreen} from './reportScreen'
import {daysAs, type Pictured, ReportStore, withUnit} from './reportStore'

const {fabricSum, accessoriesSum} = permissionMap.statistics

type Stated = RowFrom<StatisticApi['fabricStaticsDetails']>
/** The orders in a line for each unit. */
type Shown = Stated & Pictured & {texts: string[]}

/** What was ordered, came in and went into production, of the main material or of accessories. */
@store
export class FabricSumStore extends ReportStore<Stated, Shown> {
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
  protected rowsOf(data?: {rows?: Stated[]}) {
    return data?.rows?.map(row => ({
      ...row,
      code: row.batchingCode,
      name: withUnit(row.batchingName, row.unitName),
      imageUrls: this.docSvc.getImageUrlsByArr(row.qzDocCaptions?.batchingImgIds),
      texts: this.ordersOf(row),
    }))
  }
  /** Cloth that is kept in another unit than it is bought in says which one is meant; so does what came in several. */
  private ordersOf({purOrders = [], fabricType, isOtherUnit}: Stated): string[] {
    const isOther = isOtherUnit || (this.bizParamsStore.isEnableFabricPurInUnitConversion && Number(fabricType) === 1)
    const isTold = isOther || purOrders.length > 1
    return purOrders.length ? purOrders.map(({num, unit}) => `${num}${isTold ? unit : ''}`) : ['0']
  }
}

const sums = figures(['采购量', 'purOrderSum'], ['入库量', 'purInSum'], ['生产用量', 'takenOutSum'])

type Column = (typeof sums)[number]
type OrdersProps = {column: Column; texts: string[]}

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
const orders = (column: Column) => (row: Shown) => <Orders column={column} texts={row.texts} />

export const FabricSumScreen = reportScreen(FabricSumStore, {
  title: ({store}) => `${store.name}汇总`,
  setUp: ({store, params}) => store.setIsFabric(params.isFabric !== false),
  caption: ({store}) => `${store.name}采购排名`,
  figures: ({store: {summary}}) => sums.map(({title, key}) => ({title, sums: summary && sumIn(summary, key)})),
  columns: ({store}) => [
    ranking,
    product(store.name),
    ...sums.map(column => (column.key === 'purOrderSum' ? {...column, cell: orders(column)} : column)),
  ],
  onRow: ({store, navigation}) =>
    store.canShowDetail
      ? ({batchingId: fabricId, code, name}) =>
          navigation.push('FabricSumDetailScreen', {
            isFabric: store.isFabric,
            billTimeGte: store.days.start,
            billTimeLte: store.days.end,
            fabricId,
            about: `${code} ${name}`,
          })
      : undefined,
})

type Asked = {isFabric?: boolean; fabricId?: number; billTimeGte: string; billTimeLte: string}

type Usage = RowFrom<StatisticApi['fabricDosageDetail']>

/** Into which styles a material went. */
@store
export class FabricSumDetailStore extends PagedStore<Usage & Pictured & {index: number}, {rows?: Usage[]}> {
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
  protected rowsOf(data?: {rows?: Usage[]}) {
    return data?.rows?.map((row, place) => ({
      ...row,
      index: place + 1,
      code: row.matProductCode,
      name: row.matProductName,
      imageUrls: this.docSvc.getImageUrlsByArr(row.qzDocCaptions?.matProductImgIds),
    }))
  }
}

export const FabricSumDetailScreen = needing(
  ['fabricId'],
  listScreen(FabricSumDetailStore, {
    title: '用料详情',
    noun: '用料记录',
    setUp: ({store, params}) => store.setUp(params),
    top: ({params: {about}}) =>
      about && (
        <Txt size={15} bold style={{padding: r(12)}}>
          {about}
        </Txt>
      ),
    columns: () => [place('排名'), product('款式'), ...figures(['下单量', 'plannedNum'], ['生产用量', 'takenOutSum'])],
    busyPages: true,
  }),
)

type Sample = Partial<Pictured> & {
  index: string
  purchase: string
  purin: string
  produce: string
}

/** The main material as a ranking, with fixed sample rows. */
@store
export class FabricStatisticsStore extends PagedStore<Sample> {
  constructor(readonly bizParamsStore: BizParamsStore) {
    super()
  }
  protected async request() {
    const row = {purchase: '418', purin: '16', produce: '8'}
    const rows = ['1', '1', '4', '5', '6'].map(index => ({...row, index}))
    return {code: 0, data: {rows: [{...row, index: '1', code: 'A39039', name: '纯棉'}, ...rows]}}
  }
}

export const FabricStatisticsScreen = listScreen(FabricStatisticsStore, {
  title: ({store}) => `${store.bizParamsStore.mainMaterialName}汇总`,
  columns: ({store}) => [
    ranking,
    product(store.bizParamsStore.mainMaterialName),
    ...figures(['采购量', 'purchase'], ['入库量', 'purin'], ['生产用量', 'produce']),
  ],
})
