import {Platform} from 'react-native'
import {afterEach, beforeEach, expect, onTestFinished, test, vi} from 'vitest'
import {layers, topLayer} from '@/component/dialogs/overlay/layers'
import {thisMonth} from '@/component/lists/date-filter-sheet'
import {noteError} from '@/core/crash'
import {DateUtils} from '@/core/date'
import {clearGlobalData, useGlobalData} from '@/core/inject'
import {isCancel, NetErrorType, QXError, RequestClient, request} from '@/core/request/client'
import {hostedPage} from '@/core/session/hostedPages'
import {signOut} from '@/core/session/signOut'
import {AppLaunchState, UserStore} from '@/core/session/userStore'
import {PrintApi} from '@/print/printApi'
import {appPrintHost} from '@/print/printHost'
import {templatePage} from '@/print/templatePage'
import {setUpRequests} from '@/shell/requestSetUp'

type Reply = {status?: number; body?: unknown} | 'unreachable' | 'silent'

/** A network whose servers answer in the order given; notes what reached them. */
function network(...replies: Reply[]) {
  const sent: {url: string; method: string; body: any}[] = []
  vi.stubGlobal('fetch', (url: string, {method, body, signal}: RequestInit) => {
    sent.push({url, method: method as string, body: body && JSON.parse(String(body))})
    const reply = replies.shift() ?? {}
    return new Promise((resolve, reject) => {
      signal?.addEventListener('abort', () => reject(new Error('aborted')))
      if (reply === 'unreachable') reject(new TypeError('fetch failed'))
      else if (reply !== 'silent')
        resolve(new Response(JSON.stringify(reply.body ?? {code: 0, data: 1}), {status: reply.status ?? 200}))
    })
  })
  return sent
}

const failure = (promise: Promise<unknown>): Promise<QXError> =>
  promise.then(
    () => expect.fail('no error'),
    error => error,
  )

test('every failure says what to do; a server that is gone hands over to the next', async () => {
  const client = new RequestClient()
  client.setRequestConfig({baseURL: 'https://a/', serverList: ['https://a/', 'https://b/'], timeout: 20})
  const cases: [Reply, NetErrorType, string][] = [
    ['unreachable', NetErrorType.network, '网络不可用，请检查网络后重试'],
    ['silent', NetErrorType.timeout, '网络太慢，服务器没有回应，请稍后重试'],
    [{status: 502, body: 'x'}, NetErrorType.http, '服务器出错，请稍后重试'],
    [{body: 'no record'}, NetErrorType.badAnswer, '服务器的回答无法识别，请检查服务器地址'],
  ]
  const sent = network(...cases.map(([reply]) => reply))
  for (const [, type, message] of cases) expect(await failure(client.post('api.do'))).toMatchObject({type, message})
  // One request each: what may have arrived is never sent again unasked.
  expect(sent.map(({url}) => url[8])).toEqual(['a', 'b', 'a', 'a'])
})

test('only a server of ours that is gone makes way, once for all requests that meet it', async () => {
  const client = new RequestClient()
  const servers = {baseURL: 'https://a/', serverList: ['https://a/', 'https://b/']}
  client.setRequestConfig(servers)
  const sent = network('unreachable', 'unreachable', 'unreachable')
  await failure(client.postFullUrl('https://printer/'))
  await Promise.all([failure(client.post('api.do')), failure(client.post('api.do'))])
  await client.post('api.do')
  expect(client.serverInUse(servers), 'for pages and printers, too').toBe('https://b/')
  // An address typed by the user stands alone.
  client.setRequestConfig({baseURL: 'https://typed/'})
  await client.post('api.do')
  expect(sent.map(({url}) => url.slice(8).split('/')[0])).toEqual(['printer', 'a', 'a', 'b', 'typed'])
})

