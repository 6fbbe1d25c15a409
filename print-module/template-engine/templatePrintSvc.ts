/*
 * Gives the app one shared object through which it finds, connects and uses printers. `init` picks
 * the transport and has to run first, since whatever goes through `transport` throws until then.
 * Printer type, logo type and first write time are set on the transport, so they too come after
 * `init`, and another `init` puts a new transport object in its place. Label settings live here
 * instead and outlast that. Printing and upgrading pass the transport on to the services that do
 * the work.
 */
import type {ProgressBus} from '../engine/firmware'
import {printHost} from '../engine/host'
import {logJson} from '../engine/json'
import type {BillOptions} from './bill'
import {LogUtl} from './log'
import {PrintUtilSppSvc} from './printUtilSppSvc'
import type {LabelSettings} from './tag'
import {TemplateBleSvc} from './templateBleSvc'
import type {ScanCallBack, TemplateCommunicateSvc} from './templateCommunicateSvc'
import {TemplateFirmwareUpgradeSvc} from './templateFirmwareUpgradeSvc'
import {TemplateParseSvc} from './templateParseSvc'
import {BTType, type TemplatePrinterType, type Write} from './types'

/**
 * iOS opens classic Bluetooth serial connections only to accessories certified for it, while BLE
 * is open to apps there.
 */
const typeByPlatform = () => (printHost().platform === 'ios' ? BTType.BLE : BTType.SPP)

/** The template engine, for those outside it. */
class TemplatePrint {
  communicateSvc?: TemplateCommunicateSvc
  updateSvc = new TemplateFirmwareUpgradeSvc()
  /** What labels are printed with when a caller says nothing else. */
  setting = new Map<string, unknown>()

  /** How the printers are reached; nothing before `init`. */
  get type() {
    return this.communicateSvc?.type
  }
  /**
   * Methods take the transport from here, not from `communicateSvc`, so that all of them fail with
   * the same message before `init`.
   */
  private get transport() {
    if (!this.communicateSvc) throw new Error('打印服务尚未初始化')
    return this.communicateSvc
  }

  async init(type?: BTType) {
    // A missing or unknown type falls back to the platform's. The values are upper case, so 'ble'
    // counts as unknown: on Android it ends as SPP.
    const isKnown = type === BTType.BLE || type === BTType.SPP
    const chosen = isKnown ? type : typeByPlatform()
    this.communicateSvc = chosen === BTType.BLE ? new TemplateBleSvc() : new PrintUtilSppSvc()
    await this.communicateSvc.start()
  }

  setPrinterType(type: TemplatePrinterType) {
    this.transport.currDefaultPrinterType = type
  }
  selectDefaultPrinterType(type: TemplatePrinterType) {
    LogUtl.i(`设置默认打印机类型 selectDefaultPrinterType:${logJson(type)}`)
    this.setPrinterType(type)
  }
  getCurrDefaultPrinterType = () => this.transport.currDefaultPrinterType

  async startScan(callback?: ScanCallBack) {
    LogUtl.i('TamroPrintSvc startScan')
    await this.transport.startScan(callback)
  }
  /**
   * `async` turns the throw of `transport` before `init` into a rejected promise. Plain methods
   * such as `isScaning` throw at the call itself.
   */
  stopScan = async () => this.transport.stopScan()
  isScaning = () => this.transport.isScanning

  connect = async (deviceId: string, flag = false) => this.transport.connect(deviceId, flag)
  isBleConnect = async (deviceId: string) => this.transport.isBleConnect(deviceId)
  getCurrentConnectDevice = () => this.transport.currConnDeviceId
  /**
   * The default is read anew at each call that leaves the id out, so it follows the connection.
   * With no device connected it is empty and is refused below, like an empty id from the caller.
   */
  async getDeviceMac(deviceId = this.transport.currConnDeviceId) {
    if (!deviceId) throw new Error('请传deviceId参数')
    return this.transport.getDeviceMac(deviceId)
  }
  disconnect = async (isForced = false) => this.transport.disconnect(isForced)
  stopService = async () => this.transport.stopService()

  write = async (command: string, flag = false, otherFlag = true) => this.transport.write(command, flag, otherFlag)

  async printBill(xml: string, printerType: TemplatePrinterType = {}, ...options: BillOptions) {
    await TemplateParseSvc.printXml(xml, printerType, this.transport, ...options)
  }
  async printTag(xml: string, printerType: TemplatePrinterType = {}, settings?: LabelSettings, write?: Write) {
    // A caller's settings replace the kept ones as a whole and are not merged with them: whoever
    // passes only a width gets no height from `setting`. An empty map is handed on as undefined,
    // as if nothing had ever been set.
    const kept = this.setting.size ? this.setting : undefined
    await TemplateParseSvc.printTagXml(xml, printerType, this.transport, settings ?? kept, write)
  }
  parseDataXml = TemplateParseSvc._parseXml

  async upgradeFirmware(name: string, fileUrl: string, deviceId: string, eventBus: ProgressBus) {
    await this.updateSvc.upgradeFirmware(name, fileUrl, deviceId, this.transport, eventBus)
  }

  setLogoType(logoType: number) {
    this.transport.logoType = logoType
  }
  setFirstWriteTime(time: number) {
    this.transport.firstWriteTime = time
  }
  getFirstWriteTime = () => this.transport.firstWriteTime
  getXMLParseTime = () => this.transport.parseTime
  getImageDownloadTime = () => this.transport.imageDownloadTime

  setShowLog = (isOn: boolean, callback?: (text: string) => void) => LogUtl.setDebug(isOn, callback)
  logoInfo = (text: string) => LogUtl.i(text)
  setCurrMatchDeviceID = (deviceId: string) => LogUtl.i(`设置当前连接的设备id=${deviceId}`)

  /** `high` and `width` are those of the labels, in millimetres. */
  setPrintSetting(key: string, value: unknown) {
    LogUtl.i(`设置 打印设置 key=${key} value=${value}`)
    this.setting.set(key, value)
  }
  clearSetting() {
    LogUtl.i('清除设置')
    this.setting.clear()
  }
}

export const TemplatePrintSvc = new TemplatePrint()
