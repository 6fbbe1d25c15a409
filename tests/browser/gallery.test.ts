import {expect, test} from 'vitest'
import {startApp} from './app'

const app = await startApp({seed: false})

test('every example is drawn without an error, on a phone and on a wide window', async () => {
  async function walk(viewport: {width: number; height: number}) {
    const {page, errors} = await app.newPhone({viewport})
    await page.goto(`${app.server.url}/gallery`)
    await page.getByRole('link').first().waitFor()
    const names = await page.getByRole('link').allInnerTexts()
    expect(names.length).toBeGreaterThan(20)
    for (const name of names) {
      await page.goto(`${app.server.url}/gallery/${encodeURIComponent(name)}`)
      await expect.poll(() => page.locator('#root').innerText(), {message: name}).not.toBe('')
      const width = await page.evaluate(() => document.documentElement.scrollWidth)
      expect(width, `${name} is wider than the window`).toBeLessThanOrEqual(viewport.width)
      expect(errors, name).toEqual([])
    }
  }
  await Promise.all([walk({width: 375, height: 812}), walk({width: 768, height: 1024})])
}, 120_000)

test('a button’s text stays in one line, and whole, where there is little room for it', async () => {
  const {page} = await app.newPhone({viewport: {width: 240, height: 600}})
  await page.goto(`${app.server.url}/gallery/${encodeURIComponent('弹窗')}`)
  const text = page.getByRole('button', {name: '存草稿'}).locator('div')
  const isWhole = () => text.evaluate(({scrollWidth, clientWidth}) => scrollWidth <= clientWidth)
  const size = () => text.evaluate(element => Number.parseFloat(getComputedStyle(element).fontSize))
  await expect.poll(size).toBeLessThan(16)
  expect([await isWhole(), (await text.boundingBox())?.height]).toEqual([true, 22])
})