test('repeats only when told to, and stops when cancelled', async () => {
  const client = new RequestClient()
  client.setRequestConfig({baseURL: 'https://a/', serverList: ['https://a/', 'https://b/']})
  const sent = network('unreachable', 'unreachable', {body: {code: 0, data: 5}}, 'silent')
  expect(await client.post('api.do', {}, {repeatTimes: 2})).toMatchObject({data: 5})
  expect(sent.map(({url}) => url)).toEqual(['https://a/api.do', 'https://b/api.do', 'https://a/api.do'])
  const cancel = new AbortController()
  const cancelled = failure(client.post('api.do', {}, {repeatTimes: 3, signal: cancel.signal}))
  cancel.abort()
  expect(isCancel(await cancelled)).toBe(true)
  expect(sent).toHaveLength(4)
})

test('what only reads is asked again when the network has lost it, but not when the server is slow', async () => {
  const client = new RequestClient()
  client.setRequestConfig({baseURL: 'https://a/', serverList: ['https://a/'], timeout: 20})
  const sent = network('unreachable', 'unreachable', {}, 'silent', 'unreachable', 'unreachable', 'unreachable')
  const read = () => client.post('api.do', {}, {onlyReads: true})
  expect(await read()).toMatchObject({data: 1})
  expect((await failure(read())).type).toBe(NetErrorType.timeout)
  expect((await failure(read())).type).toBe(NetErrorType.network)
  expect(sent).toHaveLength(7)
})

test('where another server steps in for a silent one, nobody has to ask again', async () => {
  const client = new RequestClient()
  client.setRequestConfig({baseURL: 'https://a/', serverList: ['https://a/', 'https://b/'], timeout: 20})
  const sent = network('silent', {})
  expect(await client.post('api.do', {}, {onlyReads: true})).toMatchObject({data: 1})
  expect(sent.map(({url}) => url[8])).toEqual(['a', 'b'])
})

test('outside the factory nobody waits for the server in the house', {timeout: 20_000}, async () => {
  const client = new RequestClient()
  const servers = {baseURL: 'https://house/', serverList: ['https://house/', 'https://b/']}
  client.setRequestConfig({...servers, timeout: 60_000})
  const sent = network('silent', {}, {}, 'unreachable', {}, {status: 502})
  const read = () => client.post('api.do', {}, {onlyReads: true})
  await read()
  await read()
  expect(sent.map(({url}) => url[8])).toEqual(['h', 'b', 'b'])
  // Back in the factory, where the other one can't be reached.
  await read()
  expect(client.serverInUse(servers)).toBe('https://house/')
})

test('GET carries its fields in the address, and the session in a header', async () => {
  const client = new RequestClient()
  client.setRequestConfig({baseURL: 'https://a/', serverList: ['https://a/']})
  const sent = network()
  const fetched = vi.spyOn(globalThis, 'fetch')
  await client.get('api.do', {apiKey: 'x', sessionId: 's1', jsonParam: {traderId: 5}, start: null})
  expect(new Headers(fetched.mock.calls[0]?.[1]?.headers).get('x-session-id')).toBe('s1')
  expect(sent[0]?.url).toBe(`https://a/api.do?apiKey=x&jsonParam=${encodeURIComponent('{"traderId":5}')}`)
})

test('what belongs into the address gets there, from among the parameters too', async () => {
  const client = new RequestClient()
  const sent = network()
  const urlParams = {apiKey: 'qz-print-schedule-connect', sessionId: 's1'}
  await client.postFullUrl('https://printer/api.do', {urlParams, jsonParam: {sn: 7}}, {urlParams: {day: 1}})
  expect(sent[0]).toMatchObject({
    url: 'https://printer/api.do?day=1&apiKey=qz-print-schedule-connect&sessionId=s1',
    body: {jsonParam: {sn: 7}},
  })
  expect(sent[0]?.body.urlParams).toBe(undefined)
})

const log: string[] = []

