/*
 * Builds the list screen for work bills in two modes, those that go out and those that come back.
 * The mode is taken from the route params in setUp and kept in the store, and the titles, card
 * rows, state mark and target screen all read it from there. Choosing a process tab writes to the
 * store and then reloads.
 */
import {busy} from '@/component/dialogs/busy'
import type {BillRowConfig} from '@/component/lists/bill-list-item-view'
import {isVoided, voidedMark} from '@/component/lists/bill-list-item-view/state'
import {ChoiceTabs, chosenTitle} from '@/component/lists/choice-tabs'
import {billListScreen} from '@/component/screens/bill-list'
import {wayToPlans} from '@/entries/wayTo'
import {stateTones} from '../tones'
import {CardStyle} from './cardStyle'
import {ProcessOutSourceListStore, type WorkBill} from './listStore'

const day = {dateFormat: 'YYYY-MM-DD'}

/**
 * Titles and keys are matching lists, so the titles that depend on the mode stand last and leave
 * the pairs before them in place.
 */
const cardOf = (bill: WorkBill, isPurIn: boolean): BillRowConfig<WorkBill>[] => [
  {type: 'billno', title: '生产批次', key: 'producePlanNo'},
  {type: 'billno', title: '委外批次', key: 'billNo'},
  {type: 'custome', children: <CardStyle of={bill} />},
  {
    type: 'normal',
    seperate: true,
    title: [
      {title: '工序'},
      {title: isPurIn ? '接收数量' : '委外', type: 'boldValue'},
      ...(isPurIn ? [] : [{title: '预计交期', ...day}]),
    ],
    key: ['processName', 'totalNum', 'deliveryDate'],
  },
  {
    type: 'bottom',
    seperate: true,
    title: [{title: '加工厂/工人'}, ...(isPurIn ? [{title: '日期', ...day}] : [])],
    key: ['qzCaption.processVuzavadId', 'billTime'],
  },
]

const nameOf = ({isPurIn}: ProcessOutSourceListStore) => (isPurIn ? '委外接收单' : '委外加工单')

export const ProcessOutSourceListScreen = billListScreen(ProcessOutSourceListStore, {
  // With no process chosen, processId is '' and adds nothing, which leaves the bare name of the
  // bill.
  noun: ({store}) => (store.processId && chosenTitle(store.processes, store.processId)) + nameOf(store),
  title: ({store}) => nameOf(store),
  nothing: ({store, navigation}) => ({
    hint: `在生产计划中点工序${store.isPurIn ? '接收' : '外发'}后，会出现在这里`,
    way: wayToPlans(navigation),
  }),
  // The mode is set first, as requests and rights depend on it; the tabs load without being waited
  // for.
  setUp({store, params}) {
    store.setUp(!!params.isPurIn)
    void busy(store.fetchProcess, {quiet: true})
  },
  placeholder: '输入款号、加工厂搜索',
  top: ({store, reload}) => (
    <ChoiceTabs
      tabs={store.processes}
      chosen={store.processId}
      onChoose={id => {
        // The id must be in the store before the reload, because the query is built from it.
        store.setProcessId(id)
        reload()
      }}
    />
  ),
  fadesVoided: true,
  card: (bill, {store}) => cardOf(bill, store.isPurIn),
  // A receiveFlag without a tone of its own falls back to 'waiting'.
  state: (bill, {store}) =>
    isVoided(bill) || store.isPurIn
      ? voidedMark(bill)
      : {text: bill.qzCaption?.receiptFlag, tone: stateTones[Number(bill.receiptFlag)] ?? 'waiting'},
  // The screen names run opposite to the mode: received bills open ProcessOutSourceDetailScreen,
  // and bills sent out open ProcessPurInDetailScreen.
  screen: (_bill, {store}) => (store.isPurIn ? 'ProcessOutSourceDetailScreen' : 'ProcessPurInDetailScreen'),
  // The detail of a received bill looks for its id under outBillId, and its foot also checks the
  // params for a voided bill.
  params: ({id, flag}, {store}) => (store.isPurIn ? {outBillId: id, flag} : {}),
})
