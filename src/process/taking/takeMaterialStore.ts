import {orHolding, theOnly} from '@/component/choosers/common-choose-view'
import {chooseRow, inputRow, quickRow} from '@/component/forms/form-store'
import {newQuantities, type RecordParams} from '@/component/screens/edit-screen'
import {AccessoriesApi, FabricApi, InvApi, ProduceApi} from '@/core/api'
import {BizParamsStore} from '@/core/bizParamsStore'
import {MaterialType} from '@/core/enums'
import {grouped} from '@/core/grouped'
import type {MaterialSkuLine, SkuStock} from '@/core/material/skuLine'
import {withStock} from '@/core/material/withStock'
import {numberUtil} from '@/core/numberUtil'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {appStorage} from '@/core/storage'
import {store} from '@/core/store'
import {type LineRow, MaterialBillStore} from '@/material'
import {canAddFactory} from '@/partner'
import {lineOfNeed, linesToReturn, type NeedLine, type NeedRow, proposedFrom} from './need'

type Key = 'providerId' | 'invInoutType' | 'invId' | 'receiverId' | 'accessoriesTakenStrategy' | 'remark'
type Id = number | string
type Inventory = {id: Id; name: string}
type Needs = {lines: NeedLine[]; inventory?: Inventory; stock: SkuStock[]; seen?: string}

export type TakingParams = {
  /** Material comes back. */
  isBack: boolean
  producePlanId: Id
  /** By which accessories were last issued for the plan; 0 for none. */
  accessoriesTakenStrategy?: number
  /** For what there is too little of. */
  onPurchase?: (isAccessories: boolean, rule?: number) => void
}

const [firstIssue, topUp, comesBack] = ['0', '1', '2']
const byOrder = 1
const fromPlan = '1'

/** A plan whose accessories were never issued begins with the rule of the last one that was. */
const ruleKey = 'accessories-taking-rule'
const lastRule = async () => Number(await appStorage.load({key: ruleKey}).catch(() => 0)) || byOrder

const required = {isRequired: true}
const {fabrics, accessorieser} = permissionMap.workbench

/** Fabric or accessories of one plan go to whoever works with them, or come back. */
@store
export class TakeMaterialStore extends MaterialBillStore<Key> {
  protected readonly hasDefaults = true
  protected readonly isFinal = true
  protected noLines = '请输入数量'
  producePlanId: Id = ''
  accessoriesTakenStrategy = 0
  isBack = false
  isAccessories = false
  /** As the plan has them, whatever the warehouse. */
  private needs: NeedLine[] = []
  private inventory?: Inventory
  /** The last time that somebody took or returned some of it. */
  private seenTaken?: string
  /** By SKU, what the chosen factory still has: for a return, of what it was given for this plan. */
  private held?: Map<string, number>

  constructor(
    private produceApi: ProduceApi,
    private fabricApi: FabricApi,
    private accessoriesApi: AccessoriesApi,
    private invApi: InvApi,
    private bizParamsStore: BizParamsStore,
    private permissionSvc: PermissionSvc,
  ) {
    super()
  }
  setUp({isBack, producePlanId, accessoriesTakenStrategy = 0}: TakingParams, isAccessories: boolean) {
    this.isBack = isBack
    this.producePlanId = producePlanId
    this.accessoriesTakenStrategy = isAccessories && !isBack ? accessoriesTakenStrategy : 0
    this.isAccessories = isAccessories
  }

  get materialType() {
    return this.isAccessories ? MaterialType.Accessories : MaterialType.Fabric
  }
  get materialName() {
    return this.bizParamsStore.materialName(this.materialType)
  }
  get isEnableBatchNo() {
    return !this.isAccessories && this.bizParamsStore.isEnableBatchNo
  }
  get canPurchase() {
    const {purchaseOrder} = this.isAccessories ? accessorieser : fabrics
    return !this.isBack && this.permissionSvc.hasPermission(purchaseOrder.add.id)
  }

