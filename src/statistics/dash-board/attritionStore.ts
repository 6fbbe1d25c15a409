import {CountedDays, DateFilterViewRangeType} from '@/component/lists/date-filter-view'
import {PagedStore} from '@/component/lists/paged-store'
import {FabricApi} from '@/core/api'
import {localizeKey} from '@/core/i18n'
import {store} from '@/core/store'
import {type ChartRow, chartUtil} from '../charts/axis'
import {timesOf} from './dateRangeView'

/** Plan by plan, the fabric that was taken against what its garments have used. */
@store
export class DashAttritionStore extends PagedStore<ChartRow> {
  readonly days = new CountedDays(DateFilterViewRangeType.Month)
  protected readonly keepsRows = true

  constructor(private fabricApi: FabricApi) {
    super()
  }
  protected freshQuery() {
    return {wrapper: true, ...timesOf(this.days, 'billTime')}
  }
  protected request(query: object) {
    return this.fabricApi.fetchFabricTakenDosageAttrition(query)
  }

  get titleArray() {
    return [
      {title: localizeKey('takenNum'), color: '#FF9F54'},
      {title: localizeKey('useNum'), color: '#9ABEFF'},
      {title: localizeKey('attrition'), color: '#2E6BE6'},
    ]
  }
  /** Of a style with several plans each says which one it is. */
  isRepeated({matProductCode}: ChartRow) {
    return this.source.filter(row => row.matProductCode === matProductCode).length > 1
  }
  get chartDatas() {
    return chartUtil.chartDatas(this.source, ['totalNum', 'totalDosage'], 5)
  }
}
