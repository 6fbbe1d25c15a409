import {createServer} from 'node:http'
import type {AddressInfo} from 'node:net'
import {toBase64, toUtf8} from 'print-module/engine/bytes'
import type {PrinterDevice} from 'print-module/engine/types'
import {afterEach, expect, test, vi} from 'vitest'
import {openBluetooth} from '@/platform/bluetooth'
import {startServer} from '../../server/main'

const ends: (() => unknown)[] = []
afterEach(async () => {
  // `splice(0)` empties the list as it hands it over, so no closing runs again after a later test.
  for (const end of ends.splice(0)) await end()
  vi.unstubAllGlobals()
})

const paper = 'SIZE 60 mm,40 mm\r\nCLS\r\nTEXT 20,20,"TSS24.BF2",0,1,1,"A-001"\r\nPRINT 1\r\n'

async function serverWithPrinters(port?: number) {
  const server = await startServer({port, web: 'nowhere', plays: true})
  // Some tests close the server themselves, so `close` runs a second time here and has to bear
  // that.
  ends.push(server.close)
  for (const printer of server.house.printers.all) printer.speed = Number.POSITIVE_INFINITY
  // Gives pairs of printer name and ticket text; entries of the outbox without tickets add
  // nothing.
  const printed = () => server.house.outbox.entries.flatMap(({to, tickets = []}) => tickets.map(({text}) => [to, text]))
  return {...server, printed}
}

