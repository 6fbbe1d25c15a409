import {existsSync} from 'node:fs'
import {type BrowserContextOptions, chromium, type Page, type Route} from 'playwright-core'
import {afterAll, expect} from 'vitest'
import {startServer} from '../../server/main'
import {onUnknownField} from '../../server/store/unknown'
import {chromiumPath} from '../../tools/chromium'

export type Phone = {page: Page; errors: string[]}

/** Goes there as the browser does when an address is opened, without loading the app anew. */
export const openAt = ({page}: Phone, path: string) =>
  page.evaluate(path => {
    history.pushState({}, '', path)
    dispatchEvent(new PopStateEvent('popstate', {state: {}}))
  }, path)

/** The server does what it was asked, and nobody hears of it. */
export async function losingAnswers(page: Page, work: () => Promise<unknown>) {
  let isOver = false
  const losing = new Set<Promise<void>>()
  const lose = async (route: Route) => {
    if (isOver || route.request().method() !== 'POST') return route.continue()
    const lost = route.fetch({maxRetries: 5, timeout: 0}).then(() => route.abort())
    losing.add(lost)
    await lost.finally(() => losing.delete(lost))
  }
  await page.route('**', lose)
  await work()
  isOver = true
  await Promise.all(losing)
  await page.unroute('**', lose)
}

/** Requests for an operation wait, those for others go on. Answers how they end, and all that follow: answered, or lost. */
export async function holdBack(page: Page, operation: string) {
  const held: Route[] = []
  let ended: 'continue' | 'abort' | undefined
  await page.route('**/api.do', route => {
    if (!route.request().postData()?.includes(`"${operation}"`)) return route.fallback()
    if (ended) return route[ended]()
    held.push(route)
  })
  return (end: 'continue' | 'abort') => {
    ended = end
    return Promise.all(held.splice(0).map(route => route[end]()))
  }
}

/** What Chromium takes for a camera: a film in the simplest of formats, which begins anew at its end. */
const cameraShows = (film: string) => [
  '--use-fake-ui-for-media-stream',
  '--use-fake-device-for-media-stream',
  `--use-file-for-fake-video-capture=${film}`,
]

/** A real server with the example factory, and a browser to use it with. Both end with the test file. */
export async function startApp({seed = true, film = ''} = {}) {
  if (!existsSync('dist/test/index.html')) throw new Error('dist/test is missing: npm run build:test')
  onUnknownField(undefined)
  const printed: string[] = []
  const server = await startServer({port: 0, web: 'dist/test', seed, plays: true, print: line => printed.push(line)})
  // From here on the app asks; the example factory is entered by the server itself.
  onUnknownField(slip => console.error(slip))
  const browser = await chromium.launch({
    executablePath: chromiumPath,
    args: [
      '--disable-background-networking',
      '--disable-component-update',
      '--disable-sync',
      ...(film ? cameraShows(film) : []),
    ],
  })
  afterAll(async () => {
    await browser.close()
    await server.close()
  })

  /** Notes what goes wrong in the page; a test that expects nothing to go wrong looks there at its end. */
  async function newPhone(options: BrowserContextOptions = {}): Promise<Phone> {
    const context = await browser.newContext({
      viewport: {width: 375, height: 812},
      locale: 'zh-CN',
      timezoneId: 'Asia/Shanghai',
      ...options,
    })
    const page = await context.newPage()
    // While many tests begin at once, the first page alone has taken eight seconds.
    page.setDefaultTimeout(60_000)
    const errors: string[] = []
    page.on('pageerror', error => errors.push(error.message))
    page.on('console', message => message.type() === 'error' && errors.push(message.text()))
    return {page, errors}
  }

  async function codeFor(mobile: string) {
    const sent = () => printed.findLast(line => line.startsWith(`验证码 ${mobile} `))?.split(' ')[2] ?? ''
    await expect.poll(sent).not.toBe('')
    return sent()
  }

  /** `stays`: on the login page that is open already. */
  async function signIn({page}: Phone, mobile = server.ownerMobile, {stays = false} = {}) {
    if (!stays) await page.goto(server.url)
    await page.getByRole('textbox', {name: '手机号'}).fill(mobile)
    await page.getByRole('button', {name: '发送验证码'}).click()
    await page.getByLabel('验证码', {exact: true}).fill(await codeFor(mobile))
    const agreed = page.getByRole('checkbox')
    if (!(await agreed.isChecked())) await agreed.click()
    await page.getByRole('button', {name: '登录', exact: true}).click()
  }

  return {server, newPhone, codeFor, signIn}
}
