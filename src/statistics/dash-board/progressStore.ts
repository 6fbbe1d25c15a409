import {CountedDays, DateFilterViewRangeType} from '@/component/lists/date-filter-view'
import {StatisticApi} from '@/core/api'
import {store} from '@/core/store'

export type CardKey = 'process' | 'processVuzavad' | 'mat'
/** Which card stands alone; `contianer` while all are shown. */
export type ProgressScrollKey = 'contianer' | CardKey

@store
export class DashProgressStore {
  scrollKey: ProgressScrollKey = 'contianer'
  readonly days = new CountedDays(DateFilterViewRangeType.Month)
  /** A new list, even of the same cards, loads them anew. */
  source: CardKey[] = ['process', 'processVuzavad', 'mat']

  constructor(readonly statisticApi: StatisticApi) {}

  updateScrollKey(key: CardKey) {
    this.scrollKey = this.scrollKey === key ? 'contianer' : key
  }
  reload() {
    this.days.moveOn()
    this.source = [...this.source]
  }
}
