import {chooseRow, dateRow, type FormItemFields, plannedRow, quickRow, toldNews} from '@/component/forms/form-store'
import type {Id, SaveRequest} from '@/component/screens/edit-screen'
import {FabricApi, ProduceApi} from '@/core/api'
import {BizParamsStore} from '@/core/bizParamsStore'
import {DateUtils} from '@/core/date'
import {MaterialType} from '@/core/enums'
import {planNeeds, stillToIssue} from '@/core/material/planNeeds'
import {type MaterialSkuLine, type PlanNeed, stockNumOf, typedAirGap} from '@/core/material/skuLine'
import {titleOf} from '@/core/names'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {store} from '@/core/store'
import {type LineRow, MaterialBillStore} from '@/material'
import {canAddFactory} from '@/partner'
import {usualInvOf} from '../kinds'
import {lineToBuy, proposeAnew, refuseForgotten} from '../news'

export enum PurchaseType {
  Order = 0,
  /** The cloth is there already. */
  PurIn = 1,
  /** It goes on to a factory at once. */
  TakeMaterial = 2,
}

type Supplier = {id?: unknown; name?: string; partnerBillNo?: string}
/** `about`: what people call the plan. */
export type PlanFabrics = {
  producePlanId?: unknown
  skus?: FabricNeed[]
  hasTaken?: boolean
  seen?: string
  about?: string
}
type OrderStart = Parameters<typeof usualInvOf>[0] & {invId?: number; qzCaption?: {invId?: string}}
type FabricNeed = PlanNeed & {fabricProviderId?: unknown; fabricProviderName?: string; invLackNum?: unknown}
type Key = 'invId' | 'purTime' | 'deliveryDate' | 'purInDate' | 'takenOutType' | 'processingVuzavadId'

const {Order, PurIn, TakeMaterial} = PurchaseType
/** When each row of the header counts. */
const shownIn: Record<Key, PurchaseType[]> = {
  invId: [Order, PurIn, TakeMaterial],
  purTime: [Order, PurIn],
  deliveryDate: [Order],
  purInDate: [PurIn, TakeMaterial],
  takenOutType: [TakeMaterial],
  processingVuzavadId: [TakeMaterial],
}
const keys = Object.keys(shownIn) as Key[]

/** All the fabric that a plan still lacks, from as many suppliers as it takes. */
@store
export class BatchPurchaseDetailStore extends MaterialBillStore<Key> {
  protected readonly isFinal = true
  protected readonly headerName = ''
  protected readonly noLines = '空单无法保存!'
  readonly materialType = MaterialType.Fabric
  plan: PlanFabrics = {}
  purchaseType = Order
  /** By fabric. */
  suppliers = new Map<string, Supplier>()

  constructor(
    private fabricApi: FabricApi,
    private permissionSvc: PermissionSvc,
    private bizParamsStore: BizParamsStore,
    private produceApi: ProduceApi,
  ) {
    super()
  }
  setPlan(plan: PlanFabrics) {
    this.plan = plan
  }
  get types() {
    return [
      {key: Order, title: '只采购'},
      {key: PurIn, title: '采购+入库', right: permissionMap.workbench.fabrics.purchaseOrder.purin},
      {key: TakeMaterial, title: '采购+领料', right: permissionMap.homePage.produce.take},
    ].filter(({right}) => !right || this.permissionSvc.hasPermission(right.id))
  }
  get isOrder() {
    return this.purchaseType === Order
  }
  get isEnableBatchNo() {
    return !this.isOrder && this.bizParamsStore.isEnableBatchNo
  }

  /** As any order's, the warehouse is the usual one. */
  protected hasDefaults = true
  protected read(id: Id) {
    return this.fabricApi.fetchFabricPurOrderDetail({id, wrapper: true})
  }
  protected rows(order?: OrderStart): FormItemFields<Key>[] {
    const today = DateUtils.currentDate()
    const required = {isRequired: true}
    const kinds = [
      {id: '0', title: '发料'},
      {id: '1', title: '补料'},
    ]
    return [
      chooseRow(
        'invId',
        '仓库',
        usualInvOf(order, this.plan.skus?.[0]?.fabricType) ?? {id: order?.invId, name: order?.qzCaption?.invId},
        {...required, dataKey: 'fabricInv', placeholder: '请选择'},
      ),
      dateRow('purTime', '采购日期', today),
      plannedRow('deliveryDate', '预计到货日期', today),
      dateRow('purInDate', '入库日期', today),
      quickRow('takenOutType', '领料类型', this.isFirstIssue ? '0' : '', kinds),
      chooseRow(
        'processingVuzavadId',
        '领料加工厂',
        {},
        {dataKey: 'processVuzavad', placeholder: '请选择', ...canAddFactory()},
      ),
    ]
  }
  updatePurchaseType(type: PurchaseType) {
    this.purchaseType = type
    for (const key of keys) {
      const isShown = shownIn[key].includes(type)
      const isNeeded = key === 'invId' || key === 'takenOutType' || key === 'processingVuzavadId'
      this.updateItemPropsForKey(key, {hidden: !isShown, isRequired: isShown && isNeeded})
    }
  }

