/*
 * Plays the built Android app against one seeded server, to see whether its layout follows a
 * change of the window or of the text size. The first test folds a phone from 800 to 375 on three
 * screens, the second enlarges the text on a phone of its own.
 */
import {globSync} from 'node:fs'
import {afterAll, expect, test} from 'vitest'
import {startServer} from '../../server/main'
import {handsOf} from './hands'
import {startPhone} from './phone'

const server = await startServer({seed: true})
afterAll(() => server.close())

const [bundle = ''] = globSync('dist/android/_expo/static/js/android/*.js')
if (!bundle) throw new Error('dist/android is missing: npm run build:android')

test('once a phone is folded, all that stood beside each other is still in sight', async () => {
  const phone = startPhone(bundle, 'android', {width: 800, height: 812})
  const {until, calm, signIn, open} = handsOf(phone)
  await signIn(server)
  const home = phone.navigation
  for (const name of ['MatManageScreen', 'FabricInvScreen', 'ProductionPlanListScreen']) {
    // The round before ended at 375, so the phone is unfolded before the next screen opens.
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

test("the tabs' names stand above the phone's own buttons, however large its text is", async () => {
  const phone = startPhone(bundle)
  const {calm, clear, signIn} = handsOf(phone)
  await signIn(server)
  // The scales replace each other on the same phone; they don't multiply.
  for (const scale of [1, 1.3, 2]) {
    phone.enlargeText(scale)
    await calm('larger text')
    await clear(`text of ${scale}`)
  }
})
