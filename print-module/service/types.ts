import {BTType as EngineBTType, type PrinterDevice, type ProductInfo} from '../engine/types'
import type {BTType} from '../template-engine/types'

/** What a phone prints: each kind may go to a printer of its own. */
export const scenes = [
  {type: '1', name: '小票'},
  {type: '2', name: '条码'},
  {type: '3', name: '快递'},
  {type: '4', name: '箱贴'},
] as const

export type PrinterTypeInfo = {
  id: number
  name: string
  /** The Bluetooth name of the printer that is matched. */
  printername?: string
  active?: boolean
}

/** How a user prints, as the host's server keeps it. */
export type PrintConfigRow = {
  id?: number
  connectTypeId?: number
  scene?: string | number
  printerTypeId?: number
  params?: any
}

/** The host, its user and its server. */
export type HostProduct = {
  /** Two hosts see to the end of a print in ways of their own: deskMateAndroid and tabhfn. */
  appName?: string
  deviceType?: string
  product?: string
  productVersion?: string
  systemVersion?: string
  /** The user's mobile number. */
  deviceno?: string
  /** Takes requests, those to print elsewhere too. Servers read it by either name. */
  url?: string
  printUrl?: string
  sessionid?: string
  sn?: string
  /** The account with which app stores try the app. */
  isReviewer?: boolean
  epid?: string
  shop?: string
  opid?: string
}

export type FirmwareAnswer = {upgradeFlag?: number; upgradeUrl?: string; name?: string}

type Answering<T> = () => Promise<T> | T

/** What the host gives to the print service. */
export type PrintSvcConfig = {
  applicationName: string
  applicationCode?: string
  isProduct: boolean
  /** Each scene has a printer of its own. */
  needScene: boolean
  /** The host's own task list is told of each task. */
  needQueue: boolean
  /** Whether a test page can be sent to a print program in the local network. */
  localPrintTest: boolean
  /** Hosts of older packages say these too. Nothing depends on them. */
  needDebugLog?: boolean
  logoType?: number
  useOneConnect?: boolean
  productInfo: HostProduct
  /** A tag of the reports. */
  cluster?: string
  logHandle?: (text: string) => void
  getProductInfo?: Answering<HostProduct>
  getPrinterTypes?: Answering<PrinterTypeInfo[]>
  matchedBleDevice?: (typeId?: number) => void
  /** The addresses of the printers that the account has bought. */
  getmySelfBleMacs?: Answering<string[] | undefined>
  checkFirmwareUpgrade?: (mac: string, typeId: number) => Promise<FirmwareAnswer>
  disConnectNotiy?: (arg?: unknown) => unknown
  savePrinterMac?: (request: {jsonParam: PrintConfigRow}) => unknown
  loadPrinterList?: Answering<PrintConfigRow[]>
  loadPrinterTemplate?: (arg: unknown) => Promise<{name?: string} | undefined>
  onPrinterTest?: (arg: unknown) => unknown
  imageLoadFailHandle?: (arg: unknown) => unknown
  /** Reports an error to whoever looks after the host. */
  sentryHandle?: (error: unknown, errorType?: unknown, errorCode?: unknown) => void
  /** Told that the printer has stopped before the end. */
  printStateHandle?: (message: string) => void
  networkCommonParams?: Answering<Record<string, string | undefined>>
}

export type PrintOptions = {
  sceneId?: string
  /** The server's number of each document, joined by commas. */
  globalIds?: string
  /** The address or the name of the printer that the server has named. */
  macAddress?: string
  /** false: nobody else is asked to print it after a failure. */
  retry?: boolean
  /** Told how many labels of it the printer has taken. */
  onTaken?: (count: number) => void
}

export type PrintResult = {code: number; message: string}
export type PrintCallBack = (result: PrintResult | Error) => void

/** Codes: -1 no printer is set up, 101 and 102 Bluetooth is off, 999 the printer failed. */
export class PrintError extends Error {
  constructor(
    message: string,
    public code?: number,
    options?: ErrorOptions,
  ) {
    super(message, options)
  }
}

export const NO_PRINTER_TYPE_SELECTED = '请选择打印机类型'
export const BLE_DEVICE_NOT_CONNECTED = '请连接打印机'

export enum BleConnectState {
  NORMAL = 'nomal',
  CONNECTED = 'connected',
}

export enum SectionShowType {
  ConnectModel = 'ConnectModel',
  PrinterType = 'PrinterType',
  PrinterSearchResult = 'PrinterSearchResult',
  PrinterPair = 'PrinterPair',
  PrinterSearchMine = 'PrinterSearchMine',
}

export type FoundPrinter = PrinterDevice & {active?: boolean; isMine?: boolean}

type Titled = {title: string; state?: BleConnectState}

/** A part of the list of printers. */
export type DeviceSection = Titled &
  (
    | {type: SectionShowType.ConnectModel; data: {name: string}[]}
    | {type: SectionShowType.PrinterType; data: Partial<PrinterTypeInfo>[]}
    | {
        type: SectionShowType.PrinterPair | SectionShowType.PrinterSearchMine | SectionShowType.PrinterSearchResult
        data: FoundPrinter[]
      }
  )

/** The host as the engine knows it. */
export const engineProduct = (host: HostProduct, btType: BTType): ProductInfo => ({
  btType: EngineBTType[btType],
  product: host.appName ?? host.product,
  productVersion: host.productVersion,
  deviceNo: host.deviceno,
  printUrl: host.url,
  sessionId: host.sessionid,
  sn: host.sn,
  isReviewer: host.isReviewer,
})
