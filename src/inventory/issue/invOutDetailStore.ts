import {runInAction} from 'mobx'
import {orHolding} from '@/component/choosers/common-choose-view'
import {chooseRow, type Named, type RecordParams, toldNews} from '@/component/forms/form-store'
import type {Id, SaveRequest} from '@/component/screens/edit-screen'
import {ProduceApi} from '@/core/api'
import {MaterialType} from '@/core/enums'
import {linesToIssue, planNeeds} from '@/core/material/planNeeds'
import type {MaterialSkuLine} from '@/core/material/skuLine'
import {withStock} from '@/core/material/withStock'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {UserStore} from '@/core/session/userStore'
import {store} from '@/core/store'
import {PrintStore} from '@/print/printStore'
import {GoodsBillStore} from '../goods/goodsBillStore'
import {issueDocument} from './kinds'

const {pickingout} = permissionMap.workbench.order
const forPlan = '1'

/** What a plan has not got yet, the warehouse that has it, and what was issued last when this was read. */
type ToIssue = {skus?: MaterialSkuLine[]; inventory?: Named; seen?: string}
type Header = {invId?: number; qzCaption?: {invId?: string}}

const numsOf = (lines: MaterialSkuLine[] = []) => new Map(lines.map(({skuId, num}) => [String(skuId), Number(num)]))

/** Material leaves a warehouse for one plan: as much as the plan still needs is proposed. */
@store
export class InvOutDetailStore extends GoodsBillStore<'invId' | 'receiverId'> {
  protected hasDefaults = true
  protected isFinal = true
  private producePlanId?: Id
  private plan: ToIssue = {}

  constructor(
    private userStore: UserStore,
    private permissionSvc: PermissionSvc,
    private printStore: PrintStore,
    private produceApi: ProduceApi,
  ) {
    super()
  }
  setUp(type: MaterialType, producePlanId: Id, plan: ToIssue = {}) {
    this.setMaterialType(type)
    this.producePlanId = producePlanId
    this.plan = plan
  }
  get canSave() {
    return [pickingout.add, pickingout.update].some(({id}) => this.permissionSvc.hasPermission(id))
  }
  get canPrint() {
    return !!this.printStore.PCConfig
  }
  private get document() {
    return issueDocument(this.materialType)
  }

  protected rows(bill?: Header) {
    const {userId: id, userName: name} = this.userStore.user
    const inv = this.plan.inventory ?? {id: bill?.invId, name: bill?.qzCaption?.invId}
    return [
      chooseRow('invId', '仓库', inv, {
        isRequired: true,
        dataKey: this.kind.warehouses,
        maskClosable: false,
        queryCondition: orHolding,
      }),
      chooseRow('receiverId', '领料人', {id, name}, {dataKey: 'staff', maskClosable: false}),
    ]
  }
  protected read(id: Id) {
    return this.document.read({id, wrapper: true})
  }
  protected show(data?: object) {
    super.show(data)
    this.materialLines.fill(this.plan.skus ?? [])
  }
  async open(params?: RecordParams) {
    await super.open(params)
    await this.showStock()
  }
  /** Another warehouse has other batches. */
  async showStock() {
    const invId = this.chosenId('invId')
    if (!this.isEnableBatchNo) return this.fetchStock(invId)
    const stock = await this.stockIn(invId)
    if (stock && invId === this.chosenId('invId')) this.materialLines.fill(withStock(this.plan.skus ?? [], stock, true))
  }
  protected async refreshStock() {
    await this.fetchStock(this.chosenId('invId'))
  }

  /** Somebody else has issued for the plan, or brought something back. */
  protected async renew() {
    const isAccessories = this.materialType === MaterialType.Accessories
    const {skus, seenTaken: seen} = await planNeeds(this.produceApi, this.producePlanId, isAccessories)
    const lines = linesToIssue(skus, this.lineContext)
    const news = this.materialLines.proposeAnew('待领', numsOf(this.plan.skus), numsOf(lines))
    runInAction(() => {
      this.plan = {...this.plan, skus: lines, seen}
    })
    await this.refreshStock()
    return toldNews('这张计划的用料数量刚刚有变动', news)
  }

  protected header(billTime: string) {
    const {producePlanId, plan} = this
    return {...this.params, billTime, producePlanId, srcType: forPlan, seen: plan.seen}
  }
  protected lineToSend = (line: MaterialSkuLine) => {
    const {matId, spec1Id, spec2Id, num, price, units, batchNo} = line
    if (this.materialType === MaterialType.Accessories)
      return {accessoriesId: matId, spec1Id, spec2Id, numUnit: units.stockUnit, num, price}
    return {fabricId: matId, colorId: spec1Id, num, price, ...(this.isEnableBatchNo && {batchNo})}
  }
  protected write({jsonParam}: SaveRequest) {
    return this.document.save({jsonParam})
  }
  async printBills(billId: Id) {
    await this.document.print({printConfigId: this.printStore.PCConfig?.id, billId})
  }
}
