import {UserApi} from '@/core/api'
import {UserStore} from '@/core/session/userStore'
import {singletonStore} from '@/core/store'

export enum printConnectType {
  /** A printer paired with this phone. */
  printConnectTypeBluetooth = 1,
  /** The PC print program, which the server reaches by itself. */
  printConnectTypeCloud = 4,
}

/** What a configuration prints. Rows carry it as text. */
export enum PrintSceneType {
  PrintSceneTypeNormal = '0',
  PrintSceneTypeBill = '1',
  PrintSceneTypeBarCode = '2',
  PrintSceneTypeExpress = '3',
}

/** What belongs to one kind of configuration only. */
type PrinterParams = {
  /** PC print program: the same as `code`. */
  proxyId?: string
  /** Bluetooth: the printer's own name. */
  name?: string
  mac?: string
  printerMac?: string
}

/** How one user prints, as the server keeps it. */
export type PrinterConfig = {
  /** Absent until the server has saved it. */
  id?: number
  /** The user's id: a configuration belongs to the user, not to the phone. */
  clientDeviceNo?: string | number
  printChannelId?: number
  /** The printer's model; Bluetooth only. */
  printerTypeId?: number
  /** One of `PrintSceneType`. */
  scene?: string
  connectTypeId?: printConnectType
  /** The number by which the server finds the PC print program. */
  code?: string
  /** JSON text as it comes from the server. */
  params?: string | PrinterParams
  /** 1 valid, -1 deleted. */
  flag?: number
}

/** What screens offer and print with. */
export type PrinterConfigItem = {id: string; name: string; connectTypeId?: printConnectType}

export function printerParams({params}: PrinterConfig): PrinterParams {
  return (typeof params === 'string' ? JSON.parse(params || '{}') : params) ?? {}
}

export const nameOf = (config: PrinterConfig) =>
  config.connectTypeId === printConnectType.printConnectTypeCloud
    ? 'PC打印程序'
    : printerParams(config).name || '蓝牙直连'

/** The print configurations of the signed-in user. */
@singletonStore
export class PrintStore {
  /** In the server's order. No value, rather than an empty list, when there is none: print actions ask for that. */
  printerConfigs?: PrinterConfig[]

  constructor(
    private userApi: UserApi,
    private userStore: UserStore,
  ) {}

  async fetchPrinterConfigs() {
    const {data} = await this.userApi.printConfigList({
      clientDeviceNo: this.userStore.user.userId,
      flag: 1,
    })
    const rows = data?.rows ?? []
    this.setPrinterConfigs(rows.length ? rows : undefined)
    return this.printerConfigs
  }

  private setPrinterConfigs(configs?: PrinterConfig[]) {
    this.printerConfigs = configs
  }

  get allConfigs(): PrinterConfigItem[] | undefined {
    return this.printerConfigs?.map(config => ({
      id: String(config.id),
      name: nameOf(config),
      connectTypeId: config.connectTypeId,
    }))
  }

  /** Through which the server prints bills. */
  get PCConfig(): PrinterConfigItem | undefined {
    return this.allConfigs?.find(({connectTypeId}) => connectTypeId === printConnectType.printConnectTypeCloud)
  }
}
