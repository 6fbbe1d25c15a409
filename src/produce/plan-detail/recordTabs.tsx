import Share2 from 'lucide-react-native/icons/share-2'
import {DefaultTheme} from '@/component/basics/theme'
import {busy} from '@/component/dialogs/busy'
import {periodChip, recordChip} from '@/component/lists/bill-filter-bar'
import type {BillRowConfig} from '@/component/lists/bill-list-item-view'
import {isVoided} from '@/component/lists/bill-list-item-view/state'
import {type BillListTable, billListView} from '@/component/screens/bill-list'
import {qualityTables} from '@/component/screens/detail-screen'
import {hasQuantity} from '@/component/screens/detail-screen/quantityTables'
import {MaterialType} from '@/core/enums'
import {invInoutTypeName} from '@/inventory'
import {mayShareOutBill, shareOutBill} from '@/share/outBill'
import {PlanBillsStore} from './planBillsStore'
import type {Plan} from './planDetailStore'
import type {PlanBill, RecordKind} from './recordKinds'

type Own = Pick<BillListTable<PlanBillsStore>, 'card' | 'screen' | 'params' | 'state' | 'menu'> & {heading: string}
/** The plan, and what reads it anew. */
export type ListHost = {plan: Plan; onReload: () => void}

const red = {color: DefaultTheme.colors.redColor}

const foot = (time: 'billTime' | 'createdDate'): BillRowConfig<PlanBill> => ({
  type: 'bottom',
  seperate: true,
  title: [{title: '操作人'}, {title: '操作时间', dateFormat: 'YYYY-MM-DD HH:mm'}],
  key: ['qzCaption.recorderId', time],
})

const recordList = (kind: RecordKind, own: Own) =>
  billListView<PlanBillsStore, ListHost>(PlanBillsStore, {
    headScrolls: true,
    setUp: ({store, params}) => store.open(kind, params.plan.id, params.onReload),
    chips: ({store, params}) => [
      ...(kind === 'outSource' || kind === 'outSourcePurin'
        ? [
            recordChip({
              key: 'processId',
              records: (params as ListHost).plan.processes,
              chosenId: store.processId,
              onChoose: store.setProcess,
            }),
          ]
        : []),
      periodChip(store),
    ],
    state: bill => (isVoided(bill) ? '作废' : undefined),
    ...own,
  })

const issueList = (kind: 'fabric' | 'accessories', materialType: MaterialType) =>
  recordList(kind, {
    heading: '用量详情',
    card: bill => [
      {type: 'billno', title: '批次', key: 'billNo'},
      {type: 'normal', title: '加工厂', key: 'qzCaption.providerId'},
      {type: 'boldValue', title: '数量', key: bill.totalText ? 'totalText' : 'totalNum'},
      foot('billTime'),
    ],
    state: bill => (isVoided(bill) ? '作废' : {text: invInoutTypeName(bill.invInoutType ?? 0), tone: 'late'}),
    screen: () => 'InvOutRecordDetailScreen',
    params: () => ({materialType}),
  })

const workCard = (
  title: string,
  {qzCaption, price}: PlanBill,
  dates: BillRowConfig<PlanBill>[] = [],
): BillRowConfig<PlanBill>[] => [
  {type: 'boldValue', key: 'processName'},
  {type: 'billno', title, key: 'billNo'},
  {type: 'normal', title: qzCaption?.processorTypeId, key: 'qzCaption.processVuzavadId'},
  // Not everybody may see it.
  {
    type: 'normal',
    title: [{title: '单价', type: 'boldValue', valuePrefix: '¥', valueStyle: red}],
    key: ['price'],
    hidden: price === undefined,
  },
  ...dates,
  {type: 'boldValue', title: '数量', key: 'totalNum'},
  {type: 'normal', title: '备注', key: 'remark'},
  foot('billTime'),
]

/** As its detail takes it: the bill, and what came in by quality. */
function stockedIn({planInvBillDetails = [], ...planInvBill}: PlanBill) {
  const skus = qualityTables(undefined, planInvBillDetails, planInvBill)
    .filter(hasQuantity)
    .map(({title, note, sum, cells}) => ({type: title, invName: note, totalNum: sum, skus: cells}))
  return {planInvBill, planInvBillDetails, skus, expand: false}
}

export const recordLists = {
  fabric: issueList('fabric', MaterialType.Fabric),
  accessories: issueList('accessories', MaterialType.Accessories),
  outSource: recordList('outSource', {
    heading: '外发详情',
    card: bill =>
      workCard('外发批次', bill, [{type: 'normal', title: '交货日期', key: 'deliveryDate', dateFormat: 'YYYY-MM-DD'}]),
    menu: ({id}) => [
      mayShareOutBill() && {
        title: '分享',
        icon: Share2,
        onPress: () => busy(() => shareOutBill(id), {quiet: true}),
      },
    ],
    screen: () => 'ProcessPurInDetailScreen',
  }),
  outSourcePurin: recordList('outSourcePurin', {
    heading: '接收详情',
    card: bill => workCard('接收批次', bill),
    screen: () => 'ProcessOutSourceDetailScreen',
    params: bill => ({outBillId: String(bill.id), flag: isVoided(bill) ? -1 : bill.flag}),
  }),
  purin: recordList('purin', {
    heading: '入库详情',
    card: () => [
      {type: 'billno', title: '入库批次', key: 'billNo'},
      {
        type: 'normal',
        title: ['合格品', '次品', '残品'].map(title => ({title, type: 'boldValue'})),
        key: ['totalQualifiedNum', 'totalDefectNum', 'totalScrapNum'],
      },
      foot('createdDate'),
    ],
    screen: () => 'ProductionPlanPurinDetailScreen',
    params: (bill, {params}) => ({purInRecord: stockedIn(bill), product: (params as ListHost).plan.product}),
  }),
}
