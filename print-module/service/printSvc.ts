import {fromBase64, join, toBase64} from '../engine/bytes'
import {printHost} from '../engine/host'
import {PrinterCommandSvc} from '../engine/printerCommandSvc'
import {TcpContentType} from '../engine/types'
import {isNull} from '../engine/util'
import {printTagXml} from '../template-engine/tag'
import {type PrintJob, PrintJobs} from './printJobs'
import {engineProduct, type PrintCallBack, type PrintOptions} from './types'

/** In millimetres. */
type LabelSize = {high?: number; width?: number}

const {bill, barcode, base64Cmd} = TcpContentType

/** The one way from a host to its printers. */
export class PrintSvc extends PrintJobs {
  private static instance?: PrintSvc
  static getInstance() {
    PrintSvc.instance ??= new PrintSvc()
    return PrintSvc.instance
  }

  // One thing to print. Settles when it is out; without a scene it goes to the current printer.
  private printOne = (job: PrintJob, {globalIds: globalId, ...options}: PrintOptions = {}) =>
    this.print({...options, globalId, ...job})
  _printBill = (content: string, options?: PrintOptions) => this.printOne({contentType: bill, content}, options)
  _printCommand = (content: string, options?: PrintOptions) => this.printOne({contentType: barcode, content}, options)
  /** Labels that the phone draws from their document, for the printer that they go to. */
  async _printTag(document: string, {high, width, ...options}: PrintOptions & LabelSize = {}) {
    await this.ready
    const printer = await this.printerOf(options)
    const commands: Uint8Array[] = []
    const beginJob = async () => async (command: string) => void commands.push(fromBase64(command))
    const size = new Map(Object.entries({high, width}))
    await printTagXml(document, {id: printer.typeId}, {beginJob}, size)
    return this.printOne({...printer, contentType: base64Cmd, content: toBase64(join(commands))}, options)
  }
  printBill(content: string, callback: PrintCallBack) {
    this._printBill(content).then(callback, callback)
  }
  printTag(document: string, options: PrintOptions & LabelSize, callback: PrintCallBack) {
    this._printTag(document, options).then(callback, callback)
  }

  // For another phone: nobody here waits for it.
  printBillsByMqtt(...job: Parameters<PrintSvc['printBills']>) {
    void this.printBills(...job)
  }
  printCommandByMqtt(...job: Parameters<PrintSvc['printCommand']>) {
    void this.printCommand(...job)
  }

  isNull = isNull
  /** In pieces that a printer takes at once. */
  split = (base64: string, size = 120) => PrinterCommandSvc.esc.split(base64, size)

  /** The host's user is another by now. */
  async updateTamroPrintSvcInfo() {
    const product = printHost().platform === 'ios' ? 'printAppIOS' : 'printAppAndroid'
    this.tamroPrintSvc.productInfo = {...engineProduct(await this.askHost(), this.btType), product}
  }

  // What a host's own screens need.
  getApplicationName = () => this.config.applicationName
  getApplicationCode = () => this.config.applicationCode
  isProduction = () => this.config.isProduct
  needLocalPrintTest = () => this.config.localPrintTest
  networkCommonParams = async () => this.config.networkCommonParams?.()
  loadPrinterTemplate = async (arg: unknown) => this.config.loadPrinterTemplate?.(arg)
  onPrinterTest = (arg: unknown) => this.config.onPrinterTest?.(arg)
  imageLoadFailHandle = (arg: unknown) => this.config.imageLoadFailHandle?.(arg)
}
