import type {ColorsAndSizes} from '@/component/quantities/quantity-grid'
import {DetailStore, detailScreen, qualityTables} from '@/component/screens/detail-screen'
import type {Answered, ProduceApi, RowFrom} from '@/core/api'
import {DocSvc} from '@/core/doc/docSvc'
import {useGlobalData} from '@/core/inject'
import {store} from '@/core/store'
import {sum} from '@/core/sum'

type Bill = Answered<'planStockIn'>
type Line = RowFrom<ProduceApi['producePurInRecord']>['planInvBillDetails'][number]
type Group = {
  type: string
  invName?: string
  totalNum?: number | string
  skus?: ReadonlyMap<string, string> | Record<string, string>
}
/** As the plan's detail lists it: its lines, or the same by quality. */
type PurInRecord = {planInvBill: Bill; planInvBillDetails?: Line[]; skus?: Group[]}
type Style = ColorsAndSizes & {code?: string; name?: string; imgIds?: string}

/** One stock-in of a plan, as its opener hands it over. */
@store
export class ProductionPlanPurinDetailStore extends DetailStore<Bill, Line, PurInRecord> {
  product?: Style
  groups: Group[] = []

  setProduct(product?: Style) {
    this.product = product
  }
  protected async read(record: unknown) {
    return {code: 0, data: record as PurInRecord}
  }
  protected partsOf(given?: PurInRecord) {
    const {planInvBill, planInvBillDetails, skus = []} = given ?? {}
    this.groups = planInvBillDetails ? [] : skus
    return {record: planInvBill, lines: planInvBillDetails}
  }
  get totalNum() {
    const {totalQualifiedNum, totalDefectNum, totalScrapNum} = this.record ?? {}
    return sum([totalQualifiedNum, totalDefectNum, totalScrapNum])
  }
  get tables() {
    const {product, groups, lines, record} = this
    if (!groups.length) return qualityTables(product, lines, record)
    return groups.map(({type, invName, totalNum = 0, skus = {}}) => ({
      title: type,
      note: invName,
      sum: totalNum,
      style: product,
      cells: new Map(skus instanceof Map ? skus : Object.entries(skus)),
    }))
  }
}

export const ProductionPlanPurinDetailScreen = detailScreen(ProductionPlanPurinDetailStore, {
  idAt: 'purInRecord',
  title: '入库详情',
  setUp: ({store, params}) => store.setProduct(params.product),
  figures: ({store}) => [{title: '数量', value: store.totalNum, unit: '件'}],
  facts: () => [
    {type: 'billno', title: '入库批次', key: 'billNo'},
    {type: 'normal', title: '操作人', key: 'qzCaption.recorderId'},
    {type: 'normal', title: '操作时间', key: 'purTime', dateFormat: 'YYYY-MM-DD HH:mm'},
  ],
  tablesTitle: '接收详情',
  product: ({store: {product}}) =>
    product && {...product, imageUrls: useGlobalData(DocSvc).picturesIn(product, 'imgIds')},
  tables: ({store}) => store.tables,
})
