// @vitest-environment happy-dom
import {cleanup, fireEvent, screen, waitFor} from '@testing-library/react'
import {container} from 'tsyringe'
import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import {LoginApi} from '@/core/api'
import {PasswordModify} from '@/mine/password'
import {ownerMobile} from '../../server/house'
import {Codes} from '../../server/people/codes'
import {appWithServer, show} from './appWithServer'

// Changes the password through its form, with a test server that sends the code and checks the
// sign-in afterwards. The interval is faked along with the date, so the countdown on the code
// button moves only when a test advances it.
beforeEach(() => vi.useFakeTimers({toFake: ['Date', 'setInterval', 'clearInterval']}))
afterEach(() => {
  cleanup()
  vi.useRealTimers()
})

const type = (name: string, text: string) => fireEvent.change(screen.getByLabelText(name), {target: {value: text}})

/**
 * Moves the clock on first, since a second press within a second wouldn't count.
 */
async function save() {
  vi.advanceTimersByTime(1000)
  fireEvent.click(screen.getByRole('button', {name: '保存'}))
}

test('a new password needs the code from the phone, and is the one that signs in', async () => {
  const {house, sentKeys, signIn} = appWithServer()
  await signIn()
  // He gets the next one after a minute that no faked clock brings.
  house.codes = new Codes()
  show(PasswordModify)

  fireEvent.click(screen.getByText('获取验证码'))
  await screen.findByText('短信已发送,请查收...')
  fireEvent.click(screen.getByText('获取验证码'))
  vi.advanceTimersByTime(1000)
  fireEvent.click(await screen.findByText('59s'))
  // Signing in took one code, and the three taps add only one: the second comes at the same moment
  // as the first, the third while 59 seconds are left.
  expect(sentKeys().filter(key => key === 'sendCaptcha')).toHaveLength(2)

  type('请输入验证码', house.outbox.entries[0]?.text ?? '')
  type('请输入新密码', 'nankou88')
  // First the last character is missing, then it is a different one; neither attempt may reach the
  // server.
  type('请再次输入新密码', 'nankou8')
  await save()
  type('请再次输入新密码', 'nankou89')
  await save()
  await screen.findByText('2次密码输入不一致')
  expect(sentKeys()).not.toContain('user-setPassword')

  type('请再次输入新密码', 'nankou88')
  await save()
  await waitFor(() => expect(sentKeys()).toContain('user-setPassword'))
  const loginApi = container.resolve(LoginApi)
  // The mistyped password must fail, or the success of the right one would say little.
  await expect(loginApi.loginByPwd({mobile: ownerMobile, pwd: 'nankou89'})).rejects.toThrow()
  expect((await loginApi.loginByPwd({mobile: ownerMobile, pwd: 'nankou88'})).data).toHaveProperty('sessionId')
})