afterEach(() => {
  vi.restoreAllMocks()
})
beforeEach(() => {
  clearGlobalData()
  log.length = 0
  vi.stubGlobal('qxnetworklog', (line: string) => log.push(line))
  vi.stubGlobal('qxlog', () => {})
  setUpRequests(useGlobalData(UserStore))
})

test('requests carry the session, their log no secrets', async () => {
  const sent = network({}, {body: {code: -3, msg: '库存不足', globalId: 'g7'}})
  const userStore = useGlobalData(UserStore)
  userStore.setServer('factory.example')
  setUpRequests(userStore)
  userStore.setupLoginInfo({sessionId: 's1', mobile: '13800000001'})
  await request.post('api.do', {
    apiKey: 'login',
    mobile: '1',
    pwd: 'geheim',
    urlParams: {sessionId: 's1'},
    productVersion: '0',
  })
  expect(sent[0]?.body).toMatchObject({sessionId: 's1', pwd: 'geheim', productVersion: expect.stringMatching(/^[1-9]/)})
  expect(log.join()).toContain('"mobile":"1"')
  expect(log.join()).not.toMatch(/geheim|s1/)
  expect(await failure(request.post('api.do', {apiKey: 'save'}))).toMatchObject({
    message: '库存不足',
    errorCode: -3,
    type: NetErrorType.requestSettingError,
  })
  expect(log.at(-2)).toMatch(/^请求反馈 save x \(200\) \d+ms globalId g7$/)
})

test('two saves in one millisecond have keys of their own', () => {
  vi.spyOn(Date, 'now').mockReturnValue(1_700_000_000_000)
  const {getHashKey} = useGlobalData(UserStore)
  expect(getHashKey()).not.toBe(getHashKey())
})

test('without encryption a phone asks no address but the one that was typed', async () => {
  vi.spyOn(Platform, 'OS', 'get').mockReturnValue('android')
  const sent = network()
  const typed = 'http://192.168.1.5:8300/'
  request.setRequestConfig({baseURL: typed, serverList: [typed]})
  expect(await failure(request.post('api.do'))).toMatchObject({type: NetErrorType.insecure})
  useGlobalData(UserStore).setServer(typed)
  await request.post('api.do')
  expect(await failure(request.post('http://elsewhere/'))).toMatchObject({type: NetErrorType.insecure})
  expect(sent.map(({url}) => url)).toEqual([`${typed}api.do`])
})

test.each([
  ['192.168.1.5:8300', 'http://192.168.1.5:8300/'],
  [' factory/dadurad ', 'http://factory/dadurad/'],
  ['factory.local:8300', 'http://factory.local:8300/'],
  ['my.factory.com', 'https://my.factory.com/'],
  ['http://my.factory.com//', 'http://my.factory.com/'],
])('a server typed as "%s" is asked at %s', (typed, baseURL) => {
  useGlobalData(UserStore).setServer(typed)
  expect(useGlobalData(UserStore).serverConfig).toEqual({baseURL, serverList: [baseURL]})
})

test('every address follows the server that the user is signed in to; no other host hears of the session', async () => {
  const sent = network()
  const userStore = useGlobalData(UserStore)
  userStore.setServer('192.168.1.5:8300')
  setUpRequests(userStore)
  userStore.setupLoginInfo({sessionId: 's1', mobile: '1'})
  const print = new PrintApi()
  await print.firmwareCheckUpgrade({mac: 'm'})
  await print.getMyPrinterMacs({sn: 1})
  noteError(new Error('probe'), false)
  for (const host of ['https://192.168.1.5:8300', 'http://192.168.1.5', 'http://192.168.1.5:8300@other'])
    await request.postFullUrl(`${host}/api.do`, {urlParams: {sessionId: 's1'}, jsonParam: {sessionid: 's1'}})
  expect(sent.map(({url}) => url)).toEqual([
    'http://192.168.1.5:8300/confc/api.do',
    'http://192.168.1.5:8300/cs/api.do',
    'http://192.168.1.5:8300/clog/crash',
    'https://192.168.1.5:8300/api.do',
    'http://192.168.1.5/api.do',
    'http://192.168.1.5:8300@other/api.do',
  ])
  expect(sent.map(({body}) => body.sessionId)).toEqual(['s1', 's1', ...Array(4)])
  expect(JSON.stringify(sent.slice(2))).not.toContain('s1')
  expect([hostedPage('help').url, appPrintHost.settings.firmwareServerUrl, templatePage('sessionId=s1')]).toEqual([
    'http://192.168.1.5:8300/pages/help.html',
    'http://192.168.1.5:8300/',
    'http://192.168.1.5:8300/cloudprint/#/?sessionId=s1',
  ])
})

