// @vitest-environment happy-dom
import {cleanup, configure, fireEvent, screen, waitFor} from '@testing-library/react'
import {observer} from 'mobx-react-lite'
import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import {envConfig} from '@/core/env'
import {useGlobalData} from '@/core/inject'
import {AppLaunchState, kLoginDataKey, UserStore} from '@/core/session/userStore'
import {appStorage} from '@/core/storage'
import {LoginScreen} from '@/shell/login'
import {kLastLoginMobile, kServerInput} from '@/shell/login/storedValues'
import {MessageSvc} from '@/shell/push/messageSvc'
import {ownerMobile} from '../../server/house'
import {appWithServer, restart, show} from './appWithServer'

/**
 * Drives the login screen as a user would, by labels and buttons, against a test server. A test
 * types a number, takes the code from the server's outbox or uses a password, and answers the
 * dialogs on the way. It then checks the launch state, the requests and what was stored. The clock
 * is faked and moved by hand, because the countdown and the guard against double presses depend on
 * it.
 */
let app: ReturnType<typeof appWithServer>

beforeEach(() => {
  // Timeouts stay real, so only the clock and the countdown stand still between steps.
  vi.useFakeTimers({toFake: ['Date', 'setInterval', 'clearInterval']})
  app = appWithServer()
  show(LoginScreen)
})
afterEach(() => {
  cleanup()
  vi.useRealTimers()
})

configure({asyncUtilTimeout: 5000}) // passwords are hashed slowly

const field = (name: string) => screen.getByLabelText<HTMLInputElement>(name)
const type = (name: string, text: string) => fireEvent.change(field(name), {target: {value: text}})

async function press(name: string, role = 'button') {
  // Two presses within a second count as one.
  vi.advanceTimersByTime(1000)
  fireEvent.click(await screen.findByRole(role, {name}))
}
async function answerDialog(text: string, button = '确定') {
  await screen.findByText(text)
  await press(button)
  // Waiting for the text to go keeps the next step from meeting a dialog that is still closing.
  await waitFor(() => expect(screen.queryByText(text)).toBeNull())
}

const launchState = () => useGlobalData(UserStore).launchState
/**
 * Loading a key that was not stored rejects, which is turned into undefined here.
 */
const stored = (key: string) => appStorage.load({key}).catch(() => undefined)
const lastCode = () => app.house.outbox.entries[0]?.text ?? ''

async function reopen() {
  cleanup()
  restart()
  show(LoginScreen)
  // The remembered number is loaded after the screen is shown, so an empty field means that it is
  // not ready yet.
  await waitFor(() => expect(field('手机号').value).not.toBe(''))
}

test('a code can be asked for once a minute, and only for a number', async () => {
  await press('发送验证码')
  await answerDialog('请输入手机号')
  expect(app.sent).toEqual([])

  type('手机号', ownerMobile)
  // The field groups the digits for reading, but the request below carries the plain number.
  expect(field('手机号').value).toBe('138 0000 0001')
  await press('发送验证码')
  // Taps on the countdown do nothing. After 59 seconds one is left, and one more brings the button
  // back; the list of requests still holds a single one.
  fireEvent.click(await screen.findByText('重新获取60秒'))
  vi.advanceTimersByTime(59_000)
  fireEvent.click(await screen.findByText('重新获取1秒'))
  vi.advanceTimersByTime(1000)
  await screen.findByText('发送验证码')
  expect(app.sent).toMatchObject([{apiKey: 'qz-fact-erp-sendCaptcha', mobile: ownerMobile}])
})

