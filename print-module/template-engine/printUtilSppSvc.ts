import {toBase64, toUtf8} from '../engine/bytes'
import {printHost} from '../engine/host'
import {logJson} from '../engine/json'
import type {PrinterDevice} from '../engine/types'
import {LogUtl, tapCommand} from './log'
import {QXPrintUtilManager} from './printUtilManager'
import {type ScanCallBack, TemplateCommunicateSvc} from './templateCommunicateSvc'
import {BTType, traitsOf} from './types'

const retryMilliseconds = 5000

/** Classic Bluetooth. */
export class PrintUtilSppSvc extends TemplateCommunicateSvc {
  readonly type = BTType.SPP
  currConnDevice?: PrinterDevice
  private scanCallBack?: ScanCallBack
  private subscriptions: (() => void)[] = []
  private stopRetry = () => {}

  override async start() {
    LogUtl.i('开始初始化服务')
    await QXPrintUtilManager.initialize()
    LogUtl.i('初始化完成')
    this.unsubscribe()
    this.subscriptions = [
      QXPrintUtilManager.on('sppDiscoveryDevice', device => {
        if (!this.scanCallBack) return
        LogUtl.i(`收到扫描设备结果:${logJson(device)}`)
        this.scanCallBack(true, device)
      }),
      QXPrintUtilManager.on('sppBluetoothState', state => {
        LogUtl.i(`收到sppBluetoothState状态变化:${logJson(state)}`)
        if (['0', '1'].includes(state.code ?? '1')) this.forgetDevice()
      }),
      QXPrintUtilManager.on('sppNotifyReadData', ({message}) => this.notifyHandler(message)),
    ]
  }
  private unsubscribe() {
    for (const stop of this.subscriptions) stop()
    this.subscriptions = []
  }
  private forgetDevice() {
    this.stopRetry()
    LogUtl.i(`设置当前连接设备id: ${this.currConnDeviceId}`)
    this.currConnDevice = undefined
  }

  override async startScan(callback?: ScanCallBack) {
    this.scanCallBack = callback
    LogUtl.i('开始扫码蓝牙设备')
    this.isScanning = true
    try {
      await QXPrintUtilManager.startScan()
    } catch (error) {
      this.isScanning = false
      throw error
    }
  }
  override async stopScan() {
    LogUtl.i('停止扫码蓝牙设备')
    this.isScanning = false
    await QXPrintUtilManager.stopScan()
  }

  override async connect(id: string) {
    LogUtl.i('连接蓝牙设备,先断开之前连接')
    this.disconnect(true)
    LogUtl.i('连接蓝牙')
    await this.connected(id)
    const {printerPassword} = printHost().settings
    if (!printerPassword || !traitsOf(this.currDefaultPrinterType).needsPassword) return
    LogUtl.i('发送密码')
    this.write(toBase64(toUtf8(printerPassword))).catch(() => {}) // logged, and disconnects
  }

  private connected(id: string) {
    return new Promise<void>((resolve, reject) => {
      const stop = QXPrintUtilManager.on('sppConnectStateChange', state => {
        this.stopRetry()
        if (state.code === '-1') return
        stop()
        this.connectingDeviceId = ''
        LogUtl.i(`收到sppConnectStateChange状态变化:${logJson(state)}`)
        if (state.code !== '0') return reject(Object.assign(new Error(state.message), {errorCode: state.code}))
        LogUtl.i(`设置当前连接设备id: ${id}`)
        this.currConnDevice = {id}
        LogUtl.i('蓝牙已连接')
        LogUtl.i('停止蓝牙扫描')
        this.stopScan().catch(error => LogUtl.e(`停止蓝牙扫描失败 ${error.message}`))
        resolve()
      })
      this.connectingDeviceId = id
      LogUtl.i('正在连接蓝牙...')
      QXPrintUtilManager.connect(id)
    })
  }

  /** Doesn't wait for the printer to be gone, but asks again until it is. */
  override async disconnect(isForced = false) {
    LogUtl.e('断开连接')
    if (!isForced && !this.currConnDeviceId) return LogUtl.i('当期没有打印机连接，不需要断开')
    this.stopRetry()
    LogUtl.i('开始断开连接')
    QXPrintUtilManager.disconnect()
    this.retryLater()
  }
  private retryLater() {
    this.stopRetry = printHost().after(retryMilliseconds, () => {
      LogUtl.i('开始重试断开连接')
      QXPrintUtilManager.disconnect()
      this.retryLater()
    })
  }

  override async write(command: string) {
    this.stopRetry()
    tapCommand(command)
    try {
      await QXPrintUtilManager.writeWithPromise(command)
    } catch (error) {
      const {message} = error as Error
      LogUtl.e(`写入失败 ${message}`)
      this.disconnect()
      throw message === '数据传输失败' ? new Error('数据传输失败\n与打印机连接可能已断开，请重试') : error
    }
  }

  override async getDeviceMac(): Promise<never> {
    throw new Error('SPP 模式没有deviceMac')
  }

  override async stopService() {
    LogUtl.i('停止服务')
    this.disconnect()
    this.unsubscribe()
    this.forgetDevice() // nothing will tell any more that it is gone
    await this.stopScan()
  }
}
