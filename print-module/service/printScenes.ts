import {printHost} from '../engine/host'
import {logJson, recordIn} from '../engine/json'
import {DeviceType, TemplateDeviceType} from '../engine/models'
import {TamroPrintSvc} from '../engine/tamroPrintSvc'
import type {PrinterDevice} from '../engine/types'
import {BTType} from '../template-engine/types'
import {SceneMap} from './sceneMap'
import type {PrintConfigRow, PrinterTypeInfo, PrintSvcConfig} from './types'

const bluetooth = 1
const keys = {type: 'PRINTERTYPE', device: 'PRINTDEVICE', mode: 'PRINTERCONNECTMODEL'}

/** Scenes that began before each had a printer of its own. */
const isOldScene = (scene: string) => scene === '1' || scene === '2'

const {PRINTER_ZK_110, PRINTER_ZK_80, PRINTER_CS_3, ZK_CC3, ZK_CC4} = DeviceType
const {SPRT_890, SPRT_587, SPRT_L53I, SPRT_TL54, SPRT_TL54_80, SPRT_TL_36, JV_98} = DeviceType
const sprtPrinters: number[] = [SPRT_890, SPRT_587, SPRT_L53I, SPRT_TL54, SPRT_TL54_80, SPRT_TL_36, JV_98]
const zkPrinters: number[] = [
  PRINTER_ZK_110,
  PRINTER_ZK_80,
  PRINTER_CS_3,
  ZK_CC3,
  ZK_CC4,
  TemplateDeviceType.ZK_CD41,
  TemplateDeviceType.JV_Z4,
]

export const sameText = (a = '', b = '') => a.toLowerCase() === b.toLowerCase()

type PrinterParams = {name?: string; mac?: string; printerMac?: string}

/** `params` is text as it comes from the server, and an object once it was read. */
const paramsOf = ({params}: PrintConfigRow): PrinterParams =>
  typeof params === 'string' ? recordIn(params) : (params ?? {})

export type ScenePrinter = {deviceId: string; typeId: number}

/** Which printer each kind of print goes to, as this phone remembers it. */
export abstract class PrintScenes {
  protected config: PrintSvcConfig = {
    applicationName: '',
    isProduct: true,
    needScene: false,
    needQueue: false,
    localPrintTest: true,
    productInfo: {},
  }
  /** The user's print configurations. */
  printerList: PrintConfigRow[] = []
  printerTypes: PrinterTypeInfo[] = []
  currDefaultPrinterType?: PrinterTypeInfo
  currMatchBleDeviceID?: string
  /** The Bluetooth name of the printer that was matched last. */
  currentPrintName = ''
  /** The printer is let go after each print, so that several phones share it. */
  get bleOne2MoreModel() {
    return this.isShared || this.isAlwaysShared
  }
  private isShared = false
  sceneId = '1'
  private boundDevices = new SceneMap<string>('PRINTNEWDEVICE')
  private boundTypes = new SceneMap<PrinterTypeInfo>('PRINTERTYPESCENE')

  abstract connect(id: string): Promise<void>
  abstract disConnect(): Promise<void>
  abstract disConnectByDevice(key?: string): void
  abstract currentConnectBle(): PrinterDevice[]

  get tamroPrintSvc() {
    return TamroPrintSvc.getInstance()
  }
  /** How this phone reaches its printers, until the engine has started. */
  get btType() {
    return this.chosenBTType ?? (printHost().platform === 'ios' ? BTType.BLE : BTType.SPP)
  }
  setBTType(kind: BTType) {
    this.chosenBTType = kind
  }
  private chosenBTType?: BTType
  logHandle(text: string) {
    this.config.logHandle?.(text)
  }
  applicationName() {
    return this.config.applicationName ?? ''
  }
  isSupportScene() {
    return this.config.needScene
  }

  async loadLocalData() {
    const {store} = printHost()
    try {
      this.selectDefaultPrinterType(await store.load(keys.type))
      const id = await store.load(keys.device)
      if (id) this.setCurrMatchBleDeviceID(id)
    } catch {} // whoever prints is asked to choose a printer
    try {
      const mode = await store.load(keys.mode)
      await this.setBleOne2MoreModel(this.isAlwaysShared || (mode ?? '1') === '1')
    } catch (error) {
      this.logHandle(`loadLocalData ${logJson(error)}`)
    }
  }

