// @vitest-environment happy-dom
import {NavigationContainer, useNavigation} from '@react-navigation/native'
import {act, cleanup, fireEvent, render, screen, waitFor} from '@testing-library/react'
import {runInAction} from 'mobx'
import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import {BizParam, BizParamsStore} from '@/core/bizParamsStore'
import {container, useGlobalData} from '@/core/inject'
import {PermissionSvc} from '@/core/permissionSvc'
import {AppLaunchState} from '@/core/session/userStore'
import {HomeScreen} from '@/shell/home'
import {firstPlans, HomeStore} from '@/shell/home/homeStore'
import {AppTab} from '@/shell/navigators/appTab'
import {oncePerTap, Stack} from '@/shell/navigators/stack'
import {duePhrase} from '@/shell/overdue/duePhrase'
import {WorkbenchScreen} from '@/shell/workbench'
import {appWithServer, refusal, show} from './appWithServer'

/**
 * Renders the home screen, the workbench and the tab bar against a test server, and checks what
 * they show, ask for and open. Before a test a new app is made and signed in. A test then puts its
 * own answers into `app.answers` by api key, sets rights through `withRights`, and reads the
 * requests back from `app.sent`. Screens opened through the app's own navigation hook end up in
 * `opened`, while the test of double taps runs a real navigator.
 */
const opened = vi.fn()
// Vitest lifts this call above the imports. That works because `opened` is read only when a screen
// calls the hook, by which time it is set. Push and navigate share one mock, so a test sees which
// screen was opened but not by which of the two.
vi.mock('@/component/screens/navigation', () => ({useAppNavigation: () => ({push: opened, navigate: opened})}))

let app: ReturnType<typeof appWithServer>

beforeEach(async () => {
  opened.mockClear()
  app = appWithServer()
  await app.signIn()
})
afterEach(cleanup)

/**
 * The whole list of rights is replaced, so a call without arguments leaves none. The change runs
 * in one MobX action inside `act`, so that mounted screens have rendered it before the next line
 * looks.
 */
const withRights = (...permissionIds: string[]) =>
  act(() => runInAction(() => Object.assign(useGlobalData(PermissionSvc), {permissionIds})))
const tile = (name: string) => screen.findByRole('button', {name})

// These figures fit a plan with progress taking the room of two and the list ending once four are
// filled: 2+1+1 gives three plans, 2+2 gives two. In the third row 1+1+1 leaves room, so the
// fourth plan still comes in although it takes two.
test.each([
  [[1, 0, 0, 0], 3],
  [[1, 1, 0, 0], 2],
  [[0, 0, 0, 1], 4],
  [[0, 1, 0, 0], 3],
])('of plans with and without progress %j the first %i are shown', (plans, count) => {
  // An empty progress list counts as no progress, and one entry is enough to count as some.
  const rows = plans.map(progress => ({processProgress: progress ? [{}] : []})) as any[]
  expect(firstPlans(rows).length).toBe(count)
})

// Negative days are told as a positive number of days past. Text that is no number, and a missing
// value, read like zero, so the phrase never shows NaN.
test.each([
  [-3, '已到期3天'],
  ['0', '今天到期'],
  [5, '5天后到期'],
  ['abc', '今天到期'],
  [undefined, '今天到期'],
])('%s days left: %s', (days, text) => {
  // The phrase comes in parts, and joining them in their order must give the whole sentence.
  expect(Object.values(duePhrase(days)).join('')).toBe(text)
})

test('stock is hidden from those who may not see it, and none is a dash', async () => {
  const data = {fabricInvNum: 120.5, accessoriesInvNum: 0, matProductInvNum: 8}
  app.answers['qz-fact-erp-inv-invRealTimeSum'] = {code: 0, data}
  show(HomeScreen)
  // The rights change while the screen is already shown, so the tiles have to follow them. Of the
  // three stocks only that of fabric, 120.5, stays hidden.
  withRights('2000-10-20', '2000-10-30')
  await waitFor(() => expect(screen.getByRole('button', {name: '成衣库存'}).textContent).toContain('8'))
  expect((await tile('面料库存')).textContent).toContain('***')
  // The zero of the accessories is shown as a dash, which is different from the stars of a figure
  // that may not be seen.
  expect((await tile('辅料库存')).textContent).toMatch(/-$/)
  fireEvent.click(await tile('面料库存'))
  await screen.findByText('暂无权限')
  fireEvent.click(await tile('辅料库存'))
  // Exactly one call: the tap on the hidden tile gave the notice and opened nothing. Accessories
  // open the same screen as fabric would by name, and `materialType` 1 tells it what to list.
  expect(opened.mock.calls).toEqual([['FabricInvScreen', {materialType: 1, type: 'inv'}]])
})

