/*
 * Upgrades the firmware of simulated printers on a mocked clock and checks the packets, the
 * progress reported and the ways it can fail. A helper starts an engine whose server offers one
 * file and returns a function that begins the upgrade. Where packets are written, a test starts
 * the upgrade, advances the clock and only then awaits the result, since the waiting in between
 * stands still until the clock is moved.
 */
import {toBase64, toUtf8} from 'print-module/engine/bytes'
import {PrinterFirmwareUpgradeSvc} from 'print-module/engine/printerFirmwareUpgradeSvc'
import {BTType} from 'print-module/engine/types'
import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import {startEngine, taskOf} from './engine'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const url = 'https://firmware.test/jv98.bin'
const firmware = (length: number) => toBase64(new Uint8Array(length).fill(7))

/** An engine whose server knows a firmware of so many bytes. */
async function withFirmware(length: number, platform: 'android' | 'ios' = 'android', found = {}) {
  // What a case has found comes last, so it can replace a field or blank it with undefined.
  const post = async () => ({data: {name: 'jv98.bin', upgradeUrl: url, ...found}})
  const engine = await startEngine({}, {platform, post})
  engine.host.files[url] = firmware(length)
  const start = Date.now()
  const progress: [seconds: number, share: number][] = []
  // Progress is noted with the seconds of mocked time since the engine was ready.
  const emit = (_event: string, share: number) => progress.push([(Date.now() - start) / 1000, share])
  const upgrade = (type?: number) => engine.svc.upgradeFirmware({id: 'A', type, eventBus: {emit}})
  return {...engine, progress, upgrade}
}

test.each([
  [undefined, 0.1],
  [460, 0.1],
  [280, 1],
])('Android writes the firmware for printer type %s with pauses of %s s', async (type, pause) => {
  const {host, printers, progress, upgrade} = await withFirmware(4200)
  const upgraded = upgrade(type)
  // Three packets with a pause of up to 1 s after each take at most 3 s.
  await vi.advanceTimersByTimeAsync(3000)
  await upgraded
  expect(printers.sizes()).toEqual([20, 4096, 84])
  // One report per packet, after its pause: type 280 reports at 1, 2 and 3 s, the others at 0.1,
  // 0.2 and 0.3 s. The times are compared loosely because of floating point.
  expect(progress).toEqual([1, 2, 3].map(i => [expect.closeTo(i * pause), i / 3]))
  expect(host.posts).toEqual([
    {
      url: 'https://firmware.test/confc/api.do',
      params: {apiKey: 'qz-print-printerFirmware-checkUpgrade', mac: 'A', printerType: type},
    },
  ])
  expect(host.downloads).toEqual([{url, name: 'jv98.bin'}])
})

test('an iPhone writes without pauses and tells of the progress every 3 s', async () => {
  const {printers, progress, upgrade} = await withFirmware(300, 'ios')
  // The three writes end at 2, 4 and 6 s. The report at 4 s is left out, as it would come only 2 s
  // after the first.
  printers.writeMilliseconds = 2000
  const upgraded = upgrade()
  await vi.advanceTimersByTimeAsync(6000)
  await upgraded
  expect(printers.sizes()).toEqual([128, 128, 44])
  expect(progress).toEqual([
    [2, 1 / 3],
    [6, 1],
  ])
})

// Each case spoils one thing: the length, the address or the name. All must end in the same
// message before a single byte is written, because a printer with half a firmware is worse off
// than one with the old firmware.
test.each([
  ['less than 20 bytes', 19, {}],
  ['another status than 200', 4200, {upgradeUrl: 'https://firmware.test/gone.bin'}],
  ['an open address', 4200, {upgradeUrl: 'http://firmware.test/jv98.bin'}],
  ['an address that looks like the server’s', 4200, {upgradeUrl: 'http://firmware.test@evil.test/jv98.bin'}],
  ['no address', 4200, {upgradeUrl: undefined}],
  ['no name', 4200, {name: 'firmware/'}],
  ['a folder for a name', 4200, {name: 'firmware/..'}],
])('%s is no firmware', async (_case, length, found) => {
  const {printers, upgrade} = await withFirmware(length, 'android', found)
  // The clock is not advanced here, so the refusal has to come without waiting for a timer.
  await expect(upgrade()).rejects.toThrow('固件下载失败')
  expect(printers.written).toEqual([])
})

