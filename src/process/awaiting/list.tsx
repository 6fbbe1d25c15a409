import {isVoided, voidedMark} from '@/component/lists/bill-list-item-view/state'
import {filterOf, oneOfRow, openDaysRow} from '@/component/lists/search-filter-store'
import {BillListStore, billListScreen, type Seen} from '@/component/screens/bill-list'
import {type Answered, ProduceApi} from '@/core/api'
import {BillType} from '@/core/enums'
import {permissionMap} from '@/core/permissionMap'
import {store} from '@/core/store'
import {CardStyle} from '../bills/cardStyle'
import type {OfStyle} from '../bills/styleOf'
import {stateTones} from '../tones'

type Awaited = Answered<'outsourceProduceBill'> & OfStyle & {deliveryNum: number; producePlanNo: string}

/** Garments that are made elsewhere from beginning to end, and awaited. */
@store
export class WattingForPurInStore extends BillListStore<Awaited> {
  protected readonly keepsVoided = true
  protected readonly rights = permissionMap.workbench.order.wattingForPurin
  readonly filterStore = filterOf(() => [
    openDaysRow('billTime'),
    oneOfRow('receiptFlag', '入库状态', 'domainReceiptFlag'),
  ])

  constructor(private produceApi: ProduceApi) {
    super()
  }
  protected request(query: object) {
    return this.produceApi.outSourceBillList(query)
  }
  protected invalidate(seen: Seen) {
    return this.produceApi.disableOutSourceBill(seen)
  }
}

const day = {dateFormat: 'YYYY-MM-DD'}

export const WattingForPurInScreen = billListScreen(WattingForPurInStore, {
  title: '生产待入库',
  noun: '待入库的单据',
  placeholder: '输入批次搜索',
  filtersBySearch: () => true,
  fadesVoided: true,
  card: bill => [
    {type: 'billno', title: '生产批次', key: 'producePlanNo'},
    {type: 'billno', title: '外发批次', key: 'billNo'},
    {type: 'custome', children: <CardStyle of={bill} />},
    {
      type: 'boldValue',
      title: [{title: '生产数量'}, {title: '入库'}],
      key: ['totalNum', 'deliveryNum'],
      seperate: true,
    },
    {
      type: 'bottom',
      seperate: true,
      title: [
        {title: '预计交期', ...day},
        {title: '日期', ...day},
      ],
      key: ['exceptDeliveryDate', 'billTime'],
    },
  ],
  state: bill =>
    isVoided(bill)
      ? voidedMark(bill)
      : {text: bill.qzCaption?.receiptFlag, tone: stateTones[Number(bill.receiptFlag)] ?? 'off'},
  screen: () => 'WattingForPurInDetailScreen',
  params: () => ({billType: BillType.WattingPurIn}),
})
