import {fromBase64, toBase64, toHex} from '../engine/bytes'
import {Constants, matchAdvice} from '../engine/constants'
import {printHost} from '../engine/host'
import {logJson} from '../engine/json'
import {isPrinterName, typeOfName} from '../engine/prefixes'
import {PrinterFirmwareUpgradeSvc} from '../engine/printerFirmwareUpgradeSvc'
import {withinTime} from '../engine/timeLimit'
import type {PrinterDevice} from '../engine/types'
import {testPage} from '../engine/writing'
import {PrintReports} from './printReports'
import {sameText} from './printScenes'
import {throttled} from './throttled'
import {BleConnectState, type DeviceSection, type FoundPrinter, PrintError, SectionShowType} from './types'

const matchMilliseconds = 20_000
const tooLate = '打印机连接超时\n1.请尝试重新连接\n2.请尝试重启打印机\n3.请尝试在系统蓝牙中取消匹配(或忽略)后重连'

/** An iPhone tells why by a number. */
const iosFailures: Record<number, string> = {
  101: '蓝牙未打开，请打开蓝牙权限',
  102: '蓝牙未开启，请开启蓝牙',
  3: '连接失败请重试\n1.请确认打印机是否打开\n2.请确认他人是否已连接该打印机',
  2: '连接失败请重试\n1.请尝试杀掉APP重新进入',
}
const iosGeneral = '打印机连接失败，请尝试在系统蓝牙忽略当前设备再重新连接'

type Failure = Error & {errorCode?: number}

/** What the printer itself has answered is told; a library's own words are for developers. */
function whyNotMatched(error: Failure): Error {
  const own = error.cause instanceof Error ? error.cause : error
  const isTold = /[\u4e00-\u9fa5]/.test(own.message) && own.message !== Constants.DEVICE_CONN_FAIL_TITLE
  return new PrintError(isTold ? own.message : `连接失败请重试\n${matchAdvice}`, error.errorCode, {cause: error})
}

/** The printers around the phone: found, connected, and the one that the user has chosen. */
export abstract class PrintDevices extends PrintReports {
  /** Found since the last search began, by address. */
  devices = new Map<string, FoundPrinter>()
  mySelfBleMacs: string[] = []
  /** Whether the list may offer to share the printer with other phones. */
  showOned2More = true
  /** Settles when the engine can be used. */
  protected ready: Promise<unknown> = Promise.resolve()

  /** Tells of printers as they are found. Settles when the search is over, and rejects where there can be none. */
  async startScan(callback?: () => void, targetId?: string) {
    this.logHandle('PrintSvc startScan')
    await this.ready
    this.devices.clear()
    const told = throttled(500, () => callback?.())
    await this.tamroPrintSvc.startScan((_isFound, found) => {
      for (const device of found) this.keepFound(device, targetId)
      told()
    })
  }
  private keepFound(device: PrinterDevice, targetId?: string) {
    const {address = device.id} = device
    if (this.isSameDevice(device, this.devices.get(address))) return
    this.logHandle(`PrintStore 扫描到的设备:${device.name}`)
    this.devices.set(address, device)
    if (address === targetId) this.reportState(device)
  }
  /** A printer that can't be connected tells in its advertisement to whom it is connected. */
  private reportState({name, manufacturerData}: PrinterDevice) {
    const hex = toHex(fromBase64(manufacturerData ?? ''))
    if (hex.length <= 20) return
    this.postConnectSuccess({
      bluetoothInfo: JSON.stringify({connectstate: hex.slice(-20, -12)}),
      bluetoothName: name,
      connStatus: '0',
      bluetoothMac: hex.slice(12),
    })
  }
  stopScan = () => this.tamroPrintSvc.stopScan()
  scaning = () => this.tamroPrintSvc.isScaning()

