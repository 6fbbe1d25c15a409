import {Constants, connectionLost, outcomeUnknown, partlyPrinted, startsOver} from './constants'
import {printHost} from './host'
import {logJson} from './json'
import {labelsOf} from './labels'
import {PrintLogUtl} from './log'
import {modelOf, whole} from './models'
import {fullMilliseconds, needReady} from './printerState'
import type {TamroPrintSvc} from './tamroPrintSvc'
import {commandsOf, piecesOf} from './taskCommands'
import {printEventMd} from './telemetry'
import {BTType, type PrintTask, TaskState, TcpContentType} from './types'
import {sleep} from './util'
import {chunkOf} from './writing'

/** Whoever prints it in this phone's place needs time for it. */
const elsewhereMilliseconds = 90_000
/** The server itself waits with its answer. */
const elsewherePause = 1000
/** While another phone is at it, the network may be away for a moment. */
const lostPauses = [2000, 5000, 10_000, 20_000]

/** Of many labels the first ones are out: printed whole elsewhere they would be there twice, and nobody was asked. */
const isHalfPrinted = ({stateMsg, content, contentType}: PrintTask) =>
  contentType === TcpContentType.barcode && !!stateMsg?.includes(partlyPrinted) && labelsOf(content).length > 1

/** What a phone's library says is for developers. */
const sentenceOf = ({message}: Error, otherwise: string) => (/[\u4e00-\u9fa5]/.test(message) ? message : otherwise)

/** The printer's own answer, which may be wrapped into a general one. */
function reasonOf(error: Error): string {
  if (error.message === Constants.DEVICE_CONN_FAIL_TITLE) return `${error.message}\n${Constants.BLE_CONN_TIME_OUT}`
  const {cause} = error
  return sentenceOf(cause instanceof Error ? cause : error, sentenceOf(error, connectionLost))
}

/** The queue: prints one task at a time, and asks the server to print elsewhere what fails here. */
export class PrintTaskSvc {
  printTasks: PrintTask[] = []
  failPrintTasks: PrintTask[] = []
  isPrinting = false
  /** When the last task or test page ended, printed or not. */
  lastPrintTime = 0
  /** When a printer has last taken one. */
  private takenTime = 0
  /** The printers whose tasks the server is being asked to print elsewhere. */
  private elsewhere = new Map<string, Promise<void>>()

  constructor(private svc: TamroPrintSvc) {}

  async addPrintTask(task: PrintTask) {
    task.state = TaskState.add
    printEventMd(task)
    this.printTasks.push(task)
    this.tellHost(task)
    await this.doPrint()
  }

  /** Puts a failed task at the end of the queue. */
  putBack(taskId: string) {
    const task = this.failPrintTasks.find(failed => failed.taskId === taskId)
    if (!task) return
    delete task.state
    delete task.stateMsg
    this.failPrintTasks.splice(this.failPrintTasks.indexOf(task), 1)
    this.printTasks.push(task)
    void this.goOn()
  }

  /** Whoever waits for one of them hears that it won't come. */
  clear() {
    const dropped = this.printTasks.filter(({state}) => state !== TaskState.printing)
    this.printTasks.length = 0
    this.failPrintTasks.length = 0
    for (const task of dropped) {
      task.stateMsg = '打印已取消'
      this.change(task, TaskState.fail)
    }
  }

  /** Prints until the queue is empty, then rejects with the first failure, if there was one. */
  async doPrint() {
    PrintLogUtl.i(`doPrint: 剩余任务数 ${this.printTasks.length} 打印进行状态: ${this.isPrinting}`)
    if (this.isPrinting) return
    const end = this.begin()
    const failures: unknown[] = []
    for (let task = this.next; task; task = this.next) await this.print(task).catch(error => failures.push(error))
    end()
    await Promise.all(this.elsewhere.values())
    if (failures.length) throw failures[0]
  }

  private begin() {
    this.isPrinting = true
    const mayDarken = printHost().keepScreenOn?.()
    return () => {
      this.isPrinting = false
      mayDarken?.()
    }
  }

