// @vitest-environment happy-dom
import {act, cleanup, fireEvent, screen, waitFor} from '@testing-library/react'
import {runInAction} from 'mobx'
import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import {LoginApi} from '@/core/api'
import {container, useGlobalData} from '@/core/inject'
import {PermissionSvc} from '@/core/permissionSvc'
import {AppLaunchState, kLoginDataKey, type LoginInfo, UserStore} from '@/core/session/userStore'
import {appStorage} from '@/core/storage'
import {SettingScreen} from '@/mine/setting'
import {MineScreen} from '@/shell/mine'
import {readSession} from '@/shell/readSession'
import {ownerMobile} from '../../server/house'
import {asOwner} from '../server/factory'
import {appWithServer, show} from './appWithServer'

/**
 * Draws the personal page and the settings page with a test server behind them and checks which
 * buttons a role gives, what a tap opens and what signing out leaves. Before each test a new app
 * is set up and the current user store is kept in `session`; the tests then change the user, draw
 * a screen with `show` and tap with `press`. The tests that end a session finish in
 * `expectSignedOut`, which needs the kept store, since by then `useGlobalData` gives another one.
 */
const opened = vi.fn()
// Both ways of opening a screen go to the one mock, so the tests see which route was opened but
// not by which of the two.
vi.mock('@/component/screens/navigation', () => ({useAppNavigation: () => ({push: opened, navigate: opened})}))

let app: ReturnType<typeof appWithServer>
/** The store that the screens were drawn with: signing out makes a new one. */
let session: UserStore

beforeEach(() => {
  // Only the date stands still; the timers stay real, because `findBy…` and `waitFor` need them to
  // try again.
  vi.useFakeTimers({toFake: ['Date']})
  opened.mockClear()
  app = appWithServer()
  session = useGlobalData(UserStore)
})
afterEach(() => {
  cleanup()
  vi.useRealTimers()
})

/**
 * Waits for the button, so it can follow at once on a tap that opens a dialog. A name given as
 * text must match in full: '设置' doesn't find '打印设置'.
 */
const press = async (name: string) => fireEvent.click(await screen.findByRole('button', {name}))

const shortcuts = ['仓库设置', '部门设置', '岗位设置', '员工设置']
const always = ['打印设置', '功能设置', '设置', '使用帮助']

// Each row holds the title, the user, the permission ids and the buttons expected beyond the eight
// that all rows share.
test.each<[string, LoginInfo, string[], string[]]>([
  ['a worker', {roleCodes: 'worker'}, [], []],
  ['who keeps the workers', {roleCodes: 'worker'}, ['2020-80'], ['工人设置']],
  ['a general manager', {roleCodes: 'boss,gm'}, [], ['完善企业信息', '绑定禾帆', '授权管理']],
  ['the reviewer', {roleCodes: 'gm', isAuthAccount: 1}, [], ['绑定禾帆', '授权管理']],
])('%s finds what the role allows', (_, user, permissionIds, more) => {
  useGlobalData(UserStore).setupLoginInfo(user)
  Object.assign(useGlobalData(PermissionSvc), {permissionIds})
  show(MineScreen)
  const names = screen.getAllByRole('button').map(button => button.textContent)
  // Sorted on both sides, so the order on the page is free, but a missing, surplus or doubled
  // button fails: the plain worker has exactly 4 + 4 = 8.
  expect(names.toSorted()).toEqual([...shortcuts, ...always, ...more].toSorted())
})

test('another role and a new logo are there when the app is seen again', async () => {
  const user = await app.signIn()
  show(MineScreen)
  await press('绑定禾帆')
  // Only the role differs from the user who signed in, so the button can't have gone for another
  // reason.
  const sessionBean = {...user, roleCodes: 'keeper', roleNames: '仓管'}
  app.answers['qz-fact-erp-checkSession'] = {code: 0, data: {validFlag: 1, sessionBean}}
  const logo = {h120: ['http://files/logo'], org: ['http://files/logo']}
  app.answers['qz-fact-erp-company-info-get'] = {code: 0, data: {qzDocCaptions: {headDocId: [logo]}}}
  await act(readSession)
  await screen.findByText('仓管')
  // Looked for after the new role name has appeared; before that the old page might still be
  // there.
  expect(screen.queryByRole('button', {name: '绑定禾帆'})).toBeNull()
  await waitFor(() => expect(document.body.innerHTML).toContain('http://files/logo'))
})

