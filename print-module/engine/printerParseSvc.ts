import {getBillCommandByXml, getVktCommandByXml} from './billXml'
import {toBase64} from './bytes'
import {TamroPrintSvc} from './tamroPrintSvc'
import type {PrinterDevice} from './types'
import {chunkOf, testPage, writeBase64, writeCommand} from './writing'
import {_parseXml} from './xml'

const svc = () => TamroPrintSvc.getInstance()

/** What is printed, and the way it takes to the printer, for those outside the engine. */
export const PrinterParseSvc = {
  _parseXml,
  getBillCommandByXml,
  getVktCommandByXml,
  printBase64: (device: PrinterDevice, base64: string, size?: number) => writeBase64(svc(), device, base64, size),
  printCommand: (device: PrinterDevice, command: string, size?: number) => writeCommand(svc(), device, command, size),
  getMtuByPrinterType: (typeId?: unknown) => chunkOf(svc(), typeId),
  printTest: (device: PrinterDevice) => svc().writeByDevice(device, toBase64(testPage())),
}
