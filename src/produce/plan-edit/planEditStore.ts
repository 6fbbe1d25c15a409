import {alertConfirm} from '@/component/dialogs/alert'
import {busy, messageOf} from '@/component/dialogs/busy'
import type {Id, SaveRequest} from '@/component/forms/form-store'
import {byCell, Quantities} from '@/component/quantities/quantity-grid'
import {chooseFrom} from '@/component/screens/screen'
import {DictApi, OrderApi, ProduceApi, ProductApi} from '@/core/api'
import {BizParamsStore} from '@/core/bizParamsStore'
import {cellKey} from '@/core/cell'
import {DocSvc} from '@/core/doc/docSvc'
import {DictCodes} from '@/core/enums'
import {EventTypes, emitter} from '@/core/events'
import type {PlanNeed} from '@/core/material/skuLine'
import {numberUtil} from '@/core/numberUtil'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import type {ApiResult} from '@/core/request/client'
import {appStorage} from '@/core/storage'
import {store} from '@/core/store'
import {textOf} from '@/core/textOf'
import {MatEditModuleStore, type ProductFull, type ProductListRow} from '@/material'
import {ProducePlanFlag} from '../plan-item/planRow'
import {FabricPlanStore} from './fabricPlanStore'
import {hiddenRows, type OrderInfo, type PlanStart, planRows, type Urgency} from './planRows'
import {ProductionPlanSaveState} from './stylePlanStore'

/** The plan to add to, or orders to make one from; neither begins an empty one. */
export type PlanParams = {id?: Id; orderInfo?: OrderInfo}

/** By quantity, or by the fabric at hand. */
export type ProductionMode = '1' | '2'
const {productorder, shoporder} = permissionMap.workbench.order
const {replenish} = permissionMap.homePage.produce
const modeKey = 'vuzavad-productionMode'

/** A new plan, or what is ordered in addition to a running one. */
@store
export class ProductionPlanEditStore extends FabricPlanStore {
  /** To which the quantities are added; a new one without. */
  plan: PlanStart['plan']
  order?: OrderInfo
  quantities = new Quantities()
  urgencies: Urgency[] = []
  private chosenMode?: ProductionMode
  private storedMode?: ProductionMode
  /** The plan or style for which was saved last. */
  private savedFor?: Id

  constructor(
    protected docSvc: DocSvc,
    protected productApi: ProductApi,
    protected produceApi: ProduceApi,
    private dictApi: DictApi,
    private orderApi: OrderApi,
    protected permissionSvc: PermissionSvc,
    readonly bizParamsStore: BizParamsStore,
    protected matEditModuleStore: MatEditModuleStore,
  ) {
    super()
  }
  onCreate() {
    this.loadMode()
  }

  get canSave() {
    const rights = [productorder.add, shoporder.transformPlan, ...(this.plan ? [replenish] : [])]
    return rights.some(({id}) => this.permissionSvc.hasPermission(id))
  }
  get productionByProduct() {
    return this.bizParamsStore.productionByProduct
  }
  /** Those that are made: an order whose quantity was taken out goes on waiting. */
  get orderDemandIds(): Id[] {
    return orderedLines(this.order)
      .filter(({colorId, spec}) => Number(this.quantities.get(cellKey(colorId, spec))) > 0)
      .map(({id}) => id)
  }
  get productionMode(): ProductionMode {
    if (this.order) return '1'
    if (this.plan) return isByFabric(this.plan) ? '2' : '1'
    // What was worked out is saved so, though the factory has turned it off meanwhile.
    if (!this.bizParamsStore.enableProduceByFabric && !this.makeable.length) return '1'
    return this.chosenMode ?? this.storedMode ?? '2'
  }
  /** Quantities are entered only for a style that has what its plan needs. */
  get isProductCanProduce() {
    if (!this.style) return false
    const {NoProcessFlow, Done} = ProductionPlanSaveState
    const missing = this.processFlow ? this.saveState & ~NoProcessFlow : this.saveState
    return missing === Done || (this.productionMode === '1' && this.ignoreMaterial)
  }
  /** Colours that are to be made and were added to the style after its fabrics: nothing would be bought for them. */
  get colorsWithoutFabric(): string[] {
    const fabrics = this.style?.fabrics ?? []
    if (!fabrics.length || !this.isProductCanProduce || this.productionMode !== '1') return []
    const isMade = (color: Id) => this.sizes.some(size => Number(this.quantities.get(cellKey(color, size.id))) > 0)
    const has = (color: Id) =>
      fabrics.some(line => !line.productSpec1Id || String(line.productSpec1Id) === String(color))
    return this.colors.flatMap(({id, name}) => (isMade(id) && !has(id) ? name : []))
  }
  get imageUrls() {
    return this.product ? this.docSvc.getImageUrlsBy(this.product) : []
  }
  get enabledSource() {
    const hidden = hiddenRows(this)
    return super.enabledSource.filter(({key}) => !hidden[key])
  }

