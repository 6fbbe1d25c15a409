/*
 * Finds printers over Bluetooth LE, connects to them and writes print data to them. Events of the
 * host's Bluetooth module keep the maps of found and connected printers up to date, and
 * subscribing to them is part of starting. A connection is complete once the place for its bytes
 * is known, since writing looks it up by the printer's id. The base class holds the connected
 * devices, the scan listener and the scanning flag, which are shared with the methods here.
 * Failures to connect or write reach the caller as one general message with the real error as its
 * cause.
 */
import {runInAction} from 'mobx'
import {fromBase64, toBase64} from './bytes'
import {CommunicateSvc, type ScanResult} from './communicateSvc'
import {connectionLost, HistoryDevicesKey} from './constants'
import {printHost} from './host'
import {logJson} from './json'
import {PrintLogUtl} from './log'
import {getMacByDevice} from './mac'
import {printerLogMd} from './telemetry'
import {withinTime} from './timeLimit'
import {BluetoothManagerEventType, ConnectState, MqttDeviceEventEmitterType, type PrinterDevice} from './types'

/** Where a printer takes its bytes. Both are empty for one that takes none. */
type WriteCharacteristic = {seviceId: string; characteristicsId: string}

const scanSeconds = 5
const connectMilliseconds = 19_000
/**
 * The least that a write gets. Beyond that each byte adds a millisecond to the limit: 4,000 bytes
 * have 10 seconds, 25,000 have 25.
 */
const writeMilliseconds = 10_000

const {BluetoothManagerDidUpdateState, BluetoothManagerDisconnectedPeripheral} = BluetoothManagerEventType
const {MqttUpdateIpAddr} = MqttDeviceEventEmitterType

/** The way to printers over Bluetooth LE. */
export class BleCommunicateSvc extends CommunicateSvc {
  /** Found since the last search began, and those connected since. */
  readonly devices = new Map<string, PrinterDevice>()
  readonly connectedDeviceServices = new Map<string, WriteCharacteristic>()
  /** Every printer that was ever connected and has told its address. */
  historyDevices: Record<string, PrinterDevice> = {}
  /**
   * Each ends one of the subscriptions made at the start.
   */
  private subscriptions: (() => void)[] = []

  /**
   * Asked of the host at each use, so this object can be made before there is a host.
   */
  private get ble() {
    return printHost().ble
  }

  override async start() {
    PrintLogUtl.i('初始化蓝牙')
    try {
      await this.initializeManager()
    } catch (error: any) {
      PrintLogUtl.e(`初始化蓝牙失败->${error.message}`)
      throw error
    }
  }

  async initializeManager() {
    // A history that can't be read is logged and doesn't keep Bluetooth from starting.
    const stored = await printHost()
      .store.load(HistoryDevicesKey)
      .catch(error => PrintLogUtl.e(`读取历史打印机失败 ${error.message}`))
    this.historyDevices = stored ?? {}
    await this.ble.start()
    // Starting again would otherwise leave the old listeners in place, and each event would be
    // handled twice.
    for (const stop of this.subscriptions) stop()
    this.subscriptions = [
      this.ble.onStateChanged(state => this.onStateChanged(state)),
      this.ble.onDiscovered(device => this.onDiscovered(device)),
      this.ble.onDisconnected(id => this.onDisconnected(id)),
      this.ble.onValueChanged((_id, bytes) => this.notifyHandler(toBase64(bytes))),
    ]
  }

  private onStateChanged(state: string) {
    PrintLogUtl.i(`蓝牙状态发生变化${state}`)
    printHost().emit(BluetoothManagerDidUpdateState, {state})
    // Switched off, Bluetooth has lost every printer at once, so both maps are emptied and the
    // event names no device. Other states are only passed on.
    if (state !== 'off') return
    runInAction(() => this.connectedDevices.clear())
    this.connectedDeviceServices.clear()
    printHost().emit(BluetoothManagerDisconnectedPeripheral)
    printHost().emit(MqttUpdateIpAddr)
  }

  private onDiscovered(device: PrinterDevice) {
    // The name is tested as the printer sends it, before its mark is taken off.
    if (!this.isJvDeviceByName(device)) return
    // Must be asked before the device is kept. A printer heard again refreshes its entry without
    // calling the listener, which gets the whole list each time, not just the new one.
    const isNew = !this.devices.has(device.id)
    this.keep(withoutMark(device))
    if (isNew) this.scanResultCallBack?.(true, [...this.devices.values()])
  }

  private keep(device: PrinterDevice) {
    const {id, manufacturerData = ''} = device
    this.devices.set(id, {...device, address: id, manufacturerData})
  }

