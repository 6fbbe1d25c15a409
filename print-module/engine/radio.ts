import type {PrinterDevice} from './types'

type Stop = () => void

/** A phone's classic Bluetooth, as serial lines to paired devices. */
export type SppClient = {
  isBluetoothAvailable: () => Promise<boolean>
  isBluetoothEnabled: () => Promise<boolean>
  /** Asks the user to switch Bluetooth on. */
  requestBluetoothEnabled: () => Promise<boolean>
  /** Asks the user, where the phone wants that before a search. */
  requestScanPermission: (dialog: Record<string, string>) => Promise<boolean>
  getBondedDevices: () => Promise<PrinterDevice[]>
  /** Answers whether it is paired now. */
  pairDevice: (id: string) => Promise<boolean>
  connectToDevice: (id: string) => Promise<PrinterDevice>
  isDeviceConnected: (id: string) => Promise<boolean>
  /** Base64. Resolves when the phone has handed over the bytes. */
  write: (id: string, data: string) => Promise<void>
  disconnectFromDevice: (id: string) => Promise<boolean>
  /** Resolves when the search has ended. Rejects with a `code`. */
  startDiscovery: () => Promise<void>
  cancelDiscovery: () => Promise<void>
  onStateChanged: (heard: (isOn: boolean) => void) => Stop
  onDeviceDiscovered: (heard: (device: PrinterDevice) => void) => Stop
  onDeviceDisconnected: (heard: (device: PrinterDevice) => void) => Stop
  /** What a printer sends back, as base64. */
  onDataReceived: (heard: (id: string, data: string) => void) => Stop
}

export type Characteristic = {service: string; characteristic: string; properties: string[]}

/** A phone's Bluetooth LE. */
export type BleCentral = {
  start: () => Promise<void>
  /** Seconds. Each device is reported once. Resolves when the search is over. */
  scan: (seconds: number) => Promise<void>
  stopScan: () => Promise<void>
  isPeripheralConnected: (id: string) => Promise<boolean>
  connect: (id: string) => Promise<void>
  disconnect: (id: string) => Promise<void>
  getConnectedPeripherals: () => Promise<PrinterDevice[]>
  retrieveServices: (id: string) => Promise<Characteristic[]>
  startNotification: (id: string, service: string, characteristic: string) => Promise<void>
  /** With response, in one request unless the phone can't make one that long. Rejects at the first that is refused. */
  write: (id: string, service: string, characteristic: string, bytes: Uint8Array) => Promise<void>
  onStateChanged: (heard: (state: string) => void) => Stop
  onDiscovered: (heard: (device: PrinterDevice) => void) => Stop
  onDisconnected: (heard: (id: string) => void) => Stop
  onValueChanged: (heard: (id: string, bytes: Uint8Array) => void) => Stop
}