  /** A printer's tasks keep their order; those of other printers don't wait for it. */
  private get next() {
    return this.printTasks.find(({deviceId}) => !this.elsewhere.has(deviceId))
  }

  /** A failure of this run shows in its task. */
  private goOn() {
    return this.doPrint().catch(error => PrintLogUtl.i(`有任务打印失败 ${logJson(error)}`))
  }

  /** Keeps the queue and every disconnect waiting: nothing may come between the packets of a firmware. */
  async holdWhile(action: () => Promise<void>) {
    while (this.isPrinting) await sleep(100)
    const end = this.begin()
    try {
      await action()
    } finally {
      end()
      void this.goOn()
    }
  }

  private async print(task: PrintTask) {
    const start = Date.now()
    PrintLogUtl.i(`doPrint 打印机:${task.deviceId} 时间:${start}`)
    try {
      const commands = await commandsOf(task).catch(error => {
        this.refuse(task, sentenceOf(error, '单据内容有误，无法打印'))
        throw error
      })
      await this.printReadable(task, commands)
    } catch (error) {
      PrintLogUtl.i(`doPrint打印异常 ${(error as Error).message}`)
      throw error
    } finally {
      this.lastPrintTime = Date.now()
      PrintLogUtl.i(`打印耗时->${this.lastPrintTime - start}`)
    }
  }

  private async printReadable(task: PrintTask, commands: string) {
    let hasBegun = false
    try {
      await this.printCheck(task.deviceId)
      await this.needReady(task)
      this.change(task, TaskState.printing)
      hasBegun = true
      await this.doPrintOneTask(task, commands)
      this.takenTime = Date.now()
      this.takeOut(task)
      this.change(task, TaskState.success)
    } catch (error) {
      const reason = reasonOf(error as Error)
      if (hasBegun) task.stateMsg = `${reason}\n${partlyPrinted}${startsOver}`
      this.askElsewhere(task, reason, hasBegun)
      throw error
    }
  }

  /** Fails where the printer can't be reached. */
  async printCheck(deviceId: string) {
    await this.svc.connect(deviceId)
    return true
  }

  /** Fails where it says that it can't print. */
  async needReady({deviceId, printerType}: Pick<PrintTask, 'deviceId' | 'printerType'>) {
    if (!modelOf(printerType).hasPrintCheck) return
    const {communicateSvc} = this.svc
    const mayBeFull = Date.now() - this.takenTime < fullMilliseconds
    await this.svc.endBroken(communicateSvc.connectedDevices.get(deviceId))
    await needReady(communicateSvc, deviceId, mayBeFull)
  }

  async doPrintOneTask(task: PrintTask, known?: string) {
    const {globalId, deviceId, contentType, printerType} = task
    PrintLogUtl.i(`开始打印任务: ${globalId}`)
    const isBill = contentType === TcpContentType.bill
    const general = this.svc.type === BTType.BLE ? modelOf(undefined).bleChunk : whole
    const size = isBill ? chunkOf(this.svc, printerType) : general
    const commands = known ?? (await commandsOf(task))
    await this.svc.writeWhole(deviceId, commands, size, piecesOf(task, commands), task.onTaken)
    PrintLogUtl.i(`任务: ${globalId} 打印完成`)
  }

  private askElsewhere(task: PrintTask, reason: string, isReached: boolean) {
    const {deviceId} = task
    const asked = this.printSameDeviceTask(task, reason, isReached).then(() => {
      this.elsewhere.delete(deviceId)
      return this.goOn()
    })
    this.elsewhere.set(deviceId, asked)
  }

  /**
   * The printer's tasks go to the server one by one, the failed one first, until one stays here. The others are then
   * tried here again, unless the printer was not even reached: they fail as well.
   */
  async printSameDeviceTask({deviceId}: PrintTask, reason = connectionLost, isReached = true) {
    let hasRefused = false
    for (const task of this.printTasks.filter(task => task.deviceId === deviceId)) {
      const index = this.printTasks.indexOf(task)
      PrintLogUtl.i(`重打任务索引: ${index}`)
      if (index < 0) continue // the user has emptied the queue
      if (hasRefused) {
        this.printTasks.splice(index, 1)
        this.fail(task, reason)
      } else if (!(await this.printTaskByReTry(index, task, reason))) {
        if (isReached) return
        hasRefused = task.reTry !== false
      }
    }
  }

