import {runInAction} from 'mobx'
import {CommunicateSvc, type ScanResult} from './communicateSvc'
import {printHost} from './host'
import {PrintLogUtl} from './log'
import {printerLogMd} from './telemetry'
import {withinTime} from './timeLimit'
import {BluetoothManagerEventType, ConnectState, MqttDeviceEventEmitterType, type PrinterDevice} from './types'

/** What a phone calls a search while Bluetooth is off. */
const offCodes = ['EUNSPECIFIED', 'BLUETOOTH_NOT_ENABLED']
const alreadySearching = 'BLUETOOTH_IN_DISCOVERY'
const stopMilliseconds = 2000

/** Without paper a printer takes nothing until somebody has refilled it. One that takes nothing for so long is dead. */
const refillMilliseconds = 3 * 60_000
/** Long before that the user learns what it may lack. */
const stuckMilliseconds = 10_000
/** Hundreds of tickets in one write are taken only as fast as they are printed. */
const perCharacter = 3

/** One that fails ends the connection: the rest must not come out later. */
export async function writeInTime(id: string, data: string) {
  const {spp, after, tellStuck} = printHost()
  const limit = refillMilliseconds + perCharacter * data.length
  let isOver: (() => void) | undefined
  const stopTimer = after(Math.max(stuckMilliseconds, perCharacter * data.length), () => {
    isOver = tellStuck?.()
  })
  try {
    await withinTime(limit, spp.write(id, data), () => new Error('数据传输失败'))
  } catch (error) {
    spp.disconnectFromDevice(id).catch(error => PrintLogUtl.i(`断开失败 ${error.message}`))
    throw error
  } finally {
    stopTimer()
    isOver?.()
  }
}

/** The way to printers over classic Bluetooth. */
export class SppCommunicateSvc extends CommunicateSvc {
  /** Found since the search began, in the order of their discovery. */
  readonly devices = new Map<string, PrinterDevice>()
  bondedDevices: PrinterDevice[] = []
  isStart = false
  private subscriptions: (() => void)[] = []
  private searching?: Promise<void>

  private get spp() {
    return printHost().spp
  }

  override async start(force = false) {
    if (this.isStart && !force) return
    if (!(await this.spp.isBluetoothAvailable())) throw new Error('当前设备不支持蓝牙')
    // First of all: whoever switches Bluetooth on later must find printers too.
    this.subscribe()
    try {
      if (await this.spp.isBluetoothEnabled()) this.bondedDevices = await this.spp.getBondedDevices()
      else await this.requestBluetoothEnabled()
      this.isStart = true
    } catch (error: any) {
      PrintLogUtl.e(`SPP 初始化失败 ${error.message}`)
    }
  }

  private subscribe() {
    for (const stop of this.subscriptions) stop()
    this.subscriptions = [
      this.spp.onStateChanged(isOn => this.onSwitched(isOn)),
      this.spp.onDeviceDiscovered(device => this.onDiscovered(device)),
      this.spp.onDeviceDisconnected(device => this.onDisconnected(device)),
      this.spp.onDataReceived((_id, data) => this.notifyHandler(data)),
    ]
  }

  private onSwitched(isOn: boolean) {
    PrintLogUtl.i(`SPP-蓝牙状态-${isOn}`)
    if (isOn) this.startDiscovery().catch(error => PrintLogUtl.e(`搜索蓝牙设备失败 ${error.message}`))
    else this.bondedDevices = []
  }

  private onDiscovered(device: PrinterDevice) {
    if (!this.isJvDeviceByName(device)) return
    const isNew = !this.devices.has(device.id)
    this.devices.set(device.id, {...device, address: device.id})
    if (isNew) this.scanResultCallBack?.(true, [...this.devices.values()])
  }

  private onDisconnected(device: PrinterDevice) {
    PrintLogUtl.i(` onDeviceDisconnected 蓝牙连接断开 ${device.id}`)
    printerLogMd(ConnectState.disConnect, device.id)
    runInAction(() => this.connectedDevices.delete(device.id))
    printHost().emit(BluetoothManagerEventType.BluetoothManagerDisconnectedPeripheral, device)
    printHost().emit(MqttDeviceEventEmitterType.MqttUpdateIpAddr)
  }

