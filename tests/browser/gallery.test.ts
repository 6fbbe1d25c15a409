/*
 * Checks the gallery's examples as a browser lays them out: every listed one for errors and width,
 * then a button's text and a long table more closely. They need no factory data, so the server
 * starts unseeded. Each test takes phones of its own, and what changes after a gesture or a resize
 * is polled, since drawing lags behind.
 */
import {expect, test} from 'vitest'
import {openAt, startApp} from './app'

const app = await startApp({seed: false})

test('every example is drawn without an error, on a phone and on a wide window', async () => {
  async function walk(viewport: {width: number; height: number}) {
    const phone = await app.newPhone({viewport})
    const {page, errors} = phone
    await page.goto(`${app.server.url}/gallery`)
    await page.getByRole('link').first().waitFor()
    const names = await page.getByRole('link').allInnerTexts()
    // An empty list would let the loop below pass without checking anything.
    expect(names.length).toBeGreaterThan(20)
    for (const name of names) {
      const path = `/gallery/${encodeURIComponent(name)}`
      // What an example has opened above the screens would stay in the way.
      if (await page.locator('[aria-modal]').count()) await page.goto(app.server.url + path)
      else await openAt(phone, path)
      // Until the title has changed, the screen before could be measured instead.
      await expect.poll(() => page.title()).toBe(name)
      await expect.poll(() => page.locator('#root').innerText(), {message: name}).not.toBe('')
      const width = await page.evaluate(() => document.documentElement.scrollWidth)
      expect(width, `${name} is wider than the window`).toBeLessThanOrEqual(viewport.width)
      // `errors` gathers over the whole walk; checked at each step, it tells which example brought
      // the first one.
      expect(errors, name).toEqual([])
    }
  }
  await Promise.all([walk({width: 375, height: 812}), walk({width: 768, height: 1024})])
})

test('a button’s text stays in one line, and whole, where there is little room for it', async () => {
  const {page} = await app.newPhone()
  await page.goto(`${app.server.url}/gallery/${encodeURIComponent('弹窗')}`)
  const text = page.getByRole('button', {name: '存草稿'}).locator('div')
  // Text that is cut off has a scrollWidth beyond its clientWidth.
  const isWhole = () => text.evaluate(({scrollWidth, clientWidth}) => scrollWidth <= clientWidth)
  const size = () => text.evaluate(element => Number.parseFloat(getComputedStyle(element).fontSize))
  await expect.poll(size).toBe(16)
  await page.setViewportSize({width: 240, height: 600})
  await expect.poll(size).toBeLessThan(16)
  // 22 is the height of one line; a broken text would be taller.
  expect([await isWhole(), (await text.boundingBox())?.height]).toEqual([true, 22])
  await page.setViewportSize({width: 375, height: 812})
  await expect.poll(size).toBe(16)
})

test('a long table scrolls both ways below its header and beside its first columns', async () => {
  const {page} = await app.newPhone()
  await page.goto(`${app.server.url}/gallery/${encodeURIComponent('分页表格')}`)
  const place = async (text: string) => {
    const {x = 0, y = 0} = (await page.getByText(text, {exact: true}).first().boundingBox()) ?? {}
    return [Math.round(x), Math.round(y)]
  }
  await page.getByText('1000', {exact: true}).waitFor()
  // 款号 heads a column that stays, 1000 stands in one, and 工序 heads one that moves.
  const [code, number, process] = [await place('款号'), await place('1000'), await place('工序')]
  await page.mouse.move(200, 500)
  // Each try turns the wheel another 200: from x 300, 工序 has to reach 100 or less.
  await expect
    .poll(() => page.mouse.wheel(200, 0).then(() => place('工序').then(([x]) => x)))
    .toBeLessThanOrEqual((process[0] ?? 0) - 200)
  expect((await place('工序'))[1]).toBe(process[1])
  expect([await place('款号'), await place('1000')]).toEqual([code, number])
  // Of the next page. Scrolled on while a busy page draws it, it would be past.
  const later = page.getByText('1045', {exact: true})
  // The wheel turns only while 1045 is absent; a turn yields no count, so the polling goes on.
  await expect.poll(async () => (await later.count()) || page.mouse.wheel(0, 300)).toBe(1)
  expect(await place('款号')).toEqual(code)
  await later.click()
  await page.getByText('包号 1045').waitFor()
})
