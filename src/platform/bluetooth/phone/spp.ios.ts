import {Constants} from 'print-module/engine/constants'
import type {SppClient} from 'print-module/engine/radio'
import {mayUseBluetooth} from './permission'

const no = async () => false
const refuse = () => Promise.reject(new Error(Constants.DEVICE_CONN_FAIL_TITLE))
const silent = () => () => {}

/** An iPhone has classic Bluetooth only for makers that Apple knows: its printers are reached over Bluetooth LE. */
export const spp: SppClient = {
  /** A search locates nobody there. */
  requestScanPermission: mayUseBluetooth,
  isBluetoothAvailable: no,
  isBluetoothEnabled: no,
  requestBluetoothEnabled: no,
  getBondedDevices: async () => [],
  pairDevice: no,
  connectToDevice: refuse,
  isDeviceConnected: no,
  write: refuse,
  disconnectFromDevice: no,
  startDiscovery: refuse,
  cancelDiscovery: async () => {},
  onStateChanged: silent,
  onDeviceDiscovered: silent,
  onDeviceDisconnected: silent,
  onDataReceived: silent,
}
