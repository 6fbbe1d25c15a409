import {messageOf} from '@/component/dialogs/busy'
import {type ColorsAndSizes, type SkuRow, specsOf} from '@/component/quantities/quantity-grid'
import {DetailStore, type Id} from '@/component/screens/detail-screen'
import {type AnswerOf, ProduceApi, ProductApi} from '@/core/api'
import {BizParamsStore} from '@/core/bizParamsStore'
import {DocSvc, type PictureAddresses} from '@/core/doc/docSvc'
import type {ApiResult} from '@/core/request/client'
import {isUnanswered} from '@/core/request/errors'
import {store} from '@/core/store'
import type {PlanRow} from '../plan-item'
import type {NumberRow} from '../plan-summary/numbers'
import type {PlanSums} from '../plan-summary/sections'
import type {FabricsStatistics} from './fabricsStatisticsView'

type Amount = number | string

/** What a factory was given of a process, and what of it has come back. */
export type FactoryProgress = {
  processingVuzavadId: number
  processingVuzavadName: string
  outNum: Amount
  finishNum: Amount
}
export type Bought = {totalNum: Amount; receiptNum: Amount}
export type Taken = {takenNum: Amount; replenishNum: Amount; refundNum: Amount}
export type InUnits<Sums> = Sums & {byUnit?: (Sums & {unit: string})[]}
export type Progress = {
  fabricPurOrderSum: InUnits<Bought>
  accessoriesPurOrderSum: InUnits<Bought>
  fabricTakenDistribution: InUnits<Taken>
  accessoriesTakenDistribution: InUnits<Taken>
  outProcessProgress: {
    processId: number
    processName: string
    outNum: Amount
    finishNum: Amount
    details: FactoryProgress[]
  }[]
}

type Process = {id: number; name: string}

export type Style = ColorsAndSizes & {
  id: number
  code?: string
  name?: string
  imgIds?: string
  qzDocCaptions?: Record<string, PictureAddresses[] | undefined>
}

type PlanCell = NonNullable<AnswerOf<ProduceApi['producePlanDetail']>['products']>[number]

/** A plan, and all that its tabs tell of it in short. */
export type Plan = Omit<PlanRow, 'qzCaption' | 'qzDocCaptions'> & {
  clientId?: number
  outCroppingBillNo?: string
  remark?: string
  attachmentDocId?: string
  qzCaption?: {flag?: string; clientId?: string}
  qzDocCaptions?: Record<string, PictureAddresses[] | undefined>
  product?: Style
  skus: (SkuRow & {id: number})[]
  processes: Process[]
  fabricsStatistics?: FabricsStatistics
  progress: Progress | string
  sums: PlanSums
}

const processesOf = ({processProgress = []}: PlanRow): Process[] =>
  processProgress.map(({processId: id, processName: name}) => ({id, name}))

/** The plan's header, its cells, its processes and its material statistics. */
const partBit = 1 + 2 + 16 + 64

@store
export class ProductionPlanDetailStore extends DetailStore<Plan, PlanCell> {
  constructor(
    private produceApi: ProduceApi,
    private productApi: ProductApi,
    private docSvc: DocSvc,
    private bizParamsStore: BizParamsStore,
  ) {
    super()
  }

  /** All at once: no number stands beside an older one. One that has failed says so, and the others stand. */
  protected async read(id: Id) {
    const {produceApi} = this
    const of = {producePlanId: id}
    const orReason = async <Data = NumberRow>(asked: Promise<ApiResult>): Promise<Data | string> => {
      try {
        return (await asked).data
      } catch (error) {
        // Figures that are there stay.
        if (this.record && isUnanswered(error)) throw error
        return messageOf(error)
      }
    }
    const [plan, progress, fabric, accessory, outSource] = await Promise.all([
      this.readPlan(id),
      orReason<Progress>(produceApi.produceProgressDetail({id, wrapper: true})),
      orReason(produceApi.fabricSummaryByProducePlan(of)),
      orReason(produceApi.accessoriesSummaryByProducePlan(of)),
      orReason<{rows: NumberRow[]}>(produceApi.processOutReceiveSummaryByProducePlan(of)),
    ])
    const {producePlan, products, fabricsStatistics, simpleProductInfo, style} = plan
    const sums = {
      product: [producePlan],
      fabric: typeof fabric === 'string' ? fabric : [fabric],
      accessory: typeof accessory === 'string' ? accessory : [accessory],
      outSource: typeof outSource === 'string' ? outSource : outSource.rows,
    }
    const record = {
      ...producePlan,
      // A finished plan may have made colours in which the style no longer comes.
      product: style && {...style.product, ...specsOf(simpleProductInfo)},
      skus: style?.skus ?? [],
      processes: processesOf(producePlan),
      fabricsStatistics,
      progress,
      sums,
    }
    return {code: 0, data: {mainBean: record, details: products}}
  }
  private async readPlan(id: Id) {
    const {data} = await this.produceApi.producePlanDetail({id, partBit, wrapper: true})
    const {producePlan} = data
    if (!producePlan) throw new Error('没有找到这个生产计划')
    const {productId} = producePlan
    const style = productId ? await this.productApi.productDetail({id: productId}) : undefined
    return {...data, producePlan, style: style?.data}
  }

  get productionByProduct() {
    return this.bizParamsStore.productionByProduct
  }
  get mainMaterialName() {
    return this.bizParamsStore.mainMaterialName
  }
  get styleLine() {
    const {product} = this.record ?? {}
    return {...product, imageUrls: product && this.docSvc.getImageUrlsBy(product)}
  }
  get attachments() {
    return this.docSvc.picturesIn(this.record, 'attachmentDocId')
  }
  /** Whether its processes are sent out, and to whom. */
  get isSentOut() {
    const {produceMethod, processes} = this.record ?? {}
    return produceMethod === 1 && !!processes?.length
  }
}
