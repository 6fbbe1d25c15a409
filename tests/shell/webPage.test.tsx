// @vitest-environment happy-dom
import {cleanup, fireEvent, screen, waitFor} from '@testing-library/react'
import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import {useGlobalData} from '@/core/inject'
import {UserStore} from '@/core/session/userStore'
import {saveToAlbum} from '@/platform/album'
import {addresses} from '@/shell/navigators/address'
import {AppMarketSvc, messageEvent, WebEventSvc} from '@/shell/web-event'
import {marketPageAddress} from '@/shell/web-event/appMarketSvc'
import {WebViewScreen} from '@/shell/web-view-screen'
import {appWithServer, show} from './appWithServer'

// vi.mock is lifted above the imports, so the screen and this test get the same fake and its calls
// can be counted.
vi.mock('@/platform/album', () => ({saveToAlbum: vi.fn()}))

beforeEach(() => {
  appWithServer()
  // An empty Response has status 200, so an address counts as reachable unless a test stubs fetch
  // again.
  vi.stubGlobal('fetch', async () => new Response())
})
afterEach(cleanup)

const message = (eventType: string, data: unknown) => JSON.stringify({eventType, data})

test('only the page that the app has opened can name itself and ask for things', async () => {
  const page = async ({window}: any) => new window.Response('', {headers: {'content-type': 'text/html'}})
  Object.assign((window as any).happyDOM.settings, {enableIframePageLoading: true})
  // The interceptor answers the frame's own load, so nothing goes out to the network.
  Object.assign((window as any).happyDOM.settings.fetch, {interceptor: {beforeAsyncRequest: page}})
  show(WebViewScreen, {url: 'https://pages.example/help.html'})
  // The expect throws until the frame has a window, which keeps waitFor trying. That window then
  // serves as the source of the messages that count as the page's own.
  const source = await waitFor(() => {
    const frame = document.querySelector('iframe')?.contentWindow
    expect(frame).toBeTruthy()
    return frame
  })
  // `from` is spread after the defaults and can replace source or origin. With {} the message
  // comes from the opened page itself.
  const post = (from: object, data: string) =>
    window.dispatchEvent(new MessageEvent('message', {source, origin: 'https://pages.example', ...from, data}))

  // Each sender has one thing wrong: another host, the right host by http, or the right origin but
  // a window that is not the frame.
  for (const from of [{origin: 'https://evil.example'}, {origin: 'http://pages.example'}, {source: window}]) {
    post(from, message('setPageTitle', '请输入密码'))
    post(from, message('saveImage', {streamUrl: 'https://evil.example/1.png'}))
  }
  // A bare word that is no JSON. The two messages after it must still be handled.
  post({}, 'navigationStateChange')
  post({}, message('setPageTitle', '使用帮助'))
  post({}, message('saveImage', {streamUrl: 'https://pages.example/1.png'}))
  // Messages are dispatched in order, so once this title is there the refused ones have had their
  // turn, and the exact list below shows that none of them saved a picture.
  await screen.findByRole('heading', {name: '使用帮助'})
  expect(vi.mocked(saveToAlbum).mock.calls.map(([picture]) => picture)).toEqual(['https://pages.example/1.png'])
  // Text that begins like an object but cannot be parsed is shown to the user; the parser's own
  // message contains the word JSON.
  post({}, '{broken')
  await screen.findByText(/JSON/)
})

test('a page out of reach says so and can be asked for again', async () => {
  // A real fetch also rejects with a TypeError when there is no network.
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('no network')))
  show(WebViewScreen, {url: 'https://pages.example/help.html'})
  await screen.findByText('网络不可用，请检查网络后重试')
  // The network is back before the button is pressed, so the retry meets an address that answers.
  vi.stubGlobal('fetch', async () => new Response())
  fireEvent.click(screen.getByRole('button', {name: '重试'}))
  expect(document.querySelector('iframe')).toBeTruthy()
})

test('nothing but a web address is opened', async () => {
  // undefined is a screen that was opened without any address.
  for (const url of ['javascript:alert(1)', 'data:text/html,x', undefined]) {
    show(WebViewScreen, {url})
    await screen.findByText('网址无法打开')
    expect(document.querySelector('iframe')).toBeNull()
    // Without this the next round would find the message twice, and findByText throws on more than
    // one match.
    cleanup()
  }
})

