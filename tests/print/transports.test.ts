/*
 * Drives the two Bluetooth transports against a simulated host that plays both the phone and its
 * printers. The shared block runs each test once for classic Bluetooth and once for Bluetooth LE;
 * the later blocks cover what concerns one of them alone. A test first sets how the printers will
 * behave, then starts a transport, and finally reads what reached the printers, the app's events
 * and the reports. The clock is simulated, so waits of many seconds cost no real time, and a
 * transport has to be started before it is used.
 */
import {BleCommunicateSvc} from 'print-module/engine/bleCommunicateSvc'
import {toBase64, toUtf8} from 'print-module/engine/bytes'
import {getMacByDevice} from 'print-module/engine/mac'
import {SppCommunicateSvc} from 'print-module/engine/sppCommunicateSvc'
import type {PrinterDevice} from 'print-module/engine/types'
import {afterEach, beforeEach, describe, expect, test, vi} from 'vitest'
import {testHost} from './host'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  // A timeout that a transport forgets to cancel after success would fire later, in the middle of
  // other work. Real timers come back only after this count, which needs the simulated ones.
  expect(vi.getTimerCount(), 'timers left over').toBe(0)
  vi.useRealTimers()
})

const paper = toBase64(toUtf8('小票'))
/**
 * Two hex digits make one byte, so '0100' becomes the bytes 1 and 0.
 */
const macData = (hex: string) => toBase64(Uint8Array.from(hex.match(/../g) ?? [], pair => Number.parseInt(pair, 16)))

async function started<T extends SppCommunicateSvc | BleCommunicateSvc>(transport: T) {
  await transport.start()
  return transport
}

describe.each([
  ['classic Bluetooth', SppCommunicateSvc],
  ['Bluetooth LE', BleCommunicateSvc],
])('%s', (_name, Transport) => {
  test.each([
    ['android', ['SPP-1'], ['SPP-1']],
    ['ios', ['SPP-1', 'SPP-2L'], Transport === BleCommunicateSvc ? ['SPP-1', 'SPP-2'] : ['SPP-1', 'SPP-2L']],
  ] as const)('on %s it offers supported printers, each once', async (platform, _accepted, names) => {
    const host = testHost({platform})
    // The place in this list becomes the id, so the expected names below must stand at the same
    // places. The headphones and the nameless device are there to be left out.
    host.printers.inReach = ['SPP-1', 'SPP-2L', '王师傅的耳机', ''].map((name, i) => ({id: `${i}`, name}))
    const transport = await started(new Transport())
    const found: PrinterDevice[][] = []
    await transport.startScan((_isFound, devices) => found.push(devices))
    // The same devices turn up a second time here. The callback runs once for each new printer
    // with the list so far, so its count stays at names.length and its last call holds them all.
    await host.printers.discover()
    expect(found).toHaveLength(names.length)
    expect(found.at(-1)).toMatchObject(names.map((name, i) => ({id: `${i}`, address: `${i}`, name})))
  })

  test('a printer that wants the password gets it once a connection, also when a write has to connect anew', async () => {
    const {printers} = testHost()
    printers.inReach = [
      {id: 'A', name: 'XT423-1'},
      {id: 'B', name: 'SP-TL54-1'},
    ]
    const transport = await started(new Transport())
    // A is asked for twice in a row: the second call finds the connection in place, and so only
    // one password of six bytes goes out. B is a model that gets none.
    for (const id of ['A', 'A', 'B']) await transport.connect(id)
    expect([...transport.connectedDevices.keys()]).toEqual(['A', 'B'])
    expect(printers.sizes('A')).toEqual([6])
    expect(printers.sizes('B')).toEqual([])

    const device = transport.connectedDevices.get('A')
    printers.drop('A')
    expect([...transport.connectedDevices.keys()]).toEqual(['B'])
    // The caller still holds a device whose connection is gone. Writing connects again by itself,
    // and the new connection needs its own password before the content; hence the twelve digits of
    // two connections on the paper.
    await transport.writeByDevice(device, paper)
    expect(new TextDecoder().decode(printers.paper('A'))).toBe('888888888888小票')
  })

  test('a connection whose password did not arrive does not pass for a good one', async () => {
    const {printers} = testHost()
    printers.inReach = [{id: 'A', name: 'K3-1'}]
    // The first write on a connection is the password, so this refusal hits it and not some
    // content.
    printers.fates.write = ['refuses']
    const transport = await started(new Transport())
    await expect(transport.connect('A')).rejects.toThrow()
    // Were the id left here, later callers could take the failed attempt for one still under way.
    expect(transport.connectingDeviceId).toBe('')
    await transport.connect('A')
    // One write of six bytes in total: the refused one doesn't count, and the second connect sent
    // the password again instead of relying on the first attempt.
    expect(printers.sizes('A')).toEqual([6])
  })

  test('two who want the same printer get one connection', async () => {
    const {printers} = testHost()
    const transport = await started(new Transport())
    const connect = vi.spyOn(printers, 'connect')
    // Both calls start before either has finished, so the second has to join the attempt under
    // way; a look at the finished connections alone wouldn't find it.
    await Promise.all([transport.connect('A'), transport.connect('A')])
    expect(connect).toHaveBeenCalledTimes(1)
  })

  test('a printer that goes away is told to the app', async () => {
    const host = testHost()
    const transport = await started(new Transport())
    await transport.connect('A')
    host.printers.drop('A')
    expect(host.events).toContainEqual({
      event: 'BluetoothManagerDisconnectedPeripheral',
      data: expect.objectContaining({id: 'A'}),
    })
    expect(host.reports.at(-1)?.body).toMatchObject({eventName: 'connect', printData: {connect: 0, deviceId: 'A'}})
  })
})