test('a network without a way out, or one that answers with its own page, gives no firmware', async () => {
  const {host, printers, upgrade} = await withFirmware(4200)
  // The page arrives with status 200 and is well over 20 bytes long, so neither the status nor the
  // length gives it away; its content has to.
  host.files[url] = toBase64(toUtf8(`<!doctype html>${'Sign in to the Wi-Fi. '.repeat(10)}`))
  await expect(upgrade()).rejects.toThrow('固件下载失败')
  host.download = () => Promise.reject(new Error('Failed to fetch'))
  await expect(upgrade()).rejects.toThrow('固件下载失败')
  expect(printers.written).toEqual([])
})

test('a printer that waits for paper gets none', async () => {
  const {printers, upgrade} = await withFirmware(4200)
  // Set after the engine has started, since starting resets the status to 0.
  printers.status = 2
  await expect(upgrade(460)).rejects.toThrow('打印机缺纸')
  expect(printers.written).toEqual([])
})

test('a firmware lands under its bare name', async () => {
  // The name uses both kinds of slash, and only what follows the last one is kept. Twenty bytes
  // are the head alone, so a single pause of 0.1 s is enough.
  const {host, upgrade} = await withFirmware(20, 'android', {name: '../../databases\\jv98.bin'})
  const upgraded = upgrade()
  await vi.advanceTimersByTimeAsync(100)
  await upgraded
  expect(host.downloads).toEqual([{url, name: 'jv98.bin'}])
})

test('neither a print nor a disconnect comes between the packets', async () => {
  const {svc, printers, upgrade} = await withFirmware(10_000)
  printers.writeMilliseconds = 1000
  const before = svc.addPrintTask(taskOf('before'))
  const upgraded = upgrade()
  // With 1 s per write, the earlier print ends at 1 s and the head of the firmware at 2 s. At 2.5
  // s the first large packet is under way, which is when the new print and the disconnect are
  // asked for.
  await vi.advanceTimersByTimeAsync(2500)
  const after = taskOf('after')
  void svc.addPrintTask(after)
  void svc.disconnectImmediately('A')
  await vi.advanceTimersByTimeAsync(8000)
  await Promise.all([before, upgraded])
  // 10000 is 20 + 4096 + 4096 + 1788, unbroken between the two prints.
  expect(printers.sizes()).toEqual(['before.'.length, 20, 4096, 4096, 1788, 'after.'.length])
  expect(after.state).toBe('success')
})

test('a firmware that broke off is not gone on with', async () => {
  const {printers, upgrade} = await withFirmware(10_000)
  // The head gets through, and the link drops after the second packet. The packets still left must
  // not be sent on a new connection.
  printers.fates.write = ['works', 'dropsAfter']
  // The expectation is attached before the clock moves; otherwise the rejection would arrive with
  // nobody handling it.
  const failed = expect(upgrade()).rejects.toThrow('蓝牙已断开连接')
  await vi.advanceTimersByTimeAsync(3000)
  await failed
  expect(printers.sizes()).toEqual([20, 4096])
})

test('a printer tells its version; its status is none', async () => {
  const {svc, printers} = await startEngine({btType: BTType.BLE})
  await svc.connect('A')
  const device = printers.get('A')
  const asked = PrinterFirmwareUpgradeSvc.loadLocalFirmwareVer(device)
  // Lets the question go out before the printer answers.
  await vi.advanceTimersByTimeAsync(0)
  // An answer that begins with these bytes is a status report, so it is passed over and the next
  // one is taken as the version.
  printers.answered.tell('A', Uint8Array.of(0xfe, 0xea, 1))
  printers.answered.tell('A', toUtf8('V2.1'))
  expect(await asked).toBe('V2.1')
  expect([...printers.paper()]).toEqual([0x1d, 0x49, 0x41])

  // Now the question itself is refused and only a status comes in, so after 1 s the version is
  // given as -1.
  printers.fates.write = ['refuses']
  const silent = PrinterFirmwareUpgradeSvc.loadLocalFirmwareVer(device)
  printers.answered.tell('A', Uint8Array.of(0xfe, 0xea, 1))
  await vi.advanceTimersByTimeAsync(1000)
  expect(await silent).toBe('-1')
  // Neither the answered nor the unanswered question may leave its listener behind.
  expect(svc.communicateSvc.notifyObservers.size).toBe(0)
})
