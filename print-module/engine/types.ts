import type {DeviceType} from './models'

export enum BTType {
  BLE = 'ble',
  SPP = 'spp',
}

/** What a connection event of the telemetry tells. */
export enum ConnectState {
  disConnect = 0,
  connect = 1,
  timeout = 99,
}

export enum TaskState {
  add = 'add',
  success = 'success',
  fail = 'fail',
  printing = 'printing',
}

/** What the content of a print task is. */
export enum TcpContentType {
  /** A bill document: its rows hold printer commands. */
  bill = 'bill',
  /** Printer commands as text. */
  barcode = 'barcode',
  /** A small XML document whose first `data` element holds printer commands as text. */
  vktBarcode = 'vktBarcode',
  /** Printer commands as bytes. */
  base64Cmd = 'base64Cmd',
}

/** Events for the whole app, raised by the transports. */
export enum BluetoothManagerEventType {
  BluetoothManagerDidUpdateState = 'BluetoothManagerDidUpdateState',
  BluetoothManagerDisconnectedPeripheral = 'BluetoothManagerDisconnectedPeripheral',
}

export enum MqttDeviceEventEmitterType {
  /** The set of connected Bluetooth LE printers may have changed. */
  MqttUpdateIpAddr = 'MqttUpdateIpAddr',
}

/** The host that the engine prints for. */
export type ProductInfo = {
  /** Absent: chosen by platform. */
  btType?: BTType
  product?: string
  productVersion?: string
  /** The host's number of this phone. */
  deviceNo?: string
  /** The full address that takes reprint requests. */
  printUrl?: string
  sessionId?: string
  /** The host's customer code. */
  sn?: string
  /** The account of the store's review. */
  isReviewer?: boolean
}

/** A printer as the transports report it: the platform's record with what the engine adds. */
export type PrinterDevice = {
  /** The Bluetooth address on classic Bluetooth, the central's own id on Bluetooth LE. */
  id: string
  name?: string
  address?: string
  /** Base64; Bluetooth LE only. */
  manufacturerData?: string
  /** Bluetooth LE only, once connected. */
  mac?: string
}

export type PrinterTypeId = (typeof DeviceType)[keyof typeof DeviceType] | number | string

export type PrintTask = {
  taskId?: string
  sceneId?: string | number
  contentType: TcpContentType
  printerType?: PrinterTypeId
  content: string
  deviceId: string
  /** The print job's number, shared with the server. */
  globalId?: string
  /** false: the server is not asked to print it elsewhere after a failure. */
  reTry?: boolean
  /** Absent only for a task that was put back. */
  state?: TaskState
  stateMsg?: string
  /** Told how many of its labels the printer has taken. It may not have printed them yet. */
  onTaken?: (count: number) => void
}

/** Told of every change of a task. */
export type PrintCallBack = {refreshPrintTask?: (task: PrintTask) => void}