describe('classic Bluetooth alone', () => {
  // The error carries the code as a property too, as errors of native modules do. Known codes are
  // turned into a message for the user, while 'radio broken' comes through as it is.
  const refusal = (code: string) => async () => {
    throw Object.assign(new Error(code), {code})
  }

  test.each([
    ['no permission', {requestScanPermission: async () => false}, '当前定位功能被关闭，无法发现蓝牙设备'],
    ['Bluetooth off', {startDiscovery: refusal('EUNSPECIFIED')}, '蓝牙没有打开，无法搜索到蓝牙设备'],
    [
      'off for the paired ones',
      {getBondedDevices: refusal('BLUETOOTH_NOT_ENABLED')},
      '蓝牙没有打开，无法搜索到蓝牙设备',
    ],
    ['something else', {startDiscovery: refusal('radio broken')}, 'radio broken'],
    ['a search under way', {startDiscovery: refusal('BLUETOOTH_IN_DISCOVERY')}, undefined],
  ])('a search with %s', async (_what, radio, message) => {
    const host = testHost()
    Object.assign(host.spp, radio)
    const search = (await started(new SppCommunicateSvc())).startScan()
    // A search that is already running is no failure, so the last row has no message and must
    // simply resolve.
    if (message) await expect(search).rejects.toThrow(message)
    else await search
  })

  test.each(['stopped', 'dead'])('a search after a %s one begins anew', async kind => {
    const host = testHost()
    const transport = await started(new SppCommunicateSvc())
    await transport.startScan()
    host.printers.inReach = [{id: 'C', name: 'JV98-C'}]
    host.printers.fates.discover = ['stalls']
    // Not awaited, because its discovery gives no answer. Advancing by zero milliseconds then lets
    // it get as far as that discovery before the next step.
    void transport.startScan()
    await vi.advanceTimersByTimeAsync(0)
    if (kind === 'stopped') await transport.stopScan()
    const found: PrinterDevice[][] = []
    const search = transport.startScan((_isFound, devices) => found.push(devices))
    // Two seconds must be enough for the new search to get past the dead one, which nobody has
    // stopped. Its list holds C alone: what the first search found isn't carried over.
    await vi.advanceTimersByTimeAsync(2000)
    await search
    expect(found).toMatchObject([[{id: 'C'}]])
    expect(transport.isScanning).toBe(false)
  })

  test('a phone without Bluetooth, a refused pairing and a lost link are told as such', async () => {
    const host = testHost()
    const transport = await started(new SppCommunicateSvc())
    host.printers.unpaired.add('A')
    host.printers.unpaired.add('B')
    await transport.startScan()
    host.printers.unpaired.delete('B') // paired in the phone's settings meanwhile
    // Connecting pairs A on the way, which takes it out of the set; B has left the set behind the
    // transport's back, and its attempt ends as a refused pairing.
    await transport.connect('A')
    expect(host.printers.unpaired.size).toBe(0)
    await expect(transport.connect('B')).rejects.toThrow('蓝牙配对失败')

    host.printers.fates.write = ['refuses']
    const lost = '数据传输失败\n与打印机连接可能已断开，请重试'
    await expect(transport.writeByDevice({id: 'A'}, paper)).rejects.toThrow(lost)
    await expect(transport.writeByDevice(undefined, paper)).rejects.toThrow('打印机未连接')

    host.spp.isBluetoothAvailable = async () => false
    // The transport has been started before; with true it looks at the phone again, and so notices
    // that there is no Bluetooth.
    await expect(transport.start(true)).rejects.toThrow('当前设备不支持蓝牙')
  })

  test.each([
    ['printAppAndroid', 1],
    ['deskMateAndroid', 0],
  ])('%s asks %i time(s) to switch Bluetooth on, and searches once it is on', async (product, times) => {
    const host = testHost()
    host.printers.isOn = false
    const ask = vi.fn(async () => false)
    host.spp.requestBluetoothEnabled = ask
    const transport = new SppCommunicateSvc()
    // Must be set before start, which decides by the product whether the user is asked.
    transport.productInfo = {product}
    await transport.start()
    expect(ask).toHaveBeenCalledTimes(times)
    // The user declined above, or wasn't asked at all. Nobody calls startScan here: the change of
    // state alone sets off the search that finds the host's two printers.
    host.printers.switchBluetooth(true)
    await vi.waitFor(() => expect(transport.devices.size).toBe(2))
  })
})