test('a page opens another one over the whole screen only by https, and after its caller has heard of it', () => {
  // Replies go in as strings and opened routes as arrays, into one list, so that their order can
  // be compared.
  const happened: unknown[] = []
  const navigation = {navigate: (...route: unknown[]) => happened.push(route)}
  const ask = (url: string, navigator?: typeof navigation) =>
    useGlobalData(WebEventSvc).handleEvent(
      messageEvent(message('openFullScreenH5', {url})),
      ({eventType}) => happened.push(eventType),
      navigator,
    )
  // Without a navigator the caller is still answered but nothing opens, hence two replies and a
  // single route below.
  ask('https://pages.example/')
  ask('https://pages.example/', navigation)
  const opened = ['WebViewScreen', {url: 'https://pages.example/'}]
  expect(happened).toEqual(['openFullScreenH5', 'openFullScreenH5', opened])
  for (const url of ['http://pages.example/', 'javascript:alert(1)'])
    expect(() => ask(url, navigation)).toThrow('https')
  // Only routes are compared, so this does not settle whether a refused address was answered
  // before the throw.
  expect(happened.filter(Array.isArray)).toEqual([opened])
})

test('market pages are told who comes; names in an address are encoded', () => {
  useGlobalData(UserStore).setupLoginInfo({mobile: '13800000001', userId: 5})
  const market = useGlobalData(AppMarketSvc)
  market.appMarketConfig = {webUrl: 'https://market.example', token: 't1'}
  // The percent-encoded form of {"showEsignJumpBtn":false,"statusBarHeight":0}.
  const json = '%7B%22showEsignJumpBtn%22%3Afalse%2C%22statusBarHeight%22%3A0%7D'
  expect(market.cloudBillURL).toBe(
    `https://market.example/portal/#/portal/detail?mktToken=t1&hideNav=1&appName=hfnPro&version=1.0.0&phone=13800000001&sn=5&json=${json}&skipAppCode=cloudBill`,
  )
  expect(market.appMarketURL).toContain('/portal/#/portal?mktToken=t1&hideNav=0&appName')
  // The Chinese name becomes UTF-8 percent codes, while 1%20 is already encoded and must not turn
  // into 1%2520.
  expect(marketPageAddress('https://m.example/a?shopName=一厂&x=1%20')).toBe(
    'https://m.example/a?&shopName=%E4%B8%80%E5%8E%82&x=1%20&appName=hfnVuzavad',
  )
  expect(marketPageAddress('https://m.example/a')).toBe('https://m.example/a&appName=hfnVuzavad')
})

test('a link from elsewhere opens no foreign page in the app', () => {
  // Takes the params of the last screen nested in the first top route, or undefined where the path
  // leads to none.
  const paramsAt = (path: string): any =>
    addresses.getStateFromPath?.(path, undefined as never)?.routes[0]?.state?.routes.at(-1)?.params
  const own = `${location.origin}/pages/help.html`
  expect(paramsAt(`/WebViewScreen?title=1&url=${encodeURIComponent(own)}`)).toEqual({title: '1', url: own})
  // `constructor` is also a property that every plain object inherits, so it must come through as
  // ordinary text, while `true` becomes a boolean.
  expect(paramsAt('/WebViewScreen?title=constructor&isNew=true')).toEqual({title: 'constructor', isNew: true})
  const scripts = ['javascript:alert(1)', ' java\nscript:alert(1)', 'data:text/html,<script>']
  // The second only begins with the app's origin and belongs to another host. The last turns into
  // //evil.example, because URL parsing drops tabs and line breaks.
  const pages = ['https://evil.example/', `${location.origin}.evil.example/`, '//evil.example', '/\t/evil.example']
  // Just the address is dropped; the title beside it is kept.
  for (const url of [...pages, 'https:evil.example', ...scripts])
    expect(paramsAt(`/WebViewScreen?title=1&url=${encodeURIComponent(url)}`)).toEqual({title: '1'})
})