  /** Who was given some for this plan, also if he was disabled since. */
  private get givers() {
    return {flag: undefined, withPlan: this.producePlanId}
  }
  async open(params?: RecordParams) {
    await super.open(params)
    if (!this.isBack || !this.needs.length) return
    this.proposeOnly('providerId', await theOnly('processVuzavad', this.givers))
    if (this.chosenIn('providerId')) await this.follow('providerId')
  }
  protected async read() {
    if (this.isAccessories && !this.isBack && !this.accessoriesTakenStrategy) this.setRule(await lastRule())
    return {code: 0, data: await this.fetchNeeds(this.accessoriesTakenStrategy)}
  }
  private setRule(rule: number) {
    this.accessoriesTakenStrategy = rule
  }
  private async fetchNeeds(rule: number, chosenInv?: Id): Promise<Needs> {
    const {producePlanId, isAccessories, isBack} = this
    const {data} = rule
      ? await this.accessoriesApi.prepareAccessoriesTakenData({
          accessoriesTakenStrategy: rule,
          producePlanId,
          pageSize: 0,
        })
      : await this.produceApi.producePlanDetail({id: producePlanId, partBit: isAccessories ? 8 : 4, wrapper: 'true'})
    const rows: NeedRow[] = (isAccessories ? data?.accessories : data?.fabrics) ?? []
    const [into, from] = isAccessories
      ? [data?.accessoriesInventory, data?.accessoriesFrom]
      : [data?.fabricInventory, data?.fabricsFrom]
    const inventory: Inventory | undefined = isBack ? into : from
    const {lineContext, isEnableBatchNo} = this
    const lines = rows.flatMap(row =>
      isBack ? linesToReturn(row, lineContext, isEnableBatchNo) : lineOfNeed(row, lineContext, !isEnableBatchNo),
    )
    const seen = isAccessories ? data?.accessoriesTakenSeen : data?.fabricsTakenSeen
    return {lines, inventory, stock: await this.fetchStock(lines, chosenInv ?? inventory?.id), seen}
  }
  private async fetchStock(lines: NeedLine[], invId?: Id): Promise<SkuStock[]> {
    if (this.isBack || !invId || !lines.length) return []
    const skuIds = lines.map(({skuId}) => skuId).join()
    const {data} = await (this.isAccessories ? this.accessoriesApi.accessoriesInv : this.fabricApi.fabricInv)({
      invId,
      skuIds,
      pageSize: 0,
    })
    return data?.rows ?? []
  }

  protected show({lines, inventory, stock, seen}: any) {
    this.needs = lines
    this.seenTaken = seen
    this.inventory = inventory
    super.show({details: this.linesWith(stock)})
  }
  protected lineOf(line: object) {
    return line as NeedLine
  }
  private linesWith(stock: SkuStock[]) {
    if (this.isBack) return this.needs
    return withStock(this.needs, stock, this.isEnableBatchNo).map(line => ({
      ...line,
      num: proposedFrom(line, line.invNum),
    }))
  }
  private showNeeds({lines, stock, seen}: Needs) {
    this.needs = lines
    this.seenTaken = seen
    this.materialLines.fill(this.linesWith(stock))
  }

  protected rows() {
    const {isBack, isAccessories, inventory = {}} = this
    // Once the plan has got all that it needs, only the user knows what more of it is for.
    const isFirst =
      this.needs.some(({restNum}) => Number(restNum)) || this.needs.every(need => !Number(need.actualDosage))
    const types = [
      {id: firstIssue, title: '发料'},
      {id: topUp, title: '补料'},
    ]
    const rules = [
      {id: '1', title: '按下单数'},
      {id: '2', title: '按裁/织片'},
    ]
    const rule = this.accessoriesTakenStrategy || ''
    return [
      chooseRow<Key>(
        'providerId',
        '加工厂',
        {},
        {
          ...{...required, dataKey: 'processVuzavad'},
          ...(isBack ? {queryCondition: this.givers} : canAddFactory()),
        },
      ),
      ...(isBack ? [] : [quickRow<Key>('invInoutType', '出库类型', isFirst ? firstIssue : '', types, required)]),
      chooseRow<Key>('invId', '仓库', inventory, {
        ...required,
        dataKey: isAccessories ? 'accessoriesInv' : 'fabricInv',
        ...(!isBack && {queryCondition: orHolding}),
      }),
      chooseRow<Key>('receiverId', isBack ? '接收人' : '领料人', {}, {dataKey: 'staff'}),
      ...(isAccessories && !isBack
        ? [quickRow<Key>('accessoriesTakenStrategy', '领料规则', String(rule), rules, required)]
        : []),
      inputRow<Key>('remark', '备注'),
    ]
  }

