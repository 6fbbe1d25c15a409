/**
 * What a keystroke costs in a quantity grid of 30 colours and 12 sizes, on a processor slowed four times. It uses the
 * app as `npm run build:test` has built it, or the one at the address given.
 */
import {chromium, type Page} from 'playwright-core'
import {startServer} from '../server/main'
import {chromiumPath} from '../tools/chromium'

const frame = 16
const slowdown = 4

const server = await startServer({web: 'dist/test', seed: false})
const address = process.argv[2] ?? `${server.url}/gallery/大表`
const browser = await chromium.launch({executablePath: chromiumPath})
const page = await browser.newPage({viewport: {width: 375, height: 812}, hasTouch: true, locale: 'zh-CN'})
await page.goto(address)
const first = page.getByRole('spinbutton').first()
await first.waitFor()
await noteStart(page)
await first.tap()
await page.getByRole('button', {name: '整行同数'}).waitFor()
await noteEnd(page)
const devtools = await page.context().newCDPSession(page)
await devtools.send('Emulation.setCPUThrottlingRate', {rate: slowdown})

const isQuick = [
  await report('a digit', Array(15).fill(['5', '8', 'Backspace', 'Backspace']).flat()),
  await report('to the next cell', Array(60).fill('Tab')),
  await report('to the next row', [...Array(25).fill('ArrowDown'), ...Array(25).fill('ArrowUp')]),
].every(Boolean)
await browser.close()
await server.close()
process.exitCode = isQuick ? 0 : 1

async function report(name: string, keys: string[]) {
  const times = (await timesOf(page, keys)).sort((a, b) => a - b)
  const at = (part: number) => times[Math.floor((times.length - 1) * part)] ?? Number.NaN
  const isQuick = at(0.5) <= frame
  console.log(
    `${name}: ${at(0.5).toFixed(1)} ms, nine in ten below ${at(0.9).toFixed(1)} ms; a frame has ${frame} ms${isQuick ? '' : ': TOO SLOW'}`,
  )
  return isQuick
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

/** The first to hear of a key. */
function noteStart(page: Page) {
  return page.evaluate(() => {
    window.addEventListener('keydown', () => Object.assign(window, {pressed: performance.now()}), true)
  })
}

/** The last to hear of it, when the grid has dealt with it; then the next frame is drawn. */
function noteEnd(page: Page) {
  return page.evaluate(() => {
    const {port1, port2} = new MessageChannel()
    const own = window as any
    port1.onmessage = () => own.times.push(own.handled + performance.now() - own.began)
    const listen = {
      handleEvent() {
        own.handled = performance.now() - own.pressed
        requestAnimationFrame(() => {
          own.began = performance.now()
          port2.postMessage(0)
        })
      },
    }
    window.addEventListener('keydown', listen, true)
  })
}
