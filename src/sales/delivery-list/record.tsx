import Ellipsis from 'lucide-react-native/icons/ellipsis'
import {IconButton} from '@/component/basics/icon-button'
import {busy} from '@/component/dialogs/busy'
import {askSaveResult} from '@/component/dialogs/save-result'
import {Toast} from '@/component/dialogs/toast'
import {DetailStore, detailScreen, type Id} from '@/component/screens/detail-screen'
import {type AnswerOf, OrderApi} from '@/core/api'
import {store} from '@/core/store'
import {PrintApi} from '@/print/printApi'
import {PrintStore} from '@/print/printStore'
import {shareBill} from '@/share/shareBill'
import {byProduct, countedBack, type GarmentLine, GarmentTable} from '../lines'

type Delivery = AnswerOf<OrderApi['deliverDetail']>
type Line = GarmentLine & {salesOrderNo: string}
type Header = Delivery['mainBean'] & {isBack?: boolean}

@store
export class DeliverRecordDetailStore extends DetailStore<Header, Line> {
  constructor(
    private orderApi: OrderApi,
    private printStore: PrintStore,
    private printApi: PrintApi,
  ) {
    super()
  }
  get canPrint() {
    return !!this.printStore.PCConfig && this.record?.flag !== -1
  }
  protected read(id: Id) {
    return this.orderApi.deliverDetail({id, wrapper: true})
  }
  /** What has come back stands below 0 in the bill, and is shown like the rest. */
  protected partsOf(data?: Delivery) {
    const {record, lines} = super.partsOf(data)
    if (!record || !(record.totalNum < 0)) return {record, lines}
    return {
      record: {...record, totalNum: -record.totalNum, isBack: true},
      lines: countedBack(lines),
    }
  }
  get word() {
    return this.record?.isBack ? '退货' : '发货'
  }
  printBills() {
    return this.printApi.printSalesDeliverBill({printConfigId: this.printStore.PCConfig?.id, billId: this.id})
  }
  share() {
    return shareBill(this.orderApi.deliverSalesShare, this.id)
  }
}

async function print(store: DeliverRecordDetailStore) {
  if (store.canPrint) await busy(store.printBills)
  else await Toast.show('打印机未配置，请先配置打印机')
}

async function handOut(store: DeliverRecordDetailStore) {
  const chosen = await askSaveResult({hideSave: true})
  if (chosen === 'print' || chosen === 'printAndShare') await print(store)
  if (chosen === 'share' || chosen === 'printAndShare') await busy(store.share)
}

const ordersOf = (lines: Line[]) => [...new Set(lines.map(({salesOrderNo}) => salesOrderNo))].join('、')

export const DeliverRecordDetailScreen = detailScreen(DeliverRecordDetailStore, {
  title: ({store}) => `${store.word}详情`,
  right: ({store}) => <IconButton icon={Ellipsis} label="打印和分享" onPress={() => handOut(store)} />,
  figures: ({store: {record}}) => [{title: '总数', value: record?.totalNum, unit: '件'}],
  facts: ({store: {word, record}}) => [
    {type: 'boldValue', key: 'qzCaption.clientId'},
    {type: 'billno', title: `${word}批次`, key: 'billNo'},
    {type: 'normal', title: `${word}日期`, key: 'billTime', dateFormat: 'YYYY-MM-DD'},
    {type: 'normal', title: record?.isBack ? '入库仓库' : '发货仓库', key: 'qzCaption.invId'},
  ],
  cards: ({store}) =>
    byProduct(store.lines).map((lines, place) => ({
      title: place ? undefined : `${store.word}明细`,
      body: <GarmentTable lines={lines} note={`订单批次 ${ordersOf(lines)}`} />,
    })),
})
