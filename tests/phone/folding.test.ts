import {globSync} from 'node:fs'
import {afterAll, expect, test} from 'vitest'
import {startServer} from '../../server/main'
import {handsOf} from './hands'
import {startPhone} from './phone'

const server = await startServer({seed: true})
afterAll(() => server.close())

test('once a phone is folded, all that stood beside each other is still in sight', async () => {
  const [bundle] = globSync('dist/android/_expo/static/js/android/*.js')
  if (!bundle) throw new Error('dist/android is missing: npm run build:android')
  const phone = startPhone(bundle, 'android', {width: 800, height: 812})
  const {until, calm, signIn, open} = handsOf(phone)
  await signIn(server)
  const home = phone.navigation
  for (const name of ['MatManageScreen', 'FabricInvScreen', 'ProductionPlanListScreen']) {
    phone.resize(800)
    await open(name)
    expect(phone.beyond, name).toEqual([])
    phone.resize(375)
    await calm(name)
    await until(() => !phone.beyond.length, `${name}: ${phone.beyond}`)
    phone.back()
    await until(() => phone.navigation === home, `back from ${name}`)
  }
  expect(phone.problems).toEqual([])
})