test('who takes the phone up again sees what is in stock by now, or that the figures are old', async () => {
  const key = 'qz-fact-erp-inv-invRealTimeSum'
  const stock = (matProductInvNum: number) => {
    app.answers[key] = {code: 0, data: {matProductInvNum}}
  }
  const isShown = (num: string) =>
    waitFor(() => expect(screen.getByRole('button', {name: '成衣库存'}).textContent).toContain(num))
  // A browser fires this event on the document when the page is hidden or shown again; here it
  // stands for the return to the app.
  const takeUp = () => fireEvent(document, new Event('visibilitychange'))
  const line = '加载失败，以下不是最新数据'
  stock(815)
  show(HomeScreen)
  await isShown('815')
  stock(1300)
  takeUp()
  await isShown('1300')
  // A reload that fails must keep the last good figure, 1300, and put a line above it. No dialog
  // may come up, since the user did not ask for this load.
  app.answers[key] = refusal
  takeUp()
  await screen.findByText(line)
  await isShown('1300')
  expect(screen.queryByRole('alertdialog')).toBeNull()
  stock(900)
  // The retry clears the line again once a load succeeds.
  fireEvent.click(screen.getByRole('button', {name: '重试'}))
  await isShown('900')
  expect(screen.queryByText(line)).toBeNull()
})

test('plans that could not be loaded are not taken for none, and can be asked for again', async () => {
  const key = 'qz-fact-erp-produce-plan-findBill'
  // A refusal must not look like an empty list, so the text for no data has to be absent until a
  // load has really succeeded.
  app.answers[key] = refusal
  show(HomeScreen)
  await screen.findByText('加载失败')
  expect(screen.queryByText('暂无数据')).toBeNull()
  // The dialog of the failed load is closed first. Deleting the prepared answer then lets the
  // server answer for itself, and its list is empty.
  fireEvent.click(await screen.findByRole('button', {name: '确定'}))
  delete app.answers[key]
  fireEvent.click(screen.getByRole('button', {name: '重试'}))
  await screen.findByText('暂无数据')
})

test('plans are asked for again when the factory turns out to manage production by style', async () => {
  app.answers['qz-fac-erp-config-param-getParamVals'] = {code: 0, data: {produce_plan_replenish_mode: '1'}}
  show(HomeScreen)
  const asked = () => app.sent.filter(({apiKey}) => apiKey === 'qz-fact-erp-produce-plan-findBill')
  // The first request leaves before the parameter is known and asks for both flags. The parameter
  // then narrows it to '1'. The exact list also shows that there is no third request.
  await waitFor(() => expect(asked().map(({flags}) => flags)).toEqual(['0,1', '1']))
})

test('the plans shown are those of the newest load, whichever answer comes last', async () => {
  const answers: ((answer: Response) => void)[] = []
  // Requests stay open until the test resolves them, so it can choose the order in which answers
  // arrive.
  vi.stubGlobal('fetch', () => new Promise<Response>(resolve => answers.push(resolve)))
  const store = container.resolve(HomeStore)
  const older = store.fetchProducePlan()
  // What is alike would be one request.
  useGlobalData(BizParamsStore).updateParam(BizParam.replenishMode, 1)
  const loads = [older, store.fetchProducePlan()]
  // The newer load is answered first and the older one last. If the last answer won, the plan with
  // id 0 would replace that with id 1.
  for (const load of [1, 0]) {
    answers[load]?.(Response.json({code: 0, data: {rows: [{id: load}]}}))
    await loads[load]
  }
  expect(store.producePlans).toMatchObject([{id: 1}])
})

