import {CountedDays, DateFilterViewRangeType} from '@/component/lists/date-filter-view'
import {BillListStore, type Seen} from '@/component/screens/bill-list'
import {type CodeList, FinApi, type RowFrom} from '@/core/api'
import {CacheSvc} from '@/core/cacheSvc'
import {ServerBillType} from '@/core/enums'
import {numberUtil} from '@/core/numberUtil'
import {permissionMap} from '@/core/permissionMap'
import {store} from '@/core/store'
import type {TraderAcct} from './traders'

const {finBill, recPayBill} = permissionMap.workbench.fin

export const tabs = [
  {key: 'restPay', title: '应付'},
  {key: 'payMoney', title: '付款'},
] as const
type TabKey = (typeof tabs)[number]['key']

/** What a trader's bills can be, by what he delivers. */
const domains: Record<number, CodeList | undefined> = {
  21: 'domainBillTypeForFinFabricProvider',
  22: 'domainBillTypeForFinAccessoriesProvider',
  23: 'domainBillTypeForFinMatProductProvider',
  31: 'domainBillTypeForFinProcessVuzavad',
}

type Payable = RowFrom<FinApi['fetchPayableList']>
type Payment = RowFrom<FinApi['payBillList']>
/** What is owed for a bill, or a payment: the tab says which. */
export type Bill = Pick<Payable, 'id' | 'flag' | 'ver'> & Partial<Payable & Pick<Payment, 'totalMoney'>>

type BillKind = {id: number; name: string}
type Covered = {
  /** The days for which it was read: at midnight those of the list move on. */
  range?: {from: string; to: string}
  /** Something of it is still to settle; returns and purchases may come to nothing together. */
  isOpen?: boolean
  sum?: {settlementMoney?: number; paidMoney?: number; favorMoney?: number; restMoney?: number}
}

/** What one supplier or processing factory is owed, bill by bill, and what he was paid. */
@store
export class FinBillDetailStore extends BillListStore<Bill> {
  vuzavadInfo = {} as TraderAcct
  tab: TabKey = 'restPay'
  readonly days = new CountedDays(DateFilterViewRangeType.Month)
  private otherSearches = new Map<TabKey, string>()
  billType: BillKind[] = []
  selectedBillType?: BillKind
  /** What 结算 settles where the list isn't narrowed to some bills: all of these days. */
  covered: Covered = {}

  constructor(
    private finApi: FinApi,
    private cacheSvc: CacheSvc,
  ) {
    super()
  }

  setTrader(vuzavadInfo: TraderAcct) {
    this.vuzavadInfo = vuzavadInfo
    // Without them there is just no kind to choose.
    this.fetchProviderType().catch(() => {})
  }
  private async fetchProviderType() {
    const domain = domains[this.vuzavadInfo.traderSubType ?? 0]
    if (!domain) return
    const codes = await this.cacheSvc.fetchDirectCodes(domain)
    this.setKinds(codes.map(({code, value}) => ({id: Number(code), name: value})))
  }
  private setKinds(kinds: BillKind[]) {
    this.billType = kinds
  }

  get isPayables() {
    return this.tab === 'restPay'
  }
  /** What was looked for among the bills must not hide a payment. */
  setTab(tab: TabKey) {
    this.otherSearches.set(this.tab, this.searchText)
    this.searchText = this.otherSearches.get(tab) ?? ''
    this.tab = tab
  }
  chooseKind(kind?: BillKind) {
    this.selectedBillType = kind
  }
  get range() {
    return {from: `${this.days.start} 00:00:00`, to: `${this.days.end} 23:59:59`}
  }
  get trader() {
    const {traderId, traderType} = this.vuzavadInfo
    return {traderId, traderType}
  }

  get hasPayPermission() {
    return this.may(finBill.pay)
  }
  get hasBalancePermission() {
    return this.may(finBill.balance)
  }
  get hasAdjustPermission() {
    return this.may(finBill.adjust)
  }
  protected get rights() {
    return {invalid: this.isPayables ? finBill.invalidAdjust : recPayBill.invalid}
  }
  /** Of what is owed only adjustments are made here. */
  mayInvalidate(bill: Bill) {
    const isOwn = !this.isPayables || bill.billType === ServerBillType.BILL_TYPE_FIN_TRADER_BALANCE_ADJUST_BILL
    return isOwn && super.mayInvalidate(bill)
  }

  private get payables() {
    const {from, to} = this.range
    return {...this.trader, billTimeGte: from, billTimeLte: to, flag: 1}
  }
  protected params() {
    if (this.isPayables) return {...this.payables, billType: this.selectedBillType?.id}
    const {flag: _valid, ...payments} = this.payables
    return payments
  }
  /** The trader's totals come with them: beside new rows old ones would invite to pay again. */
  protected async request(query: object) {
    const rows = this.isPayables ? this.finApi.fetchPayableList(query) : this.finApi.payBillList(query)
    const [answer] = await Promise.all([rows, this.fetchTotalSumData()])
    return answer
  }
  protected invalidate(seen: Seen, {billId}: Bill) {
    return this.isPayables ? this.finApi.deleteBalanceAdjust({...seen, id: billId}) : this.finApi.disablePayBill(seen)
  }

  /** The totals first: whoever pays in between is then noticed. */
  async readCovered() {
    const {range, payables} = this
    await this.fetchTotalSumData()
    const {data} = await this.finApi.fetchPayableList({...payables, wrapper: true, pageNo: 1, pageSize: 1})
    const isOpen = !!data?.sum?.restMoney || (await this.readOpen(payables)).length > 0
    this.setCovered({sum: data?.sum, range, isOpen})
  }
  private setCovered(covered: Covered) {
    this.covered = covered
  }
  /** By a text or a type. */
  get isNarrowed() {
    const {searchToken, billNo, billType} = this.query
    return !!(searchToken || billNo || billType)
  }
  /** The open ones of the bills that the narrowed list shows, also of its further pages. */
  readShown() {
    return this.readOpen(this.query)
  }
  private async readOpen(query: object): Promise<Bill[]> {
    const {data} = await this.finApi.fetchPayableList({...query, pageNo: 1, pageSize: 0})
    return (data?.rows ?? []).filter(({restMoney}) => restMoney)
  }
  /** What is still to pay for them, after what was paid ahead; below 0 it is owed back. */
  get restCovered() {
    const {restMoney = 0} = this.covered.sum ?? {}
    return restMoney > 0 ? Math.max(numberUtil.minus(restMoney, this.vuzavadInfo.aheadMoney), 0) : restMoney
  }

  private async fetchTotalSumData() {
    const {data} = await this.finApi.finTraderAcctList({wrapper: true, ...this.trader})
    if (data?.rows) this.setTotals(data.rows[0])
  }
  private setTotals(account: Partial<TraderAcct> = {}) {
    const {tradeMoney, paidMoney, favorMoney, aheadMoney, balMoney, lastId} = account
    this.vuzavadInfo = {...this.vuzavadInfo, tradeMoney, paidMoney, favorMoney, aheadMoney, balMoney, lastId}
  }
}
