import Printer from 'lucide-react-native/icons/printer'
import {BillListStore, billListView, type Seen} from '@/component/screens/bill-list'
import {type Answered, ProduceApi} from '@/core/api'
import {permissionMap} from '@/core/permissionMap'
import {store} from '@/core/store'
import {type CutSheet, cutFor, isClosed, mayCut} from '../cutSheet'
import {ticketLine} from '../ticketProgress'
import {mayPrintTickets, offerTickets} from '../tickets'

const {cutSheet} = permissionMap.workbench.selfProduce

export type CuttingRecord = Answered<'cuttingRecord'>

@store
export class CuttingRecordsStore extends BillListStore<CuttingRecord> {
  protected readonly rights = cutSheet
  protected readonly keepsVoided = true
  sheet?: CutSheet

  constructor(private produceApi: ProduceApi) {
    super()
  }
  setSheet(sheet: CutSheet) {
    this.sheet = sheet
  }
  mayInvalidate(record: CuttingRecord) {
    return super.mayInvalidate(record) && !!this.sheet && !isClosed(this.sheet)
  }
  protected request(query: object) {
    return this.produceApi.cutSheetRecords({relBillId: this.sheet?.id, ...query})
  }
  protected invalidate(seen: Seen) {
    return this.produceApi.disableCutSheetRecord({...seen, wrapper: true})
  }
}

/** What was cut for one sheet, which is the route's `listItem`. */
export const CuttingRecords = billListView(CuttingRecordsStore, {
  noun: '裁床记录',
  nothing: ({store: {sheet}, navigation, reload, params}) =>
    !!sheet && {
      hint: '裁好一床，就录入一次',
      way: mayCut(sheet)
        ? {
            title: '录入裁床',
            open: () =>
              cutFor(sheet, navigation, () => {
                reload()
                params.completionHandler?.()
              }),
          }
        : undefined,
    },
  setUp: ({store, params}) => store.setSheet(params.listItem),
  question: '确定作废吗?',
  nameOf: ({serialNum, totalNum}, {store: {sheet}}) =>
    [`床次 ${serialNum}（${totalNum}件）`, sheet?.matProductCode, sheet?.planNo].filter(Boolean).join(' · '),
  afterInvalid: (_record, {params}) => params.completionHandler?.(),
  screen: () => 'CutSheetsCroppingDetailScreen',
  params: (listItem, {store}) => ({listItem, productInfo: store.sheet}),
  card: ({id}) => [
    {type: 'normal', title: '床次', key: 'serialNum'},
    {
      type: 'boldValue',
      seperate: true,
      title: ['包数', '件数'].map(title => ({title, type: 'boldValue'})),
      key: ['packageNum', 'totalNum'],
    },
    ticketLine(id),
    {
      type: 'bottom',
      seperate: true,
      title: [{title: '操作人'}, {title: '操作时间', dateFormat: 'YYYY-MM-DD HH:mm'}],
      key: ['qzCaption.staffId', 'billTime'],
    },
  ],
  menu: ({id: recordId, serialNum}) => [
    mayPrintTickets(cutSheet.print) && {
      title: '打菲票',
      icon: Printer,
      onPress: () => offerTickets({recordId, about: `床次 ${serialNum}`}),
    },
  ],
})
