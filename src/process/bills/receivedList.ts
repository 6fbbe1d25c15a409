/*
 * Lists the received bills that belong to one bill sent out, for use as a tab inside that bill's
 * detail. The view's setUp copies the id from the route into the store, and each request adds it
 * to the query. A tap leads to the detail of the received bill.
 */
import {isVoided} from '@/component/lists/bill-list-item-view/state'
import {BillListStore, billListView, type Seen} from '@/component/screens/bill-list'
import {type Answered, ProcessApi} from '@/core/api'
import {permissionMap} from '@/core/permissionMap'
import {store} from '@/core/store'

/** What came back of the pieces that went out with one bill. */
@store
export class ReceivedStore extends BillListStore<Answered<'processReceiveBill'>> {
  pageSize = 0
  protected readonly keepsVoided = true
  protected readonly rights = permissionMap.workbench.process.processOutSourcePurin
  private outBillId?: unknown

  constructor(private processApi: ProcessApi) {
    super()
  }
  /**
   * Must run before the first request, which would otherwise carry an undefined outBillId.
   */
  setOutBill(id: unknown) {
    this.outBillId = id
  }
  protected request(query: object) {
    // Placed after the query so that nothing in it can replace the bill this list belongs to.
    return this.processApi.purInBillList({...query, outBillId: this.outBillId})
  }
  protected invalidate(seen: Seen) {
    return this.processApi.invalidatePurInBill(seen)
  }
}

export const ReceivedList = billListView(ReceivedStore, {
  noun: '接收记录',
  // The id in these params is that of the bill sent out, whose screen contains the list.
  setUp: ({store, params}) => store.setOutBill(params.id),
  card: () => [
    {type: 'billno', title: '入库批次', key: 'billNo'},
    {
      type: 'boldValue',
      title: [{title: '合格品'}, {title: '次品'}, {title: '残品'}],
      key: ['totalQualifiedNum', 'totalDefectNum', 'totalScrapNum'],
    },
    {
      type: 'bottom',
      seperate: true,
      title: [{title: '操作人'}, {title: '操作时间', dateFormat: 'YYYY-MM-DD HH:mm'}],
      key: ['qzCaption.recorderId', 'createdDate'],
    },
  ],
  state: bill => (isVoided(bill) ? '作废' : undefined),
  screen: () => 'ProcessOutSourceDetailScreen',
  // Here outBillId carries the id of the received bill itself, because the detail screen reads its
  // own id under that name; in request the same name means the bill sent out.
  params: ({id, flag}) => ({outBillId: id, flag}),
})
