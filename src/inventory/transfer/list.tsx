import {chosenTitle, titleTabs} from '@/component/lists/choice-tabs'
import {dateRangeRow, filterOf, isVoidRow} from '@/component/lists/search-filter-store'
import {BillListStore, billListScreen, type Seen} from '@/component/screens/bill-list'
import {type Answered, ProductApi} from '@/core/api'
import {MaterialType} from '@/core/enums'
import {permissionMap} from '@/core/permissionMap'
import {store} from '@/core/store'
import {goodsKind} from '../kinds'

const {moveout} = permissionMap.workbench.inv

const tabs = [
  {key: MaterialType.Product, title: '成衣'},
  {key: MaterialType.Fabric, title: '面料'},
  {key: MaterialType.Accessories, title: '辅料'},
]

@store
export class MoveoutListStore extends BillListStore<Answered<'invMove'> & {totalText: string}> {
  pageSize = 15
  materialType = MaterialType.Product
  readonly filterStore = filterOf(() => [dateRangeRow('billTime'), isVoidRow()])
  protected readonly rights = moveout

  constructor(private productApi: ProductApi) {
    super()
  }
  setMaterialType(type: MaterialType) {
    this.materialType = type
  }
  protected params() {
    return {matType: goodsKind(this.materialType).matType, ...super.params()}
  }
  protected request(query: object) {
    return this.productApi.moveOutList(query)
  }
  protected invalidate(seen: Seen) {
    return this.productApi.invalidateMoveOut(seen)
  }
}

/** Where goods went, from one warehouse to another or to a shop. */
export const MoveoutListScreen = billListScreen(MoveoutListStore, {
  noun: ({store}) => `${chosenTitle(tabs, store.materialType)}调拨单`,
  title: at => titleTabs(at, {tabs, chosen: at.store.materialType, onChoose: at.store.setMaterialType}),
  placeholder: '请输入编号名称搜索',
  screen: () => 'MoveoutScreen',
  params: (_bill, {store}) => ({materialType: store.materialType}),
  card: bill => [
    {type: 'billno', title: '调拨批次', key: 'billNo'},
    {type: 'normal', title: '调出', key: 'qzCaption.fromInvId'},
    {type: 'normal', title: '调入', key: bill.remoteInvName ? 'remoteInvName' : 'qzCaption.targetInvId'},
    {type: 'boldValue', title: '总数', key: 'totalText'},
    {
      type: 'bottom',
      title: [{title: '调拨人'}, {title: '日期', dateFormat: 'YY-MM-DD'}],
      key: ['qzCaption.recordId', 'createdDate'],
    },
  ],
  add: ({store, navigation, reload}) =>
    store.canAdd
      ? {
          title: '新增',
          open: () => navigation.push('MoveoutScreen', {materialType: store.materialType, completionHandler: reload}),
        }
      : undefined,
})
