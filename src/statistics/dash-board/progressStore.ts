import {StatisticApi} from '@/core/api'
import {store} from '@/core/store'
import {lastMonth} from './dateRangeView'

export type CardKey = 'process' | 'processVuzavad' | 'mat'
/** Which card stands alone; `contianer` while all are shown. */
export type ProgressScrollKey = 'contianer' | CardKey

@store
export class DashProgressStore {
  scrollKey: ProgressScrollKey = 'contianer'
  start = lastMonth().start
  end = lastMonth().end
  /** A new list, even of the same cards, loads them anew. */
  source: CardKey[] = ['process', 'processVuzavad', 'mat']

  constructor(readonly statisticApi: StatisticApi) {}

  updateScrollKey(key: CardKey) {
    this.scrollKey = this.scrollKey === key ? 'contianer' : key
  }
  setDays(start: string, end: string) {
    this.start = start
    this.end = end
    this.reload()
  }
  reload() {
    this.source = [...this.source]
  }
}
