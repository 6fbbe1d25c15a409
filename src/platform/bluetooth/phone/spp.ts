import {Constants} from 'print-module/engine/constants'
import type {SppClient} from 'print-module/engine/radio'
import type {PrinterDevice} from 'print-module/engine/types'
import {DeviceEventEmitter} from 'react-native'
import Bluetooth from 'react-native-bluetooth-classic'
import {signal} from '../signal'
import {needBluetooth, needPermission, requestScanPermission} from './permission'

/** Hands received bytes over as base64; the library would take them for lines of text. */
const options = {connectionType: 'binary'} as object

const searchMilliseconds = 15_000
const pairMilliseconds = 60_000

type Native = {address: string; name: string}
const deviceOf = ({address, name}: Native): PrinterDevice => ({id: address, name, address})

const dropped = signal<[PrinterDevice]>()
const received = signal<[id: string, data: string]>()

/** What to end with each connection. */
const connections = new Map<string, {device: PrinterDevice; listening: {remove: () => void}[]}>()

/** The library tells of a lost connection once, twice or never: this is told once. */
function close(id: string) {
  const connection = connections.get(id)
  connections.delete(id)
  for (const listener of connection?.listening ?? []) listener.remove()
  if (connection) dropped.tell(connection.device)
}

/** The library may never tell what became of a write to a printer that is gone. */
async function unlessLost<T>(id: string, work: Promise<T>) {
  let stop = () => {}
  const loss = new Promise<never>((_, reject) => {
    stop = dropped.on(device => device.id === id && reject(new Error('connection lost')))
  })
  return Promise.race([work, loss]).finally(stop)
}

/** The library never ends what was going on when the app left the screen. */
async function endWithin(milliseconds: number, work: Promise<unknown>) {
  let timer: ReturnType<typeof setTimeout> | undefined
  const late = new Promise(resolve => {
    timer = setTimeout(resolve, milliseconds)
  })
  await Promise.race([work, late]).finally(() => clearTimeout(timer))
}

const bonded = async () => (await Bluetooth.getBondedDevices()).map(deviceOf)
const isBonded = async (id: string) => (await bonded()).some(device => device.id === id)

/** The library answers only the last of several questions. */
let asked: Promise<boolean> | undefined

/** Searching takes the radio's whole time, so that a connection often fails. */
const stopSearch = () => Bluetooth.cancelDiscovery().catch(() => {})

/** A phone's classic Bluetooth. */
export const spp: SppClient = {
  isBluetoothAvailable: () => Bluetooth.isBluetoothAvailable(),
  isBluetoothEnabled: () => Bluetooth.isBluetoothEnabled(),
  async requestBluetoothEnabled() {
    await needPermission()
    asked ??= Bluetooth.requestBluetoothEnabled()
      .catch(() => false) // a refusal
      .finally(() => {
        asked = undefined
      })
    return asked
  },
  requestScanPermission: dialog => requestScanPermission(dialog as Parameters<typeof requestScanPermission>[0]),

  async getBondedDevices() {
    await needBluetooth()
    return bonded()
  },
  async pairDevice(id) {
    await needBluetooth()
    if (await isBonded(id)) return true
    await stopSearch()
    await endWithin(pairMilliseconds, Bluetooth.pairDevice(id))
    return isBonded(id)
  },

  async connectToDevice(id) {
    const open = connections.get(id)
    if (open) return open.device
    await needBluetooth()
    await stopSearch()
    const line = await Bluetooth.connectToDevice(id, options).catch(cause => {
      throw new Error(Constants.DEVICE_CONN_FAIL_TITLE, {cause})
    })
    const device = deviceOf(line)
    connections.set(id, {
      device,
      listening: [
        // Unread bytes would fill the library's buffer and break the connection.
        line.onDataReceived(({data}) => received.tell(id, data.replace(/\s/g, ''))),
        Bluetooth.onDeviceDisconnected(event => event.device.address === id && close(id)),
        DeviceEventEmitter.addListener(`DEVICE_DISCONNECTED@${id}`, () => close(id)),
      ],
    })
    return device
  },
  isDeviceConnected: async id => connections.has(id),
  async write(id, data) {
    await unlessLost(id, Bluetooth.writeToDevice(id, data, 'base64')).catch(cause => {
      throw new Error('数据传输失败', {cause})
    })
  },
  async disconnectFromDevice(id) {
    close(id) // at once: the library doesn't answer while a write is stuck
    await Bluetooth.disconnectFromDevice(id).catch(() => {}) // it was gone
    return true
  },

  async startDiscovery() {
    await needBluetooth()
    await endWithin(searchMilliseconds, Bluetooth.startDiscovery())
  },
  async cancelDiscovery() {
    await stopSearch()
  },

  onStateChanged(heard) {
    const subscription = Bluetooth.onStateChanged(({enabled}) => heard(enabled))
    return () => subscription.remove()
  },
  onDeviceDiscovered(heard) {
    const subscription = Bluetooth.onDeviceDiscovered(({device}) => heard(deviceOf(device)))
    return () => subscription.remove()
  },
  onDeviceDisconnected: dropped.on,
  onDataReceived: received.on,
}
