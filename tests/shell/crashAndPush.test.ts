// @vitest-environment happy-dom
import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import {initSDK} from '@/core/crash'
import {clearGlobalData, useGlobalData} from '@/core/inject'
import {UserStore} from '@/core/session/userStore'
import {pushService} from '@/platform/push'
import {MessageSvc} from '@/shell/push/messageSvc'

/**
 * Checks how uncaught errors and failed promises are reported, and how the push service is started
 * and stopped. Globals such as fetch are stubbed and pushService is spied on, so no test needs a
 * network or a phone. The mock `log` stands in as the global qxlog and is emptied before a test,
 * while the global data are dropped afterwards, so that services are built anew.
 */
const log = vi.fn()

beforeEach(() => {
  log.mockClear()
  vi.stubGlobal('qxlog', log)
})
afterEach(clearGlobalData)

test('an uncaught error is logged and reported once, with the user and without secrets', () => {
  const reports: any[] = []
  vi.stubGlobal('fetch', async (_: string, {body}: {body: string}) => reports.push(JSON.parse(body)))
  initSDK()
  useGlobalData(UserStore).setupLoginInfo({mobile: '13800000001', uniCode: 'F100'})
  // A second call, after the user is known, must not add a second listener: the single report
  // expected below would become two.
  initSDK()
  // The session id sits inside the message itself, so it has to be cut out of both the log line
  // and the report. What follows `sessionid=` goes, the rest stays readable.
  const error = new TypeError('GET readFile.do?sessionid=secret failed')
  window.dispatchEvent(new ErrorEvent('error', {error}))
  expect(reports).toMatchObject([{name: 'TypeError', isFatal: true, user: {id: '13800000001', username: 'F100'}}])
  expect(log.mock.lastCall?.[0]).toMatch(/Fatal: TypeError GET readFile\.do\?sessionid= failed/)
  expect(JSON.stringify([reports, log.mock.calls])).not.toContain('secret')

  // An error event may carry no error at all. It is logged, but the count of reports stays at one.
  window.dispatchEvent(new ErrorEvent('error', {error: null}))
  expect(log.mock.lastCall?.[0]).toMatch(/no error$/)
  expect(reports.length).toBe(1)
})

test('a phone notes a promise that fails unheard, as a browser does', async () => {
  const track = vi.fn()
  vi.stubGlobal('ErrorUtils', {setGlobalHandler() {}})
  // Both globals are in place before the import below, so the native module finds them whether it
  // looks at load or at call.
  vi.stubGlobal('HermesInternal', {enablePromiseRejectionTracker: track})
  const {handleUncaughtErrors} = await import('@/platform/crash/index.native')
  const handler = vi.fn()
  handleUncaughtErrors(handler)
  // The tracker gets an object with `onUnhandled(id, reason)`. The reason is passed on with false,
  // as not fatal, whereas the window error above is reported with `isFatal: true`.
  track.mock.calls[0]?.[0].onUnhandled(1, 'reason')
  expect(handler.mock.calls).toEqual([['reason', false]])
})

test('the push id is learnt at the start or later on, by one listener only', async () => {
  const listeners = new Set<(id: string) => void>()
  vi.spyOn(pushService, 'clientId').mockResolvedValue('')
  vi.spyOn(pushService, 'onClientId').mockImplementation(listener => {
    listeners.add(listener)
    return {remove: () => listeners.delete(listener)}
  })
  await useGlobalData(MessageSvc).start()
  // Dropping the global data must also take away the first service's listener. After three starts
  // of two services one listener is left.
  clearGlobalData()
  const messageSvc = useGlobalData(MessageSvc)
  await messageSvc.start()
  await messageSvc.start()
  expect([listeners.size, messageSvc.clientId]).toEqual([1, undefined])
  for (const listener of listeners) listener('id-1')
  expect(messageSvc.clientId).toBe('id-1')
})

test('the push service is stopped while it runs; what fails is only logged', async () => {
  // The first start fails and the second gets id-2. A service that did not start is not stopped,
  // hence 0 calls; after the good start two stops make one call.
  vi.spyOn(pushService, 'clientId').mockRejectedValueOnce(new Error('no service')).mockResolvedValue('id-2')
  const stop = vi.spyOn(pushService, 'stop').mockResolvedValue()
  const messageSvc = useGlobalData(MessageSvc)
  await messageSvc.start()
  await messageSvc.stop()
  expect([log.mock.calls.flat().includes('push: no service'), stop.mock.calls.length]).toEqual([true, 0])
  await messageSvc.start()
  await messageSvc.stop()
  await messageSvc.stop()
  expect([messageSvc.clientId, stop.mock.calls.length]).toEqual(['id-2', 1])
})