test('what everybody sees asks for the right when it is tapped, and a right counts at once', async () => {
  show(MineScreen)
  for (const name of [...shortcuts, '功能设置']) {
    await press(name)
    // `getByText` throws where two elements match, so five refusals in a row may not leave two
    // notices side by side.
    expect(screen.getByText('暂无权限')).toBeTruthy()
  }
  expect(opened).not.toHaveBeenCalled()

  // Changes the service that the drawn page already uses, without drawing it again: the page has
  // to follow by itself.
  act(() => runInAction(() => Object.assign(useGlobalData(PermissionSvc), {permissionIds: ['2020-10', '2020-70']})))
  await press('仓库设置')
  await press('功能设置')
  await press('使用帮助')
  expect(opened.mock.calls.map(([route]) => route)).toEqual(['InvManageScreen', 'ParamSettingScreen', 'WebViewScreen'])
  expect(opened.mock.lastCall?.[1].url).toMatch(/#\/helpCenter\/doc\/MzUy\?productCode=2000$/)
})

test('signing out ends the session on the server and drops all that it had loaded', async () => {
  // Kept now, because signing out empties the store and the server is asked about this session at
  // the end.
  const {sessionId} = await app.signIn()
  const rights = useGlobalData(PermissionSvc)
  // Without rights at the start, the empty list after signing out would prove nothing.
  expect(rights.permissionIds).not.toEqual([])
  show(SettingScreen)
  await press('退出登录')
  await press('取消')
  expect(app.sentKeys()).not.toContain('logout')

  // Two presses within a second count as one.
  vi.setSystemTime(Date.now() + 1000)
  await press('退出登录')
  await press('确定')
  await expectSignedOut()
  expect(useGlobalData(PermissionSvc)).not.toBe(rights)
  const {data} = await container.resolve(LoginApi).checkSession({sessionId})
  expect(data.validFlag).toBe(0)
})

test('signing out works without a server', async () => {
  await app.signIn()
  show(SettingScreen)
  // Comes after signing in, which still needs the server.
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('no network')))
  await press('退出登录')
  await press('确定')
  await expectSignedOut()
})

test('the reviewer closes the account: the number signs in no more; he is offered no new version', async () => {
  await app.signIn({isAuthAccount: 1})
  const {books} = asOwner(app.house)
  show(SettingScreen)
  expect(screen.queryByText('检查更新')).toBeNull()
  await press('账户注销')
  await press('确定')
  // The factory's only general manager would lock everybody out.
  await screen.findByText(/至少/)
  await press('确定')
  // The refusal must leave him signed in.
  expect(session.user.mobile).toBe(ownerMobile)

  // With a second general manager the same two taps go through.
  const [gm] = books.where('role', {code: 'gm'})
  const other = books.save('staff', {mainBean: {name: '李总', code: 'B2', staffType: 1, roleIds: String(gm?.id)}}).id
  books.change('staff', other, {authPhone: '13900000002'})
  vi.setSystemTime(Date.now() + 2000)
  await press('账户注销')
  await press('确定')
  await expectSignedOut()
  expect(books.where('staff', {authPhone: ownerMobile})).toEqual([])
})

/**
 * Waits for the old store to reach its end state first; what follows is looked at once and would
 * be too early otherwise. The login data must be gone from storage too, where loading a missing
 * key rejects.
 */
async function expectSignedOut() {
  await waitFor(() => expect(session.launchState).toBe(AppLaunchState.AppLaunchStateLogOut))
  expect([useGlobalData(UserStore).user, useGlobalData(PermissionSvc).permissionIds]).toEqual([{}, []])
  await expect(appStorage.load({key: kLoginDataKey})).rejects.toThrow()
  expect(screen.queryByText('加载中')).toBeNull()
}
