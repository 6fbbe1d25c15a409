import {getBillCommandByXml, getVktCommandByXml} from './billXml'
import {BleCommunicateSvc} from './bleCommunicateSvc'
import {toBase64, toGb18030} from './bytes'
import type {CommunicateSvc, ScanResult} from './communicateSvc'
import {connectionLost} from './constants'
import {type FirmwareOptions, FirmwareUpdateSvc} from './firmwareUpdateSvc'
import {printHost} from './host'
import {logJson} from './json'
import {PrintLogUtl} from './log'
import {whole} from './models'
import {OpenJobs} from './openJobs'
import {stopOf} from './printerState'
import {PrintTaskSvc} from './printTaskSvc'
import {SppCommunicateSvc} from './sppCommunicateSvc'
import {tellOf} from './telemetry'
import {BTType, type PrintCallBack, type PrinterDevice, type PrintTask, type ProductInfo} from './types'
import {uuid} from './util'
import {chunkOf, testPage, writeBase64} from './writing'
import {_parseXml} from './xml'

/** A printer is kept this long after its last print: the next one may follow, and the phone may still be sending. */
const keptMilliseconds = 10_000

/** The print engine, for those outside it. */
export class TamroPrintSvc {
  private static instance?: TamroPrintSvc
  static getInstance() {
    TamroPrintSvc.instance ??= new TamroPrintSvc()
    tellOf(TamroPrintSvc.instance)
    return TamroPrintSvc.instance
  }

  type = BTType.SPP
  /** Nothing before `init`. */
  communicateSvc!: CommunicateSvc
  productInfo?: ProductInfo
  printCallBack: PrintCallBack = {}
  printTaskSvc = new PrintTaskSvc(this)
  updateSvc = new FirmwareUpdateSvc(this)
  /** Printers to let go once they are free. */
  needDisconnectPrinterIds = new Set<string>()
  private stopCheck?: () => void
  /** Takes back that a printer is let go later. */
  private releases = new Map<string, () => void>()
  /** The connection over which a whole job has to go. */
  private jobPrinter?: PrinterDevice
  private openJobs = new OpenJobs()

  private starting?: Promise<void>

  /** Only the first call counts, unless it failed. */
  init(productInfo: ProductInfo, callBack: PrintCallBack = {}): Promise<void> {
    this.starting ??= this.start(productInfo, callBack).catch(error => {
      this.starting = undefined
      throw error
    })
    return this.starting
  }

  private async start(productInfo: ProductInfo, callBack: PrintCallBack) {
    this.productInfo = productInfo
    this.printCallBack = callBack
    const general = printHost().platform === 'ios' ? BTType.BLE : BTType.SPP
    this.type = Object.values(BTType).find(type => type === productInfo.btType) ?? general
    this.communicateSvc = this.type === BTType.BLE ? new BleCommunicateSvc() : new SppCommunicateSvc()
    this.communicateSvc.productInfo = productInfo
    await this.openJobs.load()
    await this.communicateSvc.start()
  }

  private get transport() {
    if (!this.communicateSvc) throw new Error('打印服务尚未初始化')
    return this.communicateSvc
  }
  async startScan(listener?: ScanResult) {
    PrintLogUtl.i('TamroPrintSvc startScan')
    return this.transport.startScan(listener)
  }
  stopScan = async () => this.communicateSvc?.stopScan()
  isScaning = () => !!this.communicateSvc?.isScanning
  isConnect = async (id: string) => !!(await this.communicateSvc?.isConnect(id))
  stopService = async () => this.communicateSvc?.stopService()

  async connect(id: string, stopsScan = false) {
    try {
      await this.transport.connect(id, stopsScan)
    } finally {
      this.safeDoDisConnect()
    }
  }

  async getDeviceMac(id: string) {
    if (!id) throw new Error('请传deviceId参数')
    return this.transport.getDeviceMac(id)
  }

  /** Connects the printer anew if need be, except in the middle of a job. */
  async writeByDevice(device: PrinterDevice | undefined, base64: string) {
    const isCutOff = device && device === this.jobPrinter && device !== this.connectedPrinter(device.id)
    if (isCutOff) throw new Error(connectionLost)
    await this.transport.writeByDevice(device, base64)
  }

  /** A printer that drops and comes back does so under another record. */
  private connectedPrinter = (id: string) => this.communicateSvc?.connectedDevices.get(id)

  /** The second half of a ticket, or of a firmware, is worth nothing to a printer that dropped and came back. */
  async writeJob(id: string, write: (device: PrinterDevice) => Promise<void>) {
    const device = this.connectedPrinter(id)
    if (!device) throw new Error(connectionLost)
    this.jobPrinter = device
    try {
      await this.endBroken(device)
      await write(device)
    } finally {
      this.jobPrinter = undefined
      this.printTaskSvc.lastPrintTime = Date.now()
    }
  }

  /**
   * A printer reads on where a job broke off. Whatever came next, were it only a question, would count as the rest of it,
   * such as the size of a picture: all that follows would disappear there.
   */
  async endBroken(device?: PrinterDevice) {
    const end = device && this.openJobs.endOf(device.id)
    if (!end) return
    await writeBase64(this, device, toBase64(end), chunkOf(this))
    this.openJobs.end(device.id)
  }

