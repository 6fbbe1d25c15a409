import type {ProgressBus} from '../engine/firmware'
import {printHost} from '../engine/host'
import {logJson} from '../engine/json'
import {releaseDelayOf, TemplateDeviceType} from '../engine/models'
import {report} from '../engine/telemetry'
import {getNowFormatDate, sleep} from '../engine/util'
import {type ConnectKind, connectKinds} from './printDeviceSvc'
import {PrintScenes} from './printScenes'
import {type FirmwareAnswer, PrintError, scenes} from './types'

type DisconnectDelayRow = {printerType: number; disconnectDelayIos: number; disconnectDelayAndroid: number}
type Fields = Record<string, unknown>

/** Before what became of a job is told once more. */
const pauses = [2000, 10_000, 30_000]

const apiFailed = -999
const outcomes: Record<number, string> = {
  [-1]: 'setting-error',
  999: 'connect-error',
  101: 'ble-off',
  102: 'ble-off',
  [apiFailed]: 'api-error',
}

const {SPRT_L53I, SPRT_TL54, SPRT_TL54_80, SPRT_TL_36, SPRT_TL58, JV_98, JV_Z4} = TemplateDeviceType

/** Printers that others can take over at once. */
const immediate: number[] = [SPRT_L53I, SPRT_TL54, SPRT_TL54_80, SPRT_TL_36, JV_98]

const usesOf: Record<number, string[]> = {
  [SPRT_L53I]: ['1'],
  [SPRT_TL_36]: ['1', '2'],
  [SPRT_TL58]: ['1', '2'],
  [JV_Z4]: ['1', '2'],
  [JV_98]: ['1', '2', '4'],
}

/** When a printer is let go, its firmware, and what the makers and the server are told of prints. */
export abstract class PrintReports extends PrintScenes {
  disConnectDelayConfig: DisconnectDelayRow[] = []
  /** Takes back that the printer is let go. */
  protected stopTimmer?: () => void

  abstract getDeviceMacWithDeviceId(id?: string): Promise<string>

  async checkFirmwareUpgrade(): Promise<FirmwareAnswer> {
    const {currMatchBleDeviceID: id, currDefaultPrinterType: type, config} = this
    if (!id || !type?.id || !config.checkFirmwareUpgrade) return {upgradeFlag: 0}
    const answer = await config.checkFirmwareUpgrade(await this.getDeviceMacWithDeviceId(id), type.id)
    this.logHandle(`固件升级${logJson(answer)}`)
    return answer
  }
  /** The engine asks the server anew for name and address: what it writes must be for this printer. */
  async upgradeFirmware(_name: string | undefined, _fileUrl: string | undefined, eventBus: ProgressBus) {
    const {currMatchBleDeviceID: id = '', currDefaultPrinterType: type} = this
    try {
      await this.tamroPrintSvc.upgradeFirmware({id, type: type?.id, eventBus})
    } finally {
      void this.backgroundDisConnect()
    }
  }

  private serverAddress(path: string) {
    return `${printHost().settings.firmwareServerUrl.replace(/\/$/, '')}/${path}/api.do`
  }

  async getDisConnectConfig(params: Fields = {}): Promise<DisconnectDelayRow[]> {
    try {
      const request = {apiKey: 'qz-printV2-config-printerTypeConfigs', ...params}
      const rows = (await printHost().post(this.serverAddress('print'), request)).data?.rows
      return Array.isArray(rows) ? rows : []
    } catch {
      return [] // the phone's own delays hold
    }
  }
  async setDisConnectConfig() {
    this.disConnectDelayConfig = await this.getDisConnectConfig()
  }
  handleAppStateChange(state: string) {
    if (state === 'active') void this.setDisConnectConfig()
  }

  /** Lets all printers go, now or after a moment in which the next print may follow. */
  async backgroundDisConnect() {
    if (!this.disConnectDelayConfig.length) await this.setDisConnectConfig()
    if (!this.bleOne2MoreModel) return
    const {ios, android} = this.releaseDelays()
    this.logHandle(`当前设备：${logJson(this.currDefaultPrinterType)} 延时断开时间 iOS=${ios} android=${android}`)
    const delay = printHost().platform === 'ios' ? ios : android
    this.stopTimmer?.()
    if (delay > 0 && !immediate.includes(this.currDefaultPrinterType?.id ?? 0))
      this.stopTimmer = printHost().after(delay, () => this.disConnectByDevice())
    else this.disConnectByDevice()
  }
  private releaseDelays() {
    const id = this.currDefaultPrinterType?.id ?? 0
    const row = this.disConnectDelayConfig.find(({printerType}) => printerType === id)
    return row ? {ios: row.disconnectDelayIos, android: row.disconnectDelayAndroid} : releaseDelayOf(id)
  }

