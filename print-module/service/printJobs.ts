import {printHost} from '../engine/host'
import {logJson} from '../engine/json'
import {PrintLogUtl} from '../engine/log'
import {modelOf} from '../engine/models'
import {withinTime} from '../engine/timeLimit'
import {type PrintTask, TaskState, TcpContentType} from '../engine/types'
import {sleep, uuid} from '../engine/util'
import {BusyPrinter} from './busyPrinter'
import {nativeDevice} from './nativeDevice'
import {billNoOf, decorate, type ShownTask} from './shownTask'
import {
  engineProduct,
  type PrintCallBack,
  PrintError,
  type PrintOptions,
  type PrintResult,
  type PrintSvcConfig,
} from './types'

type Content = {contentType: TcpContentType; content: string}
type Printer = {deviceId: string; typeId: number}
type Waiting = {resolve: () => void; reject: (error: Error) => void}

const connectSeconds = 20
const againSeconds = 2
/** The phone itself lets the printer go 10 s after its last print. */
const [watchedMilliseconds, watchMilliseconds] = [9000, 1800]
/** Tasks that have failed and are kept to be printed again. */
const mostFailed = 50
const notReached = '1.请确认打印机是否打开\n 2.请确认他人是否已连接该打印机'
const offTexts: Record<number, string> = {101: '蓝牙未打开，请打开蓝牙权限', 102: '蓝牙未开启，请开启蓝牙'}
/** Without paper, too, a printer takes tickets into its memory. Only some models can be asked whether they print. */
const printedBy = (typeId: PrintTask['printerType']): PrintResult => ({
  code: 0,
  message: modelOf(typeId).hasPrintCheck ? '打印成功' : '已发送到打印机',
})
const nothing: PrintResult = {code: 0, message: ''}
const notSetUp = () => new PrintError('打印机未连接或未选择打印机类型', -1)

/** Something to print: what, and where. Where nothing says the printer, it is the current one. */
export type PrintJob = Content & Omit<PrintOptions, 'globalIds'> & Partial<Printer> & {globalId?: string}

/** From a print to the ticket, and whoever is to hear of it. */
export abstract class PrintJobs extends BusyPrinter {
  printerTasks: ShownTask[] = []
  failePrinterTasks: ShownTask[] = []
  private waiting = new Map<string, Waiting>()
  private hasLoaded = false
  private watched?: PrintTask

  /** Called anew for each user. */
  setConfig(config: Partial<PrintSvcConfig>) {
    Object.assign(this.config, config)
    void this.setDisConnectConfig()
    this.ready = this.initTamroPrintSvc()
    this.ready.catch(error => this.logHandle(`initTamroPrintSvc ${logJson(error)}`))
    return this.ready
  }

  async initTamroPrintSvc() {
    const product = engineProduct(await this.askHost(), this.btType)
    const engine = this.tamroPrintSvc
    PrintLogUtl.setSentryHandler(this.config.sentryHandle)
    PrintLogUtl.setDebug(true, line => this.logHandle(`bt->${line}`))
    await engine.init(product, {refreshPrintTask: task => this.onTask(task)})
    // The engine starts once; its user may be another by now.
    engine.productInfo = product
    engine.communicateSvc.productInfo = product
    if (this.hasLoaded) return
    this.hasLoaded = true
    await this.loadLocalData()
  }

