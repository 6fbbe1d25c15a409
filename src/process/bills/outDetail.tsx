/*
 * Shows one bill of work sent out, with its quantities, the factory's signature and a second tab
 * of what was received for it. The store reads the bill, and partsOf adds two computed totals to
 * the record before the screen's figures and facts use them. The style is kept beside the record
 * and serves the heading of the edit sheet, the product and the table. Printing and editing start
 * from the foot, each under its own conditions.
 */
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {busy} from '@/component/dialogs/busy'
import {isVoided} from '@/component/lists/bill-list-item-view/state'
import {ImageThumbView} from '@/component/pictures/image-thumb-view'
import {byCell} from '@/component/quantities/quantity-grid'
import {type DetailAt, DetailStore, detailScreen, type Id} from '@/component/screens/detail-screen'
import {type Answered, type AnswerOf, ProcessApi} from '@/core/api'
import {DocSvc} from '@/core/doc/docSvc'
import {useGlobalData} from '@/core/inject'
import {numberUtil, yuan} from '@/core/numberUtil'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {store} from '@/core/store'
import {sum} from '@/core/sum'
import {askOutBillPrint, printConfigId} from '../printing'
import {openProcessBill} from '../process-bill'
import {billFoot} from './foot'
import {ReceivedList} from './receivedList'
import {nameOfBill, productOf} from './styleOf'

/**
 * restNum and handedOnNum are computed in partsOf and replace any values of those names in the
 * answer.
 */
type Bill = Answered<'processOutBill'> & {
  signedAt?: string
  processName?: string
  editable?: number
  restNum?: number
  handedOnNum?: number
}

type Line = AnswerOf<ProcessApi['outBillDetail']>['details'][number]

@store
export class ProcessPurInDetailStore extends DetailStore<Bill, Line> {
  /**
   * The answer carries the style next to the bill, not inside it, so partsOf has to put it aside
   * here.
   */
  matProductInfo?: object

  constructor(private processApi: ProcessApi) {
    super()
  }
  protected read(id: Id) {
    return this.processApi.outBillDetail({id, wrapper: true})
  }
  protected partsOf(data: any) {
    this.matProductInfo = data?.matProductInfo
    const {record, lines = []} = super.partsOf(data)
    // What was sent is what came back, what went on to another, and what he still has.
    const [num, receiptNum, restNum] = (['num', 'receiptNum', 'diffNum'] as const).map(field =>
      sum(lines.map(line => line[field])),
    )
    // What neither came back nor is still with him was handed on: 100 sent, 60 received and 30
    // remaining leave 100 - 60 - 30 = 10.
    const handedOnNum = numberUtil.minus(numberUtil.minus(num, receiptNum), restNum)
    // A missing record stays missing; spreading it would make an object that looks like a loaded
    // bill.
    return {record: record && {...record, restNum, handedOnNum}, lines}
  }
}

type At = DetailAt<ProcessPurInDetailStore>

const {processOutSource} = permissionMap.workbench.process

/**
 * Gives false instead of a card when the record has no signature picture.
 */
const signature = ({store: {record}}: At) => {
  const pictures = useGlobalData(DocSvc).picturesIn(record, 'proFactSignDocId')
  return (
    pictures.length > 0 && {
      title: '加工厂签名',
      body: (
        <>
          <ImageThumbView url={pictures} resizeMode="contain" style={{height: 120, marginHorizontal: 12}} />
          <Txt size={12} figures color={DefaultTheme.colors.secondaryInfoColor} style={{margin: 12}}>
            日期：{record?.signedAt}
          </Txt>
        </>
      ),
    }
  )
}

/**
 * The completion handler of the screen that opened this one is called only if the sheet answers
 * with something truthy, so a cancelled edit reports no change.
 */
async function edit({store: {id, record, matProductInfo}, params}: At) {
  const about = nameOfBill(matProductInfo, record)
  if (await openProcessBill({type: 'outsource', id, about})) params.completionHandler?.(id)
}

export const ProcessPurInDetailScreen = detailScreen(ProcessPurInDetailStore, {
  title: '加工单明细',
  heading: ({store}) => store.record?.processName,
  state: ({store: {record}}) => (record && isVoided(record) ? '作废' : undefined),
  // Only an undefined price drops the figure; a price of 0 is still shown. The remaining quantity
  // is left out for a voided bill and until the record is there.
  figures: ({store: {record}}) => [
    {title: '数量', value: record?.totalNum, unit: '件'},
    // Not everybody may see it.
    ...(record && !isVoided(record) ? [{title: '待入', value: record.restNum, unit: '件'}] : []),
    ...(record?.price === undefined ? [] : [{title: '单价', value: yuan(record.price)}]),
  ],
  // The amount handed on is hidden when it is 0 and on voided bills.
  facts: ({store: {record}}) => [
    {type: 'billno', title: '外发批次', key: 'billNo'},
    {type: 'normal', title: record?.qzCaption?.processorTypeId, key: 'qzCaption.processVuzavadId'},
    {
      type: 'normal',
      title: '已转交',
      key: 'handedOnNum',
      hidden: !record?.handedOnNum || isVoided(record),
    },
    {type: 'normal', title: '交货日期', key: 'deliveryDate', dateFormat: 'YYYY-MM-DD'},
    {type: 'normal', title: '备注', key: 'remark'},
    {type: 'normal', title: '操作人', key: 'qzCaption.recorderId'},
    {type: 'normal', title: '操作时间', key: 'billTime', dateFormat: 'YYYY-MM-DD HH:mm'},
  ],
  // The received column is passed only when some line has a receiptNum above 0, so a bill of which
  // nothing has come back shows no column of zeros.
  tabs: () => [
    {
      title: '外发明细',
      product: ({store}) => productOf(store.matProductInfo),
      // Behind what was sent, what has come back of it.
      tables: ({store: {matProductInfo, lines}}) => [
        {
          style: matProductInfo,
          cells: byCell(lines),
          done: lines.some(({receiptNum}) => Number(receiptNum) > 0) ? byCell(lines, 'receiptNum') : undefined,
        },
      ],
      cards: at => [signature(at)],
    },
    {
      title: '接收记录',
      // This list has a store of its own and finds the bill through the route's id, not through
      // the detail store.
      list: header => <ReceivedList header={header} />,
    },
  ],
  // Printing happens in two steps: the dialog answers with a function, which is called only
  // afterwards. Cancelling answers undefined, and the optional call then does nothing.
  foot: at => {
    const {id, record} = at.store
    // The user's right alone isn't enough; the bill itself must also have editable equal to 1.
    const mayEdit = useGlobalData(PermissionSvc).hasPermission(processOutSource.edit.id)
    return billFoot({
      onPrint:
        id && record && printConfigId() && !isVoided(record)
          ? () => busy(async () => (await askOutBillPrint(id, '确认打印吗？'))?.(), {quiet: true})
          : undefined,
      onEdit: Number(record?.editable) === 1 && mayEdit ? () => edit(at) : undefined,
    })
  },
})