  async connect(id: string, stopScanAfter = false) {
    await this.ready
    const begun = Date.now()
    this.logHandle('正在连接....')
    if (!this.bleOne2MoreModel) this.keep(id)
    await this.tamroPrintSvc.connect(id, stopScanAfter)
    this.logHandle(`本次连接耗时${Date.now() - begun}ms`)
  }
  private keep(id: string) {
    this.stopTimmer?.()
    this.tamroPrintSvc.keep(id)
  }
  async disConnect() {
    this.logHandle('disConnect')
    try {
      if (this.currMatchBleDeviceID) this.tamroPrintSvc.disconnect(this.currMatchBleDeviceID)
    } catch (error) {
      this.postPrintEvent({event: 'ble-print-disconnect'}, error as Error)
    }
  }
  /** By its name, id or address; without any all of them. */
  disConnectByDevice(key = '') {
    this.logHandle(`disConnectByDevice ${key}`)
    const connected = this.currentConnectBle()
    const isMeant = ({name, id, mac}: PrinterDevice) => !key || [name, id, mac].some(text => sameText(text, key))
    for (const {id} of connected.filter(isMeant)) this.tamroPrintSvc.disconnect(id)
    if (connected.length || key) return
    // It may just be on its way to one.
    printHost().after(1000, () => {
      const id = this.tamroPrintSvc.communicateSvc?.connectingDeviceId
      this.logHandle(`----断开蓝牙--${id}`)
      if (id) this.tamroPrintSvc.disconnect(id)
    })
  }
  currentConnectBle(): PrinterDevice[] {
    return [...(this.tamroPrintSvc.communicateSvc?.connectedDevices.values() ?? [])]
  }
  /** Whether nothing of it is new. */
  isSameDevice(a?: PrinterDevice, b?: PrinterDevice) {
    return !!a && !!b && Object.entries(a).every(([key, value]) => b[key as keyof PrinterDevice] === value)
  }
  private get currentDevice() {
    return this.currentConnectBle().find(({id}) => id === this.currMatchBleDeviceID)
  }
  currConnDeviceId = () => this.currentDevice?.id ?? ''
  /** Moves a printer to the end of those that were found. */
  refreshListState(id: string) {
    const device = this.devices.get(id)
    if (!device) return
    this.devices.delete(id)
    this.devices.set(id, device)
  }
  write = (base64: string) => this.tamroPrintSvc.writeInTurn(this.currentDevice, base64)
  /** On a printer that is connected. */
  printTest = () => this.write(toBase64(testPage()))

  /** What the current printer says of its firmware; "-1" where it says nothing. */
  firmwareVersion = () => PrinterFirmwareUpgradeSvc.loadLocalFirmwareVer({id: this.currMatchBleDeviceID ?? ''})

  /** Connects the printer if need be. */
  async printerTest() {
    const id = this.currMatchBleDeviceID
    if (!id) throw new PrintError('打印机未连接或未选择打印机类型', -1)
    try {
      await this.connect(id)
      await this.tamroPrintSvc.printTest({id}, this.currDefaultPrinterType?.id)
    } finally {
      void this.backgroundDisConnect()
    }
  }

  getDeviceMac = (id: string) => this.tamroPrintSvc.getDeviceMac(id)
  async getDeviceMacWithDeviceId(id = '') {
    if (printHost().platform !== 'ios' || !id) return id
    return (await this.getDeviceMac(id)) ?? ''
  }

  /** Of the printer that the last print went to. */
  async getMacAddress() {
    await this.getBleDeviveIdByScene(this.sceneId)
    return this.currMatchBleDeviceID && this.getDeviceMac(this.currMatchBleDeviceID)
  }

  async loadMySelefBlePrintMacs() {
    try {
      this.mySelfBleMacs = (await this.config.getmySelfBleMacs?.()) ?? []
    } catch (error) {
      this.logHandle(`getmySelfBleMacs ${logJson(error)}`)
    }
  }
  /** Marks it where the account has bought it. */
  async updateMineBleFlag(device: FoundPrinter) {
    if (!this.mySelfBleMacs.length) return
    const mac = await this.getDeviceMacWithDeviceId(device.id)
    device.isMine = this.mySelfBleMacs.some(own => sameText(own, mac))
  }

  /** The printer that the user has chosen stands there also while it is let go between two prints. */
  private async findMatched(): Promise<FoundPrinter[]> {
    const {currMatchBleDeviceID: id, currentPrintName: name, currentDevice} = this
    if (!id || !name) return []
    const mac = (await this.getDeviceMacWithDeviceId(id)) || undefined
    return [{...currentDevice, id, address: id, name, mac, active: true}]
  }

