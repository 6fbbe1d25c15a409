import {expect} from 'vitest'
import type {startServer} from '../../server/main'
import {Codes} from '../../server/people/codes'
import type {startPhone} from './phone'

/** The contents of sheets: they have routes of their own, by which nobody goes to them. */
const sheets = ['ColorCardEditScreen', 'ChooseFabricScreen', 'FabricEditScreen']

/** What a user does with a played phone, and waits for. */
export function handsOf(phone: ReturnType<typeof startPhone>) {
  const until = (is: () => unknown, message: string) =>
    expect.poll(is, {message, interval: 10, timeout: 20_000}).toBeTruthy()
  const calm = (after: string) => until(phone.isCalm, after)
  const shown = (name: string) => until(() => phone.has(name), name)
  const gone = (name: string) => until(() => !phone.has(name), `no ${name}`)

  /** Once all has its place: on a busy machine that may come after the phone is calm. */
  const clear = (where: string) =>
    expect.poll(phone.covered, {message: `${where}: what lies under the system's bars`, timeout: 20_000}).toEqual([])

  async function signIn({url, ownerMobile, house}: Awaited<ReturnType<typeof startServer>>) {
    await shown('登录')
    phone.type('服务器地址', url.replace('http://', ''))
    phone.type('手机号', ownerMobile)
    await calm('手机号')
    // Somebody may just have signed in with this number: the next code could be had in a minute.
    house.codes = new Codes()
    phone.press('发送验证码')
    await calm('发送验证码')
    const sent = house.outbox.entries.find(({to, kind}) => to === ownerMobile && kind === '验证码')
    phone.type('验证码', sent?.text ?? '')
    phone.press('我已阅读并同意')
    await calm('我已阅读并同意')
    phone.press('登录')
    await shown('快捷功能')
  }

  async function open(name: string, params = {}) {
    const before = phone.navigation
    before.navigate(name, params)
    await until(() => phone.navigation !== before, name)
    await calm(name)
    expect(phone.problems.splice(0), name).toEqual([])
    expect([phone.text !== '', phone.has('提示信息')], `${name} says something, and no failure`).toEqual([true, false])
    if (!sheets.includes(name)) await clear(name)
  }
  return {until, calm, shown, gone, clear, signIn, open}
}