  private onDisconnected(id: string) {
    PrintLogUtl.i(` onDeviceDisconnected 蓝牙连接断开 ${logJson({peripheral: id})}`)
    const device = this.connectedDevices.get(id)
    // Ignores printers that aren't held as connected, such as one whose attempt was cut off early,
    // so nobody is told of a loss they never had a connection for.
    if (!device) return
    printerLogMd(ConnectState.disConnect, id)
    runInAction(() => this.connectedDevices.delete(id))
    this.connectedDeviceServices.delete(id)
    printHost().emit(BluetoothManagerDisconnectedPeripheral, device)
    printHost().emit(MqttUpdateIpAddr)
  }

  override async startScan(listener?: ScanResult) {
    PrintLogUtl.i('开始扫描蓝牙设备')
    // Replaces the listener of the search before. A search started without one, as scanAnew does,
    // fills the map silently.
    this.scanResultCallBack = listener
    this.devices.clear()
    // Comes before the flag is set: if the permission is refused by an error, no search is shown
    // as running.
    if (printHost().platform === 'android') await this.needScanPermission()
    this.isScanning = true
    await this.ble.scan(scanSeconds).catch(error => {
      this.isScanning = false
      throw error
    })
    PrintLogUtl.i('扫描蓝牙设备结束')
  }

  /** For whoever looks at the found printers later; nobody waits for it. */
  private scanAnew() {
    this.startScan().catch(error => PrintLogUtl.e(`扫描蓝牙设备失败 ${error.message}`))
  }

  override async stopScan() {
    await this.ble.stopScan()
    this.isScanning = false
    PrintLogUtl.i('停止扫描设备')
  }

  override isConnect(id: string) {
    return this.ble.isPeripheralConnected(id)
  }

  protected override async makeConnection(id: string, stopsScan: boolean) {
    PrintLogUtl.i(`开始蓝牙连接 设备= ${id}`)
    if (!id) {
      PrintLogUtl.e('蓝牙id不正确,请检查')
      throw new Error('蓝牙连接失败，请检查蓝牙是否可用')
    }
    if (await this.isReady(id)) return PrintLogUtl.i(`蓝牙已经连接,不需要重新连接 ${id}`)
    PrintLogUtl.i('蓝牙未连接,开始连接')
    try {
      await this.open(id, stopsScan)
    } catch (error: any) {
      PrintLogUtl.e(`蓝牙连接失败->${error.message} ${error.code ?? ''}`)
      this.cut(id) // the attempt may still be going on
      // The caller gets the error at once, while a new search fills the list again for the next
      // attempt.
      this.scanAnew()
      throw new Error('无法连接蓝牙打印机，尝试重启打印机。', {cause: error})
    }
  }

  private cut(id: string) {
    // Not waited for, and a failure is only logged, so the error that led here is the one the
    // caller sees.
    this.ble.disconnect(id).catch(error => PrintLogUtl.i(`断开失败 ${error.message}`))
  }

  private async open(id: string, stopsScan: boolean) {
    const begun = Date.now()
    PrintLogUtl.i('正在连接蓝牙...')
    await withinTime(connectMilliseconds, this.ble.connect(id), () => {
      printerLogMd(ConnectState.timeout, id)
      return new Error('连接超时')
    })
    const device = (await this.ble.getConnectedPeripherals()).find(peripheral => peripheral.id === id)
    if (!device) throw new Error(`${id} 不在已连接的设备中`)
    // Must come before monitorBroadcast, which works out the address from this map; a printer
    // connected by its id alone may not have been found by a search.
    this.keep(device)
    await this.monitorBroadcast(device)
    PrintLogUtl.i('自动停止扫描')
    if (stopsScan) await this.stopScan()
    await this.senPwdReal(id)
    printerLogMd(ConnectState.connect, id)
    PrintLogUtl.i('蓝牙已连接')
    PrintLogUtl.i(`蓝牙连接耗时->${Date.now() - begun}`)
    printHost().emit(MqttUpdateIpAddr)
  }

  /** Finds out where the printer takes bytes, and listens to what it sends back. */
  async monitorBroadcast(device: PrinterDevice): Promise<WriteCharacteristic> {
    const {id} = device
    PrintLogUtl.i(`保存连接设备 ${id}`)
    // A history that can't be saved must not spoil a working connection.
    await this.saveDevice(device).catch(error => PrintLogUtl.e(`保存打印机失败 ${error.message}`))
    const mac = await this.getDeviceMac(id)
    // The change goes through MobX, so that whoever shows the connected printers is told. The
    // place for bytes follows only after the services were read; until then a write to this
    // printer is refused.
    runInAction(() => this.connectedDevices.set(id, {...withoutMark(device), mac}))
    const place = await this.findCharacteristics(id)
    this.connectedDeviceServices.set(id, place)
    PrintLogUtl.i(`保存服务特征：${id} ${place.seviceId} ${place.characteristicsId}`)
    return place
  }