  private async loadMode() {
    try {
      this.takeStoredMode(await appStorage.load({key: modeKey}))
    } catch {
      // None was used yet.
    }
  }
  private takeStoredMode(mode: unknown) {
    if (mode === '1' || mode === '2') this.storedMode = mode
  }
  setMode(mode: ProductionMode) {
    this.chosenMode = mode
  }

  async open({id, orderInfo: order}: PlanParams = {}) {
    if (id) return this.startWith({planId: id})
    const planId = order && this.productionByProduct ? await this.lastPlanOf(order.productId) : undefined
    await this.startWith({planId, productId: order?.productId, order})
  }
  /** Nothing changes before all has come. */
  private async startWith({planId, productId, order}: {planId?: Id; productId?: Id; order?: OrderInfo}) {
    const plan = planId ? await this.readPlan(planId) : undefined
    const styleId = plan?.productId ?? productId
    const style = styleId ? await this.readStyle(styleId) : undefined
    const needs = plan && isByFabric(plan) ? await this.readNeeds(plan.id) : undefined
    await super.open({start: {plan, needs, style, order}})
    this.fetchDefaultUrgentType()
  }
  protected show(start: PlanStart = {}) {
    this.plan = start.plan
    this.order = start.order
    this.needs = start.needs
    this.forget()
    this.takeStyle(start.style)
    super.show(start)
  }
  protected rows(start?: PlanStart) {
    return planRows(this, start)
  }
  get entered() {
    const {quantities, fabrics, typedRatio} = this
    return {quantities: quantities.entered, fabrics: fabrics.filter(({num}) => num), typedRatio}
  }

  private async readPlan(id: Id): Promise<PlanStart['plan']> {
    const {data} = await this.produceApi.producePlanDetail({id, partBit: 3, wrapper: true})
    if (!data?.producePlan) throw new Error('没有找到这个生产计划')
    const {flag, billNo, qzCaption} = data.producePlan
    if (isOpen(flag)) return data.producePlan
    // Whoever offered it shows what is no longer true.
    emitter.emit(EventTypes.RefreshProducePlanListEvent)
    throw new Error(`生产计划${billNo}${qzCaption?.flag}，不能再下单`)
  }
  private async readNeeds(id: Id): Promise<PlanNeed[]> {
    return (await this.produceApi.producePlanDetail({id, partBit: 4, wrapper: true})).data?.fabrics ?? []
  }
  /** The plan to which further orders for a style are added. */
  private async lastPlanOf(matProductId: Id): Promise<Id | undefined> {
    return (await this.produceApi.lastValidProducePlanByProductId({matProductId})).data?.lastProducePlanId
  }

  /** Quantities that were typed stay where it is the same style anew, with its materials by now. */
  protected takeStyle(style?: ProductFull) {
    const isSame = !!style && style.product.id === this.product?.id
    const typed = isSame ? this.quantities.entered : {}
    super.takeStyle(style)
    this.quantities.fill(style?.product, isSame ? undefined : orderedCells(this.order))
    const keys = new Set(this.colors.flatMap(color => this.sizes.map(size => cellKey(color.id, size.id))))
    this.quantities.enter(Object.fromEntries(Object.entries(typed).filter(([key]) => keys.has(key))))
    if (!isSame && this.sizes.length > 1) this.chosenMode = '1'
  }

