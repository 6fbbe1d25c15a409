import {BleCommunicateSvc} from '../engine/bleCommunicateSvc'
import {tapCommand} from './log'
import {type ScanCallBack, TemplateCommunicateSvc} from './templateCommunicateSvc'
import {turns} from './turns'
import {BTType} from './types'

/** Bluetooth LE, with one printer at a time. */
export class TemplateBleSvc extends TemplateCommunicateSvc {
  readonly type = BTType.BLE
  private ble = new BleCommunicateSvc()
  private inTurn = turns()

  constructor() {
    super()
    this.ble.addNotifyObserver(data => this.notifyHandler(data))
  }

  get currConnDevice() {
    return [...this.ble.connectedDevices.values()].at(-1)
  }

  override start() {
    return this.ble.start()
  }

  override async startScan(callback?: ScanCallBack) {
    await this.ble.startScan(callback)
    this.isScanning = true
  }
  override async stopScan() {
    this.isScanning = false
    await this.ble.stopScan()
  }

  override async connect(id: string, stopsScan = false) {
    if (id !== this.currConnDeviceId) await this.disconnect()
    this.connectingDeviceId = id
    try {
      await this.ble.connect(id, stopsScan)
    } finally {
      this.connectingDeviceId = ''
    }
  }
  override isBleConnect(id: string) {
    return this.ble.isConnect(id)
  }

  override async write(command: string) {
    tapCommand(command)
    await this.inTurn(() => this.ble.writeByDevice(this.currConnDevice, command))
  }

  override getDeviceMac(id: string) {
    return this.ble.getDeviceMac(id)
  }
  override disconnect() {
    return this.ble.disconnect(this.currConnDeviceId)
  }
  override async stopService() {
    await this.disconnect()
    await this.ble.stopService(false)
  }
}