  /** Who it is. Where it can't say so now, what it has said before holds. */
  protected async askHost() {
    try {
      return (await this.config.getProductInfo?.()) ?? this.config.productInfo
    } catch {
      return this.config.productInfo
    }
  }

  /** Reports change nothing of a print: nobody waits for them, and their failures count for nothing. */
  private async inPassing(tell: () => Promise<unknown> | unknown) {
    try {
      if (!this.config.productInfo.sn) this.config.productInfo = await this.askHost()
      await tell()
    } catch (error) {
      this.logHandle(`上报失败 ${logJson(error)}`)
    }
  }

  /** What happened on the way to a printer: `event` names it. */
  postPrintEvent(fields: Fields & {event: string; tag?: Fields}, failure?: PrintError | Error) {
    const code = failure && 'code' in failure ? Number(failure.code) : undefined
    const {cluster} = this.config
    return this.inPassing(() =>
      report(fields.event, () => ({
        ...fields,
        ...(fields.tag && {tag: {...fields.tag, cluster}}),
        ...this.config.productInfo,
        'connect-type': this.bleOne2MoreModel ? 1 : 0,
        value: 1,
        type: 'md',
        key: failure ? (outcomes[code ?? 0] ?? 'other') : 'success',
        msg: failure?.message ?? 'success',
        datetime: getNowFormatDate(),
        'printer-type': this.currDefaultPrinterType?.id,
        cluster,
      })),
    )
  }

  /** What became of a job: the server learns it too, which may have sent it here for another phone. */
  postBlePrintData(fields: Fields, eventName: 'success' | 'fail' | 'fetch', globalId = '') {
    return this.inPassing(async () => {
      const {productInfo: user, cluster} = this.config
      const {id, name, address = id} = this.currentConnectBle().find(({id}) => id === this.currMatchBleDeviceID) ?? {}
      const printer = {id, name, address, type: this.currDefaultPrinterType?.id}
      const printData = {globalId, ...fields}
      const data = {user, printer, printData}
      report(eventName, () => ({data, value: 1, type: 'md', event: 'ble_print_log', eventName, cluster}))
      const {url} = user
      if (!url || !globalId) return
      // Whoever has sent the job is waiting for it.
      const tell = () => printHost().post(url, {apiKey: 'qz-print-data-report', jsonParam: {eventName, printData}})
      let told: Promise<unknown> = tell()
      for (const pause of pauses) told = told.catch(() => sleep(pause).then(tell))
      await told
    })
  }

  /** A request of the host has failed, so that nothing could be printed. */
  postApiErrorEvent({message}: Error) {
    const failure = new PrintError(message, apiFailed)
    void this.postPrintEvent({event: 'ble-print'}, failure)
    for (const eventName of ['fetch', 'fail'] as const) void this.postBlePrintData({error: logJson(failure)}, eventName)
  }

  postPrintTime(content: string) {
    return this.inPassing(async () => {
      const {robotUrl} = printHost().settings
      if (robotUrl) await printHost().report(robotUrl, {msgtype: 'text', text: {content}})
    })
  }

  postConnectSuccess(fields: Fields = {}) {
    return this.inPassing(async () => {
      const {currDefaultPrinterType: type, currMatchBleDeviceID: device} = this
      const host = await this.askHost()
      await printHost().post(this.serverAddress('clog'), {
        apiKey: 'qz-log-add-bluetooth-printer-conn',
        jsonParam: {
          sn: host.sn,
          epId: host.epid,
          shopId: host.shop,
          jvCode: host.deviceno,
          opId: host.opid,
          productCode: host.product,
          productVersion: host.productVersion,
          systemVersion: host.systemVersion,
          clientTime: getNowFormatDate(),
          printerType: type?.id ?? '',
          connStatus: '1',
          bluetoothMac: await this.getDeviceMacWithDeviceId(device),
          bluetoothName: type?.printername,
          ...fields,
        },
      })
    })
  }

  /** The scenes that a type of printer prints. */
  printUseTypes(typeId = this.currDefaultPrinterType?.id) {
    const uses = usesOf[typeId ?? 0]
    return scenes.filter(({type}) => !uses || uses.includes(type))
  }

  /** What a list calls a printer that has no name of its own. */
  getPrinterRem(kind: ConnectKind, sceneId: string) {
    if (sceneId === '1' && kind !== '1') return connectKinds[kind] ?? connectKinds['3']
    const scene = scenes.find(({type}) => type === sceneId)
    return scene ? `打印${scene.name}` : this.currDefaultPrinterType?.name
  }
}
