import {runInAction} from 'mobx'
import {labelsOf} from 'print-module/engine/labels'
import {alertConfirm} from '@/component/dialogs/alert'
import {messageOf} from '@/component/dialogs/busy'
import {Toast} from '@/component/dialogs/toast'
import type {ScreenNavigation} from '@/component/screens/screen'
import {appNavigation} from '@/component/screens/screen/appNavigation'
import {showPrinted} from '@/core/api/prints'
import {useGlobalData} from '@/core/inject'
import {logBridge} from '@/core/log/logBridge'
import {withoutSecrets} from '@/core/log/withoutSecrets'
import {UserStore} from '@/core/session/userStore'
import {singletonStore} from '@/core/store'
import {printPdf} from '@/platform/print-pdf'
import {PrintApi} from './printApi'
import {type PrinterConfig, PrintStore, printConnectType} from './printStore'
import {printRelayed, relayProductOf} from './relayed'
import {askForNext, isPartlyPrinted, labelsFrom} from './reprint'
import {productOf, svcConfig} from './svcConfig'
import {type TicketsOf, TicketWork} from './ticketWork'
import {noted, tellUnfinished} from './unfinished'

type Ticket = {
  /** Printer commands, as the server answers them for a Bluetooth configuration. */
  printData?: string
  /** The job's number with the server: a job is never printed twice. */
  globalId?: string
  /** Told when it is out. */
  callback?: () => void
  navigation?: ScreenNavigation
  /** Shown there, and remembered, until they are out. */
  tickets?: TicketsOf
  /** By which the user says which one came out last. */
  packageNos?: string[]
}

type Releasing = {connectTypeIds?: number | string; globalId?: string; disconnectAddress?: string[]}

type Failure = Error & {code?: number}

const notSetUp = -1
/** Where tickets are printed. */
const scene = '2'

