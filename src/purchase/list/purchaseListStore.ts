import {runInAction} from 'mobx'
import {
  chooseRow,
  codeListRow,
  dateRangeRow,
  eitherRow,
  filterOf,
  isVoidRow,
  openDaysRow,
} from '@/component/lists/search-filter-store'
import {BillListStore, type Seen} from '@/component/screens/bill-list'
import {BizParamsStore} from '@/core/bizParamsStore'
import {BillType} from '@/core/enums'
import {store} from '@/core/store'
import {PrintStore} from '@/print/printStore'
import {type Listed, purchaseKind} from '../kinds'

/** What of an order has come. */
export enum ReceiptFlag {
  None = 0,
  Part = 1,
  All = 2,
}
export const finishedOrder = 3

/** Purchase orders or purchase-ins, of fabric or of accessories; purchase-ins also line by line. */
@store
export class FabricPurchaseListStore extends BillListStore<Listed> {
  billType = BillType.FabricPurchaseOrder
  /** 0 by bill, 1 by line. */
  tabIndex = 0
  private knowsCodes = false
  readonly filterStore = filterOf(() => [
    (this.isOrder ? openDaysRow : dateRangeRow)('purTime'),
    isVoidRow(),
    ...(this.isOrder
      ? [codeListRow('receiptFlags', '入库状态', 'domainReceiptFlag', [ReceiptFlag.None, ReceiptFlag.Part])]
      : []),
    {...chooseRow('buyerId', '购买人', 'staff'), chooseConfig: {title: '店员', key: 'staff'}},
    ...(this.isOrder || this.isByLine
      ? []
      : [
          eitherRow('srcTypes', '订单类型', [
            {title: '采购', paramValue: '0,2'},
            {title: '返厂', paramValue: '4'},
          ]),
        ]),
  ])

  constructor(
    private bizParamsStore: BizParamsStore,
    private printStore: PrintStore,
  ) {
    super()
  }
  /** An address has it as text. */
  setUp(billType: BillType | string) {
    this.billType = Number(billType)
  }
  /** Orders of which something is still to come are shown first: the first load waits until it can ask for them. */
  protected async prepare() {
    if (this.knowsCodes) return
    await this.filterStore.loadCodes()
    runInAction(() => {
      this.knowsCodes = true
    })
  }
  setTab(tabIndex: number) {
    this.tabIndex = tabIndex
    this.filterStore.layOutAnew()
  }

  get document() {
    return purchaseKind(this.billType).document
  }
  protected get rights() {
    return this.document.rights
  }
  get isOrder() {
    return this.document.isOrder
  }
  get isByLine() {
    return !this.isOrder && this.tabIndex === 1
  }
  get title() {
    return this.bizParamsStore.titleOf(this.document.title)
  }
  get enableBatchNo() {
    return this.billType === BillType.FabricPurchase && this.bizParamsStore.isEnableBatchNo
  }
  get canEdit() {
    return this.may(this.rights.edit)
  }
  get canEnd() {
    return this.may(this.rights.end)
  }
  get canPurin() {
    return this.may(this.rights.purin)
  }
  get canPrint() {
    return !!this.printStore.PCConfig
  }

  get canInvalid() {
    return !this.isByLine && super.canInvalid
  }
  protected request(query: object) {
    const {list, lines = list} = this.document.api
    return (this.isByLine ? lines : list)(query)
  }
  protected invalidate(seen: Seen) {
    return this.document.api.invalidate(seen)
  }
  async terminalBill({id, ver}: {id: number; ver?: number}) {
    await this.document.api.finish?.({id, ver})
  }
  async printBills({id}: {id: number}) {
    await this.document.api.print({printConfigId: this.printStore.PCConfig?.id, billId: id})
  }
}
