import {chooseRow, inputRow} from '@/component/forms/form-store'
import {BillListStore, billListScreen, type Seen} from '@/component/screens/bill-list'
import {EditStore, editScreen, type Id, type RecordParams, type SaveRequest} from '@/component/screens/edit-screen'
import {type Answered, FinApi} from '@/core/api'
import {yuan} from '@/core/numberUtil'
import {permissionMap} from '@/core/permissionMap'
import {store} from '@/core/store'
import {canAddClient} from '@/partner'

const {prepayment} = permissionMap.workbench.fin

/** Money that a client pays before there is anything to settle. */
type AdvanceReceiptBill = Answered<'advanceReceipt'>

@store
export class PrepaymentListStore extends BillListStore<AdvanceReceiptBill> {
  protected rights = prepayment
  protected readonly keepsVoided = true

  constructor(private finApi: FinApi) {
    super()
  }
  protected request(query: object) {
    return this.finApi.prePaymentList(query)
  }
  protected invalidate(seen: Seen) {
    return this.finApi.disablePrePayment(seen)
  }
}

export const PrepaymentListScreen = billListScreen(PrepaymentListStore, {
  title: '预付款单',
  noun: '预付款单',
  placeholder: '请输入',
  question: '确认作废吗？',
  nameOf: ({money, billTime, qzCaption}) =>
    [qzCaption?.clientId, yuan(money), billTime?.slice(0, 10)].filter(Boolean).join(' · '),
  card: () => [
    {type: 'boldValue', key: 'qzCaption.clientId'},
    {type: 'boldValue', title: '金额', key: 'money', valuePrefix: '¥'},
    {type: 'normal', title: '备注', key: 'remark'},
    {type: 'bottom', title: '日期', key: 'billTime', dateFormat: 'YYYY-MM-DD'},
  ],
  add: ({store, navigation, reload}) =>
    store.canAdd
      ? {title: '新增', open: () => navigation.push('PrepaymentScreen', {completionHandler: reload})}
      : undefined,
})

@store
export class PrepaymentStore extends EditStore<'clientId' | 'money' | 'remark', AdvanceReceiptBill> {
  protected rights = prepayment
  /** The last one of any client when the form was opened. */
  private lastSeen = 0

  constructor(private finApi: FinApi) {
    super()
  }
  async open(params?: RecordParams) {
    const [last] = await this.newest()
    await super.open(params)
    this.see(last)
  }
  private see(last?: {id: number}) {
    this.lastSeen = last?.id ?? 0
  }
  private async newest(query: object = {}) {
    const {data} = await this.finApi.prePaymentList({...query, pageNo: 1, pageSize: 1, wrapper: true})
    return data?.rows ?? []
  }
  /** Somebody else may have entered the same money meanwhile. */
  protected async renew() {
    const [last] = await this.newest({clientId: this.params.clientId, flag: 1})
    if (!last || last.id <= this.lastSeen) return
    this.see(last)
    const {money, qzCaption} = last
    return `${qzCaption?.createdBy ?? ''}刚刚录入了${qzCaption?.clientId}的预付款${yuan(money)}。如果不是同一笔，请再点一次保存`
  }
  /** Whoever may not change a payment can't enter one either. */
  get canSave() {
    return this.canUpdate
  }
  protected rows(bill?: AdvanceReceiptBill) {
    const client = {id: bill?.clientId, name: bill?.qzCaption?.clientId}
    return [
      chooseRow('clientId', '客户', client, {isRequired: true, dataKey: 'client', ...canAddClient()}),
      inputRow('money', '金额', bill?.money, {isRequired: true, keyboardType: 'numeric'}),
      inputRow('remark', '备注', bill?.remark),
    ]
  }
  protected read(id: Id) {
    return this.finApi.prePaymentDetail({id, wrapper: true})
  }
  protected content() {
    return this.isNew ? {...this.params, seen: this.lastSeen} : this.params
  }
  protected request(content: object, hashKey: string) {
    return {jsonParam: {...content, shahKey: hashKey}}
  }
  protected write({jsonParam}: SaveRequest) {
    return this.finApi.updatePrePayment({jsonParam})
  }
}

/** It stays open, ready for the next one. */
export const PrepaymentScreen = editScreen(PrepaymentStore, {title: '预付款', saved: '操作成功!', closes: false})
