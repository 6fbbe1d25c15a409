/*
 * Checks how the template engine reaches printers: finding, connecting, writing, letting go and
 * upgrading their firmware, over classic Bluetooth (SPP) and Bluetooth LE. The pretend printers
 * behind `testHost` keep what they were sent, and their `fates` decide how the next connections or
 * writes turn out, one entry per attempt. Timers are faked, so time-outs and retries can be
 * checked to the millisecond. `templateEngine` has already connected printer A when a test begins,
 * which is why B is used to watch a new connection.
 */
import {toBase64, toUtf8} from 'print-module/engine/bytes'
import svc, {BTType, Constants, DeviceType, LogUtl} from 'print-module/template-engine'
import {afterEach, beforeEach, describe, expect, test, vi} from 'vitest'
import {testHost} from './host'
import {templateEngine, through} from './templateEngine'

beforeEach(() => void vi.useFakeTimers())
// Fails a test whose retry or time-out is still pending, even if its own expectations held.
afterEach(() => {
  expect(vi.getTimerCount(), 'timers left over').toBe(0)
  vi.useRealTimers()
})

const {PRINTER_ZK_80, PRINTER_ZK_110, PRINTER_CS_3, SPRT_TL54, JV_98} = DeviceType
const paper = toBase64(toUtf8('小票'))

// The platform decides only if no type is asked for.
test.each([
  ['android', undefined, 'SPP'],
  ['ios', undefined, 'BLE'],
  ['android', BTType.BLE, 'BLE'],
  ['ios', BTType.SPP, 'SPP'],
] as const)('on %s, asked for %s, printers are reached over %s', async (platform, asked, type) => {
  testHost({platform})
  await svc.init(asked)
  expect(svc.type).toBe(type)
})

test.each([BTType.SPP, BTType.BLE])('over %s a printer is found, connected, written to and let go', async type => {
  const {printers} = await templateEngine(type)
  const found = vi.fn()
  await svc.startScan(found)
  expect(svc.isScaning()).toBe(true)
  // Classic Bluetooth tells one printer at a time, Bluetooth LE the whole list so far, so the
  // second call there holds A again.
  expect(found.mock.calls).toMatchObject([
    [true, type === BTType.SPP ? {id: 'A'} : [{id: 'A'}]],
    [true, type === BTType.SPP ? {id: 'B'} : [{id: 'A'}, {id: 'B'}]],
  ])
  await svc.connect('B')
  expect(svc.getCurrentConnectDevice()).toBe('B')
  // A was connected before; connecting B has to let it go.
  expect([...printers.connected]).toEqual(['B'])

  // The handler sees the bytes in hexadecimal. 小票 is two characters of three bytes in UTF-8, hence
  // the six bytes at the printer.
  const tap = vi.fn()
  LogUtl.setCmdHandler(tap)
  await svc.write(paper)
  LogUtl.setCmdHandler()
  expect(tap.mock.calls).toEqual([['e5b08fe7a5a8']])
  expect(printers.sizes('B')).toEqual([6])

  await svc.disconnect()
  // Lets work that is still pending after `disconnect` finish before the printer is looked at.
  await vi.advanceTimersByTimeAsync(0)
  expect([svc.getCurrentConnectDevice(), ...printers.connected]).toEqual([''])
  // With nothing connected this must simply resolve.
  await svc.disconnect()
})

test('a printer that drops is no longer the current one', async () => {
  for (const type of [BTType.SPP, BTType.BLE]) {
    const {printers} = await templateEngine(type)
    printers.drop('A')
    expect(svc.getCurrentConnectDevice()).toBe('')
    // The message asks for a device because there is no current one to fall back on.
    await expect(svc.getDeviceMac()).rejects.toThrow('请传deviceId参数')
  }
})