  /** Out of this mode the phone keeps its printer, and prints for others too. */
  async setBleOne2MoreModel(isOn = true) {
    this.isShared = isOn
    await printHost().store.save(keys.mode, isOn ? '1' : '0')
    if (!this.currMatchBleDeviceID) return
    if (isOn) await this.disConnect()
    else await this.connect(this.currMatchBleDeviceID)
  }

  selectDefaultPrinterType(type?: PrinterTypeInfo) {
    this.currDefaultPrinterType = type
    const {store} = printHost()
    const written = type ? store.save(keys.type, type) : store.remove(keys.type)
    written.catch(error => this.logHandle(`selectDefaultPrinterType ${logJson(error)}`))
  }
  setCurrMatchBleDeviceID(id?: string) {
    this.currMatchBleDeviceID = id
    if (this.config.needScene) return
    printHost()
      .store.save(keys.device, id ?? '')
      .catch(error => this.logHandle(`setCurrMatchBleDeviceID ${logJson(error)}`))
  }

  async getAllPrinterTypes() {
    if (!this.printerTypes.length) this.printerTypes = (await this.config.getPrinterTypes?.()) ?? []
    return this.printerTypes
  }
  async getCurrentPrinterType(id?: number) {
    return (await this.getAllPrinterTypes()).find(type => type.id === id)
  }
  getUserSelectedPrinterTypeId() {
    return this.currDefaultPrinterType?.id ?? ZK_CC4
  }
  /** An Android phone never keeps these, and offers no switch for it. */
  protected get isAlwaysShared() {
    return printHost().platform === 'android' && this.isZKPrinter()
  }
  isZKPrinter() {
    return zkPrinters.includes(this.currDefaultPrinterType?.id ?? 0)
  }

  isSprtPriner() {
    return sprtPrinters.includes(this.currDefaultPrinterType?.id ?? 0)
  }

  /** What was used last in the scene that was printed last. */
  async loadCacheSceneData() {
    try {
      this.selectDefaultPrinterType(await printHost().store.load(keys.type))
      const id = (await this.boundDevices.read())[this.sceneId]
      if (id) this.setCurrMatchBleDeviceID(id)
    } catch (error) {
      this.logHandle(`loadCacheSceneData ${logJson(error)}`)
    }
  }

  async setBleDeviveIdByScene(scene: string) {
    if (this.currMatchBleDeviceID) await this.boundDevices.set(scene, this.currMatchBleDeviceID)
    this.logHandle(`cacheScene =${logJson(await this.boundDevices.read())}`)
    await this.setBlePrintTypeByScene(scene)
  }
  setBlePrintTypeByScene(scene: string) {
    return this.boundTypes.set(scene, this.currDefaultPrinterType)
  }

  /** The scene's printer becomes the current one. */
  async getBleDeviveIdByScene(scene: string): Promise<ScenePrinter | undefined> {
    const bound = (await this.boundDevices.read())[scene]
    const id = bound || (isOldScene(scene) ? await printHost().store.load(keys.device) : undefined)
    this.logHandle(`获取缓存bledeviceId = ${id}`)
    this.currMatchBleDeviceID = id || undefined
    const type = await this.getBlePrintTypeByScene(scene)
    return id && type ? {deviceId: id, typeId: type.id} : undefined
  }
  async getBlePrintTypeByScene(scene: string): Promise<PrinterTypeInfo | undefined> {
    const bound = (await this.boundTypes.read())[scene]
    const type = bound ?? (isOldScene(scene) ? await printHost().store.load(keys.type) : undefined)
    this.selectDefaultPrinterType(type)
    this.currentPrintName = type?.printername ?? ''
    return type
  }
  async getBlePrintTypeByUUID(id: string) {
    const bound = Object.entries(await this.boundDevices.read()).sort(([a], [b]) => a.localeCompare(b))
    const [scene = ''] = bound.find(([, deviceId]) => sameText(deviceId, id)) ?? []
    this.logHandle(`UUID获取打印机类型 = ${logJson(scene)}`)
    return this.getBlePrintTypeByScene(scene)
  }

