import {CountedDays} from '@/component/lists/date-filter-view'
import {RefreshState} from '@/component/lists/refresh-list-view/refreshState'
import type {ScreenNames} from '@/component/screens/screen'
import {type ApiMethod, StatisticApi} from '@/core/api'
import {BizParamsStore} from '@/core/bizParamsStore'
import {type SumsByUnit, sumIn} from '@/core/material/byUnit'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {store} from '@/core/store'
import {daysAs} from '../reports/reportStore'

const rights = permissionMap.statistics

type Key = 'productSum' | 'planSum' | 'processOut' | 'fabricSum' | 'accessorySum'
type Section = {
  key: Key
  title: string
  right: {id: string}
  screen: keyof ScreenNames
  params?: object
  figures: [title: string, field: string][]
}

const materials: Section['figures'] = [
  ['采购量', 'purOrderSum'],
  ['入库量', 'purInSum'],
  ['生产用量', 'takenOutSum'],
]

const sectionsOf = (mainMaterial: string): Section[] => [
  {
    key: 'productSum',
    title: '生产概况',
    right: rights.productSum,
    screen: 'ProductPlanSumScreen',
    figures: [
      ['下单量', 'producePlanNum'],
      ['合格量', 'qualifiedNum'],
      ['次品量', 'defectNum'],
      ['残品量', 'scrapNum'],
    ],
  },
  {
    key: 'planSum',
    title: '款式汇总',
    right: rights.planSum,
    screen: 'MatSumScreen',
    figures: [
      ['下单量', 'plannedNum'],
      ['已入库', 'deliveryNum'],
      ['待入库', 'deliveryDiffNum'],
    ],
  },
  {
    key: 'processOut',
    title: '工序外发',
    right: rights.processOut,
    screen: 'ProcessOutScreen',
    figures: [
      ['外发量', 'outSum'],
      ['接收量', 'receiveSum'],
    ],
  },
  {
    key: 'fabricSum',
    title: `${mainMaterial}总况`,
    right: rights.fabricSum,
    screen: 'FabricSumScreen',
    params: {isFabric: true},
    figures: materials,
  },
  {
    key: 'accessorySum',
    title: '辅料总况',
    right: rights.accessoriesSum,
    screen: 'FabricSumScreen',
    params: {isFabric: false},
    figures: materials,
  },
]

@store
export class StatisticsOverviewStore {
  refreshState = RefreshState.Idle
  readonly days = new CountedDays()
  /** As last answered, by section, and for which days. */
  sums: Partial<Record<Key, {days: string; sums: SumsByUnit}>> = {}
  /** The sections whose last request has failed: they keep what they had of the same days. */
  private failed = new Set<Key>()

  constructor(
    private statisticApi: StatisticApi,
    private permissionSvc: PermissionSvc,
    private bizParamsStore: BizParamsStore,
  ) {}

  get sections() {
    return sectionsOf(this.bizParamsStore.mainMaterialName)
      .filter(({right}) => this.permissionSvc.hasPermission(right.id))
      .map(section => ({
        ...section,
        hasFailed: this.failed.has(section.key),
        content: section.figures.map(([title, field]) => ({title, ...this.figureOf(section.key, field)})),
      }))
  }

  /** All has come, and nothing has happened in these days. */
  get isQuiet() {
    const figures = this.sections.flatMap(({content}) => content)
    return figures.length > 0 && figures.every(({value}) => value === 0)
  }

  /** Nothing while none has come. */
  private figureOf(key: Key, field: string) {
    const {sums} = this.sums[key] ?? {}
    return sums ? {value: Number(sums[field] ?? 0), sums: sumIn(sums, field)} : {}
  }

  /** All at once; each answer fills its own section, and none that belongs to other days. */
  async load() {
    this.days.moveOn()
    const {statisticApi: api, days} = this
    const asked = days.key
    const byDate = {wrapper: true, ...daysAs('date', days)}
    const ask = async (key: Key, method: ApiMethod, query: object = byDate, sumOf = (data: any) => data) => {
      const isWanted = () => asked === days.key
      try {
        const {data} = await method(query)
        if (isWanted()) this.keep(key, sumOf(data) ?? {})
      } catch (error) {
        if (isWanted()) this.keep(key)
        throw error
      }
    }
    this.setState(RefreshState.HeaderRefreshing)
    try {
      await Promise.all([
        ask('productSum', api.produceOverview),
        ask('processOut', api.processOutReceiveStatics),
        ask('fabricSum', api.fabricStaticsSum),
        ask('accessorySum', api.accessoriesStaticsSum),
        ask(
          'planSum',
          api.summaryByProduct,
          {wrapper: true, searchSum: '1', searchList: '0', ...daysAs('planTime', this.days)},
          data => data?.sum,
        ),
      ])
    } finally {
      this.setState(RefreshState.Idle)
    }
  }
  private setState(state: RefreshState) {
    this.refreshState = state
  }
  private keep(key: Key, sums?: SumsByUnit) {
    const days = this.days.key
    if (sums) {
      this.sums[key] = {days, sums}
      this.failed.delete(key)
      return
    }
    this.failed.add(key)
    if (this.sums[key]?.days !== days) delete this.sums[key]
  }
}