describe('classic Bluetooth', () => {
  // Where a password is needed it is a write of its own, six bytes before the six of the paper.
  test.each([
    [PRINTER_ZK_80, [6, 6]],
    [PRINTER_ZK_110, [6, 6]],
    [PRINTER_CS_3, [6]],
  ])('a printer of type %d gets the password it needs before anything else', async (id, sizes) => {
    const {printers} = await templateEngine()
    // The type has to be known before connecting, as it decides whether a password is sent.
    svc.setPrinterType({id})
    await svc.connect('B')
    await svc.write(paper)
    expect(printers.sizes('B')).toEqual(sizes)
    expect(new TextDecoder().decode(printers.paper('B'))).toBe(sizes.length > 1 ? '888888小票' : '小票')
  })

  test('a failed connection says why, and the next one works', async () => {
    const {printers} = await templateEngine()
    // One fate for one attempt: the second `connect` finds the list empty and works.
    printers.fates.connect = ['refuses']
    await expect(svc.connect('B')).rejects.toMatchObject({message: 'connect refuses', errorCode: '1'})
    await svc.connect('B')
    expect(svc.getCurrentConnectDevice()).toBe('B')
  })

  test('of two connections at once the later one stands', async () => {
    const {printers} = await templateEngine()
    // The expectation is attached at once, since the rejection comes while B is being connected
    // and would otherwise count as unhandled.
    const first = expect(svc.connect('A')).rejects.toThrow('蓝牙连接已取消')
    await svc.connect('B')
    await first
    expect([svc.getCurrentConnectDevice(), ...printers.connected]).toEqual(['B', 'B'])
  })

  test.each([
    ['drops', '数据传输失败\n与打印机连接可能已断开，请重试'],
    ['refuses', '数据传输失败\n与打印机连接可能已断开，请重试'],
  ] as const)('a write that %s lets the printer go', async (fate, message) => {
    const {printers} = await templateEngine()
    printers.fates.write = [fate]
    await expect(svc.write(paper)).rejects.toThrow(message)
    // The write rejects without waiting for the printer to be let go, so that is given its turn
    // here.
    await vi.advanceTimersByTimeAsync(0)
    expect([...printers.connected]).toEqual([])
  })

  test('a printer that does not let go is asked again until it does', async () => {
    const {host, printers} = await templateEngine()
    // Both ways of failing count, the answer false and a rejection. The third call reaches the
    // real method.
    const disconnect = vi.spyOn(host.spp, 'disconnectFromDevice').mockResolvedValueOnce(false).mockRejectedValueOnce(0)
    await svc.disconnect()
    // The third attempt comes at 10,000 ms exactly: one millisecond earlier the printer is still
    // connected.
    await vi.advanceTimersByTimeAsync(9999)
    expect([...printers.connected]).toEqual(['A'])
    await vi.advanceTimersByTimeAsync(1)
    expect([...printers.connected]).toEqual([])
    expect(disconnect).toHaveBeenCalledTimes(3)
  })

  test('a stopped service hears nothing more', async () => {
    const {printers} = await templateEngine()
    const found = vi.fn()
    await svc.startScan(found)
    await svc.stopService()
    // The scan has already told of printers; these calls must not hide a new one.
    found.mockClear()
    await printers.discover()
    expect(found).not.toHaveBeenCalled()
    expect(svc.getCurrentConnectDevice()).toBe('')
  })

  test('it has no address to tell', async () => {
    await templateEngine()
    await expect(svc.getDeviceMac()).rejects.toThrow('SPP 模式没有deviceMac')
  })
})