test('the workbench shows what the role may do, by the factory’s own words', async () => {
  show(WorkbenchScreen)
  const titles = () => screen.queryAllByRole('heading').map(({textContent}) => textContent)
  const entries = () => screen.queryAllByRole('button').map(({textContent}) => textContent)
  const search = (text: string) =>
    fireEvent.change(screen.getByPlaceholderText('请输入名称搜索'), {target: {value: text}})
  // The factory's own word replaces the usual one in the entry for fabric stock, and the search
  // has to go by the words shown.
  act(() => useGlobalData(BizParamsStore).updateParam(BizParam.mainMaterialName, '布料'))
  search('库存')
  expect(entries()).toEqual(expect.arrayContaining(['成衣库存', '布料库存', '辅料库存']))
  // The old word still finds the colour card, which keeps it in its name, but not the entry that
  // is now shown with the new word.
  search('面料')
  expect(entries()).toContain('面料色卡')
  expect(entries()).not.toContain('布料类别')
  search('')

  // A group without an entry, and an entry without its group, are both left out.
  withRights('2000-10', '2010-20-30', '2010-70', '2010-70-50')
  // Only 2010-70 comes with an entry of its own, 2010-70-50, so one group is left below the title
  // of the screen. The entry 2010-20-30 lacks its group 2010-20.
  expect(titles()).toEqual(['工作台', '财务'])
  fireEvent.click(screen.getByRole('button', {name: '收款单'}))
  expect(opened.mock.calls).toEqual([['PayBillScreen', {type: 'recPayBill', isRecBill: true}]])
})

test.each([
  [['2015-2'], ['首页', '工作台', '统计', '我的'], '首页'],
  [['2013-2'], ['首页', '工作台', '看板', '我的'], '看板'],
])('the rights %j give the tabs %j, and %s first; the home duties run either way', async (rights, tabs, first) => {
  // The rights are set before the tabs are rendered, because they decide which tab is selected at
  // first.
  withRights(...rights)
  show(AppTab)
  // The dashboard has tabs of its own above the bar.
  const all = (await screen.findAllByRole('tab')).slice(-tabs.length)
  expect(all.map(({textContent}) => textContent)).toEqual(tabs)
  expect(all.find(tab => tab.getAttribute('aria-selected') === 'true')?.textContent).toBe(first)
  // The home tab's plans are asked for even when the dashboard is in front, so this work must not
  // hang on the home tab being selected.
  await waitFor(() => expect(app.sentKeys()).toContain('produce-plan-findBill'))
})

test('an entry that is tapped twice opens one screen', async () => {
  const Tapped = () => {
    const navigation = useNavigation<any>()
    return (
      <>
        <button type="button" onClick={() => navigation.push('opened')} />
        <button type="button" onClick={() => navigation.push('other')} />
        <button type="button" onClick={() => navigation.goBack()} />
      </>
    )
  }
  // The navigator reports its state here, and the local `opened` reads the route names from the
  // latest one. It hides the outer mock of the same name inside this test.
  const state = vi.fn()
  render(
    <NavigationContainer onStateChange={state}>
      <Stack.Navigator UNSTABLE_router={oncePerTap}>
        <Stack.Screen name="first" component={Tapped} />
        <Stack.Screen name="opened" component={Tapped} />
        <Stack.Screen name="other" component={Tapped} />
      </Stack.Navigator>
    </NavigationContainer>,
  )
  const opened = () => state.mock.lastCall?.[0].routes.map(({name}: {name: string}) => name)
  const [entry, another] = await screen.findAllByRole('button')
  // All three taps come before the navigator has rendered the new screen. Only the first may push,
  // even though the third asks for another route.
  for (const tapped of [entry, entry, another]) fireEvent.click(tapped as Element)
  await waitFor(() => expect(opened()).toEqual(['first', 'opened']))
  // The screen that has opened may open another of its kind at once, and so may the first one when it is back.
  const [next, , back] = screen.getAllByRole('button').slice(-3)
  fireEvent.click(next as Element)
  await waitFor(() => expect(opened()).toEqual(['first', 'opened', 'opened']))
  // The last button on the page is the back button of the topmost screen. `back` belongs to the
  // screen below it and is pressed afterwards.
  fireEvent.click(screen.getAllByRole('button').at(-1) as Element)
  await waitFor(() => expect(opened()).toEqual(['first', 'opened']))
  fireEvent.click(back as Element)
  await waitFor(() => expect(opened()).toEqual(['first']))
  // The stack keeps the first screen mounted under the others, so its buttons from the beginning
  // can still be pressed.
  fireEvent.click(another as Element)
  await waitFor(() => expect(opened()).toEqual(['first', 'other']))
})

test('a new factory is asked what it works with, but only somebody who may say so', async () => {
  const {userStore} = container.resolve(HomeStore)
  withRights()
  await container.resolve(HomeStore).fetchParams()
  // Without the right the launch state is left as it was, so somebody who could not answer is not
  // led to the question.
  expect(userStore.launchState).toBe(undefined)
  withRights('2010-10-50')
  await container.resolve(HomeStore).fetchParams()
  expect(userStore.launchState).toBe(AppLaunchState.AppLaunchStateIndustry)
})