const expired = {body: {code: -1, msg: '登录已过期', msgId: 'gateway_sessionid_illegal'}}

test('an answer to whoever has signed out meanwhile ends no other session', async () => {
  network(expired)
  const answered = failure(request.post('api.do'))
  signOut()
  expect(await answered).toMatchObject({message: ''})
  expect(layers.filter(({closing}) => !closing)).toEqual([])
})

test('an expired session: one notice with the server’s text, silence from the screen, and out', async () => {
  network(expired, expired)
  const userStore = useGlobalData(UserStore)
  userStore.setupLoginInfo({sessionId: 's1'})
  userStore.setLaunchState(AppLaunchState.AppLaunchStateLogIn)
  for (const _ of [1, 2]) expect(await failure(request.post('api.do'))).toMatchObject({message: ''})
  expect(layers.filter(({closing}) => !closing)).toHaveLength(1)
  const {message, buttons} = (topLayer() as any).content.props
  expect(message).toBe('登录已过期')
  buttons[0].onPress()
  expect(userStore).toMatchObject({launchState: AppLaunchState.AppLaunchStateLogOut, user: {}})
  // What the session had loaded is gone as well: the next user starts with stores of his own.
  expect(useGlobalData(UserStore)).not.toBe(userStore)
})

test('what day it is the server says: a phone that is wrong or abroad works among the same bills as the others', async () => {
  const TZ = process.env.TZ
  vi.useFakeTimers({toFake: ['Date'], now: Date.parse('2027-01-31T15:30:00Z')})
  onTestFinished(() => {
    vi.useRealTimers()
    process.env.TZ = TZ
  })
  const client = new RequestClient()
  client.setRequestConfig({baseURL: 'https://a/'})
  async function timeWhenAnswered(date: string) {
    vi.stubGlobal('fetch', async () => new Response('{"code": 0}', {headers: {date}}))
    await client.post('api.do')
    return [DateUtils.currentTime(), thisMonth().data.month]
  }
  expect(await timeWhenAnswered('Mon, 01 Feb 2027 00:30:00 GMT')).toEqual(['2027-02-01 08:30:00', 2])
  // The answer was only on its way.
  expect(await timeWhenAnswered('Sun, 31 Jan 2027 15:29:40 GMT')).toEqual(['2027-01-31 23:30:00', 1])
  // It came while the phone slept.
  vi.stubGlobal('fetch', async () => {
    vi.setSystemTime(Date.parse('2027-01-31T23:30:00Z'))
    return new Response('{"code": 0}', {headers: {date: 'Sun, 31 Jan 2027 15:30:00 GMT'}})
  })
  await client.post('api.do')
  expect(DateUtils.currentTime()).toBe('2027-02-01 07:30:00')
  process.env.TZ = 'Europe/Berlin'
  vi.setSystemTime(Date.parse('2027-01-31T15:30:00Z'))
  expect(await timeWhenAnswered('Sun, 31 Jan 2027 15:30:00 GMT')).toEqual(['2027-01-31 23:30:00', 1])
  // Summer begins there before the factory's day has ended.
  vi.setSystemTime(Date.parse('2027-03-27T21:30:00Z'))
  expect(DateUtils.currentTime()).toBe('2027-03-28 05:30:00')
})