  override async startScan(listener?: ScanResult) {
    await this.requestBluetoothEnabled()
    await this.needScanPermission()
    this.scanResultCallBack = listener
    this.devices.clear()
    await this.discover()
  }

  /** For whoever listened last: Bluetooth was off until now. */
  async startDiscovery() {
    await this.requestBluetoothEnabled()
    if (!this.productInfo?.isReviewer) await this.needScanPermission()
    await this.discover()
  }

  /** A search names each device once, so one that is still going on ends first. */
  private async discover() {
    while (this.searching) await this.endSearch(this.searching)
    const searching = this.search()
    this.searching = searching
    this.isScanning = true
    try {
      await searching
    } finally {
      this.forget(searching)
    }
  }
  private async endSearch(searching: Promise<void>) {
    await this.spp.cancelDiscovery().catch(() => {})
    // A phone may never tell that it has stopped.
    await withinTime(stopMilliseconds, searching, () => new Error('搜索没有停止')).catch(() => {})
    this.forget(searching)
  }
  private forget(searching: Promise<void>) {
    if (this.searching !== searching) return
    this.searching = undefined
    this.isScanning = false
  }

  private async search() {
    try {
      this.bondedDevices = await this.spp.getBondedDevices()
      await this.spp.startDiscovery()
    } catch (error: any) {
      if (error.code === alreadySearching) return
      throw offCodes.includes(error.code) ? new Error('蓝牙没有打开，无法搜索到蓝牙设备') : error
    }
  }

  override async stopScan() {
    PrintLogUtl.i('停止扫描设备')
    this.isScanning = false
    await this.spp.cancelDiscovery()
  }

  async requestBluetoothEnabled() {
    if (this.productInfo?.product === 'deskMateAndroid' || (await this.spp.isBluetoothEnabled())) return
    await this.spp.requestBluetoothEnabled()
  }

  protected override async makeConnection(id: string) {
    PrintLogUtl.i(`开始SPP蓝牙连接 设备= ${id}`)
    try {
      if (await this.isReady(id)) PrintLogUtl.i(`蓝牙已经连接,不需要重新连接 ${id}`)
      else await this.open(id)
    } catch (error: any) {
      PrintLogUtl.e(`蓝牙连接失败->${error.message} ${error.code ?? ''}`)
      throw error
    }
  }

  private async open(id: string) {
    if (!this.bondedDevices.some(device => device.id === id)) {
      PrintLogUtl.i('蓝牙未配对，重新配对')
      if (!(await this.spp.pairDevice(id))) throw new Error('蓝牙配对失败')
    }
    const device = await this.spp.connectToDevice(id)
    PrintLogUtl.i(`蓝牙(${device.name})连接成功`)
    // A new record for each connection.
    runInAction(() => this.connectedDevices.set(id, {...device, mac: id}))
    await this.senPwdReal(id)
    printHost().emit(MqttDeviceEventEmitterType.MqttUpdateIpAddr)
  }

  override async disconnect(id: string) {
    PrintLogUtl.i(`开始断开设备蓝牙连接 ${id}`)
    if (!(await this.isConnect(id))) return PrintLogUtl.i(`蓝牙(${id}) 已经断开（原来就没有连接）`)
    const isDone = await this.spp.disconnectFromDevice(id)
    PrintLogUtl.i(`蓝牙(${id}) ${isDone ? '断开成功' : '断开失败'}`)
  }

  override isConnect(id: string) {
    return this.spp.isDeviceConnected(id)
  }

  protected override write(id: string, data: string) {
    return writeInTime(id, data)
  }

  override async writeByDevice(device: PrinterDevice | undefined, data: string) {
    try {
      if (!device) throw new Error('打印机未连接，请连接后重试')
      await this.needConnection(device.id)
      if (data) await this.write(device.id, data)
    } catch (error: any) {
      PrintLogUtl.e(`写入失败 ${error.message}`)
      throw error.message === '数据传输失败' ? new Error('数据传输失败\n与打印机连接可能已断开，请重试') : error
    }
  }

  override async getDeviceMac(id: string) {
    return id
  }
}