  /** `pieces` are the same commands, cut where somebody wants to hear how far it is. */
  async writeWhole(
    id: string,
    commands: string,
    size?: number,
    pieces = [commands],
    onTaken?: (count: number) => void,
  ) {
    await this.writeJob(id, async device => {
      this.openJobs.begin(id, commands)
      for (const [place, piece] of pieces.entries()) {
        await writeBase64(this, device, piece, size)
        onTaken?.(place + 1)
      }
      this.openJobs.end(id)
    })
  }

  /** What belongs to no job waits for its turn: it would land in the middle of somebody's bill. */
  private inTurn = (write: () => Promise<void>) => this.printTaskSvc.holdWhile(write)

  /** For a single command. */
  writeInTurn = (device: PrinterDevice | undefined, base64: string) =>
    this.inTurn(async () => {
      await this.endBroken(device)
      await this.writeByDevice(device, base64)
    })
  private printInTurn = ({id}: PrinterDevice, commands: string, size?: number) =>
    this.inTurn(async () => {
      await this.transport.connect(id)
      await this.writeWhole(id, commands, size)
    })
  /** With its type a printer that can tell what it lacks is asked first. */
  printTest = ({id: deviceId}: PrinterDevice, printerType?: PrintTask['printerType']) =>
    this.inTurn(async () => {
      await this.transport.connect(deviceId)
      await this.printTaskSvc.needReady({deviceId, printerType})
      await this.writeWhole(deviceId, toBase64(testPage()), whole)
    })
  async printCommandXml(device: PrinterDevice, xml: string, size?: number) {
    await this.printInTurn(device, await getBillCommandByXml(xml), size)
  }
  async printVktXml(device: PrinterDevice, xml: string, size?: number) {
    await this.printCommand(device, await getVktCommandByXml(xml), size)
  }
  printCommand = (device: PrinterDevice, command: string, size?: number) =>
    this.printInTurn(device, toBase64(toGb18030(command)), size)
  printBase64Cmd = (device: PrinterDevice, base64: string, size?: number) => this.printInTurn(device, base64, size)
  async stopOf(id: string) {
    let stop: string | undefined
    await this.inTurn(async () => {
      stop = await stopOf(this.communicateSvc, id)
    })
    return stop
  }
  parseDataXml = (xml: string) => _parseXml(xml)

  /** Lets a printer go, once the next print has had time to follow. */
  disconnect(id: string, stopsService = false) {
    const elapsed = Date.now() - this.printTaskSvc.lastPrintTime
    PrintLogUtl.i(`距离上次打印 ${elapsed}`)
    this.releases.get(id)?.()
    this.releases.delete(id)
    if (elapsed < keptMilliseconds) {
      const stop = printHost().after(keptMilliseconds - elapsed, () => this.disconnect(id, stopsService))
      this.releases.set(id, stop)
      return
    }
    this.disconnectImmediately(id, stopsService)?.catch(error => PrintLogUtl.e(`断开失败 ${logJson(error)}`))
  }

  /** Whoever wanted it let go has thought better of it. */
  keep(id: string) {
    this.releases.get(id)?.()
    this.releases.delete(id)
    this.needDisconnectPrinterIds.delete(id)
  }

  /** Puts it off while the printer may be in use. */
  disconnectImmediately(id: string, stopsService = false) {
    PrintLogUtl.i(`开始断开id=${id}`)
    if (!this.communicateSvc) return
    const {isPrinting, printTasks} = this.printTaskSvc
    if (this.communicateSvc.connecting.has(id)) PrintLogUtl.i(`当前不能断开，缓存断开id=${id}`)
    else if (isPrinting || printTasks.length) PrintLogUtl.i(`打印中=${isPrinting} 剩余任务数=${printTasks.length}`)
    else return this.communicateSvc.disconnect(id, stopsService)
    this.needDisconnectPrinterIds.add(id)
    this.safeDoDisConnect()
  }

  /** Tries again later, as often as it takes, to let go the printers that were in use. */
  safeDoDisConnect() {
    if (!this.needDisconnectPrinterIds.size) return
    this.stopCheck?.()
    this.stopCheck = printHost().after(keptMilliseconds, () => {
      const ids = [...this.needDisconnectPrinterIds]
      this.needDisconnectPrinterIds.clear()
      for (const id of ids) {
        PrintLogUtl.i(`断开缓存打印id ${id}`)
        this.disconnect(id)
      }
    })
  }

  upgradeFirmware = (options: FirmwareOptions) => this.updateSvc.upgradeFirmware(options)

  /** Without a task, the queue goes on. Settles when the run that this starts is over. */
  async addPrintTask(task?: PrintTask) {
    if (!task) return this.printTaskSvc.doPrint()
    task.taskId ||= uuid()
    return this.printTaskSvc.addPrintTask(task)
  }
  rePrintTaskById = (taskId: string) => this.printTaskSvc.putBack(taskId)
  clearAllPrintTask = () => this.printTaskSvc.clear()
  getPrintTask = () => this.printTaskSvc.printTasks
  getFailPrintTasks = () => this.printTaskSvc.failPrintTasks
}
