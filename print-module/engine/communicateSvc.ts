import {observable} from 'mobx'
import {toBase64, toUtf8} from './bytes'
import {printHost} from './host'
import {PrintLogUtl} from './log'
import {isPrinterName, wantsPassword} from './prefixes'
import type {PrinterDevice, ProductInfo} from './types'

type Observer = (base64: string) => void
export type ScanResult = (isFound: true, devices: PrinterDevice[]) => void

/** A way to printers. What it has in common whatever carries the bytes. */
export class CommunicateSvc {
  isScanning = false
  /** Empty unless a connection is being made. */
  connectingDeviceId = ''
  readonly connectedDevices = observable.map<string, PrinterDevice>({}, {deep: false})
  productInfo?: ProductInfo
  protected scanResultCallBack?: ScanResult
  private observers = new Map<string, Observer>()
  private lastObserver = 0

  async start(): Promise<void> {
    throw new Error('需要子类实现')
  }
  async startScan(_listener?: ScanResult): Promise<void> {}
  async stopScan(): Promise<void> {}
  async connect(_id: string, _stopsScan = false): Promise<void> {}
  async writeByDevice(_device: PrinterDevice | undefined, _data: string): Promise<void> {}
  async getDeviceMac(_id: string): Promise<string | undefined> {
    return undefined
  }
  async disconnect(_id: string, _stopsService = false): Promise<void> {}
  async isConnect(_id: string): Promise<boolean> {
    return false
  }
  async stopService(_scansAnew = true): Promise<void> {}

  /** Answers the key under which the observer can be taken out again. */
  addNotifyObserver(observer: Observer): string {
    const key = String(++this.lastObserver)
    this.observers.set(key, observer)
    return key
  }
  removeNotifyObserver(key: string) {
    this.observers.delete(key)
  }
  notifyHandler(base64: string) {
    for (const observer of [...this.observers.values()]) observer(base64)
  }

  isJvDeviceByName({name}: PrinterDevice): boolean {
    if (!name || (name.endsWith('L') && printHost().platform === 'android')) return false
    return isPrinterName(name)
  }

  /** Some printers print nothing before they have heard the password. */
  protected async senPwdReal(id: string) {
    const device = this.connectedDevices.get(id) ?? {id, name: ''}
    if (!wantsPassword(device.name ?? '')) return PrintLogUtl.i('没有设备 或者不需要发送密码')
    await this.writeByDevice(device, toBase64(toUtf8(printHost().settings.printerPassword)))
    PrintLogUtl.i('发送密码完成')
  }
}