  private async findCharacteristics(id: string): Promise<WriteCharacteristic> {
    for (const {service, characteristic, properties} of await this.ble.retrieveServices(id)) {
      // Looked at before the way out below, so a characteristic that can do both is listened to
      // and written to. Listening isn't waited for: a printer that can't answer can still print.
      if (properties.includes('Notify'))
        this.ble
          .startNotification(id, service, characteristic)
          .catch(error => PrintLogUtl.e(`${id} 无法接收打印机的消息 ${error.message}`))
      if (properties.includes('Write')) return {seviceId: service, characteristicsId: characteristic}
    }
    // Connecting still succeeds without such a place; it is write that refuses, because of the
    // empty ids.
    return {seviceId: '', characteristicsId: ''}
  }

  async saveDevice(device: PrinterDevice) {
    const mac = await this.getDeviceMac(device.id)
    // Without an address the history would be of no use to getDeviceMac, so the printer isn't
    // remembered.
    if (!mac) return
    this.historyDevices[device.id] = {...device, mac}
    await printHost().store.save(HistoryDevicesKey, this.historyDevices)
  }

  override async getDeviceMac(id: string) {
    // The remembered address wins; a missing or empty one is worked out from the device as found.
    return this.historyDevices[id]?.mac || getMacByDevice(this.devices.get(id))
  }

  override async writeByDevice(device: PrinterDevice | undefined, data: string) {
    // Nothing to print counts as done, even without a printer.
    if (!data) return PrintLogUtl.i('写数据为空,直接返回resolved')
    try {
      if (!device) throw new Error('打印机未连接')
      await this.needConnection(device.id)
      await this.write(device.id, data)
    } catch (error) {
      PrintLogUtl.e(`写数据失败,打印失败 ：${logJson(error)}`)
      // Whatever went wrong, from a missing printer to a full timeout, callers get the same
      // message; the reason is in the cause and the log.
      throw new Error(connectionLost, {cause: error})
    }
  }

  protected override async write(id: string, data: string) {
    const {seviceId, characteristicsId} = this.connectedDeviceServices.get(id) ?? {}
    if (!seviceId || !characteristicsId) throw new Error(`${id} 没有获取到可用特征，打印失败`)
    const bytes = fromBase64(data)
    // A whole bill may go in one write: it has a second for each kilobyte.
    const limit = Math.max(writeMilliseconds, bytes.length)
    try {
      await withinTime(
        limit,
        this.ble.write(id, seviceId, characteristicsId, bytes),
        () => new Error('写数据超时，打印机可能缺纸'),
      )
    } catch (error) {
      // How much has arrived is unknown by now, so the connection is given up rather than used for
      // the next bill.
      this.cut(id)
      throw error
    }
  }

  override async disconnect(id: string, stopsService = false) {
    PrintLogUtl.i(`开始断开设备蓝牙连接 ${id}`)
    if (!id) return PrintLogUtl.i('当前无设备连接中,无需断开')
    // Returns before the service is stopped, even if that was asked for.
    if (!(await this.isConnect(id))) return PrintLogUtl.i('当前无设备未连接,无需断开')
    // The maps aren't touched here; the event of the disconnection clears them in onDisconnected.
    await this.ble.disconnect(id)
    PrintLogUtl.i(`已断开蓝牙连接 ${id}`)
    if (stopsService) await this.stopService()
  }

  override async stopService(scansAnew = true) {
    PrintLogUtl.i('正在停止服务...')
    PrintLogUtl.i('服务已停止')
    // The new search runs on unattended, whereas stopping is waited for. After a disconnection
    // that stops the service, a search therefore begins.
    if (scansAnew) this.scanAnew()
    else await this.stopScan()
  }
}

/** A final "L" marks the Bluetooth LE side of a printer that has both. It is no part of the name. */
function withoutMark(device: PrinterDevice): PrinterDevice {
  // Takes off one letter, and only on iOS: "X3L" becomes "X3". A device without a name comes back
  // unchanged.
  const {name} = device
  return printHost().platform === 'ios' && name?.endsWith('L') ? {...device, name: name.slice(0, -1)} : device
}
