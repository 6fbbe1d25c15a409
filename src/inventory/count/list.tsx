import {dateRangeRow, filterOf, isVoidRow} from '@/component/lists/search-filter-store'
import {BillListStore, billListScreen, type Seen} from '@/component/screens/bill-list'
import {InvApi, type RowFrom} from '@/core/api'
import {permissionMap} from '@/core/permissionMap'
import {store} from '@/core/store'

const {invAdjust} = permissionMap.workbench.inv

type Bill = RowFrom<InvApi['invAdjustList']>

@store
export class InvAdjustListStore extends BillListStore<Bill> {
  readonly filterStore = filterOf(() => [dateRangeRow('purTime'), isVoidRow()])
  protected readonly rights = invAdjust

  constructor(private invApi: InvApi) {
    super()
  }
  protected request(query: object) {
    return this.invApi.invAdjustList(query)
  }
  protected invalidate(seen: Seen) {
    return this.invApi.invalidInvAdjust(seen)
  }
}

/** What was counted, and when. */
export const InvAdjustListScreen = billListScreen(InvAdjustListStore, {
  title: '调整记录',
  noun: '调整记录',
  placeholder: '请输入',
  screen: () => 'InvAdjustDetailScreen',
  card: () => [
    {type: 'billno', title: '批次', key: 'billNo'},
    {type: 'normal', title: '类型', key: 'qzCaption.matType'},
    {type: 'normal', title: '仓库', key: 'qzCaption.invId'},
    {
      type: 'bottom',
      title: [{title: '操作人'}, {title: '操作时间', dateFormat: 'YYYY-MM-DD HH:mm'}],
      key: ['qzCaption.staffId', 'createdDate'],
    },
  ],
  add: ({store, navigation}) =>
    store.canAdd ? {title: '新增调整', open: () => navigation.push('InvAdjustChooseMatScreen')} : undefined,
})