showPrinted(({url: shareUrl, title}) => {
  if (!printPdf?.(shareUrl)) appNavigation.push('PreviewFDFScreen', {shareUrl, title, print: !!printPdf})
})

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
    const {printing} = await import('./printing').catch(cause => {
      throw new Error('打印组件没有加载成功，请检查网络，或刷新页面后重试', {cause})
    })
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

  private get config() {
    const config = svcConfig(productOf(this.userStore), this.printApi)
    return {
      ...config,
      printStateHandle: (message: string) => {
        this.lastTaken?.note()
        config.printStateHandle?.(message)
      },
    }
  }
  /** The last tickets that a printer has taken whole. */
  private lastTaken?: TicketWork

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
      this.joinRelay()
    } catch (error) {
      qxlog(`获取打印配置失败 ${JSON.stringify(messageOf(error))}`)
      if (messageOf(error)) Toast.show(messageOf(error))
    }
  }

  /** Goes on with what could not begin before. */
  private joinRelay() {
    if (this.hasBluetooth) this.initMqttSvc().catch(error => qxlog(`initMqttSvc ${messageOf(error)}`))
  }
  /** From now on this phone prints for others, as long as it holds its printer. */
  async initMqttSvc() {
    const {svc, relay} = await this.printing()
    await relay.init(relayProductOf(this.userStore), {
      printByData: job => printRelayed(svc, job),
      disConnectPrinter(request) {
        qxlog(`断开指定打印机连接${JSON.stringify(request)}`)
        svc.disConnectByDevice(request.macOrName)
      },
      uploadLogFile: count => this.uploadLocalLogFile(count),
      onRecovered: () => this.holdPrinter(),
    })
  }

  /** The newest ones, one by one. */
  async uploadLocalLogFile(count: number) {
    const days = (await logBridge.allFilesInfo()).slice(0, count)
    for (const day of days)
      await logBridge.uploadLogFile(day).catch(error => qxlog(`uploadLogFile ${messageOf(error)}`))
    qxlog(`上传最近${count}天日志`)
  }

  async getConfigAndSyncPrinterMac() {
    tellUnfinished(this.userStore.user.userId).catch(error => qxlog(`unfinished ${messageOf(error)}`))
    await this.getPrintConfig()
    if (!this.hasBluetooth || !this.loading) return
    const {svc} = await this.printing()
    await svc.synUUIDByPrinterList()
    await this.holdPrinter()
  }

  /**
   * Prints tickets on the printer beside the phone, from the first or from that on which the user goes on. Settles when
   * they are out. A failure is told here, and offered again; it rejects without a message once the user has given it up.
   */
  async printBarCode(ticket: Ticket, first?: number): Promise<void> {
    const {printData, callback, tickets} = ticket
    if (!printData) return
    const {packageNos = labelsOf(printData).map((_, at) => String(at + 1))} = ticket
    const work = new TicketWork(this.userStore.user.userId, packageNos, tickets, first)
    let isOut: string | undefined
    try {
      isOut = await this.untilOut(ticket, first ?? 1, work)
    } finally {
      work.end(!!isOut)
    }
    if (!isOut) return
    runInAction(() => {
      this.lastTaken = work
    })
    Toast.show(isOut)
    callback?.()
  }

  /** Answers what can be said of it; nothing where there is no printer. */
  private async untilOut(ticket: Ticket, first: number, work: TicketWork): Promise<string | undefined> {
    const {printData = '', globalId, tickets, navigation = appNavigation} = ticket
    if (first > work.packageNos.length) return '菲票都打完了'
    // A record has a note of its own.
    const isRecord = tickets && !tickets.bundleId
    const note = isRecord ? undefined : ({userId: this.userStore.user.userId, work: 'tickets'} as const)
    const onTaken = (count: number) => work.hasTaken(first - 1 + count)
    try {
      return await noted(note, () => this._printCommand(labelsFrom(first, printData), scene, globalId, onTaken))
    } catch (error) {
      work.hasBegun ||= isPartlyPrinted(error)
      // Signed out meanwhile: he is told, but nothing is printed in his name any more.
      if (this.userStore !== useGlobalData(UserStore)) throw error
      const {code, message} = error as Failure
      if (code === notSetUp) {
        if (await alertConfirm('未连接打印机，去连接？')) navigation.push('PrinterListScreen')
        return
      }
      const next = await askForNext(message, work)
      if (!next) throw new Error('', {cause: error})
      return this.untilOut({...ticket, globalId: undefined}, next, work)
    }
  }

  /** Answers what can be said of it. Rejects with what kept it. */
  async _printCommand(content: string, sceneId = scene, globalIds?: string, onTaken?: (count: number) => void) {
    qxlog(`打印条码 ${sceneId}`)
    const {svc} = await this.printing()
    const told = await new Promise<string>((resolve, reject) => {
      const hear = (result: Error | {message: string}) =>
        result instanceof Error ? reject(result) : resolve(result.message)
      svc.printCommand(content, hear, {sceneId, globalIds, onTaken})
    }).catch(error => {
      qxlog(`打印条码失败 ${messageOf(error)}`)
      throw error
    })
    qxlog('打印条码成功')
    return told
  }
  _printBill = (content: string, globalIds?: string) => this._printBills([content], globalIds)
  async _printBills(contents: string[], globalIds?: string) {
    const {svc} = await this.printing()
    await new Promise<void>((resolve, reject) => {
      const told = (result: unknown) => (result instanceof Error ? reject(result) : resolve())
      svc.printBills(contents, told, {sceneId: '1', globalIds})
    })
    qxlog('打印完成')
  }

  // Callers of older ways to print find these; there is nothing to do any more.
  printBill(..._asked: unknown[]) {}
  btServerPrint(..._asked: unknown[]) {}
  getBTPrintDataXml(..._asked: unknown[]) {}
  handleAferPrintedDisconnect(..._asked: unknown[]) {}
  async fetchPrintData(..._asked: unknown[]) {}
  async blePrint(asked?: unknown, ..._more: unknown[]) {
    qxlog(`蓝牙打印 ${JSON.stringify(withoutSecrets(asked))}`)
  }

  /** The printer settings were left without saving. */
  async returnToOwn() {
    const {svc} = await this.printing()
    // The printer that somebody else has used on this phone is none of his.
    if (!this.hasBluetooth) return svc.disMatchBleDevice()
    await svc.returnTo(scene)
    await this.holdPrinter()
  }
  /** Its configuration was deleted. */
  async releasePrinter({id, scene}: PrinterConfig) {
    const {svc} = await this.printing()
    svc.printerList = svc.printerList.filter(row => row.id !== id)
    await svc.deleteBleCacheID(String(scene))
  }

  /** A phone that keeps its printer prints for others too. */
  private async holdPrinter() {
    const {svc} = await this.printing()
    if (this.hasBluetooth && !svc.bleOne2MoreModel) await this.connectBle()
  }

  /** Ahead of a print, which connects by itself. */
  async connectBle() {
    const {svc} = await this.printing()
    await svc.printConnnect(undefined, scene).catch(error => qxlog(`连接error ${messageOf(error)}`))
  }
  async disconnectBle() {
    const {svc} = await this.printing()
    svc.disConnectByDevice()
  }
  async isBleConnect() {
    const {svc} = await this.printing()
    return svc.isBleConnect(scene)
  }
  /** Each notice counts once. */
  handleRemoteDisconnect(id: string) {
    if (id === this.pushId) return
    this.pushId = id
    this.disconnectBle().catch(error => qxlog(`断开error ${messageOf(error)}`))
  }
  private pushId = ''
  async setBleOne2MoreModel(isOn: boolean) {
    const {svc} = await this.printing()
    await svc.setBleOne2MoreModel(isOn)
  }

  /** Whose scene is a number: rows of other hosts carry it so. */
  getBarCodePrintConfig() {
    return this.configOf(({scene, connectTypeId}) => scene === 2 || connectTypeId === 2)
  }
  getBillPrintConfig() {
    return this.configOf(({scene}) => scene === 1)
  }
  private configOf(isMeant: (row: {scene?: unknown; connectTypeId?: number}) => boolean) {
    return this.printStore.printerConfigs?.find(isMeant)
  }

  async connectInForeground() {
    if (!this.loading) return
    const {svc, relay} = await this.printing()
    svc.handleAppStateChange('active')
    relay.reConnectMqtt()
    relay.scheduleUpdate()
    this.joinRelay()
    await this.holdPrinter()
  }

  async disConnectInBackground() {
    if (!this.loading) return
    const {svc, relay} = await this.printing()
    svc.disConnectByDevice()
    relay.disconnectMqtt()
  }

  /** Asks other phones to let a printer go. */
  async disconnectPrinter({connectTypeIds = '', globalId = '', disconnectAddress = []}: Releasing) {
    const {svc, relay} = await this.printing()
    if (String(connectTypeIds).includes('1')) svc.postBlePrintData({}, 'fetch', globalId)
    if (disconnectAddress.length) await relay.disconnectPrinter(disconnectAddress)
  }
}
