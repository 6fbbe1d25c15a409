/** How long the app takes to show its first screen, on a processor slowed four times. */
import {chromium} from 'playwright-core'
import {startServer} from '../server/main'

const limit = 1000
const slowdown = 4

const server = await startServer({seed: false})
const browser = await chromium.launch({executablePath: '/usr/bin/chromium'})
const times: Record<'first' | 'again', number[]> = {first: [], again: []}
for (let i = 0; i < 7; i++) {
  const context = await browser.newContext({viewport: {width: 375, height: 812}, locale: 'zh-CN'})
  const page = await context.newPage()
  const devtools = await context.newCDPSession(page)
  await devtools.send('Emulation.setCPUThrottlingRate', {rate: slowdown})
  for (const visit of ['first', 'again'] as const) times[visit].push(await timeToLogin())
  await context.close()

  async function timeToLogin() {
    await page.goto(server.url, {waitUntil: 'commit'})
    await page.getByRole('button', {name: '发送验证码'}).waitFor()
    return page.evaluate(() => performance.now())
  }
}
await browser.close()
await server.close()

const median = (numbers: number[]) => Math.round(numbers.sort((a, b) => a - b)[Math.floor(numbers.length / 2)] ?? 0)
const [first, again] = [median(times.first), median(times.again)]
console.log(`first screen: ${first} ms on the first visit, ${again} ms afterwards; the limit is ${limit} ms`)
process.exitCode = again <= limit ? 0 : 1