  /** Fails in time where the printer of that scene, or of that address, can't be reached. */
  async printConnnect(_ignored?: unknown, sceneId?: string, mac?: string) {
    await this.ready
    const {deviceId: id, typeId} = await this.printerOf(this.isSupportScene() ? {sceneId, macAddress: mac} : {})
    if (!id || !typeId) throw notSetUp()
    try {
      await this.connectToDevice(id)
      this.postConnectSuccess()
    } catch (error) {
      this.startScan(undefined, id).catch(error => this.logHandle(`扫描失败 ${logJson(error)}`))
      void this.disConnect()
      throw error
    }
  }
  /** Tries the current printer again and again until the time is over. */
  async connectToDevice(id = this.currMatchBleDeviceID, end = Date.now() + connectSeconds * 1000): Promise<void> {
    if (!id) throw notSetUp()
    try {
      await withinTime(end - Date.now(), this.connect(id), () => new PrintError(notReached, 999))
    } catch (error) {
      const {errorCode = 0} = error as {errorCode?: number}
      if (offTexts[errorCode]) throw new PrintError(offTexts[errorCode], errorCode)
      if (Date.now() + againSeconds * 1000 >= end) throw new PrintError(notReached, 999, {cause: error})
      await this.setTimeoutPromise(againSeconds)
      return this.connectToDevice(id, end)
    }
  }
  /** To be raced against what may take too long. */
  async timeoutPromise(seconds = 1): Promise<never> {
    await this.setTimeoutPromise(seconds)
    throw new PrintError(notReached, 999)
  }
  async setTimeoutPromise(seconds = 1) {
    await sleep(seconds * 1000)
    return ''
  }
  async isBleConnect(sceneId: string) {
    await this.ready
    const printer = await this.getBleDeviveIdByScene(sceneId)
    return !!printer && this.tamroPrintSvc.isConnect(printer.deviceId)
  }

  /** Settles when the ticket is out, and rejects with what kept it. */
  async print(job: PrintJob): Promise<PrintResult> {
    this.stopTimmer?.()
    this.stopTimmer = undefined
    try {
      await this.ready
      await this.checkPermission(job.globalId)
      const task = await this.taskOf(job)
      await this.inQueue(task)
      this.postPrintEvent({event: 'ble-print'})
      return printedBy(task.printerType)
    } catch (error) {
      this.postPrintEvent({event: 'ble-print'}, error as Error)
      throw error
    }
  }

  /** Nobody waits for it: what becomes of it shows in the list of tasks. */
  newPrintData(job: PrintJob) {
    this.print(job).catch(error => this.logHandle(`newPrintData ${logJson(error)}`))
  }

  /** Another print may change the current printer meanwhile. */
  protected async printerOf({deviceId, typeId, sceneId, macAddress}: Partial<PrintJob>): Promise<Partial<Printer>> {
    const current = {deviceId: this.currMatchBleDeviceID, typeId: this.currDefaultPrinterType?.id}
    if (deviceId) return {deviceId, typeId: typeId ?? current.typeId}
    return sceneId || macAddress ? ((await this.getPrintDeviceId(sceneId, macAddress)) ?? {}) : current
  }
  private async taskOf(job: PrintJob): Promise<PrintTask> {
    const {contentType, content, globalId = uuid(), sceneId, macAddress, retry: reTry, onTaken} = job
    const {deviceId, typeId: printerType} = await this.printerOf(job)
    if (!deviceId || !printerType) {
      this.postBlePrintData({error: '未获取到打印机UUID'}, 'fail', globalId)
      throw macAddress ? new PrintError('当前无打印机连接', 999) : notSetUp()
    }
    return {sceneId, contentType, printerType, content, deviceId, globalId, reTry, taskId: uuid(), onTaken}
  }

  private inQueue(task: PrintTask) {
    if (!this.printerTasks.length) this.sendTaskNotify('打印任务已添加,正在打印...', '0', true)
    return new Promise<void>((resolve, reject) => {
      this.waiting.set(task.taskId ?? '', {resolve, reject})
      // What becomes of it is told by its state; this run may fail for another task.
      this.tamroPrintSvc.addPrintTask(task).catch(() => {})
    })
  }

  /** Fails with what the user has to do. */
  async checkPermission(globalId?: string) {
    const {platform, requestBluetoothPermission} = printHost()
    if (platform !== 'ios' || !requestBluetoothPermission || (await requestBluetoothPermission())) return
    this.postBlePrintData({error: '蓝牙权限未开启'}, 'fail', globalId)
    throw new PrintError(`打印需要使用蓝牙\n请确保赋予${this.applicationName()}蓝牙权限\n并打开系统蓝牙`)
  }

  /** Bills one after another; the first that fails is the last. */
  async printBills(contents: string[], callback: PrintCallBack, {globalIds = '', ...options}: PrintOptions = {}) {
    this.sceneId = options.sceneId ?? this.sceneId
    const ids = globalIds.split(',')
    await this.answering(callback, async () => {
      let result = nothing
      for (const [i, content] of contents.entries()) {
        await this.checkIsFree()
        const globalId = (ids.length > 1 ? ids[i] : globalIds) || undefined
        result = await this.print({...options, globalId, contentType: TcpContentType.bill, content})
      }
      return result
    })
  }

