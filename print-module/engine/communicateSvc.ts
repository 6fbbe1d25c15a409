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
  /** Empty unless a connection is being made. */
  connectingDeviceId = ''
  readonly connectedDevices = observable.map<string, PrinterDevice>({}, {deep: false})
  productInfo?: ProductInfo
  protected scanResultCallBack?: ScanResult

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
    const device = this.connectedDevices.get(id) ?? {id, name: ''}
    if (!wantsPassword(device.name ?? '')) return PrintLogUtl.i('没有设备 或者不需要发送密码')
    await this.writeByDevice(device, toBase64(toUtf8(printHost().settings.printerPassword)))
    PrintLogUtl.i('发送密码完成')
  }
}
