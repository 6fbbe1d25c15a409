import {expect, test} from 'vitest'
import {startApp} from './app'

const app = await startApp({seed: false})

test('every example is drawn without an error, on a phone and on a wide window', async () => {
  for (const viewport of [
    {width: 375, height: 812},
    {width: 768, height: 1024},
  ]) {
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
}, 120_000)
