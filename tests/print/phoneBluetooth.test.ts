/*
 * Runs the classic and the Bluetooth LE wrappers as an Android phone would, with React Native,
 * Expo and both Bluetooth libraries replaced by fakes. The fakes share one phone object: tests set
 * its version, its Bluetooth state and what it refuses, and read back what was asked and written.
 * Events travel the other way, as a wrapper registers a listener under a name and the test calls
 * it to play the phone. The state is reset before each test, but the listeners are not.
 */
import {toBase64} from 'print-module/engine/bytes'
import {SppCommunicateSvc} from 'print-module/engine/sppCommunicateSvc'
import {beforeEach, expect, test, vi} from 'vitest'
import {ble} from '@/platform/bluetooth/phone/ble'
import {spp} from '@/platform/bluetooth/phone/spp'
import {testHost} from './host'

/** An Android phone with its two Bluetooth libraries. */
const phone = vi.hoisted(() => {
  const listeners: Record<string, (event: any) => void> = {}
  const listen = (name: string) => (heard: (event: any) => void) => {
    // Keeps one listener for a name, so a later registration takes the place of the earlier one.
    listeners[name] = heard
    return {remove: () => void delete listeners[name]}
  }
  return {
    version: 35,
    isOn: true,
    refused: [] as string[],
    asked: [] as unknown[],
    written: [] as number[],
    listeners,
    listen,
  }
})

vi.mock('react-native', () => {
  const {asked, refused} = phone
  const answer = (right: string) => (refused.includes(right) ? 'denied' : 'granted')
  return {
    Platform: {
      // A getter, so a version that a test sets later is seen although the module is mocked just
      // once.
      get Version() {
        return phone.version
      },
    },
    DeviceEventEmitter: {addListener: (name: string, heard: () => void) => phone.listen(name)(heard)},
    PermissionsAndroid: {
      PERMISSIONS: {BLUETOOTH_SCAN: 'SCAN', BLUETOOTH_CONNECT: 'CONNECT', ACCESS_FINE_LOCATION: 'LOCATION'},
      RESULTS: {GRANTED: 'granted'},
      async request(right: string, {title}: {title: string}) {
        // A single right is noted with the title shown to the user, several rights as a plain
        // list, so the tests can tell which way was taken.
        asked.push([right, title])
        return answer(right)
      },
      async requestMultiple(rights: string[]) {
        asked.push(rights)
        return Object.fromEntries(rights.map(right => [right, answer(right)]))
      },
    },
  }
})

vi.mock('expo', () => ({
  // The location service shares the refused list with the rights: 'SERVICE' in it means that the
  // service is off.
  requireOptionalNativeModule: () => ({checkLocationServiceEnable: async () => !phone.refused.includes('SERVICE')}),
}))

vi.mock('react-native-bluetooth-classic', () => {
  const device = {address: 'A', name: 'JV98-1', onDataReceived: phone.listen('data')}
  return {
    default: {
      isBluetoothAvailable: async () => true,
      isBluetoothEnabled: async () => phone.isOn,
      // The user declines to turn Bluetooth on, so a search cannot get past that point.
      requestBluetoothEnabled: async () => Promise.reject(new Error('User did not enable Bluetooth')),
      getBondedDevices: async () => [device],
      // Reports its device while the search runs, and only if somebody listens by then.
      startDiscovery: async () => phone.listeners.found?.({device}),
      cancelDiscovery: async () => true,
      connectToDevice: async () => device,
      // What a printer without paper does.
      writeToDevice: () => new Promise(() => {}),
      // Never settles, so a wrapper that waited for it before it told of the loss would wait for
      // ever.
      disconnectFromDevice: () => new Promise(() => {}),
      onStateChanged: phone.listen('state'),
      onDeviceDiscovered: phone.listen('found'),
      onDeviceDisconnected: phone.listen('gone'),
    },
  }
})

vi.mock('react-native-ble-manager', () => ({
  BleState: {Off: 'off'},
  default: {
    start: async () => {},
    connect: async () => {},
    // A write carries three bytes of protocol besides its data, so an MTU of 103 leaves 100.
    requestMTU: async () => 103,
    // The watch has neither name nor advertising, and the wrapper is expected to leave it out.
    getConnectedPeripherals: async () => [
      {id: 'watch'},
      {id: 'A', advertising: {localName: 'JV98-1', manufacturerRawData: {bytes: [0, 0, 13, 0, 1, 2, 3, 4, 5, 6]}}},
    ],
    async write(_id: string, _service: string, _characteristic: string, bytes: number[]) {
      phone.written.push(bytes.length)
      // Rejects with a string and not with an Error, and only for pieces under 100 bytes, so full
      // pieces pass.
      if (bytes.length < 100) return Promise.reject('Error writing status=133')
    },
    scan: async () => {},
    onStopScan: phone.listen('bleScanned'),
    onDisconnectPeripheral: phone.listen('bleGone'),
    onDidUpdateState: phone.listen('bleState'),
  },
}))

