import {BillListStore, billListView, type Seen} from '@/component/screens/bill-list'
import {BillType} from '@/core/enums'
import {store} from '@/core/store'
import {purchaseKind} from '../kinds'

type Order = {relBillId: string; billType: BillType}

/** What has come of one order. */
@store
export class PurinListStore extends BillListStore<any> {
  pageSize = 0
  protected readonly keepsVoided = true
  order?: Order

  setOrder(order: Order) {
    this.order = order
  }
  private get document() {
    return purchaseKind(this.order?.billType ?? BillType.FabricPurchase).document
  }
  protected get rights() {
    return this.document.rights
  }
  protected request(query: object) {
    return this.document.api.list({...query, relBillId: this.order?.relBillId})
  }
  protected invalidate(seen: Seen) {
    return this.document.api.invalidate(seen)
  }
}

type Props = Order & {onInvalid?: () => void}

/** Tapped, a bill opens; pushed aside, it can be made void. */
export const PurinListView = billListView<PurinListStore, Props>(PurinListStore, {
  setUp: ({store, params}) => store.setOrder(params as Order),
  card: () => [
    {type: 'billno', title: '入库批次', key: 'billNo'},
    {type: 'boldValue', title: '入库数', key: 'totalText'},
    {
      type: 'bottom',
      title: [{title: '操作人'}, {title: '操作时间', dateFormat: 'YYYY-MM-DD HH:mm'}],
      key: ['qzCaption.createdBy', 'createdDate'],
    },
  ],
  screen: () => 'FabricPurchaseDetailScreen',
  params: (_bill, {store}) => ({billType: store.order?.billType}),
  afterInvalid: (_bill, {params}) => params.onInvalid?.(),
})
