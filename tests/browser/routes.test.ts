import {expect, test} from 'vitest'
import {comingScreens} from '@/shell/comingScreens'
import {openAt, type Phone, startApp} from './app'

const [factory, newFactory] = [await startApp(), await startApp({seed: false})]
const {routes} = await import('@/routes')
const coming: string[] = Object.values(comingScreens).flat()
const built = Object.keys(routes).filter(name => name !== 'HomeScreen' && !coming.includes(name))

/** The app notes every screen that it enters. */
const followScreens = ({page}: Phone) =>
  page.evaluate(() => {
    const log = globalThis.qxuilog
    globalThis.qxuilog = text => {
      Object.assign(globalThis, {entered: text})
      log(text)
    }
  })
async function open(phone: Phone, name: string) {
  const {page, errors} = phone
  await openAt(phone, `/${name}`)
  const isEntered = (text: string) => (globalThis as {entered?: string}).entered === text
  await page.waitForFunction(isEntered, `--- enter screen: ${name} ---`)
  await page.waitForLoadState('networkidle')
  expect(errors, name).toEqual([])
  // Opened without its record a screen may say that there is none.
  const message = page.getByRole('alertdialog')
  if (!(await message.count())) return
  await message.getByRole('button').last().click()
  await message.waitFor({state: 'detached'})
}

test('every route opens, without an error', async () => {
  const phone = await factory.newPhone()
  await factory.signIn(phone)
  await phone.page.getByRole('tab', {name: '首页'}).waitFor()
  await followScreens(phone)
  for (const name of [...built, ...coming]) await open(phone, name)
}, 120_000)

test('in a factory that has nothing yet every screen opens too', async () => {
  const phone = await newFactory.newPhone()
  const {page} = phone
  await newFactory.signIn(phone)
  await page.getByRole('button', {name: '确定'}).click()
  await page.getByRole('alertdialog').getByRole('button', {name: '确定'}).click()
  await page.getByRole('tab', {name: '首页'}).waitFor()
  await followScreens(phone)
  for (const name of built) await open(phone, name)
}, 60_000)
