import {allTime, billTimeParams, type DateFilterValue} from '@/component/lists/date-filter-sheet'
import {PagedStore} from '@/component/lists/paged-store'
import {ProduceApi, type RowFrom} from '@/core/api'
import {DateUtils} from '@/core/date'
import {store} from '@/core/store'
import type {By, NumberRow, SectionKey} from './numbers'

/** The rows of each section: of the whole plan by factory, and day by day. */
const lists = {
  product: {day: 'planAndInvInStatisticByDate'},
  fabric: {
    sum: 'fabricTakenDosageStatisticsGroupVuzavad',
    day: 'fabricTakenDosageStatisticsGroupByProviderIdAndDate',
  },
  accessory: {
    sum: 'accessoriesTakenDosageStatisticsGroupVuzavad',
    day: 'accessoriesTakenDosageStatisticsGroupByProviderIdAndDate',
  },
  outSource: {
    sum: 'processAndVuzavadOutReceiveByProducePlan',
    day: 'processAndVuzavadAndDateOutReceiveByProducePlan',
  },
} as const satisfies Record<SectionKey, Methods>

type Methods = {sum?: keyof ProduceApi; day: keyof ProduceApi}
export type RowIn<S extends SectionKey, B extends By> =
  (typeof lists)[S] extends Record<B, infer Method> ? RowFrom<ProduceApi[Method & keyof ProduceApi]> : never

@store
export class PlanSumStore extends PagedStore<NumberRow> {
  pageSize = 0
  dateFilterData = allTime()
  section: SectionKey = 'product'
  by: By = 'sum'
  planId = 0
  protected readonly keepsRows = true

  constructor(private produceApi: ProduceApi) {
    super()
  }

  open(section: SectionKey, planId: number) {
    this.section = section
    this.planId = planId
    this.by = 'sum' in lists[section] ? 'sum' : 'day'
  }
  /** The rows are others then: none of the old ones may stand under the new titles. */
  choose(by: By) {
    this.by = by
    this.source = []
  }

  protected request(query: object) {
    const methods: Methods = lists[this.section]
    const {[this.by]: method = methods.day} = methods
    return this.produceApi[method](query)
  }
  /** Answered without its year, a day of last year would stand, and be grouped, with this year's. */
  protected rowsOf(data?: {rows?: NumberRow[]}) {
    return data?.rows?.map(row => (row.day ? {...row, date: DateUtils.shortDay(row.day)} : row))
  }
  protected params() {
    return {producePlanId: this.planId}
  }
  protected periodParams(period: DateFilterValue) {
    if (this.by === 'sum') return {}
    const {billTimeGte, billTimeLte} = billTimeParams(period)
    return {startDate: billTimeGte && `${billTimeGte} 00:00:00`, endDate: billTimeLte}
  }
}
