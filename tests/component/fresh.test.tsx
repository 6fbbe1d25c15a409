// @vitest-environment happy-dom
import {createBottomTabNavigator} from '@react-navigation/bottom-tabs'
import {createNavigationContainerRef, NavigationContainer} from '@react-navigation/native'
import {act, fireEvent, render, screen, waitFor} from '@testing-library/react'
import {beforeEach, expect, test, vi} from 'vitest'
import {BillListStore, billListScreen} from '@/component/screens/bill-list'
import {DetailStore, detailScreen} from '@/component/screens/detail-screen'
import type {ScreenNavigation} from '@/component/screens/screen'
import {useFresh} from '@/component/screens/screen/useFresh'
import {ClientApi, InvApi, ProcessApi, StaffApi} from '@/core/api'
import {EventTypes, emitter} from '@/core/events'
import {container, useGlobalData} from '@/core/inject'
import {PermissionSvc} from '@/core/permissionSvc'
import type {ApiResult} from '@/core/request/client'
import {store} from '@/core/store'
import {PrintApi} from '@/print/printApi'
import {openPhone, openScreens, type Phone, press} from '../shell/openScreens'

/**
 * Checks when screens read again what they show, and what they do when that fails. A list and a
 * detail screen of bills share one played server: asked records their queries, held keeps answers
 * back, and isGone makes them fail. Changes to clients and plain events make the screens believe
 * their figures old, while the tests alter bills behind their back. Other tests follow requests
 * through the real client and its events, where reads may be shared until something was changed.
 * All this state is set anew before each test.
 */
type Bill = {id: number; flag: number; billNo: string; num: number}

/** A played server, whose answers come when the test lets them go, or never. */
let bills: Bill[]
let asked: any[]
/**
 * Undefined lets answers go at once; an array collects the functions that release them.
 */
let held: (() => void)[] | undefined
let isGone: boolean

async function answer(query: any, data: () => unknown): Promise<ApiResult> {
  asked.push(query)
  // Read before the wait, so a held answer carries the figures of the moment it was asked for, not
  // of its release.
  const read = data()
  if (held) await new Promise<void>(resolve => held?.push(resolve))
  // Checked after the wait, so a held request can still fail.
  if (isGone) throw new Error('网络不可用')
  return {code: 0, data: read}
}
async function letGo() {
  const answers = held ?? []
  // Cleared before the release: requests that follow from these answers must not be held again,
  // with nobody to let them go.
  held = undefined
  await act(async () => {
    for (const go of answers) go()
  })
}

@store
class Bills extends BillListStore<Bill> {
  protected readonly rights = {}
  /**
   * Pages count from 1: page 2 of 20 begins at index 20. total counts the bills found, while sum
   * runs over all bills.
   */
  protected request(query: any) {
    const found = bills.filter(({id}) => query.id === undefined || id === query.id)
    const sum = {num: bills.reduce((total, {num}) => total + num, 0)}
    const from = (query.pageNo - 1) * query.pageSize
    return answer(query, () => ({rows: found.slice(from, from + query.pageSize), total: found.length, sum}))
  }
  protected async invalidate() {}
}

@store
class OneBill extends DetailStore<Bill> {
  protected read(id: string | number) {
    // The object marks the query in asked as one for a detail. Both ids are compared as text,
    // since the screen passes '1' where the bill has 1.
    return answer({detail: id}, () => bills.find(bill => String(bill.id) === String(id)))
  }
}

const card = () => [{type: 'billno', key: 'billNo'} as const, {type: 'normal', title: '已入库', key: 'num'} as const]
/** So often a list was drawn. */
let drawn = 0
/**
 * Its result closes the list, so a call means that the list was drawn; a test sets drawn to 0
 * before it counts.
 */
const end = () => {
  drawn++
  return '没有更多了'
}
const BillsScreen = billListScreen(Bills, {title: '单据', card, end, screen: () => 'BillScreen' as never})
const BillScreen = detailScreen(OneBill, {title: '单据', facts: card})

const outdated = '加载失败，以下不是最新数据'
const change = (id: number, num: number) => {
  // Makes a new array and a new bill, so an answer read before keeps its old figures.
  bills = bills.map(bill => (bill.id === id ? {...bill, num} : bill))
}
const takeUp = () => fireEvent(document, new Event('visibilitychange'))
let navigation: ScreenNavigation
let phone: Phone