describe('Bluetooth LE alone', () => {
  const unreachable = '无法连接蓝牙打印机，尝试重启打印机。'
  const broken = '蓝牙已断开连接，尝试重启打印机。'
  /** What came of it, and after how many seconds. */
  async function outcome(work: Promise<unknown>) {
    // Date.now runs on the simulated clock, so the difference is the time that the transport would
    // have waited.
    const begun = Date.now()
    // The rejection is handled before the clock moves; otherwise it would count as unhandled while
    // the loop below is still running.
    const end = work.then(
      () => '',
      error => error.message,
    )
    // Lets the work set its first timer. Without this the loop could see a count of zero and end
    // at once, and the await after it would hang.
    await vi.advanceTimersByTimeAsync(0)
    while (vi.getTimerCount()) await vi.advanceTimersByTimeAsync(500)
    return [await end, Math.round((Date.now() - begun) / 1000)]
  }

  test('a printer that is silent is given up in time, one that refuses at once', async () => {
    const host = testHost()
    const transport = await started(new BleCommunicateSvc())
    const disconnect = vi.spyOn(host.ble, 'disconnect')
    // Each attempt uses up one fate, so the third connect below finds none left and succeeds.
    host.printers.fates.connect = ['refuses', 'stalls']
    expect(await outcome(transport.connect('A'))).toEqual([unreachable, 0])
    expect(await outcome(transport.connect('A'))).toEqual([unreachable, 19])
    // Both failures are followed by a disconnect, also the silent one, whose connection might
    // otherwise still come about later. Only one report was made of the two.
    expect(disconnect).toHaveBeenCalledTimes(2)
    expect(host.reports.map(({body}) => body.printData.connect)).toEqual([99])
    await transport.connect('A')

    const device = transport.connectedDevices.get('A')
    host.printers.fates.write = ['refuses', 'stalls']
    expect(await outcome(transport.writeByDevice(device, paper))).toEqual([broken, 0])
    expect(await outcome(transport.writeByDevice(device, paper))).toEqual([broken, 10])
    expect(host.printers.connected.size).toBe(0) // nothing of it comes out later

    // A whole bill in one write takes its time.
    host.printers.writeMilliseconds = 15_000
    // The short write above was given up after 10 seconds, and this one may take 15, so the
    // patience has to grow with the number of bytes. The printer was cut off before, so the write
    // also connects anew.
    const bill = toBase64(new Uint8Array(30_000))
    expect(await outcome(transport.writeByDevice(device, bill))).toEqual(['', 15])
  })

  test('a printer that the phone does not count among the connected ones is no connection', async () => {
    const host = testHost()
    const transport = await started(new BleCommunicateSvc())
    // The connect itself succeeds, but the phone's own list has the last word. The link must then
    // be released, or the printer would stay occupied by a connection that the transport doesn't
    // know.
    host.ble.getConnectedPeripherals = async () => []
    await expect(transport.connect('A')).rejects.toThrow(unreachable)
    await expect(transport.connect('')).rejects.toThrow('蓝牙连接失败，请检查蓝牙是否可用')
    expect(transport.connectedDevices.size).toBe(0)
    expect(host.printers.connected.size).toBe(0)
  })

  test('it writes to the first characteristic that takes bytes and listens to those before it', async () => {
    const host = testHost()
    const listened = vi.spyOn(host.ble, 'startNotification')
    const written = vi.spyOn(host.ble, 'write')
    const [early, write, late] = ['Notify', 'Write', 'Notify'].map((property, i) => ({
      service: 'fff0',
      characteristic: `fff${i}`,
      properties: ['Read', property],
    }))
    host.printers.characteristics = [early, write, late] as typeof host.printers.characteristics
    const transport = await started(new BleCommunicateSvc())
    const heard = vi.fn()
    transport.addNotifyObserver(heard)
    await transport.connect('A')
    await transport.writeByDevice({id: 'A'}, paper)
    // Empty content causes no write at all, which is why only one call is expected below.
    await transport.writeByDevice({id: 'A'}, '')
    // The third characteristic could notify as well, but it comes after the one that is written
    // to, so nobody listens to it.
    expect(listened.mock.calls).toEqual([['A', 'fff0', 'fff0']])
    expect(written.mock.calls).toEqual([['A', 'fff0', 'fff1', toUtf8('小票')]])
    host.printers.answered.tell('A', toUtf8('小票'))
    // Bytes from the printer reach observers as base64, the same form in which content is handed
    // to a write.
    expect(heard).toHaveBeenCalledWith(paper)

    // With nothing to write to, connecting still succeeds and only the write fails.
    host.printers.characteristics = [early] as typeof host.printers.characteristics
    await transport.connect('B')
    await expect(transport.writeByDevice({id: 'B'}, paper)).rejects.toThrow(broken)
  })

  test('a printer that tells its address is known by it from then on', async () => {
    const host = testHost()
    host.printers.inReach = [
      {id: 'A', name: 'JV98-A', manufacturerData: macData('0100a1b2c3d4e5f6')},
      {id: 'B', name: 'JV98-B', manufacturerData: macData('a1b2c3d4e5f6')},
    ]
    const transport = await started(new BleCommunicateSvc())
    for (const id of ['A', 'B']) await transport.connect(id)
    // The address is the last six bytes, and something has to stand before them: A's eight bytes
    // and C's seven below give it, while B's six alone give an empty text.
    expect([...transport.connectedDevices.values()].map(({mac}) => mac)).toEqual(['a1:b2:c3:d4:e5:f6', ''])
    // A new transport that has connected to nothing knows the address of A, so it must have been
    // kept outside the instance. B told none and leaves no entry.
    const nextDay = await started(new BleCommunicateSvc())
    expect(await nextDay.getDeviceMac('A')).toBe('a1:b2:c3:d4:e5:f6')
    expect(Object.keys(nextDay.historyDevices)).toEqual(['A'])
    expect(getMacByDevice({id: 'C', manufacturerData: macData('01a1b2c3d4e5f6')})).toBe('a1:b2:c3:d4:e5:f6')
    expect(getMacByDevice()).toBe('')
  })

  test('Bluetooth switched off is the end of all connections', async () => {
    const host = testHost()
    const transport = await started(new BleCommunicateSvc())
    await transport.connect('A')
    // Connecting has left events of its own; they are dropped so that the exact order after
    // switching off can be compared.
    host.events.length = 0
    host.printers.switchBluetooth(false)
    expect(transport.connectedDevices.size).toBe(0)
    expect(host.events).toEqual([
      {event: 'BluetoothManagerDidUpdateState', data: {state: 'off'}},
      {event: 'BluetoothManagerDisconnectedPeripheral', data: undefined},
      {event: 'MqttUpdateIpAddr', data: undefined},
    ])
  })
})
