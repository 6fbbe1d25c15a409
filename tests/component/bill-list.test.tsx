// @vitest-environment happy-dom
import {act, fireEvent, screen, waitFor, within} from '@testing-library/react'
import {beforeEach, expect, test} from 'vitest'
import {BillListStore, billListScreen} from '@/component/screens/bill-list'
import type {ScreenNavigation} from '@/component/screens/screen'
import {EventTypes, emitter} from '@/core/events'
import {useGlobalData} from '@/core/inject'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {store} from '@/core/store'
import {chooseAction, openPhone, openScreens, press, rowsWithActions} from '../shell/openScreens'

const {processOutSource, processOutSourcePurin} = permissionMap.workbench.process

/**
 * These three play the server: the store below reads them at each request, so a test changes what
 * the next load brings by setting them.
 */
let bills: {id: number; flag: number; planNo: string; billNo: string}[] = []
let isGone = false
let isAnswerLost = false

/**
 * A list whose requests are answered from the variables above. Voiding changes `bills` and
 * announces it, and the list then loads the new state through `request`.
 */
@store
class Bills extends BillListStore {
  isPurIn = false
  protected readonly keepsVoided = true

  /**
   * A getter, so that the rights follow isPurIn, which is set only when the screen opens.
   */
  protected get rights() {
    return this.isPurIn ? processOutSourcePurin : processOutSource
  }
  setIsPurIn(isPurIn: boolean) {
    this.isPurIn = isPurIn
  }
  protected async request() {
    if (isGone) throw new Error('网络不可用')
    return {code: 0, data: {rows: bills, total: bills.length}}
  }
  protected async invalidate({id}: {id: string}) {
    // The id arrives as a string while the rows hold numbers, hence String(). A flag of -1 marks
    // the bill as voided.
    bills = bills.map(bill => (String(bill.id) === id ? {...bill, flag: -1} : bill))
    emitter.emit(EventTypes.PerhapsOutdatedEvent)
    // Thrown only after the bill was changed and the event sent: the work is done, and just the
    // answer is missing.
    if (isAnswerLost) throw new Error('网络不可用')
  }
}

const BillScreen = billListScreen(Bills, {
  title: '委外加工单',
  // A screen opened without the parameter gets false.
  setUp: ({store, params}) => store.setIsPurIn(!!params.isPurIn),
  card: () => [{type: 'billno', key: 'planNo'}, {type: 'billno', key: 'billNo'}, {type: 'bottom'}],
  menu: ({billNo}) => [{title: `分享${billNo}`, onPress: () => {}}],
})

const outdated = '加载失败，以下不是最新数据'
let navigation: ScreenNavigation

beforeEach(async () => {
  await openPhone()
  isGone = false
  isAnswerLost = false
  // Built before the screens open, so that the first load finds both bills. Their ids are 0 and 1,
  // so WF1 also tries an id of 0, and both share the plan number SC7.
  bills = ['WF1', 'WF2'].map((billNo, id) => ({id, flag: 1, planNo: 'SC7', billNo}))
  navigation = openScreens({BillScreen})
})
/**
 * Pushes a further screen at each call; one opened earlier isn't replaced.
 */
const open = (params = {}) => act(() => navigation.push('BillScreen' as never, params))

test('a voided bill stays with its mark and can do no more', async () => {
  open()
  await screen.findByText('WF1')
  expect(screen.getAllByRole('button', {name: '更多'})).toHaveLength(2)
  await chooseAction('作废')
  const question = within(await screen.findByRole('alertdialog'))
  // By its own number, not by that of the plan for which several bills went out.
  question.getByText('WF1')
  fireEvent.click(question.getByRole('button', {name: '确定'}))
  await screen.findByText('已作废')
  expect(screen.getByText('WF1')).toBeTruthy()
  // Only WF2 keeps its actions and its menu, although both rows are still there.
  expect(rowsWithActions()).toHaveLength(1)
  expect(screen.getAllByRole('button', {name: '更多'})).toHaveLength(1)
})

test('a bill that was voided although the answer got lost is shown so', async () => {
  isAnswerLost = true
  open()
  await screen.findByText('WF1')
  await chooseAction('作废')
  fireEvent.click(within(await screen.findByRole('alertdialog')).getByRole('button', {name: '确定'}))
  await screen.findByText('网络不可用')
  await screen.findByText('已作废')
})

test('the right to void is that of the kind of bill which the list shows', async () => {
  const rights = useGlobalData(PermissionSvc)
  // Takes away just the right to void the ordinary kind of bill, before any list is open.
  rights.permissionIds = rights.permissionIds.filter(id => id !== processOutSource.invaild.id)
  open()
  await screen.findByText('WF1')
  expect(rowsWithActions()).toHaveLength(0)
  // The second list goes by the other group of rights, which was left whole, so both of its rows
  // have their actions.
  open({isPurIn: true})
  await waitFor(() => expect(rowsWithActions()).toHaveLength(2))
})

test('a list loads anew when it is told to, and says once what has failed', async () => {
  open()
  await screen.findByText('WF1')
  bills = bills.toSpliced(0, 1)
  emitter.emit(EventTypes.PerhapsOutdatedEvent)
  await waitFor(() => expect(screen.queryByText('WF1')).toBeNull())
  isGone = true
  emitter.emit(EventTypes.PerhapsOutdatedEvent)
  // A failed reload leaves the old rows standing under a single notice and opens no dialog.
  expect(await screen.findAllByText(outdated)).toHaveLength(1)
  expect(screen.queryByRole('alertdialog')).toBeNull()
  expect(screen.getByText('WF2')).toBeTruthy()
  isGone = false
  // The new number proves that 重试 has really asked again and not merely removed the notice.
  bills = bills.map(bill => ({...bill, billNo: 'WF3'}))
  await press('重试')
  await screen.findByText('WF3')
  expect(screen.queryByText(outdated)).toBeNull()
})
