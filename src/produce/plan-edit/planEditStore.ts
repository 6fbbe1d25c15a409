import {alertConfirm} from '@/component/dialogs/alert'
import {busy, messageOf} from '@/component/dialogs/busy'
import {EditStore, type Id, type SaveRequest} from '@/component/forms/form-store'
import {Quantities} from '@/component/quantities/quantity-grid'
import {chooseFrom} from '@/component/screens/screen'
import {DictApi, OrderApi, ProduceApi} from '@/core/api'
import {BizParamsStore} from '@/core/bizParamsStore'
import {cellKey} from '@/core/cell'
import {DocSvc} from '@/core/doc/docSvc'
import {DictCodes} from '@/core/enums'
import type {PlanNeed} from '@/core/material/skuLine'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import type {ApiResult} from '@/core/request/client'
import {refusalOf} from '@/core/request/errors'
import {appStorage} from '@/core/storage'
import {store} from '@/core/store'
import type {ProductFull, ProductListRow} from '@/material'
import {type FabricAtHand, fabricsOf, type Makeable, type SizeRate} from './fromFabric'
import {changedOrder, type OrderInfo, orderedCells, orderedLines, type WaitingOrder} from './orders'
import {hiddenRows, type PlanKey, planRows, type Urgency} from './planRows'
import {planToSave} from './planSave'
import {isByFabric, lastPlanOf, type PlanStart, readNeeds, readPlan} from './planStart'
import {colorsOf, lacksOf, ProductionPlanSaveState, StyleUpkeep, sizesOf} from './styleUpkeep'

/** The plan to add to, or orders to make one from; neither begins an empty one. */
export type PlanParams = {id?: Id; orderInfo?: OrderInfo}

/** By quantity, or by the fabric at hand. */
export type ProductionMode = '1' | '2'
const {basic, order: planning} = permissionMap.workbench
const planRights = [planning.productorder.add, planning.shoporder.transformPlan]
const {replenish} = permissionMap.homePage.produce
const modeKey = 'vuzavad-productionMode'

/** A new plan, or what is ordered in addition to a running one. */
@store
export class ProductionPlanEditStore extends EditStore<PlanKey, PlanStart> {
  /** To which the quantities are added; a new one without. */
  plan: PlanStart['plan']
  order?: OrderInfo
  style?: ProductFull
  /** The user plans without materials. */
  ignoreMaterial = false
  isStyleSaving = false
  quantities = new Quantities()
  /** What can be made of the fabric at hand: how much there is, what share of each size is wanted, and what that makes. */
  fabrics: FabricAtHand[] = []
  typedRatio: Record<string, string> = {}
  sizeRates: SizeRate[] = []
  makeable: Makeable[] = []
  /** What the plan that is added to was made with. */
  private needs?: PlanNeed[]
  urgencies: Urgency[] = []
  private chosenMode?: ProductionMode
  private storedMode?: ProductionMode
  /** The plan or style for which was saved last. */
  private savedFor?: Id

  constructor(
    private upkeep: StyleUpkeep,
    private docSvc: DocSvc,
    private produceApi: ProduceApi,
    private dictApi: DictApi,
    private orderApi: OrderApi,
    private permissionSvc: PermissionSvc,
    readonly bizParamsStore: BizParamsStore,
  ) {
    super()
  }
  onCreate() {
    this.loadMode()
  }