beforeEach(() => {
  Object.assign(phone, {version: 35, isOn: true})
  // Empties the lists in place. The mocks hold on to these very arrays, so new ones would go
  // unnoticed.
  for (const list of [phone.refused, phone.asked, phone.written]) list.length = 0
})

const nearby = ['SCAN', 'CONNECT']
const location = ['LOCATION', '搜索蓝牙需要定位']

// The versions lie on both sides of the change: 31 and 35 ask for the two Bluetooth rights, 30 and
// 26 for the location.
test.each([
  ['Android 12 asks for Bluetooth alone', 31, nearby, '', undefined],
  ['a refusal there', 35, nearby, 'CONNECT', '请打开蓝牙权限'],
  ['Android 11 asks for the location', 30, location, '', undefined],
  ['a refusal there', 26, location, 'LOCATION', '当前定位功能被关闭，无法发现蓝牙设备'],
  ['a location service that is off', 30, location, 'SERVICE', '为确保蓝牙能搜到打印机,请先打开定位服务后重试'],
])('%s (%i)', async (_what, version, question, refused, message) => {
  Object.assign(phone, {version})
  phone.refused.push(refused)
  testHost({spp})
  const transport = new SppCommunicateSvc()
  await transport.start()
  const search = transport.startScan()
  if (message) await expect(search).rejects.toThrow(message)
  else await search
  // The same question may be asked more than once, so repetitions are folded. As strings the lists
  // compare by content.
  expect([...new Set(phone.asked.map(String))]).toEqual([String(question)])
  expect([...transport.devices.keys()]).toEqual(message ? [] : ['A'])
})

test('Bluetooth that stays off is told as such, over both ways', async () => {
  phone.isOn = false
  testHost({spp})
  const transport = new SppCommunicateSvc()
  await expect(transport.startScan()).rejects.toThrow('蓝牙没有打开，无法搜索到蓝牙设备')
  await expect(ble.scan(5)).rejects.toThrow('请检查蓝牙是否已经打开')
})

test('a lost classic connection is told once, whoever notices it first, and ends what was being written', async () => {
  const lost = vi.fn()
  const heard = vi.fn()
  spp.onDeviceDisconnected(lost)
  spp.onDataReceived(heard)
  // Three ways to learn of the loss: the library's general event, the event for this one device,
  // and the app's own disconnection.
  for (const sign of [
    () => phone.listeners.gone?.({device: {address: 'A'}}),
    () => phone.listeners['DEVICE_DISCONNECTED@A']?.({}),
    () => void spp.disconnectFromDevice('A'),
  ]) {
    lost.mockClear()
    await spp.connectToDevice('A')
    phone.listeners.data?.({data: 'AA==\n'})
    // Another device going away must leave the printer connected.
    phone.listeners.gone?.({device: {address: 'headphones'}})
    expect(await spp.isDeviceConnected('A')).toBe(true)
    // The expectation is attached before the sign is given, so the rejection finds a handler. The
    // fake write never ends by itself; only the loss can end it.
    const written = expect(spp.write('A', 'AA==')).rejects.toThrow('数据传输失败')
    sign()
    await written
    // A second notice of the same loss, which must not be passed on again.
    phone.listeners.gone?.({device: {address: 'A'}})
    expect(await spp.isDeviceConnected('A')).toBe(false)
    expect(lost).toHaveBeenCalledTimes(1)
  }
  // The line break that the library leaves at the end of the data is gone.
  expect(heard).toHaveBeenCalledWith('A', 'AA==')
})

test('a search over Bluetooth LE lasts until the phone says that it is over', async () => {
  const end = vi.fn()
  const search = ble.scan(5).then(end)
  // The listener is registered only after some asynchronous steps, and an event sent earlier would
  // be lost.
  await vi.waitFor(() => expect(phone.listeners.bleScanned).toBeDefined())
  // The fake's scan call has no duration of its own, so only the event may end the search.
  expect(end).not.toHaveBeenCalled()
  phone.listeners.bleScanned?.({status: 10})
  await search
  expect(phone.listeners.bleScanned).toBeUndefined()
})

test('Bluetooth LE writes what fits into a request and stops at the first that is refused', async () => {
  await ble.start()
  await ble.connect('A')
  // The advertising above has two more bytes in front; they must be gone here, so that both
  // platforms give the same data.
  const manufacturerData = toBase64(Uint8Array.of(13, 0, 1, 2, 3, 4, 5, 6))
  expect(await ble.getConnectedPeripherals()).toEqual([{id: 'A', name: 'JV98-1', manufacturerData}])
  await ble.write('A', 's', 'c', new Uint8Array(200))
  // 200 bytes make two full pieces of 100.
  expect(phone.written).toEqual([100, 100])
  await expect(ble.write('A', 's', 'c', new Uint8Array(50))).rejects.toThrow('status=133')
  phone.listeners.bleGone?.({peripheral: 'A'})
  expect(await ble.isPeripheralConnected('A')).toBe(false)
  await ble.connect('A')
  // No event names the printer this time; Bluetooth going off must be enough to count it as
  // disconnected.
  phone.listeners.bleState?.({state: 'off'})
  expect(await ble.isPeripheralConnected('A')).toBe(false)
})