  async bleSectionData(showConnectMode = false): Promise<DeviceSection[]> {
    const matched = await this.findMatched()
    const {currDefaultPrinterType: type} = this
    const isOther = ({id}: PrinterDevice) => !matched.some(device => device.id === id)
    // A connected printer doesn't answer to a search.
    const near = new Map([...this.currentConnectBle(), ...this.devices.values()].map(device => [device.id, device]))
    const listed = [...near.values()].filter(device => isPrinterName(device.name ?? '') && isOther(device))
    const found: FoundPrinter[] = listed.map(device => ({...device, address: device.id, active: false}))
    await Promise.all(found.map(device => this.updateMineBleFlag(device)))
    const [mine, others] = [found.filter(({isMine}) => isMine), found.filter(({isMine}) => !isMine)]
    const {ConnectModel, PrinterType, PrinterPair, PrinterSearchMine, PrinterSearchResult} = SectionShowType
    const {NORMAL, CONNECTED} = BleConnectState
    const mayShare = showConnectMode && this.showOned2More && !this.isAlwaysShared
    const sections: (DeviceSection | false)[] = [
      mayShare && {title: '连接模式', type: ConnectModel, data: [{name: '蓝牙一对多连接'}]},
      !!(type || this.currMatchBleDeviceID) && {
        title: '打印机类型',
        type: PrinterType,
        data: [type ? {...type, active: true} : {name: ''}],
      },
      matched.length > 0 && {title: '当前匹配的打印机', type: PrinterPair, state: CONNECTED, data: matched},
      mine.length > 0 && {title: `我的设备（${mine.length}台）`, type: PrinterSearchMine, state: NORMAL, data: mine},
      {title: `搜索到的蓝牙设备（${others.length}台）`, type: PrinterSearchResult, state: NORMAL, data: others},
    ]
    return sections.filter(section => !!section)
  }

  /** Connects a printer that was found and makes it the current one, with the type that its name tells. */
  async detectBleDevice({id, name}: PrinterDevice) {
    const isIos = printHost().platform === 'ios'
    try {
      await withinTime(matchMilliseconds, this.reach(id), () => new PrintError(tooLate))
    } catch (error) {
      this.tamroPrintSvc.disconnect(id)
      const {errorCode} = error as Failure
      throw isIos && errorCode ? new PrintError(iosFailures[errorCode] ?? iosGeneral, errorCode) : error
    }
    this.goOver(id)
    const type = await this.getCurrentPrinterType(typeOfName(name))
    this.selectDefaultPrinterType(type && {...type, printername: name})
    this.currentPrintName = name ?? ''
    this.endMatch(id)
    this.config.matchedBleDevice?.(type?.id)
    // Where several phones share it, the next one may want it now.
    void this.backgroundDisConnect()
  }
  /** Somebody else may want the printer that was used until now. */
  private release(last?: string, next?: string) {
    if (last && last !== next) this.tamroPrintSvc.disconnect(last)
  }
  /** What was tried was not saved: the scene's own printer counts again. */
  async returnTo(scene: string) {
    const tried = this.currMatchBleDeviceID
    this.release(tried, (await this.getPrintDeviceId(scene))?.deviceId)
  }
  /** A type that the user chooses by hand belongs to the printer that is matched. */
  chooseType(type: {id: number; name: string}) {
    this.selectDefaultPrinterType({...type, printername: this.currentPrintName})
  }

  private goOver(id: string) {
    this.release(this.currMatchBleDeviceID, id)
    this.setCurrMatchBleDeviceID(id)
  }
  private endMatch(id: string) {
    // The match only proves that the printer answers.
    if (printHost().platform === 'ios' && this.bleOne2MoreModel) this.tamroPrintSvc.disconnect(id)
    else void this.postConnectSuccess()
  }

  /** Of a printer whose type is known: it stays as it is. */
  async matchBleDevice(id: string) {
    await this.reach(id)
    this.goOver(id)
    this.endMatch(id)
  }
  /** A first failure of an Android phone's Bluetooth means little. */
  private async reach(id: string, triesUntil = Date.now() + matchMilliseconds): Promise<void> {
    try {
      await this.connect(id)
    } catch (error) {
      const failure = error as Failure
      this.logHandle(`蓝牙连接失败${failure.message}`)
      const isPassing =
        printHost().platform === 'ios' ? failure.errorCode === 3 : failure.message === Constants.DEVICE_CONN_FAIL_TITLE
      if (Date.now() >= triesUntil || !isPassing) throw whyNotMatched(failure)
      this.logHandle('重试匹配一次')
      return this.reach(id, 0)
    }
  }

  disMatchBleDevice() {
    void this.disConnect()
    this.forgetCurrent()
  }
  forgetCurrent() {
    this.setCurrMatchBleDeviceID(undefined)
    this.selectDefaultPrinterType(undefined)
    this.currentPrintName = ''
  }
}
