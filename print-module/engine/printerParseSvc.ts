import {getBillCommandByXml, getVktCommandByXml} from './billXml'
import {TamroPrintSvc} from './tamroPrintSvc'
import type {PrinterDevice} from './types'
import {chunkOf} from './writing'
import {_parseXml} from './xml'

const svc = () => TamroPrintSvc.getInstance()

/** What is printed, and the way it takes to the printer, for those outside the engine. */
export const PrinterParseSvc = {
  _parseXml,
  getBillCommandByXml,
  getVktCommandByXml,
  // In their turn: they would land in the middle of a bill.
  printBase64: (device: PrinterDevice, base64: string, size?: number) => svc().printBase64Cmd(device, base64, size),
  printCommand: (device: PrinterDevice, command: string, size?: number) => svc().printCommand(device, command, size),
  printTest: (device: PrinterDevice) => svc().printTest(device),
  getMtuByPrinterType: (typeId?: unknown) => chunkOf(svc(), typeId),
}
