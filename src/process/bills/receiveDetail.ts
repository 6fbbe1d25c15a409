/*
 * Shows one received bill with its quantities by quality, and offers to print or edit it. The
 * store loads the bill and keeps the style beside the record, as the product, the tables and the
 * edit sheet need both. The route gives the bill's id under outBillId, which is what idAt is for.
 * The foot is built from the record, the route params and the user's rights together.
 */
import {ifSure} from '@/component/dialogs/busy'
import {isVoided} from '@/component/lists/bill-list-item-view/state'
import {
  type DetailAt,
  DetailStore,
  detailScreen,
  type Id,
  qualityFigures,
  qualityTables,
} from '@/component/screens/detail-screen'
import {type Answered, type AnswerOf, ProcessApi} from '@/core/api'
import {useGlobalData} from '@/core/inject'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {store} from '@/core/store'
import {printConfigId, printReceiveBill} from '../printing'
import {openProcessBill} from '../process-bill'
import {billFoot} from './foot'
import {nameOfBill, productOf} from './styleOf'

/**
 * Number(editable) is compared with 1 in the foot, so a missing value means that editing isn't
 * offered.
 */
type Bill = Answered<'processReceiveBill'> & {processName?: string; editable?: number}

type Line = AnswerOf<ProcessApi['purInBillDetail']>['details'][number]

@store
export class ProcessOutSourceDetailStore extends DetailStore<Bill, Line> {
  /**
   * Undefined until an answer has been taken apart; productOf passes undefined through.
   */
  matProductInfo?: object

  constructor(private processApi: ProcessApi) {
    super()
  }
  protected read(id: Id) {
    return this.processApi.purInBillDetail({id, wrapper: true})
  }
  protected partsOf(data: any) {
    // Each answer sets the style anew, so a reload after an edit can't leave that of an earlier
    // answer behind.
    this.matProductInfo = data?.matProductInfo
    return super.partsOf(data)
  }
}

type At = DetailAt<ProcessOutSourceDetailStore>

const {processOutSourcePurin} = permissionMap.workbench.process

/**
 * The caller's handler hears of the change only when the sheet gives a truthy answer; after a
 * cancel nothing is reported.
 */
async function edit({store: {id, record, matProductInfo}, params}: At) {
  const about = nameOfBill(matProductInfo, record)
  if (await openProcessBill({type: 'receive', id, about})) params.completionHandler?.(id)
}

export const ProcessOutSourceDetailScreen = detailScreen(ProcessOutSourceDetailStore, {
  idAt: 'outBillId',
  title: '委外接收单详情',
  figures: ({store}) => qualityFigures(store.record),
  facts: ({store: {record}}) => [
    {type: 'boldValue', title: '工序', key: 'processName'},
    {type: 'billno', title: '接收批次', key: 'billNo'},
    {type: 'normal', title: record?.qzCaption?.processorTypeId, key: 'qzCaption.processVuzavadId'},
    {type: 'normal', title: '备注', key: 'remark'},
    {type: 'normal', title: '操作人', key: 'qzCaption.recorderId'},
    {type: 'normal', title: '操作时间', key: 'billTime', dateFormat: 'YYYY-MM-DD HH:mm'},
  ],
  tablesTitle: '接收详情',
  product: ({store}) => productOf(store.matProductInfo),
  // The record goes in along with the lines, unlike on the bill sent out, whose table is built
  // from cells here in the code.
  tables: ({store: {matProductInfo, lines, record}}) => qualityTables(matProductInfo, lines, record),
  foot: at => {
    // Before the bill is loaded the empty record stands in, whose missing editable gives NaN, so
    // no edit button appears.
    const {id, record = {}} = at.store
    // Either source is enough to withhold printing: the loaded record, or the flag that the list
    // passed along in the params.
    const isVoid = isVoided(record) || isVoided(at.params)
    const mayEdit = useGlobalData(PermissionSvc).hasPermission(processOutSourcePurin.edit.id)
    // Without a print configuration there is no print button; otherwise the bill is printed only
    // after the question is confirmed.
    return billFoot({
      onPrint:
        id && printConfigId() && !isVoid ? () => ifSure('是否打印委外接收单?', () => printReceiveBill(id)) : undefined,
      onEdit: Number((record as Bill).editable) === 1 && mayEdit ? () => edit(at) : undefined,
    })
  },
})
