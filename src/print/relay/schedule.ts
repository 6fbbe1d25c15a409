import {request} from '@/core/request/client'
import {type NetworkState, networkState} from '@/platform/network'
import {MqttLogUtl} from './log'

/** Who takes part: one phone with its user. */
export type RelayProduct = {
  product: string
  productVersion: string
  /** The user's mobile number. */
  deviceNo?: string
  sn?: string
  productCode: string
  printUrl: string
  sessionId?: string
}

/** Where the broker is, and how this phone signs in there. */
export type ConnectInfo = {clientId: string; userName: string; password: string; server: string}

/** What the relay asks of the app's server. */
export class Schedule {
  /** By which the server knows this phone, or this one of a browser's windows. */
  private userName?: string
  /** The server's clock beside the phone's own, which may be wrong. */
  private times = {server: 0, client: 0}

  constructor(readonly product: RelayProduct) {}

  private ask(name: string, jsonParam: object, timeout?: number) {
    const {printUrl, sessionId} = this.product
    const urlParams = {apiKey: `qz-print-schedule-${name}`, sessionId}
    return request.postFullUrl(printUrl, {urlParams, jsonParam, sessionId}, {timeout})
  }
  private get phone() {
    const {deviceNo: clientDeviceNo, product, productVersion, sn, productCode} = this.product
    return {clientDeviceNo, product, productVersion, sn, productCode}
  }

  async connect(): Promise<{connectInfo: ConnectInfo; loopSeconds?: number}> {
    const {data} = await this.ask('connect', this.phone)
    this.userName = data.connectInfo.userName
    return data
  }

  async pairClock() {
    const begun = Date.now()
    const {data} = await this.ask('servertime', this.phone)
    const client = Date.now()
    this.times = {server: data.timestamp + (client - begun) / 2, client}
    MqttLogUtl.i(`mqtt 开始时间 startServerTime ${this.times.server} startClientTime ${client}`)
  }
  get startServerTime() {
    return this.times.server
  }
  get serverTime() {
    return this.times.server + Date.now() - this.times.client
  }

  /** Which printers this phone holds, and where others find it. Answers that: a browser has it from the server. */
  async update(bluetoothInfo: object[], serverPort: number, last?: string): Promise<string | undefined> {
    const {sessionId: _, ...product} = this.product
    const {address, ...network} = await networkState().catch((error): NetworkState => {
      MqttLogUtl.i(`添加定位、wifi参数失败 ${error}`)
      return {}
    })
    const fields = {
      ...product,
      ...this.phone,
      userName: this.userName,
      clientVersion: product.productVersion,
      serverIp: address ?? last,
      serverPort,
      bluetoothInfo,
      ...network,
    }
    const {data} = await this.ask('update', fields, 3000)
    return address ?? data?.serverIp ?? last
  }
}
