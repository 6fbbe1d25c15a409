import {voidedMark} from '@/component/lists/bill-list-item-view/state'
import {ChoiceTabs, chosenTitle} from '@/component/lists/choice-tabs'
import {type BillCardTable, BillListStore, billListScreen, type Seen} from '@/component/screens/bill-list'
import type {RowFrom} from '@/core/api'
import {BizParamsStore} from '@/core/bizParamsStore'
import {MaterialType} from '@/core/enums'
import {permissionMap} from '@/core/permissionMap'
import {store} from '@/core/store'
import {wayToPlans} from '@/entries/wayTo'
import {type IssueDocument, invInoutTypeName, issueDocument, returned} from './kinds'

type Issue = RowFrom<IssueDocument['list']>

/** What was issued and came back, for one plan or for all. */
@store
export class InvOutRecordStore extends BillListStore<Issue> {
  materialType = MaterialType.Fabric
  producePlanId?: string
  protected readonly keepsVoided = true
  protected readonly rights = permissionMap.workbench.order.pickingout

  constructor(private bizParamsStore: BizParamsStore) {
    super()
  }
  setUp(materialType: MaterialType | string = MaterialType.Fabric, producePlanId?: string) {
    this.materialType = Number(materialType)
    this.producePlanId = producePlanId
  }
  get tabs() {
    return [MaterialType.Fabric, MaterialType.Accessories].map(key => ({
      key,
      title: this.bizParamsStore.materialName(key),
    }))
  }
  chooseTab(type: MaterialType) {
    this.materialType = type
    this.searchText = ''
  }
  private get document() {
    return issueDocument(this.materialType)
  }
  protected params() {
    const {producePlanId} = this
    return producePlanId ? {producePlanId} : {}
  }
  protected request(query: object) {
    return this.document.list(query)
  }
  protected invalidate(seen: Seen, {invInoutType}: Issue) {
    const {invalidate, invalidateReturn} = this.document
    return (Number(invInoutType) === returned ? invalidateReturn : invalidate)(seen)
  }
}

const cards: BillCardTable<InvOutRecordStore> = {
  screen: () => 'InvOutRecordDetailScreen',
  params: (_bill, {store}) => ({materialType: store.materialType}),
  state: bill => voidedMark(bill) ?? {text: invInoutTypeName(bill.invInoutType), tone: 'off'},
  card: bill => [
    {type: 'billno', title: '批次', key: 'billNo'},
    {type: 'normal', title: '生产批次', key: 'producePlanNo', hidden: !bill.producePlanNo},
    {type: 'normal', title: '领料人', key: 'qzCaption.receiverId'},
    {type: 'normal', title: '款号', key: 'styleName'},
    {type: 'normal', title: '物料', key: 'materialNames'},
    {type: 'boldValue', title: '总数', key: 'totalText'},
    {
      type: 'bottom',
      title: [{title: '录单人'}, {title: '领料时间', dateFormat: 'YYYY-MM-DD HH:mm'}],
      key: ['qzCaption.recorderId', 'billTime'],
    },
  ],
}

export const InvOutRecordScreen = billListScreen(InvOutRecordStore, {
  ...cards,
  title: '领料记录',
  noun: ({store}) => `${chosenTitle(store.tabs, store.materialType)}领料记录`,
  nothing: ({navigation}) => ({hint: '在生产计划中领料后，会出现在这里', way: wayToPlans(navigation)}),
  setUp: ({store, params}) => store.setUp(params.materialType, params.producePlanId),
  placeholder: '请输入',
  top: ({store, reload}) =>
    !store.producePlanId && (
      <ChoiceTabs
        tabs={store.tabs}
        chosen={store.materialType}
        onChoose={type => {
          store.chooseTab(type)
          reload()
        }}
      />
    ),
})

/** All that was issued of fabric. */
export const InvOutScreen = billListScreen(InvOutRecordStore, {...cards, title: '领料出库', noun: '领料记录'})
