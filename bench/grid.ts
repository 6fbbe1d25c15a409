/**
 * What a keystroke costs on a processor slowed four times: in a quantity grid of 30 colours and 12 sizes, and in a bill
 * of 300 lines. It uses the app as `npm run build:test` has built it.
 */
import {chromium, type Page} from 'playwright-core'
import {startServer} from '../server/main'
import {chromiumPath} from '../tools/chromium'
import {judge} from './judge'

const frame = 16
const slowdown = 4

const server = await startServer({web: 'dist/test', seed: false})
const browser = await chromium.launch({executablePath: chromiumPath})
const digits = Array(15).fill(['5', '8', 'Backspace', 'Backspace']).flat()

const grid = await open('大表', 'keydown')
const first = grid.getByRole('spinbutton').first()
await first.tap()
await grid.getByRole('button', {name: '整行同数'}).waitFor()
await noteEnd(grid, 'keydown')
await slow(grid)
await report(grid, 'a digit in a grid', digits, frame / 2)
await report(grid, 'to the next cell', Array(60).fill('Tab'))
await report(grid, 'to the next row', [...Array(25).fill('ArrowDown'), ...Array(25).fill('ArrowUp')])
await grid.close()

const bill = await open('长单据', 'input')
await bill.getByLabel('数量').nth(150).tap()
await noteEnd(bill, 'input')
// The first digit makes it an unsaved bill.
await bill.keyboard.type('1')
await slow(bill)
await report(bill, 'a digit in a bill of 300 lines', digits)

await browser.close()
await server.close()

async function open(example: string, event: string) {
  const page = await browser.newPage({viewport: {width: 375, height: 812}, hasTouch: true, locale: 'zh-CN'})
  await page.goto(`${server.url}/gallery/${example}`)
  await page
    .getByRole(event === 'input' ? 'textbox' : 'spinbutton')
    .first()
    .waitFor()
  // The first to hear of a key.
  await page.evaluate(() => {
    window.addEventListener('keydown', () => Object.assign(window, {pressed: performance.now()}), true)
  })
  return page
}

async function slow(page: Page) {
  const devtools = await page.context().newCDPSession(page)
  await devtools.send('Emulation.setCPUThrottlingRate', {rate: slowdown})
}

/** The quicker ones of many keys: whatever else the machine does can only make them slower. */
async function report(page: Page, name: string, keys: string[], line = frame) {
  const times = (await timesOf(page, keys)).sort((a, b) => a - b)
  judge(name, times[times.length >> 2] ?? Number.NaN, line)
}

/** Main-thread milliseconds from the key to the finished picture, without the wait for the screen's next frame. */
async function timesOf(page: Page, keys: string[]): Promise<number[]> {
  await page.evaluate(() => {
    ;(window as any).times = []
  })
  for (const key of keys) {
    const {length} = await page.evaluate(() => (window as any).times)
    await page.keyboard.press(key)
    await page.waitForFunction(length => (window as any).times.length > length, length)
  }
  return page.evaluate(() => (window as any).times)
}

/** The last to hear of it, when the app has dealt with it; then the next frame is drawn. */
function noteEnd(page: Page, event: 'keydown' | 'input') {
  return page.evaluate(event => {
    const {port1, port2} = new MessageChannel()
    const own = window as any
    port1.onmessage = () => own.times?.push(own.handled + performance.now() - own.began)
    const listen = {
      handleEvent() {
        own.handled = performance.now() - own.pressed
        requestAnimationFrame(() => {
          own.began = performance.now()
          port2.postMessage(0)
        })
      },
    }
    window.addEventListener(event, listen, event === 'keydown')
  }, event)
}