  async chooseStyle() {
    if (!this.navigation) return
    const {id} = await chooseFrom<ProductListRow>(this.navigation, 'MatManageScreen')
    // The same one may have got other colours or materials since.
    if (id === this.product?.id) return void (await busy(async () => this.takeStyle(await this.readStyle(id))))
    const question = '重新选择款号会清空已填写的内容，确认更换吗?'
    if (this.style && this.hasChanged && !(await alertConfirm(question))) return
    const plan = this.productionByProduct ? await busy(() => this.lastPlanOf(id)) : {value: undefined}
    if (!plan) return
    if (!plan.value) await busy(() => this.changeStyle(id))
    else if (await this.wantsToReplenish()) await busy(() => this.startWith({planId: plan.value}))
    else await this.startWith({})
  }
  private wantsToReplenish() {
    const options = {title: '补单提醒', confirmTitle: '去补单'}
    return alertConfirm('该款号已经存在计划单，请进行补单操作', undefined, undefined, options)
  }
  /** What was entered before the first one was chosen is meant for it. */
  private async changeStyle(productId: Id) {
    if (this.style) await this.startWith({productId})
    else this.takeStyle(await this.readStyle(productId))
  }

  async fetchUrgencies() {
    if (this.urgencies.length) return this.urgencies
    const {data} = await this.dictApi.fetchSysDictList({typeIds: DictCodes.UrgentType})
    this.takeUrgencies(data?.[DictCodes.UrgentType] ?? [])
    return this.urgencies
  }
  private takeUrgencies(urgencies: Urgency[]) {
    this.urgencies = urgencies
  }
  /** The last one, unless the user has been quicker. A plan can do without the proposal. */
  private async fetchDefaultUrgentType() {
    try {
      const urgency = (await this.fetchUrgencies()).at(-1)
      if (urgency) this.proposeUrgency(urgency)
    } catch (error) {
      qxlog(`fetchDefaultUrgentType: ${messageOf(error)}`)
    }
  }
  private proposeUrgency({codeName: value, codeValue: paramValue}: Urgency) {
    const row = this.itemForKey('urgencyFlag')
    if (!row || row.paramValue) return
    Object.assign(row, {value, paramValue})
    this.cacheMap.set('urgencyFlag', {value, paramValue})
  }
  setUrgency({codeName: value, codeValue: paramValue}: Urgency) {
    this.updateItemPropsForKey('urgencyFlag', {value, paramValue})
  }

  private get lines() {
    if (this.productionMode === '1')
      return this.quantities.toLines().map(({spec1Id, spec2Id, num}) => ({spec1Id, spec2Id, num}))
    if (!this.makeable.length) throw new Error(`请先设置${this.bizParamsStore.mainMaterialName}数量`)
    return this.makeable.filter(({num}) => Number(num) > 0)
  }
  protected content() {
    const {style, product, plan, orderDemandIds, productionMode} = this
    if (!style || !product) throw new Error('请先选择要生产的款号!')
    const {params} = this
    if (!this.isProductCanProduce) throw new Error('请先维护款号缺少的资料')
    const {lines} = this
    const demands = orderDemandIds.length ? {orderDemandIds} : {}
    if (plan) {
      const skuIds = byCell(style.skus, 'id')
      const details = lines.map(({spec1Id, spec2Id, num}) => ({
        spec1Id,
        spec2Id,
        num,
        productSkuId: skuIds.get(cellKey(spec1Id, spec2Id)),
      }))
      return {mainBean: {planId: plan.id, remark: params.remark, clientId: params.clientId}, details, ...demands}
    }
    return {
      producePlan: {
        ...params,
        productId: product.id,
        processPrice: product.processPrice,
        processesFlowId: this.processFlow?.id ?? (product.processesFlowId || undefined),
        produceMethod: '1',
        inputType: productionMode,
        // No plan to which it could be added.
        seen: 0,
      },
      products: lines,
      ...demands,
      ...(productionMode === '2' && {
        inputFabrics: this.fabrics.filter(({num}) => Number(num) > 0),
        sizeRates: this.sizeRates,
      }),
    }
  }
  protected write(request: SaveRequest) {
    const {mainBean, producePlan} = request.jsonParam
    this.savedFor = mainBean?.planId ?? producePlan.productId
    // A save that is repeated goes where it went first.
    return mainBean ? this.produceApi.replenishPlan(request) : this.produceApi.updateProducePlan(request)
  }
  protected withHeader(content: any, seen: object) {
    const header = 'mainBean' in content ? 'mainBean' : 'producePlan'
    return {...content, [header]: {...content[header], ...seen}}
  }
  /** Was saved although no answer came: what was entered since corrects it, unless that is for something else. */
  protected becomes(saved: ApiResult) {
    if (this.savedFor === (this.plan ?? this.product)?.id) return super.becomes(saved)
    emitter.emit(EventTypes.RefreshProducePlanListEvent)
    throw new Error('网络中断前提交的计划已经保存成功，现在填写的还没有保存，请再点一次保存')
  }