  async printCommand(content: string, callback: PrintCallBack, {globalIds, ...options}: PrintOptions = {}) {
    this.sceneId = options.sceneId ?? this.sceneId
    const {barcode: contentType} = TcpContentType
    await this.answering(callback, () => this.print({...options, globalId: globalIds, contentType, content}))
  }

  /** Each caller hears of his own print alone. */
  private async answering(callback: PrintCallBack, work: () => Promise<PrintResult>) {
    let result: PrintResult
    try {
      result = await work()
    } catch (error) {
      const {message, code = 999} = error as PrintError
      this.sendTaskNotify(code === 999 ? `打印失败,请重试\n${notReached}` : message, '-1', true)
      return callback(error instanceof PrintError ? error : new PrintError(message, code, {cause: error}))
    }
    callback(result)
  }

  /** The engine tells of each change of a task. */
  private onTask(task: PrintTask) {
    const {taskId = '', state, stateMsg, globalId} = task
    const engine = this.tamroPrintSvc
    this.printerTasks = engine.getPrintTask()
    this.failePrinterTasks = engine.getFailPrintTasks()
    const isOver = state === TaskState.success || state === TaskState.fail
    if (state === TaskState.add) {
      this.watched = undefined
      decorate(task)
      // Not every host has a list from which somebody prints them again.
      this.failePrinterTasks.splice(0, this.failePrinterTasks.length - mostFailed)
    }
    if (state === TaskState.success) {
      this.postBlePrintData({}, 'success', globalId)
      this.waiting.get(taskId)?.resolve()
    }
    if (state === TaskState.fail) {
      this.postBlePrintData({error: stateMsg}, 'fail', globalId)
      this.waiting.get(taskId)?.reject(new PrintError(stateMsg || '打印失败', 999))
    }
    if (isOver) this.waiting.delete(taskId)
    printHost().emit('reloadTaskInfoData')
    // A failed task holds no printer: it may never be printed again.
    if (!isOver || this.printerTasks.length) return
    if (state === TaskState.success) {
      this.sendTaskNotify('打印完成', '0', false)
      this.watch(task).catch(error => this.logHandle(`打印机状态 ${logJson(error)}`))
    }
    void this.backgroundDisConnect()
  }

  /** A printer has the last tickets in its memory before it has printed them: its paper may still run out. */
  private async watch(task: PrintTask) {
    const isElsewhere = !this.currentConnectBle().some(({id}) => id === task.deviceId)
    if (isElsewhere || !modelOf(task.printerType).hasPrintCheck) return
    this.watched = task
    for (const end = Date.now() + watchedMilliseconds; Date.now() + watchMilliseconds <= end; ) {
      await sleep(watchMilliseconds)
      if (this.watched !== task) return
      const stop = await this.tamroPrintSvc.stopOf(task.deviceId)
      if (stop) return this.printStateHandle(stop)
    }
  }

  sendTaskNotify(showMsg: string, showCode: string, task: boolean) {
    if (this.config.needQueue) nativeDevice().updateTaskList?.({showMsg, showCode, task})
  }
  handleDisconnectNotiy(arg?: unknown) {
    this.config.disConnectNotiy?.(arg)
  }
  printStateHandle(message: string) {
    this.config.printStateHandle?.(message)
  }

  rePrintTaskById(taskId: string) {
    this.tamroPrintSvc.rePrintTaskById(taskId)
    this.handleDisconnectNotiy()
  }
  /** Those that wait are still printed. */
  clearAllTask() {
    this.tamroPrintSvc.getFailPrintTasks().length = 0
    this.failePrinterTasks = []
  }

  /** A host's own tasks, as its lists show them. */
  async loadPrinterTaskList(tasks: PrintTask[]): Promise<ShownTask[]> {
    for (const task of tasks) decorate(task)
    return tasks
  }
  getBillNo = async (document: string) => billNoOf(document)
}