  /** Answers whether the server prints it elsewhere. If not, it has failed. */
  async printTaskByReTry(index: number, task: PrintTask, reason = connectionLost) {
    this.printTasks.splice(index, 1)
    const isAccepted = await this.reTryPrint(task, reason)
    PrintLogUtl.i(`打印失败任务，重打结果 ${isAccepted}`)
    if (isAccepted) this.change(task, TaskState.success)
    else this.fail(task, reason)
    return isAccepted
  }

  async reTryPrint(task: PrintTask, reason = connectionLost): Promise<boolean> {
    PrintLogUtl.i(`重打标识 ${task.reTry}`)
    const {printUrl} = this.svc.productInfo ?? {}
    if (task.reTry === false || isHalfPrinted(task) || !printUrl) return false
    try {
      PrintLogUtl.i(`开始尝试重打 ${task.globalId}`)
      const jsonParam = await this.reprintRequest(task)
      PrintLogUtl.i(`重打请求url ${printUrl} 参数 ${logJson(jsonParam)}`)
      const ask = async (jsonParam: object, pauses: number[]) => {
        const send = () =>
          printHost().post(printUrl, {apiKey: 'qz-print-schedule-rePrint', jsonParam}, elsewhereMilliseconds)
        let answer = send()
        // Its number makes it count once: after a lost answer it may be printed already.
        for (const pause of pauses) answer = answer.catch(() => (pause ? sleep(pause).then(send) : send()))
        return (await answer).data
      }
      const own = task.stateMsg
      task.stateMsg = `${own ?? reason}\n${outcomeUnknown}` // until it is known
      let data = await ask(jsonParam, [0])
      while (data.isPrinting) {
        await sleep(elsewherePause)
        data = await ask({...jsonParam, content: '', isPrinting: true}, lostPauses)
      }
      PrintLogUtl.i(`重打结果 ${logJson(data)}`)
      // That phone knows better what keeps the printer.
      task.stateMsg = data.error || own
      return data.result === true
    } catch (error) {
      PrintLogUtl.i(`任务重打失败 ${task.globalId} ${logJson(error)}`)
      return false
    }
  }

  private async reprintRequest({globalId, sceneId, contentType, printerType, content, deviceId}: PrintTask) {
    const {sn, deviceNo: clientDeviceNo, sessionId} = this.svc.productInfo ?? {}
    const macOrName = await this.svc.getDeviceMac(deviceId)
    return {globalId, sceneId, contentType, printerType, content, sn, clientDeviceNo, macOrName, sessionId}
  }

  /** Told of every change of a task. */
  refreshPrintTask(task: PrintTask) {
    this.tellHost(task)
    printEventMd(task)
  }

  /** What the host makes of it must not change what becomes of the task. */
  private tellHost(task: PrintTask) {
    try {
      this.svc.printCallBack.refreshPrintTask?.(task)
    } catch (error) {
      PrintLogUtl.e(`refreshPrintTask ${logJson(error)}`)
    }
  }

  private change(task: PrintTask, state: TaskState) {
    task.state = state
    this.refreshPrintTask(task)
  }

  private fail(task: PrintTask, message: string) {
    task.stateMsg ||= message
    this.failPrintTasks.push(task)
    this.change(task, TaskState.fail)
  }

  /** No other printer could read it either. */
  private refuse(task: PrintTask, reason: string) {
    PrintLogUtl.i(`${reason} \n${logJson(task)}`)
    this.takeOut(task)
    this.fail(task, reason)
  }

  /** It may be gone already: the user can empty the queue meanwhile. */
  private takeOut(task: PrintTask) {
    const index = this.printTasks.indexOf(task)
    if (index >= 0) this.printTasks.splice(index, 1)
  }
}