describe('firmware', () => {
  const url = 'https://firmware.test/new.bin'

  // Puts a file of `bytes` zeros behind the address and notes each progress with the time since
  // the start. Without `printerType` the type is left as it is.
  async function engineWith(bytes: number, type: BTType, platform: 'android' | 'ios', printerType?: number) {
    const engine = await templateEngine(type, {platform})
    engine.host.files[url] = toBase64(new Uint8Array(bytes))
    if (printerType) svc.setPrinterType({id: printerType})
    const told: [progress: number, milliseconds: number][] = []
    const start = Date.now()
    const eventBus = {
      emit: (event: string, progress: number) => {
        expect(event).toBe(Constants.SYNC_FIRMWARE_UPGRADE_PROGRESS)
        told.push([progress, Date.now() - start])
      },
    }
    return {...engine, told, eventBus}
  }

  test.each([
    ['slowly', SPRT_TL54, 1000],
    ['quickly', JV_98, 100],
    ['quickly', undefined, 100],
  ])('an Android phone writes it in large packets, %s to type %s', async (_name, id, pause) => {
    const {printers, told, eventBus, host} = await engineWith(10_000, BTType.SPP, 'android', id)
    await through(svc.upgradeFirmware('../../a/new.bin', url, 'A', eventBus))
    // A first packet of 20 bytes goes ahead, then pieces of 4096: 20 + 2 × 4096 + 1788 = 10,000.
    expect(printers.sizes()).toEqual([20, 4096, 4096, 1788])
    // Progress counts packets, not bytes, so the small first one is already a quarter. The pause
    // comes before each report, the last one included.
    expect(told).toEqual([0.25, 0.5, 0.75, 1].map((progress, i) => [progress, pause * (i + 1)]))
    // Only the last part of the name is used, so a path in it can't lead the download to another
    // folder.
    expect(host.downloads).toEqual([{url, name: 'new.bin'}])
  })

  test('an iPhone writes it in small packets', async () => {
    const {printers, told, eventBus} = await engineWith(10_000, BTType.BLE, 'ios')
    await through(svc.upgradeFirmware('new.bin', url, 'A', eventBus))
    // 78 × 128 = 9984, which leaves 16 for the last packet.
    expect(printers.sizes()).toEqual([...Array(78).fill(128), 16])
    // Only the first of the 79 packets is reported, before any time has passed.
    expect(told).toEqual([[1 / 79, 0]])
  })

  // The file has 19 bytes here, fewer than the first packet of 20 alone. In no case may anything
  // be written or any progress told.
  test.each([
    ['too short', 'new.bin', url, 'A', '固件下载失败'],
    ['without a name', 'a/', url, 'A', '固件下载失败'],
    ['not there', 'new.bin', 'https://firmware.test/missing', 'A', '固件下载失败'],
    ['from anywhere', 'new.bin', 'http://firmware.test/new.bin', 'A', '固件下载失败'],
    ['for no printer', 'new.bin', url, '', '没有设备连接'],
  ])('none is written that is %s', async (_name, name, address, id, message) => {
    const {printers, eventBus, told, host} = await engineWith(19, BTType.SPP, 'android')
    // Long enough to be accepted, so that only the address without https can be the reason.
    host.files['http://firmware.test/new.bin'] = toBase64(new Uint8Array(100))
    await expect(through(svc.upgradeFirmware(name, address, id, eventBus))).rejects.toThrow(message)
    expect([...printers.written, ...told]).toEqual([])
  })

  test('a printer that does not answer ends it', async () => {
    const {printers, eventBus} = await engineWith(100, BTType.SPP, 'android')
    // The connection neither works nor fails, so a time limit has to end the upgrade. Connecting B
    // afterwards shows that the stalled attempt blocks nothing.
    printers.fates.connect = ['stalls']
    const upgrade = svc.upgradeFirmware('new.bin', url, 'B', eventBus)
    await expect(through(upgrade)).rejects.toThrow(Constants.BLE_CONN_TIME_OUT)
    await svc.connect('B')
    expect(svc.getCurrentConnectDevice()).toBe('B')
  })
})

test('a dead printer is given up, so that the next bill doesn’t wait for ever', async () => {
  const {printers, paper} = await templateEngine()
  // The question about the state gets through and the bill itself hangs. As bills wait for one
  // another, a write that never settled would hold up the one for B too.
  printers.fates.write = ['works', 'stalls']
  const bill = '<main marginBottom="0"><row>A</row></main>'
  await expect(through(svc.printBill(bill))).rejects.toThrow('数据传输失败')
  await through(svc.connect('B'))
  await through(svc.printBill(bill))
  expect([paper(), new TextDecoder().decode(printers.paper('B'))]).toEqual(['', expect.stringContaining('A')])
})