  private chosenIn(key: Key) {
    return this.itemPropsForKey(key, 'paramValue')
  }
  /** What a choice in the form brings with it. */
  async follow(key: string) {
    if (key === 'invId') await this.fetchInvData(this.chosenIn(key))
    if (key === 'providerId') await this.fetchFabricInvNumData(this.chosenIn(key))
    if (key === 'invInoutType') this.proposeFor(this.chosenIn(key))
    if (key === 'accessoriesTakenStrategy') await this.fetchPrepareAccessoriesTakenData(this.chosenIn(key))
  }
  private async fetchInvData(invId?: Id) {
    this.proposeAfter(this.materialLines.forgetStock)
    const stock = await this.fetchStock(this.needs, invId)
    if (!this.isBack && invId === this.chosenIn('invId')) this.showStock(stock)
  }
  private proposalFor({skuId, invNum}: LineRow): string {
    const need = this.needs.find(need => String(need.skuId) === String(skuId))
    return need ? proposedFrom(need, invNum) : ''
  }
  /** What was spoilt only the user knows; what was typed stays. */
  private proposeFor(type?: Id) {
    for (const row of this.materialLines.rows) {
      const proposal = this.proposalFor(row)
      const [before, now] = type === topUp ? [proposal, ''] : ['', proposal]
      if (row.num === before) row.num = now
    }
  }
  /** What was only proposed follows what has changed; what was typed stays. */
  private proposeAfter(change: () => void) {
    const proposed = this.materialLines.rows.filter(row => row.num && row.num === this.proposalFor(row))
    change()
    for (const row of proposed) row.num = this.proposalFor(row)
  }
  /** Other batches are other lines. */
  private showStock(stock: SkuStock[]) {
    if (this.isEnableBatchNo) this.materialLines.fill(this.linesWith(stock))
    else this.proposeAfter(() => this.materialLines.setStock(stock, false))
  }
  /** Also what others have meanwhile taken for the same plan. */
  protected async refreshStock() {
    const [rule, invId, providerId] = (['accessoriesTakenStrategy', 'invId', 'providerId'] as const).map(this.chosenIn)
    const needs = await this.fetchNeeds(Number(rule ?? 0), invId)
    // Fabric is kept by batch since the sheet was opened.
    const isOther = !this.isBack && this.isEnableBatchNo && this.materialLines.rows.some(({batchNo}) => !batchNo)
    if (isOther) this.showBatches(needs)
    this.proposeAfter(() => {
      if (!isOther && !this.isBack) this.materialLines.setStock(needs.stock, this.isEnableBatchNo)
      this.showTaken(needs)
    })
    await this.fetchFabricInvNumData(providerId)
  }
  /** What was typed for a colour goes to the batch of which there is most. */
  private showBatches(needs: Needs) {
    const typed = new Map(this.materialLines.rows.map(({skuId, num}) => [String(skuId), num]))
    this.showNeeds(needs)
    for (const [skuId, batches] of grouped(this.materialLines.rows, row => String(row.skuId))) {
      const [most] = [...batches].sort((a, b) => Number(b.invNum) - Number(a.invNum))
      if (most) this.materialLines.set(most, 'num', typed.get(skuId) ?? '')
    }
  }
  protected get basis() {
    return this.needs.map(({skuId, takenNum, stockUnitName}) => [skuId, takenNum, stockUnitName])
  }
  protected async renew() {
    await this.refreshStock()
    return newQuantities
  }
  /** What the plan still lacks by now. What was typed in another unit is no longer right. */
  private showTaken({lines, seen}: Needs) {
    const now = new Map(lines.map(need => [String(need.skuId), need]))
    this.needs = lines
    this.seenTaken = seen
    for (const row of this.materialLines.rows) {
      const need = now.get(String(row.skuId))
      if (!need) continue
      const {stdDosage, actualDosage, takenNum, restNum, stockUnitName, held} = need
      const isOver = row.stockUnitName !== stockUnitName
      Object.assign(row, {stdDosage, actualDosage, takenNum, restNum, stockUnitName, held})
      if (isOver) row.num = this.proposalFor(row)
    }
  }
  private async fetchFabricInvNumData(proFactId?: Id) {
    if (!this.needs.length) return
    const {getAccessoriesInvNum, getFabricInvNum} = this.invApi
    const asked = {
      proFactId,
      matIds: [...new Set(this.needs.map(({matId}) => matId))].join(),
      producePlanId: this.isBack ? this.producePlanId : undefined,
    }
    const {data} = await (this.isAccessories ? getAccessoriesInvNum : getFabricInvNum)(asked)
    if (proFactId === this.chosenIn('providerId')) this.showHeld(data?.rows ?? [])
  }
  private showHeld(rows: {skuId: Id; invNum: number}[]) {
    this.held = new Map(rows.map(({skuId, invNum}) => [String(skuId), invNum]))
  }
  /** What the chosen factory still has of these lines' material, or can bring back of it; nothing while none is chosen. */
  heldOf(rows: LineRow[]): number | undefined {
    const {held} = this
    if (!held) return
    const skus = [...new Set(rows.map(({skuId}) => String(skuId)))]
    return skus.reduce((sum, sku) => numberUtil.plus(sum, held.get(sku) ?? 0), 0)
  }
  private async fetchPrepareAccessoriesTakenData(rule?: Id) {
    const needs = await this.fetchNeeds(Number(rule), this.chosenIn('invId'))
    if (rule === this.chosenIn('accessoriesTakenStrategy')) this.proposeAfter(() => this.showTaken(needs))
  }
  /** By which accessories are bought that are short. */
  get rule() {
    return Number(this.chosenIn('accessoriesTakenStrategy') ?? 0)
  }

