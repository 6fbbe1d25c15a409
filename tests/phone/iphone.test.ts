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
  const {until, signIn, open} = handsOf(phone)
  await signIn(server)
  const home = phone.navigation
  for (const name of Object.keys(routes)) {
    if (name === 'HomeScreen') continue
    await open(name)
    home.popToTop()
    await until(() => phone.navigation === home, `back from ${name}`)
  }
  expect(phone.problems).toEqual([])
})
