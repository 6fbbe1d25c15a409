/*
 * Exercises the service the way an app calls it: before setup, by scene, by address and by task.
 * Printers are first detected and then bound to a scene, and later prints find them through that
 * scene. The clock is mocked, and what reached the simulated paper decides most cases.
 */
import {PrinterFirmwareUpgradeSvc} from 'print-module/engine'
import {BTType, type PrintOptions, TcpContentType} from 'print-module/service'
import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import {billOf} from './engine'
import {jv98, newService, service, tl54} from './startService'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const text = (bytes: Uint8Array) => new TextDecoder('gb18030').decode(bytes)

test('a host that has not set printing up hears so; what needs no printer works', async () => {
  const {svc} = newService()
  for (const call of [svc.startScan(), svc.connect('A'), svc.detectBleDevice(jv98), svc.printTest()])
    await expect(call).rejects.toThrow('打印服务尚未初始化')
  // This call reports the missing setup with an error code rather than by message alone.
  await expect(svc._printCommand('A')).rejects.toMatchObject({code: -1})
  // Disconnecting, reprinting and stopping a scan have nothing to act on yet and must pass
  // quietly.
  svc.disConnectByDevice()
  svc.rePrintTaskById('x')
  await svc.stopScan()
  expect([svc.scaning(), svc.isSupportScene(), svc.applicationName(), svc.getApplicationCode()]).toEqual([
    ...[false, false, ''],
    undefined,
  ])
  expect(await PrinterFirmwareUpgradeSvc.loadLocalFirmwareVer(jv98)).toBe('-1')
  expect(await svc.getBillNo("<main printnum='2' billNo='SC-7'><row/></main>")).toBe('SC-7')
})

test('a host connects, tries and prints by scene, by address and by task', async () => {
  const {svc, printers, host} = await service({needQueue: true})
  await svc.detectBleDevice(tl54)
  await svc.setBleDeviveIdByScene('1')
  await svc.matchBleDevice(jv98.id)
  expect([svc.currMatchBleDeviceID, svc.currDefaultPrinterType?.id]).toEqual([jv98.id, 280]) // the type stays
  await svc.detectBleDevice(jv98)
  await svc.setBleDeviveIdByScene('2')
  // Connections left idle have been closed by then, so the next steps start with none.
  await vi.advanceTimersByTimeAsync(11_000)
  expect(printers.connected.size).toBe(0)

  // Finds the printer through its scene alone, and the call below through its name alone.
  await svc.printConnnect(undefined, '1')
  expect([...printers.connected]).toEqual([tl54.id])
  await svc.printConnnect(undefined, undefined, tl54.name)
  await svc.printTest()
  expect(text(printers.paper(tl54.id))).toContain('打印测试')
  // Address and scene disagree on purpose: scene 1 belongs to the other printer. The bill comes
  // out at the address, so the address wins.
  const to = {deviceId: jv98.id, typeId: 460, sceneId: '1'}
  svc.newPrintData({
    ...to,
    contentType: TcpContentType.bill,
    content: billOf('A').replace('<main', '<main billNo="SC-8"'),
  })
  // With a mocked clock, waitFor moves the timers on by itself while it polls.
  await vi.waitFor(() => expect(text(printers.paper(jv98.id))).toBe('A'))
  // Posts without an event name are dropped by the empty list, which leaves exactly one success
  // for the bill.
  expect(host.posts.flatMap(({params}) => (params.jsonParam as {eventName?: string})?.eventName ?? [])).toEqual([
    'success',
  ])
})

test('labels of two scenes, printed at once, are each drawn for the printer that they go to', async () => {
  const {svc, printers} = await service()
  await svc.detectBleDevice(jv98)
  await svc.setBleDeviveIdByScene('2')
  // Keeps the address but changes the name, and with it the way labels are drawn for this printer.
  await svc.detectBleDevice({...tl54, name: 'CC4-1'})
  await svc.setBleDeviveIdByScene('4')
  const label = (name: string) => `<main leftSize="16"><label><row align="center">${name}</row></label></main>`
  const print = (name: string, options: PrintOptions) => svc._printTag(label(name), options)
  // The label for the second printer is started between two for the first, so a current printer
  // shared by all three would mix up their layouts.
  await Promise.all([print('A', {sceneId: '2'}), print('B', {sceneId: '4'}), print('C', {sceneId: '2'})])
  // Here the printer centres the text itself within a page width of 464. The other one gets no
  // page width and the text at x 16, the left margin of the label.
  const page = (name: string) =>
    `! 0 200 200 320 1 PAGE-WIDTH 464 SETMAG 1 1 SETBOLD 0 CENTER T 24 0 0 0 ${name} FORM PRINT`
  const paper = ({id}: {id: string}) => text(printers.paper(id)).replace(/\s+/g, ' ').trim()
  expect(paper(jv98)).toBe(`${page('A')} ${page('C')}`)
  expect(paper(tl54)).toBe('! 0 200 200 320 1 SETMAG 1 1 SETBOLD 0 LEFT T 24 0 16 0 B FORM PRINT')
})

test('a host’s configurations learn their printers, also where one can’t be read or saved', async () => {
  // The second row has unreadable parameters and the fourth has none; both start from an empty
  // object. Only scenes 1 and 2 have a printer, so only those rows gain an address.
  const rows = [
    {id: 1, connectTypeId: 4, params: '{"proxyId":"7"}'},
    {id: 2, connectTypeId: 1, scene: '1', params: '{'},
    {id: 3, connectTypeId: 1, scene: '2', params: '{"name":"JV98-1","mac":"AA:01"}'},
    {id: 4, connectTypeId: 1, scene: '3', params: ''},
  ]
  const savePrinterMac = vi.fn(async () => Promise.reject(new Error('offline')))
  const {svc} = await service({loadPrinterList: () => rows, savePrinterMac})
  await svc.detectBleDevice(jv98)
  for (const scene of ['1', '2']) await svc.setBleDeviveIdByScene(scene)
  await svc.synUUIDByPrinterList()
  // Both rows are attempted although each save is refused, and the rows keep what they learnt.
  expect(savePrinterMac.mock.calls).toHaveLength(2)
  expect(rows.map(({params}) => params)).toEqual([
    {proxyId: '7'},
    {printerMac: jv98.id},
    {name: 'JV98-1', mac: 'AA:01', printerMac: jv98.id},
    {},
  ])
})

test('the host chooses how its printers are reached', async () => {
  const {svc} = newService()
  svc.setBTType(BTType.BLE)
  // The empty configuration must not undo the type chosen before it.
  await svc.setConfig({})
  expect(svc.tamroPrintSvc.type).toBe('ble')
})