  async open() {
    await super.open({})
    this.takeNeeds(this.plan.skus ?? [])
    this.updatePurchaseType(this.purchaseType)
    this.keepAsSaved()
  }
  private takeNeeds(needs: FabricNeed[]) {
    const own = needs.filter(({fabricId}) => fabricId)
    this.suppliers = new Map(
      own.map(({fabricId, fabricProviderId: id, fabricProviderName: name}) => [String(fabricId), {id, name}]),
    )
    this.materialLines.fill(own.map(need => lineToBuy(need, this.lineContext)))
  }
  /** Whether the style's needs were changed since the plan was made. */
  async checkFabricChanged() {
    return String((await this.fabricApi.fabricChanged({producePlanId: this.plan.producePlanId})).data?.val) === '1'
  }
  /** With today's prices, and the new needs where they are wanted. Nothing of that was typed. */
  async propose(isNew: boolean) {
    if (isNew) await this.updateFabricChangedData()
    await this.fetchLastPrice()
    this.keepAsSaved()
  }
  async updateFabricChangedData() {
    const {data} = await this.fabricApi.refreshFabricData({producePlanId: this.plan.producePlanId})
    const needs = (data?.fabrics ?? []) as FabricNeed[]
    const hasTaken = needs.some(({actualDosage}) => Number(actualDosage))
    this.setPlan({...this.plan, skus: needs, hasTaken, seen: data?.fabricsSeen})
    this.takeNeeds(needs.filter(({invLackNum}) => !(Number(invLackNum) <= 0)))
    if (this.isFirstIssue) this.updateItemPropsForKey('takenOutType', {paramValue: '0'})
  }

  /** Once the plan has got all that it needs, only the user knows what more of it is for. */
  private get isFirstIssue() {
    const {skus = [], hasTaken} = this.plan
    return !hasTaken || skus.some(need => stillToIssue(need) > 0)
  }

  supplierOf(row?: LineRow): Supplier {
    return this.suppliers.get(String(row?.matId)) ?? {}
  }
  changeSupplier(row: LineRow | undefined, fields: Supplier) {
    this.suppliers.set(String(row?.matId), {...this.supplierOf(row), ...fields})
  }
  /** What each supplier last took for these colours; else what the fabric costs. */
  async fetchLastPrice(groups = this.materialLines.groups) {
    const supplied = groups.filter(([row]) => this.supplierOf(row).id)
    if (!supplied.length) return
    const details = supplied.map(([row]) => ({providerId: this.supplierOf(row).id, fabricIds: String(row?.matId)}))
    const {data} = await this.fabricApi.lastPurOrderPriceProviders({jsonParam: {details}})
    const [own, last] = [new Map<string, unknown>(), new Map<string, unknown>()]
    for (const {fabricId, originPrice, providerId, details = []} of data?.rows ?? []) {
      own.set(String(fabricId), originPrice)
      for (const {fabricSkuId, price} of details) last.set(`${providerId}_${fabricSkuId}`, price)
    }
    for (const row of supplied.flat()) {
      const price = last.get(`${this.supplierOf(row).id}_${row.skuId}`) || own.get(String(row.matId)) || ''
      this.materialLines.set(row, 'price', String(price))
    }
  }

  protected lineToSend = (line: MaterialSkuLine) => {
    const {matId: fabricId, spec1Id: colorId, num, price, batchNo, units, typeId} = line
    const isCloth = !this.isOrder && String(typeId) === '1'
    return {
      fabricId,
      colorId,
      num,
      price,
      purBillBatchNo: batchNo || undefined,
      ...(isCloth && {stockConversionRate: units.rate, airGap: typedAirGap(line)}),
      purBillNum: this.isOrder ? undefined : stockNumOf(line) || num,
    }
  }
  protected content(_time: string): any {
    const {groups} = this.materialLines
    if (!groups.length) throw new Error(this.noLines)
    const {invId, purTime, deliveryDate, purInDate, takenOutType, processingVuzavadId} = this.params
    this.materialLines.check()
    this.refuseEmpty()
    const bought = groups.map(rows => rows.filter(this.isTaken)).filter(rows => rows.length)
    const trades = bought.map(rows => {
      const {id: providerId, partnerBillNo} = this.supplierOf(rows[0])
      if (!providerId) throw new Error(`请选择【${titleOf(rows[0], ',')}】的供应商`)
      return {
        partnerPurBillNo: partnerBillNo || undefined,
        mainBean: {
          providerId,
          srcType: 1,
          producePlanId: this.plan.producePlanId,
          invId,
          ...(this.purchaseType !== TakeMaterial && {purTime}),
          deliveryDate: this.isOrder ? deliveryDate : purInDate,
        },
        details: this.materialLines.toLines(rows).map(this.lineToSend),
      }
    })
    const {seen} = this.plan
    if (this.isOrder) return {trades, seen}
    const taken = this.purchaseType === TakeMaterial && {autoTakenOut: 1, takenOutType, processingVuzavadId}
    return {trades, seen, autoWarehousing: 1, purInDate, ...taken}
  }
  /** What the plan lacks is bought or taken out; of what it has enough of nothing need be said. */
  private refuseEmpty() {
    const {rows} = this.materialLines
    const lacking = new Set(
      (this.plan.skus ?? []).flatMap(need => (Number(need.purchaseLackNum) > 0 ? String(need.fabricSkuId) : [])),
    )
    const isMeant = ({skuId}: LineRow) => lacking.has(String(skuId)) || !rows.some(this.isTaken)
    refuseForgotten(rows.filter(row => !Number(row.num) && isMeant(row)))
  }
  /** Somebody else has bought for the plan: what it still lacks is new. */
  protected async renew() {
    const now = await planNeeds(this.produceApi, this.plan.producePlanId, false)
    const news = proposeAnew(this.materialLines, this.plan.skus, now.skus)
    this.setPlan({...this.plan, ...now})
    return toldNews('这张计划的待采数量刚刚有变动', news)
  }
  protected write({jsonParam}: SaveRequest) {
    return this.fabricApi.fabricPurOrderBatchSave({jsonParam})
  }
}
