import {expect, test} from 'vitest'
import {comingScreens} from '@/shell/comingScreens'
import {openAt, startApp} from './app'

const app = await startApp()

test('every route opens, without an error', async () => {
  const phone = await app.newPhone()
  const {page, errors} = phone
  await app.signIn(phone)
  await page.getByRole('tab', {name: '首页'}).waitFor()
  const {routes} = await import('@/routes')
  const coming = new Set<string>(Object.values(comingScreens).flat())
  for (const name of Object.keys(routes)) {
    await openAt(phone, `/${name}`)
    if (coming.has(name)) await page.getByText('此功能尚未开放').last().waitFor()
    else
      await page.waitForFunction(
        path => location.pathname === path,
        name === 'HomeScreen' ? '/tab/DashBoardScreen' : `/${name}`,
      )
    expect(errors, name).toEqual([])
  }
}, 120_000)