beforeEach(async () => {
  phone = await openPhone()
  // 45 bills are more than two pages of 20. The numbers begin at 1000, so they can't be mistaken
  // for the 30 or 40 set later.
  bills = Array.from({length: 45}, (_, id) => ({id, flag: 1, billNo: `RK${id}`, num: 1000 + id}))
  asked = []
  held = undefined
  isGone = false
  navigation = openScreens({BillsScreen, BillScreen})
  act(() => navigation.push('BillsScreen' as never))
  await screen.findByText('RK0')
})

test('who comes back from a bill sees all as it is now, by one request', async () => {
  expect(asked).toHaveLength(1)
  fireEvent.click(screen.getByText('RK1'))
  await waitFor(() => expect(asked.at(-1)).toEqual({detail: '1'}))
  change(1, 30)
  // Empties the array in place; answer goes on pushing into the same one.
  asked.length = 0
  // Holding the answer gives time to see that the old 1001 stays on screen until the new figures
  // arrive.
  held = []
  act(() => navigation.goBack())
  // The match also fixes the length: one request, for the first page.
  await waitFor(() => expect(asked).toMatchObject([{pageNo: 1, pageSize: 20}]))
  expect(screen.getByText(/1001/)).toBeTruthy()
  await letGo()
  await screen.findByText(/^30$/)
  expect(screen.queryByText(outdated)).toBeNull()
})

test('changes that follow each other are read once, after the last, and only by the screen in front', async () => {
  fireEvent.click(screen.getByText('RK1'))
  await waitFor(() => expect(asked.at(-1)).toEqual({detail: '1'}))
  asked.length = 0
  const {updateClient} = container.resolve(ClientApi)
  // Even numbers send an empty name, which is refused. The last change is such a one, and the bill
  // must still be read after it and show 20.
  for (let num = 1; num <= 20; num++) {
    change(1, num)
    // Refused or not.
    await updateClient({jsonParam: {name: num % 2 ? `客户${num}` : ''}}).catch(() => {})
  }
  await screen.findByText(/^20$/)
  // One read for twenty changes, and none by the list, which lies behind the bill.
  expect(asked).toEqual([{detail: '1'}])
})

test('what is alike and on its way is one request, until something has changed', async () => {
  const {fetchClientList, updateClient} = container.resolve(ClientApi)
  const names = async () => (await fetchClientList({flag: 1})).data.rows.map(({name}) => name)
  phone.sent.length = 0
  // Both calls start before either is answered, and they share one request.
  const before = [names(), names()]
  await updateClient({jsonParam: {name: '恒达'}})
  // The third call comes after the save, so it must not join an older read: it alone has 恒达.
  expect(await Promise.all([...before, names()])).toMatchObject([[], [], ['恒达']])
  expect(phone.sentKeys()).toEqual(['client-list', 'client-save', 'client-list'])
})

test('what was read before a change doesn’t come back after what was read since', async () => {
  const {fetchClientList, updateClient} = container.resolve(ClientApi)
  // Kept to be put back below; the inner letGo hides the function of the same name above.
  const server = fetch
  let letGo = () => {}
  const names = async () => (await fetchClientList({flag: 1})).data.rows.map(({name}) => name)
  vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
    // The server answers first and only the delivery is held, so this answer surely lacks the
    // client that is saved next.
    const answer = await server(...request)
    await new Promise<void>(resolve => {
      letGo = resolve
    })
    return answer
  })
  const before = names()
  // The first read has to be under way through the held fetch before the plain one is put back.
  await vi.waitFor(() => expect(phone.sentKeys().at(-1)).toBe('client-list'))
  vi.stubGlobal('fetch', server)
  await updateClient({jsonParam: {name: '恒达'}})
  expect(await names()).toEqual(['恒达'])
  letGo()
  // The late answer was empty, yet its caller gets the newer list instead of the outdated one.
  expect(await before).toEqual(['恒达'])
})

