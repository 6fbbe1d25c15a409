// @vitest-environment happy-dom
import {printerTypes} from 'print-module/engine/models'
import {TamroPrintSvc} from 'print-module/engine/tamroPrintSvc'
import {PrintSvc} from 'print-module/service'
import {expect, onTestFinished, test, vi} from 'vitest'
import type {AppPrintSvc} from '@/print/appPrintSvc'
import {NearbyPrinters} from '@/print/settings/nearbyPrinters'
import {testHost} from './host'

vi.stubGlobal('qxlog', () => {})

const printer = {id: 'A', name: 'JV98-A'}
/**
 * Looks up setTimeout when it is called, so under fake timers it waits for the fake clock.
 */
const sleep = (milliseconds: number) => new Promise(done => setTimeout(done, milliseconds))

/** A phone that keeps its printer, which is matched already. */
async function opened(...saved: Parameters<NearbyPrinters['open']>) {
  const host = testHost()
  const {printers} = host
  // Both services keep their single instance on the class. Clearing it makes getInstance build a
  // new one, so nothing matched in an earlier test is carried over.
  for (const Svc of [TamroPrintSvc, PrintSvc]) Reflect.set(Svc, 'instance', undefined)
  const svc = PrintSvc.getInstance()
  await svc.setConfig({getPrinterTypes: () => printerTypes, productInfo: {sn: 'HF1'}})
  await svc.setBleOne2MoreModel(false)
  // Matches printer A before the settings open, which is the state that each test starts from.
  await svc.detectBleDevice(printer)
  const app = {printing: async () => ({svc}), returnToOwn: vi.fn(() => svc.returnTo('3'))}
  const nearby = new NearbyPrinters(app as unknown as AppPrintSvc)
  await nearby.open(...saved)
  return {svc, host, printers, nearby, app}
}

test('a host that looks at its printer keeps it', async () => {
  // Without an argument the settings take over the printer that is matched; with null, as in other
  // tests, they begin with none.
  const {svc, printers, nearby, app} = await opened()
  expect(nearby.matched?.name).toBe('JV98-A')
  nearby.close()
  await vi.waitFor(() => expect(nearby.isSearching).toBe(false))
  // Closing leaves A matched and connected, and returnToOwn is not called.
  expect([svc.currMatchBleDeviceID, [...printers.connected], app.returnToOwn.mock.calls]).toEqual(['A', ['A'], []])
})

test('a printer that was only tried is let go with the settings', async () => {
  const {printers, nearby} = await opened(null)
  expect(nearby.matched).toBeUndefined()
  await nearby.match({id: 'B', name: 'JV98-B'})
  expect(printers.connected).toContain('B')
  nearby.close()
  // Closing does not wait for the disconnection, so the test has to.
  await vi.waitFor(() => expect(printers.connected.size).toBe(0))
})

test('refreshing begins a new search, whatever became of the last one', async () => {
  const {printers, nearby} = await opened()
  printers.fates.discover = ['stalls']
  void nearby.search()
  // Waits until the first search has used up the stalling fate. Otherwise the new search could
  // meet it and hang.
  await vi.waitFor(() => expect(printers.fates.discover).toEqual([]))
  printers.inReach.push({id: 'C', name: 'JV98-C'})
  await nearby.searchAnew()
  // Printer A is missing from the last section because it is the matched one.
  expect([nearby.isSearching, nearby.sections.at(-1)?.data.map(({name}) => name)]).toEqual([
    false,
    ['JV98-B', 'JV98-C'],
  ])
})

test('once the location is on, printers are found without a further press', async () => {
  const {host, printers, nearby} = await opened(null)
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const {inReach} = printers
  printers.inReach = []
  await nearby.searchAnew()
  const failure = Object.assign(new Error('请先打开定位服务后重试'), {code: 'LOCATION_OFF'})
  // Only the first request fails with the location error; later ones are granted.
  host.spp.requestScanPermission = vi.fn(async () => true).mockRejectedValueOnce(failure)
  await nearby.searchAnew()
  expect(nearby.failure).toBe(failure.message)
  printers.inReach = inReach
  // Nothing is pressed here. Six seconds on the fake clock must be enough for a new attempt, which
  // clears the failure and finds both printers.
  await vi.advanceTimersByTimeAsync(6000)
  expect([nearby.failure, nearby.sections.at(-1)?.data.length]).toEqual([undefined, 2])
})

test('a printer that is to be matched by itself is taken while the search that has found it still goes on', async () => {
  const {printers, nearby} = await opened(null)
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const {inReach} = printers
  printers.inReach = []
  await nearby.searchAnew()
  printers.inReach = inReach
  // A phone searches for twelve seconds, and tells of each printer when it hears it.
  printers.discover = async () => {
    await sleep(5000)
    for (const device of printers.inReach) printers.discovered.tell({...device})
    await sleep(7000)
  }
  // The address is given in lower case while the printer's id is 'B', so case must not matter.
  const matching = nearby.matchByAddress('b')
  // Eight seconds lie between the discovery at five and the end at twelve, so a match here cannot
  // have waited for the search.
  await vi.advanceTimersByTimeAsync(8000)
  expect(nearby.matched?.name).toBe('JV98-B')
  // The clock no longer moves, so this would hang if the matching still needed the end of the
  // search.
  await matching
})
