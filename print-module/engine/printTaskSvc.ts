import {connectionLost} from './constants'
import {printHost} from './host'
import {logJson} from './json'
import {PrintLogUtl} from './log'
import {modelOf, whole} from './models'
import {PrinterParseSvc} from './printerParseSvc'
import type {TamroPrintSvc} from './tamroPrintSvc'
import {printEventMd} from './telemetry'
import {BTType, type PrintTask, TaskState, TcpContentType} from './types'
import {sleep} from './util'

const unknownKind = '不兼容的 contentType'
const hasKnownKind = ({contentType}: PrintTask) => Object.values(TcpContentType).includes(contentType)

/** The queue: prints one task at a time, and asks the server to print elsewhere what fails here. */
export class PrintTaskSvc {
  printTasks: PrintTask[] = []
  failPrintTasks: PrintTask[] = []
  isPrinting = false
  /** When the last task ended, printed or not. */
  lastPrintTime = 0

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
    this.goOn()
  }

  clear() {
    this.printTasks.length = 0
    this.failPrintTasks.length = 0
  }

  /** Prints until the queue is empty, then rejects with the first failure, if there was one. */
  async doPrint() {
    PrintLogUtl.i(`doPrint: 剩余任务数 ${this.printTasks.length} 打印进行状态: ${this.isPrinting}`)
    if (this.isPrinting) return
    this.isPrinting = true
    const failures: unknown[] = []
    while (this.printTasks.length) await this.printFirst().catch(error => failures.push(error))
    this.isPrinting = false
    if (failures.length) throw failures[0]
  }

  /** Nobody waits for this run: a failure shows in its task. */
  private goOn() {
    this.doPrint().catch(error => PrintLogUtl.i(`有任务打印失败 ${logJson(error)}`))
  }

  /** Keeps the queue and every disconnect waiting: nothing may come between the packets of a firmware. */
  async holdWhile(action: () => Promise<void>) {
    while (this.isPrinting) await sleep(100)
    this.isPrinting = true
    try {
      await action()
    } finally {
      this.isPrinting = false
      this.goOn()
    }
  }

  private async printFirst() {
    const [task] = this.printTasks
    const start = Date.now()
    PrintLogUtl.i(`doPrint 打印机:${task.deviceId} 时间:${start}`)
    try {
      if (!hasKnownKind(task)) throw new Error(unknownKind)
      await this.printCheck(task.deviceId)
      this.change(task, TaskState.printing)
      await this.doPrintOneTask(task)
      this.takeOut(task)
      this.change(task, TaskState.success)
    } catch (error) {
      if (hasKnownKind(task)) await this.printSameDeviceTask(task)
      else this.refuse(task)
      PrintLogUtl.i(`doPrint打印异常 ${(error as Error).message}`)
      throw error
    } finally {
      this.lastPrintTime = Date.now()
      PrintLogUtl.i(`打印耗时->${this.lastPrintTime - start}`)
    }
  }

  async printCheck(deviceId: string) {
    await this.svc.connect(deviceId)
    return true
  }

  async doPrintOneTask({globalId, deviceId, contentType, content, printerType}: PrintTask) {
    PrintLogUtl.i(`开始打印任务: ${globalId}`)
    const {svc} = this
    const size = svc.type === BTType.BLE ? modelOf(undefined).bleChunk : whole
    await svc.writeJob(deviceId, device => {
      switch (contentType) {
        case TcpContentType.bill:
          return svc.printCommandXml(device, content, PrinterParseSvc.getMtuByPrinterType(printerType))
        case TcpContentType.barcode:
          return svc.printCommand(device, content, size)
        case TcpContentType.vktBarcode:
          return svc.printVktXml(device, content, size)
        case TcpContentType.base64Cmd:
          return svc.printBase64Cmd(device, content, size)
      }
    })
    PrintLogUtl.i(`任务: ${globalId} 打印完成`)
  }

  /** The printer's tasks go to the server one by one, the failed one first, until it refuses one. */
  async printSameDeviceTask({deviceId}: PrintTask) {
    let isAccepted = true
    while (isAccepted) {
      const index = this.printTasks.findIndex(task => task.deviceId === deviceId)
      PrintLogUtl.i(`重打任务索引: ${index}`)
      if (index < 0) return
      isAccepted = await this.printTaskByReTry(index, this.printTasks[index])
    }
  }

  async printTaskByReTry(index: number, task: PrintTask) {
    this.printTasks.splice(index, 1)
    const isAccepted = await this.reTryPrint(task)
    PrintLogUtl.i(`打印失败任务，重打结果 ${isAccepted}`)
    if (isAccepted) this.change(task, TaskState.success)
    else this.fail(task, connectionLost)
    return isAccepted
  }

  /** Answers whether the server prints it elsewhere. */
  async reTryPrint(task: PrintTask): Promise<boolean> {
    PrintLogUtl.i(`重打标识 ${task.reTry}`)
    const {printUrl} = this.svc.productInfo ?? {}
    if (task.reTry === false || !printUrl) return false
    try {
      PrintLogUtl.i(`开始尝试重打 ${task.globalId}`)
      const jsonParam = await this.reprintRequest(task)
      PrintLogUtl.i(`重打请求url ${printUrl} 参数 ${logJson(jsonParam)}`)
      const answer = await printHost().post(printUrl, {apiKey: 'qz-print-schedule-rePrint', jsonParam})
      PrintLogUtl.i(`重打结果 ${logJson(answer)}`)
      return answer.data.result === true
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
    this.change(task, TaskState.fail)
    this.failPrintTasks.push(task)
  }

  /** No other printer could read it either. */
  private refuse(task: PrintTask) {
    PrintLogUtl.i(`${unknownKind} \n${logJson(task)}`)
    this.takeOut(task)
    this.fail(task, unknownKind)
  }

  /** It may be gone already: the user can empty the queue meanwhile. */
  private takeOut(task: PrintTask) {
    const index = this.printTasks.indexOf(task)
    if (index >= 0) this.printTasks.splice(index, 1)
  }
}
