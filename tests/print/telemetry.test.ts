/*
 * Checks what telemetry sends and what happens when sending goes wrong. An engine is started on a
 * test host, `printEventMd` and `printMd` report through that host, and the tests read the reports
 * back from `host.reports`. Failures don't reach the caller as errors, so they are read from the
 * log.
 */
import {PrintLogUtl} from 'print-module/engine/log'
import {printEventMd, printMd} from 'print-module/engine/telemetry'
import {filterEmptyValue, isNull, uuid} from 'print-module/engine/util'
import {afterEach, expect, test, vi} from 'vitest'
import {startEngine, taskOf} from './engine'

// The debug state outlives a test; without this, the line collector set below would stay in place.
afterEach(() => PrintLogUtl.setDebug(false))

test('a report names product, phone and printers, and holds neither sessions nor what was printed', async () => {
  const {svc, host} = await startEngine({btType: undefined})
  await svc.connect('A')
  // The empty `sceneId` is missing from the expected `printData`, while `reTry: false` stays:
  // false counts as a value.
  printEventMd(taskOf('1', {sceneId: '', reTry: false}))
  printMd('scheduleUpdate', {answer: {rows: [{sessionid: 'secret', count: 0}]}})
  expect(host.reports.map(({url}) => url)).toEqual(Array(2).fill('https://telemetry.test/md'))
  expect(host.reports.map(({body}) => body.printData)).toEqual([
    {globalId: '1', deviceId: 'A', contentType: 'barcode', reTry: false},
    {answer: {rows: [{count: 0}]}},
  ])
  expect(host.reports[0].body).toEqual({
    ...{type: 'md', event: 'ble_print_log', eventName: 'sdkPrint', product: 'factory'},
    user: {
      ...{product: 'factory', printUrl: 'https://print.test/api.do', sn: 'HF1', deviceNo: '9'},
      ...{devicetype: 'Handset', productversion: '1.0.0', systemversion: '15', platform: 'Android'},
    },
    printer: [{id: 'A', name: 'JV98-A', mac: 'A'}],
    printData: expect.anything(),
  })
})

test('a report that can’t be made or sent ends in the log', async () => {
  const lines: string[] = []
  PrintLogUtl.setDebug(true, line => lines.push(line))
  const refuse = async () => Promise.reject(new Error('offline'))
  const {host} = await startEngine({}, {report: refuse})
  const circle = {self: {}}
  circle.self = circle
  // Drops what starting the engine may have logged, so that the count below starts at zero.
  lines.length = 0
  printMd('refused')
  printMd('circle', circle)
  host.settings.telemetryUrl = 'http://telemetry.test/md'
  printMd('open')
  host.settings.telemetryUrl = undefined
  printMd('nowhere')
  // Four calls give three lines, as a missing address is passed over in silence. The refusal
  // arrives asynchronously, so the first call's line comes last and has to be waited for.
  await vi.waitFor(() => expect(lines).toHaveLength(3))
  expect(host.reports).toHaveLength(1)
  expect(lines).toEqual([
    expect.stringMatching(/^埋点失败 circle /),
    '埋点失败 open 地址不是https',
    '数据埋点失败 {"message":"offline"}',
  ])
})

test('small things', () => {
  expect(filterEmptyValue({a: '', b: 0, c: null, d: false})).toEqual({b: 0, d: false})
  expect([undefined, '', [], 0, false, 'a'].map(isNull)).toEqual([true, true, true, false, false, false])
  for (const id of Array.from({length: 50}, uuid)) {
    // The fixed 4 and the [89ab] are the version and variant digits of a random UUID.
    expect(id).toMatch(/^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/)
  }
})