  /** Where a print goes: to the printer that the server has named, or to the scene's own. */
  async getPrintDeviceId(scene?: string, macOrName?: string): Promise<ScenePrinter | undefined> {
    this.logHandle(`当前mqttMac = ${macOrName} 当前sceneId = ${logJson(scene)}`)
    if (macOrName) return this.connectedPrinter(macOrName)
    if (!scene) return undefined
    await this.bindSaved(scene)
    return this.getBleDeviveIdByScene(scene)
  }
  private async connectedPrinter(macOrName: string) {
    const isNamed = ({mac, name}: PrinterDevice) => sameText(mac, macOrName) || sameText(name, macOrName)
    const deviceId = this.currentConnectBle().find(isNamed)?.id
    this.currMatchBleDeviceID = deviceId
    const type = deviceId ? await this.getBlePrintTypeByUUID(deviceId) : undefined
    return deviceId && type ? {deviceId, typeId: type.id} : undefined
  }

  /**
   * The printer that the user has saved holds for each of his phones, also where another user has printed before. An
   * iPhone knows printers by ids of its own: there it has to be matched once.
   */
  private async bindSaved(scene: string) {
    const saved = this.printerList.find(row => row.connectTypeId === bluetooth && String(row.scene) === scene)
    if (!saved || printHost().platform === 'ios') return
    const [bound, type] = [(await this.boundDevices.read())[scene], (await this.boundTypes.read())[scene]]
    const id = await this.idOf(saved)
    if (!id || (bound === id && type?.id === saved.printerTypeId)) return
    if (await this.useSaved(saved)) await this.setBleDeviveIdByScene(scene)
  }

  /** Under which this phone knows a saved printer: its address in capitals, or what an iPhone or a browser calls it. */
  private async idOf(saved: PrintConfigRow) {
    const {mac, printerMac} = paramsOf(saved)
    const bound = (await this.boundDevices.read())[String(saved.scene)]
    const address = [mac, printerMac].find(text => text?.includes(':'))
    if (printHost().platform !== 'ios') return address?.toUpperCase() ?? (bound === mac ? bound : undefined)
    return bound && sameText(mac, (await this.tamroPrintSvc.getDeviceMac(bound)) || mac) ? bound : undefined
  }

  /** Makes a saved printer the current one, without connecting it. Answers whether it says which one it is. */
  async useSaved(saved: PrintConfigRow) {
    const {name} = paramsOf(saved)
    const type = await this.getCurrentPrinterType(saved.printerTypeId)
    const id = await this.idOf(saved)
    this.setCurrMatchBleDeviceID(id)
    this.selectDefaultPrinterType(type && {...type, printername: name})
    this.currentPrintName = name ?? ''
    return !!id && !!type
  }

  async deleteBleCacheID(scene: string) {
    this.disConnectByDevice((await this.boundDevices.read())[scene])
    await printHost().store.remove(keys.device)
    this.currMatchBleDeviceID = undefined
    this.currentPrintName = ''
    this.selectDefaultPrinterType(undefined)
    await this.boundDevices.set(scene, undefined)
    await this.boundTypes.set(scene, undefined)
  }

  /** A host may also set `printerList` itself. */
  async loadPrinterList() {
    const {loadPrinterList} = this.config
    if (loadPrinterList) this.printerList = await loadPrinterList()
  }

  /** Bluetooth configurations that don't say which printer they mean learn it from the phone. */
  async synUUIDByPrinterList() {
    await this.loadPrinterList()
    for (const row of this.printerList) {
      const params = paramsOf(row)
      row.params = params
      if (row.connectTypeId !== bluetooth || params.printerMac) continue
      const printer = await this.getBleDeviveIdByScene(String(row.scene))
      this.logHandle(`printerMac = ${logJson(printer)}`)
      if (printer) await this.saveMac(row, printer)
    }
  }
  /** The phone knows it by now, whatever becomes of the save: the next start tries again. */
  private async saveMac(row: PrintConfigRow, {deviceId}: ScenePrinter) {
    row.params = {...row.params, printerMac: deviceId}
    try {
      await this.config.savePrinterMac?.({jsonParam: {...row}})
    } catch (error) {
      this.logHandle(`savePrinterMac ${logJson(error)}`)
    }
  }
}
