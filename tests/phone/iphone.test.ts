/*
 * Plays the built iPhone app from signing in through its tabs and every route, then tries a
 * refused permission, a search and a sheet. All steps share one phone and one server, so each
 * starts from what the last one left on the screen.
 */
import {globSync, readFileSync} from 'node:fs'
import {afterAll, expect, test} from 'vitest'
import {routes} from '@/routes'
import {startServer} from '../../server/main'
import {handsOf} from './hands'
import {startPhone} from './phone'

const server = await startServer({seed: true})
afterAll(() => server.close())

test("an iPhone's app signs in and opens every screen", async () => {
  const [bundle] = globSync('dist/ios/_expo/static/js/ios/*.js')
  if (!bundle) throw new Error('dist/ios is missing: npm run build:ios')
  expect(readFileSync(bundle, 'utf8'), 'only Android’s app has it').not.toContain('RNBluetoothClassic')
  const phone = startPhone(bundle, 'ios')
  const {until, calm, shown, gone, clear, signIn, open} = handsOf(phone)
  await signIn(server)
  const home = phone.navigation
  for (const tab of ['工作台', '看板', '统计', '我的', '首页']) {
    phone.press(tab)
    await calm(tab)
    await clear(tab)
  }
  for (const name of Object.keys(routes)) {
    // It is in front already. `open` waits for another screen's navigation and would run into its
    // time limit.
    if (name === 'HomeScreen') continue
    await open(name)
    home.popToTop()
    await until(() => phone.navigation === home, `back from ${name}`)
  }
  phone.leave.isGiven = false
  await open('ScanScreen')
  await shown('去设置')
  phone.leave.isGiven = true
  phone.comeBack()
  await gone('去设置')

  await open('StaffListScreen')
  const field = '请输入名称、手机号搜索'
  phone.enter(field, '陈雨薇')
  await until(() => !phone.text.includes('周建军'), 'one is found')
  // By its own cross.
  phone.type(field, '')
  // Emptying the field sends a change but no submit, so the list has to come back by the change
  // alone.
  await until(() => phone.text.includes('周建军'), 'all are back')

  await open('ProductionPlanListScreen')
  phone.press('更多')
  await shown('转单')
  await calm('更多')
  await clear('更多')
  await until(() => phone.gapBelowSheet === 0, 'the sheet ends above the strip for gestures')
  expect(phone.problems).toEqual([])
})