  protected async renew() {
    const news = [await this.renewOrders(), await this.renewPlan()].filter(Boolean)
    return news.length ? news.join('\n') : undefined
  }
  /** Somebody else may have planned some of the orders, or said that another colour is meant. */
  private async renewOrders() {
    const {order} = this
    if (!order) return
    const {data} = await this.orderApi.clientOrderByProduct({productId: order.productId, pageSize: 0, wrapper: true})
    const groups: {products: WaitingOrder[]}[] = data?.rows ?? []
    const waiting = new Map(groups.flatMap(({products}) => products).map(line => [String(line.orderDemandId), line]))
    const skus = order.skus.flatMap(({id, num}) => {
      const line = waiting.get(String(id))
      return line ? [{id, num, colorId: line.spec1Id, spec: line.spec2Id}] : []
    })
    if (textOf(skus.map(skuOf)) === textOf(order.skus.map(skuOf))) return
    this.takeOrder({...order, skus})
    return '有订单刚刚由别人处理过，数量已更新，您填写的还在，请核对后再保存'
  }
  private takeOrder(order: OrderInfo) {
    this.quantities.proposeAnew(orderedCells(order), orderedCells(this.order))
    this.order = order
  }
  /** Where a style has one plan only, somebody else may have made it since the style was chosen. */
  private async renewPlan() {
    if (this.plan || !this.product) return
    // The factory may have decided on one since the form was opened.
    await this.bizParamsStore.refresh()
    const planId = this.productionByProduct && (await this.lastPlanOf(this.product.id))
    if (!planId) return
    // What was typed stays, also where that plan was made in the other way.
    const inputType = Number(this.productionMode)
    const plan = await this.readPlan(planId)
    this.addTo(plan && {...plan, inputType})
    return '刚刚有人给这个款号下了计划单。再点一次保存，就补到那张计划单上'
  }
  private addTo(plan: PlanStart['plan']) {
    this.plan = plan
  }

  async save() {
    const answer = await super.save()
    if (!this.plan) appStorage.save({key: modeKey, data: this.productionMode}).catch(error => qxlog(messageOf(error)))
    return answer
  }
}

/** What a client waits for, as its style's list has it. */
type WaitingOrder = {orderDemandId: Id; spec1Id: Id; spec2Id: Id}

const skuOf = ({id, colorId, spec}: OrderInfo['skus'][number]) => [id, colorId, spec].map(String)

const isByFabric = ({inputType}: NonNullable<PlanStart['plan']>) => String(inputType) === '2'

const isOpen = (flag?: number) => flag === ProducePlanFlag.notEffective || flag === ProducePlanFlag.inProduction

/** Those that say how many of what. */
const orderedLines = (order?: OrderInfo) =>
  (order?.skus ?? []).flatMap(({id, num, ...sku}) => (id && num ? [{...sku, id, num}] : []))

/** Several orders may be for one colour and size. */
function orderedCells(order?: OrderInfo) {
  const cells = new Map<string, string>()
  for (const {colorId, spec, num} of orderedLines(order)) {
    const key = cellKey(colorId, spec)
    cells.set(key, String(numberUtil.plus(cells.get(key) ?? 0, num)))
  }
  return cells
}
