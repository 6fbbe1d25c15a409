import {osVersion} from 'expo-device'
import type {HostProduct, PrintSvcConfig} from 'print-module/service'
import {Platform} from 'react-native'
import {alertConfirm} from '@/component/dialogs/alert'
import {messageOf} from '@/component/dialogs/busy'
import {Toast} from '@/component/dialogs/toast'
import type {ScreenNavigation} from '@/component/screens/screen'
import {appNavigation} from '@/component/screens/screen/appNavigation'
import {envConfig, getDeviceType, getProductCode} from '@/core/env'
import {UserStore} from '@/core/session/userStore'
import {singletonStore} from '@/core/store'
import {appVersion} from '@/platform/app-info'
import {PrintApi} from './printApi'
import {PrintStore, printConnectType} from './printStore'

type Ticket = {
  /** Printer commands, as the server answers them for a Bluetooth configuration. */
  printData?: string
  /** The job's number with the server: a job is never printed twice. */
  globalId?: string
  /** Told when it is out. */
  callback?: () => void
  navigation?: ScreenNavigation
}

type Failure = Error & {code?: number}

const notSetUp = -1
const tickets = '2'

/** The app's own side of printing: the user's configurations, and the printer beside his phone. */
@singletonStore
export class AppPrintSvc {
  private loading?: ReturnType<AppPrintSvc['load']>

  constructor(
    private printApi: PrintApi,
    private userStore: UserStore,
    private printStore: PrintStore,
  ) {}

  /** What talks to printers, ready for this user. Loaded when it is first needed. */
  printing() {
    this.loading ??= this.load().catch(error => {
      this.forget()
      throw error
    })
    return this.loading
  }
  private async load() {
    const {printing} = await import('./printing')
    printing.svc.printerList = this.rows
    await printing.svc.setConfig(this.config)
    return printing
  }
  private forget() {
    this.loading = undefined
  }

  /** A copy: the print service completes it. */
  private get rows() {
    return (this.printStore.printerConfigs ?? []).map(row => ({...row}))
  }
  private get hasBluetooth() {
    return this.rows.some(({connectTypeId}) => connectTypeId === printConnectType.printConnectTypeBluetooth)
  }

  private get product(): HostProduct {
    const {uniCode, depName, mobile, sessionId} = this.userStore.user
    return {
      product: getProductCode(),
      productVersion: appVersion,
      systemVersion: osVersion ?? String(Platform.Version ?? ''),
      sn: uniCode,
      shop: depName,
      deviceno: mobile,
      url: `${this.userStore.serverConfig.baseURL}api.do`,
      sessionid: sessionId || undefined,
      isReviewer: this.userStore.isReviewer,
    }
  }

  private get config(): Partial<PrintSvcConfig> {
    const {product, printApi} = this
    return {
      needScene: true,
      applicationName: '禾帆工厂版',
      isProduct: envConfig.IS_PRODUCT_ENV,
      productInfo: product,
      getProductInfo: () => product,
      logHandle: text => qxlog(`打印log: ${text}`),
      getPrinterTypes: async () => (await import('print-module/engine/models')).printerTypes,
      async checkFirmwareUpgrade(mac, printerType) {
        const {data} = await printApi.firmwareCheckUpgrade({mac, printerType}).catch(() => ({data: undefined}))
        return data ?? {upgradeFlag: 0}
      },
      disConnectNotiy: () =>
        printApi
          .printerDisconnect({deviceType: getDeviceType()})
          .catch(error => qxlog(`disConnectNotiy ${messageOf(error)}`)),
      savePrinterMac: request =>
        printApi.savePrintConfig(request as object).catch(error => qxlog(`savePrinterMac ${messageOf(error)}`)),
      // The answer has its list in `row`.
      getmySelfBleMacs: async () => ((await printApi.getMyPrinterMacs({sn: product.sn})) as {row?: string[]}).row,
    }
  }

  /** A session begins: whatever was loaded for the last user works for this one from now on. */
  setBlePrintConfig() {
    if (this.loading) this.printing().then(({svc}) => svc.setConfig(this.config))
  }

  /** Never fails: what went wrong is shown here. */
  async getPrintConfig() {
    try {
      const configs = await this.printStore.fetchPrinterConfigs()
      if (!configs) return
      qxlog(`获取打印配置成功, 打印配置列表： ${JSON.stringify(configs)}`)
      if (!this.hasBluetooth && !this.loading) return
      const {svc} = await this.printing()
      svc.printerList = this.rows
    } catch (error) {
      qxlog(`获取打印配置失败 ${JSON.stringify(messageOf(error))}`)
      if (messageOf(error)) Toast.show(messageOf(error))
    }
  }

  async getConfigAndSyncPrinterMac() {
    await this.getPrintConfig()
    if (!this.hasBluetooth || !this.loading) return
    const {svc} = await this.printing()
    await svc.synUUIDByPrinterList()
    await this.holdPrinter()
  }

  /**
   * Prints tickets on the printer beside the phone. Settles when they are out. A failure is told here, and offered again;
   * it rejects without a message once the user has given it up.
   */
  async printBarCode({printData, globalId, callback, navigation = appNavigation}: Ticket): Promise<void> {
    if (!printData) return
    try {
      await this._printCommand(printData, tickets, globalId)
    } catch (error) {
      const {code, message} = error as Failure
      if (code === notSetUp) {
        if (await alertConfirm('未连接打印机，去连接？')) navigation.push('PrinterListScreen')
        return
      }
      const options = {title: '打印失败', cancleTitle: '不打印了', confirmTitle: '重新打印'}
      if (!(await alertConfirm(message, undefined, undefined, options))) throw new Error('', {cause: error})
      return this.printBarCode({printData, callback, navigation})
    }
    Toast.show('打印成功')
    callback?.()
  }

  /** Rejects with what kept it. */
  async _printCommand(content: string, sceneId = tickets, globalIds?: string) {
    qxlog(`打印条码 ${sceneId}`)
    const {svc} = await this.printing()
    await new Promise<void>((resolve, reject) => {
      svc.printCommand(content, result => (result instanceof Error ? reject(result) : resolve()), {sceneId, globalIds})
    })
    qxlog('打印条码成功')
  }
  async _printBills(contents: string[], globalIds?: string) {
    const {svc} = await this.printing()
    await new Promise<void>((resolve, reject) => {
      const told = (result: unknown) => (result instanceof Error ? reject(result) : resolve())
      svc.printBills(contents, told, {sceneId: '1', globalIds})
    })
    qxlog('打印完成')
  }

  /** A phone that keeps its printer prints for others too. */
  private async holdPrinter() {
    const {svc} = await this.printing()
    if (svc.bleOne2MoreModel) return
    await svc.printConnnect(tickets).catch(error => qxlog(`连接error ${messageOf(error)}`))
  }

  async connectInForeground() {
    if (!this.loading) return
    const {svc} = await this.printing()
    svc.handleAppStateChange('active')
    await this.holdPrinter()
  }

  async disConnectInBackground() {
    if (!this.loading) return
    const {svc} = await this.printing()
    svc.disConnectByDevice()
  }
}
