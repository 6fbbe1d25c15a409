/*
 * Supplies the list with bills of one direction: `repairInType` selects, through `kind`, the
 * rights, the call that lists and the call that invalidates. Setting the type loads nothing by
 * itself, so whoever changes it has to reload.
 */
import {allowed, refuseUnseen} from '@/component/lists/choice-tabs'
import {dateRangeRow, filterOf, isVoidRow} from '@/component/lists/search-filter-store'
import {BillListStore, type Seen} from '@/component/screens/bill-list'
import {type Answered, RepairApi} from '@/core/api'
import {RepairType} from '@/core/enums'
import {store} from '@/core/store'
import {repairKinds, repairTabs} from './kinds'

export type RepairBill = Answered<'repairOut'> & {details?: {id: number; matCode?: string; matImgIds?: string}[]}

/** The repair bills of one sort at a time. */
@store
export class DefectiveRepairListStore extends BillListStore<RepairBill> {
  /**
   * Starts on the first tab that is allowed. Where none is, the fallback still gives `kind` an
   * entry to read from.
   */
  repairInType = allowed(repairTabs)[0]?.key ?? RepairType.repair
  readonly filterStore = filterOf(() => [dateRangeRow('billTime'), isVoidRow()])

  constructor(private repairApi: RepairApi) {
    super()
  }
  setType(type: RepairType) {
    this.repairInType = type
  }

  get kind() {
    return repairKinds[this.repairInType]
  }
  protected get rights() {
    return this.kind.rights
  }
  protected async request(query: object) {
    refuseUnseen(repairTabs)
    return this.kind.api(this.repairApi).list(query)
  }
  protected invalidate(seen: Seen) {
    return this.kind.api(this.repairApi).invalidate(seen)
  }
}