  /** Whether the style takes other material now than when the plan was made. */
  async checkFabricChanged() {
    const {producePlanId} = this
    const {data} = await (this.isAccessories
      ? this.accessoriesApi.accessoriesChanged({producePlanId})
      : this.fabricApi.fabricChanged({producePlanId}))
    return String(data?.val) === '1'
  }
  async updateFabricChangedData() {
    const {producePlanId} = this
    await (this.isAccessories
      ? this.accessoriesApi.refreshAccessoriesData({producePlanId})
      : this.fabricApi.refreshFabricData({producePlanId}))
    this.showNeeds(await this.fetchNeeds(Number(this.chosenIn('accessoriesTakenStrategy')), this.chosenIn('invId')))
  }

  private get inoutType() {
    return this.isBack ? comesBack : this.chosenIn('invInoutType')
  }
  protected header(billTime: string) {
    const {producePlanId} = this
    const seen = this.seenTaken
    return {producePlanId, billTime, ...this.params, srcType: fromPlan, invInoutType: this.inoutType, seen}
  }
  protected lineToSend({matId, spec1Id, spec2Id, num, price, batchNo, units}: MaterialSkuLine) {
    const goods = this.isAccessories
      ? {accessoriesId: matId, spec1Id, spec2Id, numUnit: units.stockUnit}
      : {fabricId: matId, colorId: spec1Id, ...(this.isEnableBatchNo && {batchNo})}
    return {...goods, num, price, invInoutType: this.inoutType}
  }
  protected async write(request: {jsonParam: object}) {
    const answer = await this.issue(request)
    const data = Number(this.chosenIn('accessoriesTakenStrategy') ?? 0)
    // Issued is issued, whether this is kept or not.
    if (data) appStorage.save({key: ruleKey, data}).catch(error => qxlog(`${ruleKey}: ${error}`))
    return answer
  }
  private issue(request: {jsonParam: object}) {
    const api = this.produceApi
    const [issues, refund] = this.isAccessories
      ? [api.updateAccessoriesTakenBill, api.updateAccessoriesRefundBill]
      : [api.updateFabricTakenBill, api.updateFabricRefundBill]
    return (this.isBack ? refund : issues)(request)
  }
}
