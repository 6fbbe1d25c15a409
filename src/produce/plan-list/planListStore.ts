import {PagedStore} from '@/component/lists/paged-store'
import {codeListRow, eitherRow, filterOf, openDaysRow, SearchType} from '@/component/lists/search-filter-store'
import {ProduceApi} from '@/core/api'
import {BizParamsStore} from '@/core/bizParamsStore'
import {useGlobalData} from '@/core/inject'
import {store} from '@/core/store'
import {type PlanRow, ProducePlanFlag} from '../plan-item'

const allButVoid = '0,1,2,3'

const bought = [
  {title: '未采', paramValue: '0'},
  {title: '已采', paramValue: '1'},
]
const taken = [
  {title: '未领', paramValue: '0'},
  {title: '已领', paramValue: '1'},
]

function filterRows() {
  const {mainMaterialName} = useGlobalData(BizParamsStore)
  return [
    openDaysRow('planTime', '下单时间'),
    {key: 'plannedDeliveryDate', title: '计划交期', type: SearchType.SearchTypeDate},
    codeListRow('flags', '状态', 'domainProducePlanFlag', [0, 1, 2]),
    eitherRow('produceMethod', '生产类型', [
      {title: '外发', paramValue: '1'},
      {title: '自产', paramValue: '2'},
    ]),
    eitherRow('fabricPurFlag', `${mainMaterialName}采购`, bought),
    eitherRow('accessoriesPurFlag', '辅料采购', bought),
    eitherRow('fabricTakenFlag', `${mainMaterialName}领料`, taken),
    eitherRow('accessoriesTakenFlag', '辅料领料', taken),
  ]
}

@store
export class ProductionPlanListStore extends PagedStore<PlanRow> {
  readonly filterStore = filterOf(filterRows)
  protected readonly findsNumbers = true
  /** The state whose plans are shown where production is managed by style. */
  productionByProductCurState = ProducePlanFlag.inProduction
  /** The plan on whose card the user last worked. */
  clickId?: PlanRow['id'] = undefined

  constructor(
    private produceApi: ProduceApi,
    private bizParamsStore: BizParamsStore,
  ) {
    super()
  }

  get productionByProduct() {
    return this.bizParamsStore.productionByProduct
  }
  setState(state: ProducePlanFlag) {
    this.productionByProductCurState = state
  }

  protected request(query: object) {
    return this.produceApi.produceList({...query, extendPartBit: 16})
  }
  protected params() {
    if (this.productionByProduct) return {flags: this.productionByProductCurState}
    const {showsFinished, getParam} = this.filterStore
    return {flags: showsFinished ? allButVoid : '0,1', ...getParam()}
  }
  /** There the filter plays no part. */
  get daysName() {
    return this.productionByProduct ? '' : super.daysName
  }

  setClicked(id: PlanRow['id']) {
    this.clickId = id
  }
  /** After a change only that plan is read anew: each takes the server long. */
  async refresh(hasChanged = false) {
    const {clickId, source} = this
    const isAlone = hasChanged && !!clickId
    if (!isAlone) await super.refresh()
    // One that has come to its end stays in sight, though the list no longer asks for it.
    const hasEnded = source.some(({id, flag}) => id === clickId && flag === ProducePlanFlag.finished)
    if (clickId && (isAlone || hasEnded)) await this.fetchItem(clickId).catch(() => super.refresh())
  }
  private async fetchItem(id: PlanRow['id']) {
    const {source} = this
    const read = async (query: object) => (await this.request({...query, wrapper: true, id})).data?.rows[0]
    const listed = await read(this.query)
    const plan = listed ?? (await read({}))
    // Rows that came meanwhile may be newer.
    if (source !== this.source) await super.refresh()
    else if (listed) this.updateRow(listed)
    // What the user has done to it has put it out of the list: it stays in sight.
    else if (plan) this.replaceRow(plan)
  }

  async invalidateProducePlan(plan: PlanRow) {
    this.setClicked(plan.id)
    await this.produceApi.invalidateProducePlan({id: plan.id, ver: plan.ver})
    this.replaceRow({...plan, flag: ProducePlanFlag.invalidated})
  }
  async finishBill(plan: PlanRow) {
    this.setClicked(plan.id)
    await this.produceApi.produceFinish({id: plan.id, ver: plan.ver})
    this.replaceRow({...plan, flag: ProducePlanFlag.finished})
  }
}