/** A server of another make, at which a page finds no printers. */
async function serverWithout() {
  // Every path answers "ok", so the request for printers succeeds but brings none.
  const server = createServer((_request, response) => response.end('ok'))
  // Port 0 lets the system choose a free one, which is known only once the server listens.
  await new Promise<void>(done => server.listen(0, '127.0.0.1', done))
  ends.push(() => server.close())
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}/`
}

test('both ways lead to the simulated printers, also after the server was away', async () => {
  const server = await serverWithPrinters()
  const {spp, ble} = openBluetooth(() => `${server.url}/dadurad/`)
  const found: PrinterDevice[] = []
  const lost: string[] = []
  ble.onDiscovered(device => found.push(device))
  ble.onDisconnected(id => lost.push(id))
  await ble.scan(5)
  const [first, second] = found as [PrinterDevice, PrinterDevice]

  await ble.connect(first.id)
  // The notifying characteristic is expected first and the writing one second.
  const [notify, write] = await ble.retrieveServices(first.id)
  expect([notify?.properties, write?.properties]).toEqual([['Notify'], ['Write']])
  await ble.write(first.id, 'printer', 'Write', toUtf8(paper))
  // Known by its address alone, as on the day after.
  expect(await spp.connectToDevice(second.id)).toMatchObject({name: second.name})
  // `spp` takes base64, whereas `ble` above takes the bytes themselves.
  await spp.write(second.id, toBase64(toUtf8(paper)))
  // A write can resolve before its ticket is in the outbox, hence the polling. The order of the
  // two printers isn't fixed, so the next check ignores it.
  await expect.poll(() => server.printed().length).toBe(2)
  expect(server.printed()).toEqual(expect.arrayContaining([first, second].map(({name}) => [name, 'A-001'])))
  // The first printer is still held through `ble`, so a second connection is refused even from the
  // same page.
  await expect(spp.connectToDevice(first.id)).rejects.toThrow('打印机正在被其他手机使用')

  await server.close()
  // Only the first id is heard because the listener was set on `ble`; the loss on `spp` shows in
  // `isDeviceConnected`.
  await expect.poll(() => lost).toEqual([first.id])
  expect(await spp.isDeviceConnected(second.id)).toBe(false)
  await expect(ble.scan(5)).rejects.toThrow('连接不上服务器，请检查网络后重试')
  await expect(spp.write(second.id, toBase64(toUtf8(paper)))).rejects.toThrow('数据传输失败')

  // The same port keeps the address that `openBluetooth` was given. The new server starts with an
  // empty outbox, so exactly one ticket is expected.
  const again = await serverWithPrinters(Number(new URL(server.url).port))
  await ble.connect(first.id)
  await ble.write(first.id, 'printer', 'Write', toUtf8(paper))
  await expect.poll(again.printed).toEqual([[first.name, 'A-001']])
})

test('a page that was opened while the server is away says so', async () => {
  const server = await serverWithPrinters()
  // Closed before the page has asked for anything: it must report the missing server and not turn
  // to the browser's own devices.
  await server.close()
  const {spp} = openBluetooth(() => `${server.url}/dadurad/`)
  await expect(spp.startDiscovery()).rejects.toThrow('连接不上服务器，请检查网络后重试')
})

test('without simulated printers the browser asks for a serial port', async () => {
  const written: Uint8Array[] = []
  let line: ReadableStreamDefaultController | undefined
  // Keeps the controller so that the test can break the line later.
  const start = (controller: ReadableStreamDefaultController) => {
    line = controller
  }
  const port = {
    open: async () => {
      // New streams at each opening, because one that has failed can't be used again when the port
      // is reconnected.
      port.readable = new ReadableStream({start})
      port.writable = new WritableStream({write: bytes => void written.push(bytes)})
    },
    close: async () => {},
    readable: undefined as unknown,
    writable: undefined as unknown,
  }
  const requestPort = vi.fn(async () => port)
  vi.stubGlobal('navigator', {serial: {requestPort}})
  const server = await serverWithout()
  const {spp, ble} = openBluetooth(() => server)
  const found: PrinterDevice[] = []
  const lost: string[] = []
  spp.onDeviceDiscovered(device => found.push(device))
  spp.onDeviceDisconnected(({id}) => lost.push(id))

  // This is what a browser throws when the user closes the chooser. It counts as finding nothing,
  // so the discovery resolves.
  requestPort.mockRejectedValueOnce(Object.assign(new Error('No port selected'), {name: 'NotFoundError'}))
  await spp.startDiscovery()
  expect(found).toEqual([])
  await spp.startDiscovery()
  expect(found.map(({name}) => name)).toEqual(['SPP-串口1'])
  // Ids count from 0 while the names shown count from 1, so port "0" is 串口1.
  await spp.connectToDevice('0')
  await spp.write('0', toBase64(toUtf8(paper)))
  expect(new TextDecoder().decode(written[0])).toBe(paper)

  // An error on the reading side is how the page learns that the device has gone. The deliberate
  // disconnect below is reported as well, which makes the second "0".
  line?.error(new Error('device lost'))
  await expect.poll(() => lost).toEqual(['0'])
  await spp.connectToDevice('0')
  expect(await spp.disconnectFromDevice('0')).toBe(true)
  expect(lost).toEqual(['0', '0'])
  await expect(ble.scan(5)).rejects.toThrow('此浏览器不能连接蓝牙打印机，请使用新版的 Chrome 或 Edge')
  // `navigator` has no `bluetooth` in either case; outside a secure context the message points to
  // https instead of another browser.
  vi.stubGlobal('isSecureContext', false)
  await expect(ble.scan(5)).rejects.toThrow('https://')
  vi.stubGlobal('isSecureContext', true)
})

test('without simulated printers the browser asks for a Bluetooth LE device', async () => {
  const written: Uint8Array[] = []
  // Built on a real `EventTarget`, so that the test can dispatch a change event and the listener
  // finds the byte 1 in `value`.
  const characteristic = (properties: object) =>
    Object.assign(new EventTarget(), {
      properties,
      value: new DataView(Uint8Array.of(1).buffer),
      startNotifications: async () => {},
      writeValueWithResponse: async (bytes: Uint8Array) => void written.push(bytes),
    })
  const [answers, outlet] = [characteristic({notify: true}), characteristic({write: true})]
  const service = {getCharacteristics: async () => [answers, outlet]}
  const device = Object.assign(new EventTarget(), {
    id: 'x',
    name: 'JV98-1L',
    gatt: {
      connect: async () => ({getPrimaryServices: async () => [service]}),
      // As in a browser, disconnecting fires the event, and the page has to report the loss once.
      disconnect: () => device.dispatchEvent(new Event('gattserverdisconnected')),
    },
  })
  vi.stubGlobal('navigator', {bluetooth: {requestDevice: async () => device}})
  const server = await serverWithout()
  const {ble} = openBluetooth(() => server)
  const heard: unknown[] = []
  ble.onDiscovered(({name}) => heard.push(name))
  ble.onValueChanged((id, bytes) => heard.push([id, ...bytes]))
  ble.onDisconnected(id => heard.push(id))
  await ble.scan(5)
  await ble.connect('x')
  await ble.write('x', 'printer', 'Write', new Uint8Array(400))
  answers.dispatchEvent(new Event('characteristicvaluechanged'))
  await ble.disconnect('x')
  // 400 bytes go out as 180, 180 and 40.
  expect(written.map(({length}) => length)).toEqual([180, 180, 40])
  // The device calls itself JV98-1L, but is reported without the last letter.
  expect(heard).toEqual(['JV98-1', ['x', 1], 'x'])
})