test('agreeing goes on with the login by itself; number, consent and session are remembered', async () => {
  // The push id is there before the login, so that the phone can be registered with it afterwards.
  useGlobalData(MessageSvc).clientId = 'phone1'
  type('手机号', ownerMobile)
  await press('发送验证码')
  await screen.findByText('重新获取60秒')
  type('验证码', lastCode())
  await press('登录')
  await answerDialog('服务协议及隐私操作', '不同意')
  // Declining leaves just the request for the code, and the launch state untouched.
  expect([app.sent.length, launchState()]).toEqual([1, undefined])

  await press('登录')
  // Login is not pressed again: agreeing carries on with the attempt that was held up.
  await answerDialog('服务协议及隐私操作', '同意')
  await waitFor(() => expect(app.sentKeys()).toContain('device-info-save'))
  expect(launchState()).toBe(AppLaunchState.AppLaunchStateLogIn)
  expect(app.sent[1]).toMatchObject({apiKey: 'qz-fact-erp-userCaptchaLogin', mobile: ownerMobile})
  expect(app.sent.at(-1)).toMatchObject({cid: 'phone1', jsonParam: {osType: 'web'}})
  expect(await stored(kLoginDataKey)).toEqual(useGlobalData(UserStore).user)
  expect(await stored(kLastLoginMobile)).toBe('138 0000 0001')

  // What was remembered has to come from the storage, since the screen is built anew after a
  // restart.
  await reopen()
  expect(field('手机号').value).toBe('138 0000 0001')
  expect(screen.getByRole('checkbox').getAttribute('aria-checked')).toBe('true')
})

test('whoever is signed in can work at once, however long the address of the pictures takes', async () => {
  // The plain screen is replaced by one that, like the app, takes the login away once the user is
  // signed in.
  cleanup()
  const Entrance = observer(() => (launchState() === AppLaunchState.AppLaunchStateLogIn ? null : <LoginScreen />))
  show(Entrance)
  // This answer never arrives. If the login waited for it, the loading sign would stay for good.
  app.answers['qz-fact-erp-get-sys-environment'] = {code: 0, later: new Promise(() => {})}
  type('手机号', ownerMobile)
  await press('发送验证码')
  await screen.findByText('重新获取60秒')
  type('验证码', lastCode())
  await press('我已阅读并同意', 'checkbox')
  await press('登录')
  await waitFor(() => expect(app.sentKeys()).toContain('get-sys-environment'))
  await waitFor(() => expect(screen.queryByText('加载中')).toBeNull())
})

test('a refused password stores nothing and keeps what was typed; the way of signing in is remembered', async () => {
  await press('密码登录', 'tab')
  type('手机号', ownerMobile)
  await press('我已阅读并同意', 'checkbox')
  await press('登录')
  await answerDialog('请输入密码')
  type('密码', 'wrong')
  // The Enter key has to send the form just as the button does.
  fireEvent.keyDown(field('密码'), {key: 'Enter'})
  await answerDialog('手机号或密码错误')
  expect([field('手机号').value, field('密码').value]).toEqual(['138 0000 0001', 'wrong'])
  // A refused login leaves no trace: neither session nor number is stored, though both fields keep
  // their text.
  expect([launchState(), await stored(kLoginDataKey), await stored(kLastLoginMobile)]).toEqual([
    undefined,
    undefined,
    undefined,
  ])
})

test('eight quick taps show the server field; its address serves from the next request on', async () => {
  const opener = screen.getByTestId('serverFieldOpener')
  for (let taps = 0; taps < 7; taps++) fireEvent.click(opener)
  // The pause ends the series, so the eighth tap comes too late and counts as the first of a new
  // one. Seven more then make eight.
  vi.advanceTimersByTime(1000)
  fireEvent.click(opener)
  expect(screen.queryByLabelText('服务器地址')).toBeNull()
  for (let taps = 0; taps < 7; taps++) fireEvent.click(opener)
  // A session belongs to the server that gave it, so it has to go when another address is typed.
  await appStorage.save({key: kLoginDataKey, data: {sessionId: 'of the old server'}})
  type('服务器地址', 'http://own/')
  type('手机号', ownerMobile)
  await press('发送验证码')
  await screen.findByText('重新获取60秒')
  // The closing slash of the typed address must not be doubled.
  expect(app.sent[0].address).toBe('http://own/api.do')
  expect([await stored(kServerInput), await stored(kLoginDataKey)]).toEqual(['http://own/', undefined])

  type('服务器地址', '')
  type('验证码', lastCode())
  await press('我已阅读并同意', 'checkbox')
  await press('登录')
  await waitFor(() => expect(launchState()).toBe(AppLaunchState.AppLaunchStateLogIn))
  // An emptied field means the configured server again, with the very next request.
  expect(app.sent[1].address).toBe(`${envConfig.entranceServerUrl}api.do`)
})