test('what the server has done is told by its event; what it refused, only that something may be old; a print tells nothing', async () => {
  const heard: string[] = []
  const listening = Object.values(EventTypes).map(event => emitter.addListener(event, () => heard.push(event)))
  // Runs one piece of work and gives the names of the events it raised, in their order; a refusal
  // is swallowed, as its events count too.
  const told = async (work: Promise<unknown>) => {
    heard.length = 0
    await work.catch(() => {})
    return heard.join()
  }
  const done = {code: 0, data: {}}
  // These four are made to succeed. invalidatePurInBill below has no such answer, so it tells
  // merely that something may be old.
  for (const key of [
    'staff-del-auth',
    'inv-adjust-saveFull',
    'process-out-bill-deleteBill',
    'trade-printProcessOutBill',
  ])
    phone.answers[`qz-fact-erp-${key}`] = done
  const [staff, inv, process] = [container.resolve(StaffApi), container.resolve(InvApi), container.resolve(ProcessApi)]
  expect(await told(staff.delAuth({staffId: 1}))).toBe('AuthCodeChangedEvent,PerhapsOutdatedEvent')
  expect(await told(inv.saveInvAdjust({jsonParam: {}}))).toBe('RefreshInvAdjustListEvent,PerhapsOutdatedEvent')
  expect(await told(process.invalidateOutBill({id: 1}))).toBe('RefreshProducePlanListEvent,PerhapsOutdatedEvent')
  expect(await told(process.invalidatePurInBill({id: 1}))).toBe('PerhapsOutdatedEvent')
  // Reading and printing change no figures, so neither raises an event.
  expect(await told(process.outBillList({}))).toBe('')
  expect(await told(container.resolve(PrintApi).printProcessOutBill({billId: 1}))).toBe('')
  // The emitter is shared, so listeners left on it would go on hearing later tests.
  for (const listener of listening) listener.remove()
})

test('a phone that is taken up again reads what it shows; the same draws nothing; what fails stays, and is said to be old', async () => {
  // The screen shows RK15 no longer once the shorter list was read, which proves that the phone
  // did ask.
  bills = bills.slice(0, 15)
  takeUp()
  await waitFor(() => expect(screen.queryByText('RK15')).toBeNull())
  const {permissionIds} = useGlobalData(PermissionSvc)
  drawn = 0
  fireEvent.focus(window)
  // The opening, the visibility change and the focus make three.
  await waitFor(() => expect(asked).toHaveLength(3))
  await useGlobalData(PermissionSvc).refresh()
  // An answer equal to the last one must not draw the list again.
  expect(drawn).toBe(0)
  // Compared by identity: a refresh with the same rights keeps the same object, so nothing that
  // depends on it is drawn anew.
  expect(useGlobalData(PermissionSvc).permissionIds).toBe(permissionIds)

  change(0, 30)
  takeUp()
  await screen.findByText(/^30$/)
  change(0, 40)
  // The 40 is already on the server, but can't be read: the list keeps 30 and says that it is old
  // until 重试 succeeds.
  isGone = true
  takeUp()
  await screen.findByText(outdated)
  expect(screen.getByText(/^30$/)).toBeTruthy()
  isGone = false
  await press('重试')
  await screen.findByText(/^40$/)
  expect(screen.queryByText(outdated)).toBeNull()
})

test('a bill that can’t be read after a change says that its figures are old', async () => {
  fireEvent.click(screen.getByText('RK2'))
  // 1002 stands twice, in the bill and in the list behind it.
  await waitFor(() => expect(screen.getAllByText('1002')).toHaveLength(2))
  change(2, 0)
  isGone = true
  act(() => emitter.emit(EventTypes.PerhapsOutdatedEvent))
  await screen.findByText(outdated)
  expect(screen.queryByRole('alertdialog')).toBeNull()
  isGone = false
  await press('重试')
  await waitFor(() => expect(screen.queryByText(outdated)).toBeNull())
  // The bill now shows its new figure. The 1002 that is left belongs to the list, which reads
  // again when it comes to the front.
  expect(screen.getAllByText('1002')).toHaveLength(1)
})

test('what was made behind another tab is read anew when it is first seen', async () => {
  const reads: string[] = []
  const Seen = ({name}: {name: string}) => {
    useFresh(() => reads.push(name))
    return null
  }
  const Tab = createBottomTabNavigator()
  const tabs = createNavigationContainerRef<any>()
  render(
    <NavigationContainer ref={tabs}>
      <Tab.Navigator screenOptions={{lazy: false}}>
        <Tab.Screen name="front">{() => <Seen name="front" />}</Tab.Screen>
        <Tab.Screen name="behind">{() => <Seen name="behind" />}</Tab.Screen>
      </Tab.Navigator>
    </NavigationContainer>,
  )
  await waitFor(() => expect(tabs.isReady()).toBe(true))
  // The tab in front has just been made and needs no second read.
  expect(reads).toEqual([])
  act(() => tabs.navigate('behind'))
  expect(reads).toEqual(['behind'])
  act(() => tabs.navigate('front'))
  // front is read as well when one returns to it.
  expect(reads).toEqual(['behind', 'front'])
})
