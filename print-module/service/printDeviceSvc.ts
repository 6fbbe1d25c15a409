import {recordIn} from '../engine/json'
import {scenes} from './types'

/** How a printer is reached. */
export const connectKinds = {'1': '蓝牙直连', '2': '打印程序', '3': '云打印', '4': '蓝牙程序'} as const
export type ConnectKind = keyof typeof connectKinds

/** A printer as a host keeps it. */
export type HostPrinter = {
  id: number
  connectTypeId: number
  printerTypeId?: number
  /** Copies of a bill, and of one that is held. */
  printCount?: number
  pendPrintCount?: number
  /** A cloud printer's number, or a Bluetooth printer's name. */
  code?: string
  scene?: number
  printerInfo?: {name?: string}
  /** JSON text. */
  params?: string
}

/** The same as lists and forms show it. */
export type DeviceInfo = {
  id?: string
  connectTypeId: ConnectKind
  printerTypeId?: number
  printnum?: string
  tempPrintnum?: string
  code?: string
  scene: string
  printerInfo?: {name?: string}
  ipaddr?: string
  port?: string
  pauseTime?: string
  rem?: string
  address?: string
  clientId?: string
  printConfig?: string
  rfid?: number
  rfidTpl?: string
  /** The print template that was chosen for it. */
  templateid?: unknown
  /** It is to be deleted. */
  flag?: -1
  /** A host opens the dialog that adds a printer by these, along the lower edge or in the middle. */
  addShow?: boolean
  isFull?: boolean
}

const textOf = (value: unknown) => (value === undefined || value === null ? undefined : String(value))

export function deviceInfoOf(printer: HostPrinter): DeviceInfo {
  const {serverIp, serverPort, pauseTime, rem, address, proxyId, printConfig} = recordIn(printer.params)
  return {
    id: String(printer.id),
    connectTypeId: String(printer.connectTypeId) as ConnectKind,
    printerTypeId: printer.printerTypeId,
    printnum: textOf(printer.printCount),
    tempPrintnum: textOf(printer.pendPrintCount),
    code: printer.code,
    scene: textOf(printer.scene) ?? '1',
    printerInfo: printer.printerInfo,
    ...(serverIp && {ipaddr: serverIp}),
    ...(serverPort && {port: String(serverPort)}),
    pauseTime,
    rem,
    address,
    clientId: proxyId,
    printConfig,
  }
}

type Flag = '0' | '1'

/** What a host does for the screens of this package. */
export type DeviceHost = {
  getDevices: () => Promise<HostPrinter[]> | HostPrinter[]
  /** Saves a printer, or deletes one with the flag -1. */
  addDevice: (device: DeviceInfo) => unknown
  /** Whether bills are printed as soon as they are made. */
  getAutoPrintFlag: () => Promise<Flag> | Flag
  setAutoPrintFlag: (flag: Flag) => unknown
  reloadPrinter: () => unknown
  /** "1" offers the kinds 打印程序 and 蓝牙程序. */
  getEnableBTServer: () => Promise<Flag> | Flag
  getEnablePrintApp: () => Promise<Flag> | Flag
  getSupportScene: () => Promise<number[]> | number[]
}

let host: Partial<DeviceHost> = {}

async function ask<Name extends keyof DeviceHost>(
  name: Name,
  ...values: Parameters<DeviceHost[Name]>
): Promise<Awaited<ReturnType<DeviceHost[Name]>>> {
  const answer = host[name] as ((...values: Parameters<DeviceHost[Name]>) => ReturnType<DeviceHost[Name]>) | undefined
  if (!answer) throw new Error(`The host has no ${name}`)
  return (await answer(...values)) as Awaited<ReturnType<DeviceHost[Name]>>
}

export const PrintDeviceSvc = {
  setConfig(given: Partial<DeviceHost>) {
    host = {...host, ...given}
  },
  getDeviceInfo: async () => host.getDevices?.(),
  addDevice: (device: DeviceInfo) => ask('addDevice', device),
  getAutoPrintFlag: () => ask('getAutoPrintFlag'),
  setAutoPrintFlag: (flag: Flag) => ask('setAutoPrintFlag', flag),
  reloadPrinter: () => ask('reloadPrinter'),
  getEnableBTServer: () => ask('getEnableBTServer'),
  getEnablePrintApp: () => ask('getEnablePrintApp'),
  getSupportScene: async () => (await host.getSupportScene?.()) ?? [],
  getAllScenes: () => scenes,
}
