import {BaseDataApi, ProduceApi, ProductApi, UserApi} from '@/core/api'
import {BizParamsStore} from '@/core/bizParamsStore'
import {setCrashUser} from '@/core/crash'
import {PermissionSvc} from '@/core/permissionSvc'
import {AppLaunchState, UserStore} from '@/core/session/userStore'
import {store} from '@/core/store'
import {fastMenu, invTiles} from '@/entries/home'
import {AppPrintSvc} from '@/print/appPrintSvc'
import type {PlanRow} from '@/produce'
import type {OverdueBill} from '@/shell/overdue/duePhrase'

type Amount = number | string

type Stock = {num: Amount; unit?: string}

@store
export class HomeStore {
  invInfo: Record<string, Amount | Stock[] | undefined> = {
    fabricInvNum: '-',
    accessoriesInvNum: '-',
    matProductInvNum: '-',
  }
  producePlans: PlanRow[] = []
  /** An empty list tells that there are no plans only once they have come. */
  plansState: 'loading' | 'loaded' | 'failed' = 'loading'
  overDueCount = 0
  overDueItem?: OverdueBill
  orderDemandCount = 0
  private newestPlanLoad = 0
  /** What could not be read anew: its old figures stand there. */
  private missed = new Set<string>()

  constructor(
    private userApi: UserApi,
    private baseDataApi: BaseDataApi,
    private produceApi: ProduceApi,
    private productApi: ProductApi,
    private permissionSvc: PermissionSvc,
    public userStore: UserStore,
    private bizParamsStore: BizParamsStore,
    private printSvc: AppPrintSvc,
  ) {
    const {mobile = '', partialCode = ''} = userStore.user
    setCrashUser({username: mobile, id: partialCode})
  }

  get invItems() {
    const {mainMaterialName} = this.bizParamsStore
    return invTiles.map(({title, right, field, ...tile}) => ({
      ...tile,
      title: title(mainMaterialName),
      values: this.stockIn(field),
      show: this.permissionSvc.hasPermission(right.id),
    }))
  }

  /** Material has a figure for each unit in which it is kept. */
  private stockIn(field: string): Stock[] {
    const [value, byUnit] = [this.invInfo[field], this.invInfo[`${field}s`]]
    if (Array.isArray(byUnit) && byUnit.length) return byUnit
    return [{num: Number(value) === 0 ? '-' : ((value as Amount) ?? '-')}]
  }

  get fastMenuItems() {
    return fastMenu.map(({right, ...item}) => ({...item, show: this.permissionSvc.hasPermission(right.id)}))
  }

  private change(changed: Partial<HomeStore>) {
    Object.assign(this, changed)
  }

  /** Where there are no plans either, these say it in their place. */
  get isOutdated() {
    return this.producePlans.length > 0
      ? this.missed.size > 0 || this.plansState === 'failed'
      : this.missed.size > 0 && this.plansState !== 'failed'
  }
  private async read(what: string, work: () => Promise<void>) {
    try {
      await work()
      this.keep(what, true)
    } catch (error) {
      this.keep(what, false)
      throw error
    }
  }
  private keep(what: string, isRead: boolean) {
    if (isRead) this.missed.delete(what)
    else this.missed.add(what)
  }

  fetchInvInfo() {
    return this.read('stock', async () => {
      const {data} = await this.baseDataApi.invInfo()
      this.change({invInfo: data ?? {}})
    })
  }

  /** Where production is managed by style, only plans in production; else those not yet effective as well. */
  get planFlags() {
    return this.bizParamsStore.productionByProduct ? '1' : '0,1'
  }

  /** An answer, or a failure, that comes after a newer load has begun counts no more. */
  async fetchProducePlan() {
    const load = ++this.newestPlanLoad
    try {
      const {data} = await this.produceApi.produceList({
        wrapper: 'true',
        pageNo: 1,
        pageSize: 4,
        flags: this.planFlags,
        extendPartBit: 16,
      })
      if (load !== this.newestPlanLoad) return
      this.change({plansState: 'loaded', ...(data?.rows && {producePlans: firstPlans(data.rows)})})
    } catch (error) {
      if (load !== this.newestPlanLoad) return
      this.change({plansState: 'failed'})
      throw error
    }
  }

  fetchOverdueData() {
    return this.read('overdue', async () => {
      const {data} = await this.userApi.overDueList({pageSize: 1, wrapper: true})
      const first = data?.rows?.[0]
      this.change(first ? {overDueItem: first, overDueCount: data.total} : {overDueItem: undefined})
    })
  }

  fetchClientOrderListBySpu() {
    return this.read('demand', async () => {
      const {data} = await this.productApi.waitHandleSpuCount({})
      this.change({orderDemandCount: data.val})
    })
  }

  /** Never rejects: the print service shows its own failure. */
  fetctPrintConfigs() {
    return this.printSvc.getPrintConfig()
  }

  /** A factory that has not yet said what it produces is asked now, before anything else; of those who may say so. */
  async fetchParams() {
    const params = this.bizParamsStore
    await params.fetchBizParam()
    const mayChoose = this.permissionSvc.permissionIds.length > 0
    // On a slow network whoever waits for more has begun something by then, and loses it.
    if (!params.isIndustryInit && mayChoose) return this.userStore.setLaunchState(AppLaunchState.AppLaunchStateIndustry)
    await params.fetchSysParam()
    await params.fetchFabricBaseNumUnit()
  }

  async invalidateBill({id, ver}: PlanRow) {
    await this.produceApi.invalidateProducePlan({id, ver})
  }
  async finishBill({id, ver}: PlanRow) {
    await this.produceApi.produceFinish({id, ver})
  }

  async loadAppUpgradeInfo() {
    return (await this.userApi.fetchAppUpgrade()).data
  }
}

/** As many as fill the screen: a plan whose processes have begun takes the place of two. */
export function firstPlans(rows: PlanRow[]): PlanRow[] {
  let room = 4
  const shown: PlanRow[] = []
  for (const row of rows) {
    if (room <= 0) break
    shown.push(row)
    room -= row.processProgress?.length ? 2 : 1
  }
  return shown
}
