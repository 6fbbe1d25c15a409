import {type DateFilterValue, thisMonth} from '@/component/lists/date-filter-sheet'
import {PagedStore} from '@/component/lists/paged-store'
import type {DataTableColumn} from '@/component/quantities/data-table-view'
import {atRight} from '@/component/quantities/data-table-view/column'
import {type RowFrom, StaffApi} from '@/core/api'
import {DateUtils} from '@/core/date'
import {localizeKey} from '@/core/i18n'
import {yuan} from '@/core/numberUtil'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {store} from '@/core/store'

type Amount = number | string | undefined

/** What was earned in one month. */
abstract class MonthStore<R extends object> extends PagedStore<R> {
  dateFilterData: DateFilterValue = thisMonth()
  get canShowAllDays() {
    return false
  }

  protected periodParams({data}: DateFilterValue) {
    return {year: data.year, month: data.month}
  }
  get monthValue() {
    const {year, month} = this.dateFilterData.data
    const text = `${month}${localizeKey('month')}`
    return year === DateUtils.getYear() ? text : `${year}${localizeKey('year')}${text}`
  }
  protected abstract get totals(): {num: Amount; money: Amount}
  /** A month without work has no sums. */
  get sumData() {
    const {num, money} = this.totals
    return [
      {title: localizeKey('salaryTotalNum'), value: Number(num) ? num : '-'},
      {title: localizeKey('salaryTotalSum'), value: Number(money) ? yuan(money) : '-'},
    ]
  }
}

export type WorkerWage = RowFrom<StaffApi['staffSalary']>

/** A row for each worker. */
@store
export class WorkerSalaryStore extends MonthStore<WorkerWage> {
  constructor(
    private staffApi: StaffApi,
    private permissionSvc: PermissionSvc,
  ) {
    super()
  }
  get canOpen() {
    return this.permissionSvc.hasPermission(permissionMap.workbench.fin.workerSalary.detail.id)
  }
  protected request(query: object) {
    return this.staffApi.staffSalary(query)
  }
  /** Why some have earned less than they expect. */
  get note() {
    const {unpriced} = (this.sum ?? {}) as {unpriced?: string}
    return unpriced && `还没有计件工价，工资按0计算：${unpriced}`
  }
  protected get totals() {
    return {num: this.sum?.totalNum, money: this.sum?.salary}
  }
  get header(): DataTableColumn<WorkerWage>[] {
    return [
      {title: localizeKey('index'), key: 'index', width: 44, cell: (_row, place) => place + 1},
      {title: localizeKey('name'), key: 'qzCaption.staffId', width: 100},
      {title: localizeKey('salaryNum'), key: 'totalNum', width: 70, textStyle: atRight},
      {
        title: localizeKey('amount'),
        key: 'salary',
        width: 84,
        textStyle: atRight,
        cell: ({salary}) => yuan(salary),
      },
    ]
  }
}

type Work = Partial<RowFrom<StaffApi['staffSalaryDetailByDay']> & RowFrom<StaffApi['staffSalaryDetailByStyle']>>

/** One worker's work, day by day or by style and process. */
@store
export class WorkerSalaryDetailStore extends MonthStore<Work> {
  pageSize = 0
  staffId?: number
  isByDay = true

  constructor(private staffApi: StaffApi) {
    super()
  }
  setUp(staffId: number, month?: DateFilterValue) {
    this.staffId = staffId
    // It is that of the row, whatever month has begun since.
    if (month) this.dateFilterData = {...month, isNow: false}
  }
  setByDay(isByDay: boolean) {
    this.isByDay = isByDay
  }
  protected params() {
    return {staffId: this.staffId}
  }
  protected request(query: object) {
    const {staffSalaryDetailByDay, staffSalaryDetailByStyle} = this.staffApi
    return (this.isByDay ? staffSalaryDetailByDay : staffSalaryDetailByStyle)(query)
  }
  protected get totals() {
    return {num: this.sum?.num, money: this.sum?.total}
  }
  get header(): DataTableColumn<Work>[] {
    const room = this.isByDay ? 36 : 0
    const earned: DataTableColumn<Work>[] = [
      {title: localizeKey('salaryNum'), key: 'num', width: 56 + room, textStyle: atRight},
      {
        title: localizeKey('amount'),
        key: 'total',
        width: 72 + room,
        textStyle: atRight,
        cell: ({total}) => yuan(total),
      },
    ]
    if (this.isByDay)
      return [
        {
          title: localizeKey('date'),
          key: 'date',
          width: 120,
          cell: ({date}) => DateUtils.shortDay(date),
        },
        ...earned,
      ]
    return [
      {title: localizeKey('matProductCode'), key: 'matProductCode', width: 76},
      {title: localizeKey('processName'), key: 'processName', width: 66},
      {title: localizeKey('processPrice'), key: 'price', width: 48, textStyle: atRight},
      ...earned,
    ]
  }
}
