import {ProduceApi} from '@/core/api'
import {BizParamsStore} from '@/core/bizParamsStore'
import {DocSvc} from '@/core/doc/docSvc'
import {planNeeds} from '@/core/material/planNeeds'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {singletonStore} from '@/core/store'
import {PrintStore} from '@/print/printStore'
import {planOpers} from './opers'
import {type PlanRow, ProducePlanFlag} from './planRow'

const {order, process} = permissionMap.workbench

/** What the signed-in user may do with plans, and the requests that their cards send by themselves. */
@singletonStore
export class ProductionPlanItemStore {
  constructor(
    private docSvc: DocSvc,
    private permissionSvc: PermissionSvc,
    private printStore: PrintStore,
    private produceApi: ProduceApi,
    private bizParamsStore: BizParamsStore,
  ) {}

  get operMenus() {
    return planOpers
      .filter(oper => this.permissionSvc.hasPermission(oper.right.id))
      .filter(oper => !('notByProduct' in oper && this.productionByProduct))
      .map(({key, title, icon}) => ({key, icon, title: this.bizParamsStore.titleOf(title)}))
  }
  get canInvaild() {
    return this.permissionSvc.hasPermission(order.productorder.invaild.id)
  }
  get canUnuseable() {
    return this.permissionSvc.hasPermission(order.productorder.unuseable.id)
  }
  /** Whether he may send out work of this plan, or take back what is still outside. */
  canOpenProcess({flag}: PlanRow) {
    const {processOutSource, processOutSourcePurin} = process
    const rights =
      flag === ProducePlanFlag.finished ? [processOutSourcePurin] : [processOutSource, processOutSourcePurin]
    return rights.some(({add}) => this.permissionSvc.hasPermission(add.id))
  }
  get hasPrintConfig() {
    return !!this.printStore.PCConfig
  }
  get productionByProduct() {
    return this.bizParamsStore.productionByProduct
  }
  get mainMaterialName() {
    return this.bizParamsStore.mainMaterialName
  }

  getImageUrls({qzDocCaptions, productImgIds}: PlanRow) {
    return this.docSvc.getImageUrlsByArr(qzDocCaptions?.productImgIds, productImgIds)
  }

  /** The plan as it is now: whoever ends it is told what is still under way, and by `ver` ends that. */
  async current(plan: PlanRow): Promise<PlanRow> {
    const {data} = await this.produceApi.produceList({id: plan.id, wrapper: true, extendPartBit: 16})
    return (data.rows[0] as PlanRow | undefined) ?? plan
  }
  /** Which factories still have material of a plan, and what. */
  async leftOutside(producePlanId: number) {
    const {fabricTakenDosageStatisticsGroupVuzavad, accessoriesTakenDosageStatisticsGroupVuzavad} = this.produceApi
    const answers = await Promise.all([
      fabricTakenDosageStatisticsGroupVuzavad({producePlanId}),
      accessoriesTakenDosageStatisticsGroupVuzavad({producePlanId}),
    ])
    return answers.flatMap(({data}) =>
      data.rows.flatMap(({vuzavadName, left}) => (left.length ? `${vuzavadName} ${left.join('、')}` : [])),
    )
  }

  /** The address of the plan sheet as a PDF. */
  async printPreview(id: number): Promise<string | undefined> {
    return (await this.produceApi.producePlanPrintPreview({id})).data?.val
  }

  async printBarCodeAction(producePlanId: number, printConfigId = this.printStore.PCConfig?.id) {
    return (await this.produceApi.printBarcode({producePlanId, printConfigId})).data
  }

  /** `rule`: by which accessories are issued. */
  fetchPuchaseData(id: number, isAccessories: boolean, rule?: number) {
    return planNeeds(this.produceApi, id, isAccessories, rule)
  }

  async toggleEffectiveProducePlan({id, ver, flag}: PlanRow) {
    const {effectiveProducePlan, inEffectiveProducePlan} = this.produceApi
    await (String(flag) === '0' ? effectiveProducePlan : inEffectiveProducePlan)({id, ver})
  }
  /** Shown at once; the caller's reload comes after. */
  markEffective(plan: PlanRow) {
    plan.flag = ProducePlanFlag.inProduction
  }
}
