import {observable} from 'mobx'
import {toBase64, toUtf8} from './bytes'
import {printHost} from './host'
import {PrintLogUtl} from './log'
import {Notifier} from './notifier'
import {isPrinterName, wantsPassword} from './prefixes'
import type {PrinterDevice, ProductInfo} from './types'

export type ScanResult = (isFound: true, devices: PrinterDevice[]) => void

/** A way to printers. What it has in common whatever carries the bytes. */
export class CommunicateSvc extends Notifier {
  isScanning = false
  readonly connectedDevices = observable.map<string, PrinterDevice>({}, {deep: false})
  productInfo?: ProductInfo
  protected scanResultCallBack?: ScanResult
  /** The connections being made. */
  readonly connecting = new Map<string, Promise<void>>()

  /** The last of them, or empty. */
  get connectingDeviceId() {
    return [...this.connecting.keys()].at(-1) ?? ''
  }

  async start(): Promise<void> {
    throw new Error('需要子类实现')
  }
  async startScan(_listener?: ScanResult): Promise<void> {}
  async stopScan(): Promise<void> {}
  /** Whoever wants the same printer meanwhile gets the same connection. */
  connect(id: string, stopsScan = false): Promise<void> {
    const connection =
      this.connecting.get(id) ?? this.makeConnection(id, stopsScan).finally(() => this.connecting.delete(id))
    this.connecting.set(id, connection)
    return connection
  }
  protected async makeConnection(_id: string, _stopsScan: boolean): Promise<void> {}
  /** A connection without a record was cut short when it was made. */
  protected async isReady(id: string) {
    return this.connectedDevices.has(id) && this.isConnect(id)
  }
  protected async needConnection(id: string) {
    if (this.connecting.has(id) || !(await this.isReady(id))) await this.connect(id)
  }
  /** Over the connection that there is. When it fails, the connection goes too: half a command is left in the printer. */
  protected async write(_id: string, _data: string): Promise<void> {}
  async writeByDevice(_device: PrinterDevice | undefined, _data: string): Promise<void> {}
  async getDeviceMac(_id: string): Promise<string | undefined> {
    return undefined
  }
  async disconnect(_id: string, _stopsService = false): Promise<void> {}
  async isConnect(_id: string): Promise<boolean> {
    return false
  }
  async stopService(_scansAnew = true): Promise<void> {}

  isJvDeviceByName({name}: PrinterDevice): boolean {
    if (!name || (name.endsWith('L') && printHost().platform === 'android')) return false
    return isPrinterName(name)
  }

  /** Before Android 12 a search for devices counts as a way to learn where the user is. */
  requestAccessFineLocationPermission(): Promise<boolean> {
    return printHost().spp.requestScanPermission({
      title: '搜索蓝牙需要定位',
      message: '搜索蓝牙需要定位权限，请赋予定位权限',
      buttonNeutral: '稍后',
      buttonNegative: '取消',
      buttonPositive: '同意',
    })
  }
  protected async needScanPermission() {
    if (!(await this.requestAccessFineLocationPermission())) throw new Error('当前定位功能被关闭，无法发现蓝牙设备')
  }

  /** Some printers print nothing before they have heard the password. */
  protected async senPwdReal(id: string) {
    const {printerPassword} = printHost().settings
    const {name = ''} = this.connectedDevices.get(id) ?? {}
    if (!printerPassword || !wantsPassword(name)) return PrintLogUtl.i('没有设备 或者不需要发送密码')
    await this.write(id, toBase64(toUtf8(printerPassword)))
    PrintLogUtl.i('发送密码完成')
  }
}
