/*
 * Runs the Bluetooth LE wrapper as an iPhone would, over a fake of react-native-ble-manager. The
 * tests steer the fake through the shared phone object: it holds the states that the library
 * reports, the size of each write, and the refusal that a write meets. That state is not reset
 * between tests, so a refusal set at the end of the last one would stay for a test added after it.
 */
import {expect, test, vi} from 'vitest'
import {ble} from '@/platform/bluetooth/phone/ble'

/** An iPhone, whose library tells things in its own way. */
const phone = vi.hoisted(() => ({states: ['on'], written: [] as number[], refusal: undefined as unknown}))

// Points both imports at their iOS variants explicitly, because the test runner does not choose
// files by platform.
vi.mock('@/platform/bluetooth/phone/permission', () => import('@/platform/bluetooth/phone/permission.ios'))
vi.mock('@/platform/bluetooth/phone/air', () => import('@/platform/bluetooth/phone/air.ios'))
vi.mock('react-native-ble-manager', () => {
  const peripheral = {id: 'A', name: 'JV98-1', advertising: {manufacturerRawData: {bytes: [13, 0, 1, 2, 3, 4, 5, 6]}}}
  const hear = () => ({remove() {}})
  return {
    BleState: {Unknown: 'unknown', Resetting: 'resetting', Unauthorized: 'unauthorized', On: 'on', Off: 'off'},
    default: {
      start: async () => {},
      // Hands out the states one by one and then repeats the last, so 'unknown' is followed by the
      // real answer when the state is asked for or awaited again.
      checkState: async () => (phone.states.length > 1 ? phone.states.shift() : phone.states[0]),
      scan: async () => {},
      connect: async () => {},
      getMaximumWriteValueLengthForWithoutResponse: async () => 182,
      getConnectedPeripherals: async () => [peripheral],
      async write(_id: string, _service: string, _characteristic: string, bytes: number[]) {
        phone.written.push(bytes.length)
        if (phone.refusal) return Promise.reject(phone.refusal)
      },
      onDisconnectPeripheral: hear,
      onDidUpdateState: hear,
      onStopScan(heard: () => void) {
        // Ends the search right after somebody listens, so a scan that waits for this event can
        // finish.
        queueMicrotask(heard)
        return {remove() {}}
      },
    },
  }
})

test.each([
  [['unknown', 'unauthorized'], '请打开蓝牙权限'],
  [['unknown', 'off'], '请检查蓝牙是否已经打开'],
  [['unknown', 'on'], undefined],
])('the user is asked before a search: %j', async (states, message) => {
  phone.states = [...states]
  if (message) await expect(ble.scan(5)).rejects.toThrow(message)
  else await ble.scan(5)
})

test('a printer gets pieces that the phone can send, and a refusal is told in words', async () => {
  await ble.start()
  await ble.connect('A')
  expect(await ble.getConnectedPeripherals()).toEqual([{id: 'A', name: 'JV98-1', manufacturerData: 'DQABAgMEBQY='}])
  await ble.write('A', 's', 'c', new Uint8Array(400))
  // 400 bytes at no more than 182 a piece: 182 + 182 + 36.
  expect(phone.written).toEqual([182, 182, 36])
  // The library rejects with a plain object, and its message has to reach the caller.
  phone.refusal = {code: 14, domain: 'CBATTErrorDomain', message: 'Unlikely error.'}
  await expect(ble.write('A', 's', 'c', new Uint8Array(400))).rejects.toThrow('Unlikely error.')
  // One more than the three before: the first piece was refused and the rest were not sent.
  expect(phone.written.length).toBe(4)
})