  get canSave() {
    return this.mayAnyOf([...planRights, ...(this.plan ? [replenish] : [])])
  }
  /** Who plans may add to a plan; to change what was added takes a right of its own. */
  get canUpdate() {
    return !this.plan || this.mayAnyOf([replenish])
  }
  /** Whether the user may set what the style lacks. */
  get canMaintain() {
    return this.mayAnyOf([basic.matCode.update, ...planRights])
  }
  private mayAnyOf(rights: {id: string}[]) {
    return rights.some(({id}) => this.permissionSvc.hasPermission(id))
  }
  get product() {
    return this.style?.product
  }
  get colors() {
    return colorsOf(this.style)
  }
  get sizes() {
    return sizesOf(this.style)
  }
  get processFlow() {
    return this.upkeep.processFlow
  }
  get saveState(): number {
    return this.style ? lacksOf(this.style) : ProductionPlanSaveState.Done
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
    const planId = order && this.productionByProduct ? await lastPlanOf(this.produceApi, order.productId) : undefined
    // Who may only add to a plan has none for this style.
    if (order && !planId && !this.mayAnyOf(planRights)) throw new Error('您没有生成计划单的权限')
    await this.startWith({planId, productId: order?.productId, order})
  }
  /** Nothing changes before all has come. */
  private async startWith({planId, productId, order}: {planId?: Id; productId?: Id; order?: OrderInfo}) {
    const plan = planId ? await readPlan(this.produceApi, planId) : undefined
    const styleId = plan?.productId ?? productId
    const style = styleId ? await this.upkeep.read(styleId) : undefined
    const needs = plan && isByFabric(plan) ? await readNeeds(this.produceApi, plan.id) : undefined
    await super.open({start: {plan, needs, style, order}})
    this.fetchDefaultUrgentType()
  }
  protected show(start: PlanStart = {}) {
    this.plan = start.plan
    this.order = start.order
    this.needs = start.needs
    this.forgetStyle()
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

  private forgetStyle() {
    this.style = undefined
    this.ignoreMaterial = false
    this.upkeep.forget()
  }
  /** Quantities that were typed stay where it is the same style anew, with its materials by now. */
  private takeStyle(style?: ProductFull) {
    const isSame = !!style && style.product.id === this.product?.id
    const typed = isSame ? this.quantities.entered : {}
    if (!isSame) this.forgetStyle()
    this.style = style
    this.fabrics = style ? fabricsOf(style, this.needs) : []
    this.typedRatio = {}
    this.makeable = []
    this.quantities.fill(style?.product, isSame ? undefined : orderedCells(this.order))
    const keys = new Set(this.colors.flatMap(color => this.sizes.map(size => cellKey(color.id, size.id))))
    this.quantities.enter(Object.fromEntries(Object.entries(typed).filter(([key]) => keys.has(key))))
    if (!isSame && this.sizes.length > 1) this.chosenMode = '1'
  }

  async chooseStyle() {
    if (!this.navigation) return
    const {id} = await chooseFrom<ProductListRow>(this.navigation, 'MatManageScreen')
    // The same one may have got other colours or materials since.
    if (id === this.product?.id) return void (await busy(async () => this.takeStyle(await this.upkeep.read(id))))
    const question = '重新选择款号会清空已填写的内容，确认更换吗?'
    if (this.style && this.hasChanged && !(await alertConfirm(question))) return
    const plan = this.productionByProduct ? await busy(() => lastPlanOf(this.produceApi, id)) : {value: undefined}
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
    else this.takeStyle(await this.upkeep.read(productId))
  }

  ignoreMaterials(isIgnored: boolean) {
    this.ignoreMaterial = isIgnored
  }
  async editProcessFlow() {
    if (!this.navigation) return
    await this.upkeep.chooseFlow(this.navigation)
    await this.saveStyle()
  }
  async editMaterials() {
    const {style, navigation} = this
    if (style && navigation && (await this.upkeep.enterMaterials(style, navigation))) await this.saveStyle()
  }
  private async saveStyle() {
    const {style} = this
    if (!style) return
    const {id} = style.product
    this.setStyleSaving(true)
    await busy(async () => {
      try {
        await this.upkeep.save(style)
      } catch (error) {
        if (refusalOf(error) === 'stale') this.takeStyle(await this.upkeep.read(id))
        throw error
      }
      this.takeSaved(await this.upkeep.read(id))
    })
    this.setStyleSaving(false)
  }
  private setStyleSaving(isSaving: boolean) {
    this.isStyleSaving = isSaving
  }
  private takeSaved(style: ProductFull) {
    this.upkeep.forgetSaved()
    this.takeStyle(style)
  }

  /** Asks the server what can be made. An older answer never stands beside newer fabric. */
  async fetchProduceNumByFabricList(fabrics: FabricAtHand[], sizeRates: SizeRate[], ratio: Record<string, string>) {
    this.takeFabrics(fabrics, sizeRates, ratio)
    const {data} = await this.produceApi.produceNumByFabricListWithSizeRate({
      jsonParam: {sizeRate: sizeRates, fabrics: fabrics.filter(({num}) => Number(num) > 0)},
      matProductId: this.product?.id,
      producePlanId: this.plan?.id,
      wrapper: true,
    })
    if (!data?.rows) qxlog('计算用量为空')
    else if (!data.rows.length) qxlog(`尺码信息有误 ${JSON.stringify(this.sizes)}`)
    if (!data?.rows?.length)
      throw new Error([`${this.bizParamsStore.mainMaterialName}不足，无法生产`, ...(data?.lacking ?? [])].join('\n'))
    this.takeMakeable(data.rows)
  }
  private takeFabrics(fabrics: FabricAtHand[], sizeRates: SizeRate[], ratio: Record<string, string>) {
    Object.assign(this, {fabrics, sizeRates, typedRatio: ratio, makeable: []})
  }
  private takeMakeable(rows: Makeable[]) {
    this.makeable = rows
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

  protected content() {
    return planToSave(this)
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
    throw new Error('网络中断前提交的计划已经保存成功，现在填写的还没有保存，请再点一次保存')
  }

  protected async renew() {
    const news = [await this.renewOrders(), await this.renewPlan()].filter(Boolean)
    return news.length ? news.join('\n') : undefined
  }
  private async renewOrders() {
    const {order} = this
    if (!order) return
    const {data} = await this.orderApi.clientOrderByProduct({productId: order.productId, pageSize: 0, wrapper: true})
    const groups: {products: WaitingOrder[]}[] = data?.rows ?? []
    const waiting = groups.flatMap(({products}) => products)
    const changed = changedOrder(order, waiting)
    if (!changed) return
    this.takeOrder(changed)
    return '有订单刚刚由别人处理过，数量已更新，您填写的还在，请核对后再保存'
  }
  private takeOrder(order: OrderInfo) {
    this.quantities.proposeAnew(orderedCells(order), orderedCells(this.order))
    this.order = order
  }
  /** Somebody else may have added the same to it. */
  private async renewRecords({id, recordSeq}: NonNullable<PlanStart['plan']>) {
    const plan = await readPlan(this.produceApi, id)
    this.addTo(plan)
    if (plan.recordSeq === recordSeq) return
    return `刚刚有人给这张计划补了单，现在共下单${plan.plannedNum}件。您填写的还在，请核对后再保存`
  }
  /** Where a style has one plan only, somebody else may have made it since the style was chosen. */
  private async renewPlan() {
    if (this.plan) return this.renewRecords(this.plan)
    if (!this.product) return
    // The factory may have decided on one since the form was opened.
    await this.bizParamsStore.refresh()
    const planId = this.productionByProduct && (await lastPlanOf(this.produceApi, this.product.id))
    if (!planId) return
    // What was typed stays, also where that plan was made in the other way.
    const inputType = Number(this.productionMode)
    const plan = await readPlan(this.produceApi, planId)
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
