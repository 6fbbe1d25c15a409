import {chooseRow, dateRangeRow, filterOf, isVoidRow} from '@/component/lists/search-filter-store'
import {BillListStore, type Seen} from '@/component/screens/bill-list'
import {type Answered, FinApi, RecApi} from '@/core/api'
import {permissionMap} from '@/core/permissionMap'
import {store} from '@/core/store'

/** To a supplier or factory, or from a client. */
type PayBill = Answered<'providerPayBill' | 'clientPayBill'>

@store
export class PayBillStore extends BillListStore<PayBill> {
  protected rights = permissionMap.workbench.fin.recPayBill

  /** Receipts from clients, otherwise payments to suppliers and factories. */
  isRecBill = false
  readonly filterStore = filterOf(() => [
    dateRangeRow('billTime'),
    isVoidRow(),
    ...(this.isRecBill
      ? [chooseRow('traderId' as const, '客户', 'client')]
      : [
          chooseRow('traderId' as const, '供应商', 'provider'),
          chooseRow('traderIds' as const, '加工厂', 'processVuzavad'),
        ]),
  ])

  constructor(
    private finApi: FinApi,
    private recApi: RecApi,
  ) {
    super()
  }
  setIsRecBill(isRecBill: boolean) {
    this.isRecBill = isRecBill
  }
  protected request(query: {traderId?: unknown; traderIds?: unknown}) {
    if (this.isRecBill) return this.recApi.fetchClientPayBillList(query)
    // Nobody is a supplier and a factory: of both the payments to either are meant.
    const {traderId, traderIds, ...others} = query
    const either = traderId && traderIds ? {traderIds: `${traderId},${traderIds}`} : {traderId, traderIds}
    return this.finApi.payBillList({...others, ...either})
  }
  protected invalidate(seen: Seen) {
    return this.isRecBill ? this.recApi.disableRecBill(seen) : this.finApi.disablePayBill(seen)
  }
}
