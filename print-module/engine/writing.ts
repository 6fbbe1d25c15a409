import {cut, fromBase64, join, toBase64} from './bytes'
import {esc} from './commands/esc'
import {PrintLogUtl} from './log'
import {modelOf} from './models'
import {BTType, type PrinterDevice} from './types'

/** The way to printers. */
export type Writer = {type: BTType; writeByDevice: (device: PrinterDevice, base64: string) => Promise<void>}

export async function writeBase64(writer: Writer, device: PrinterDevice, base64: string, size = 0) {
  const chunk = size || 120
  const start = Date.now()
  PrintLogUtl.i(`发送数据分包大小 ${chunk} beginTime=${start}`)
  for (const piece of cut(fromBase64(base64), chunk)) await writer.writeByDevice(device, toBase64(piece))
  PrintLogUtl.i(`发送数据完成，耗时 ${Date.now() - start}`)
}

export const testPage = () => join([esc.printInit(), esc.text('打印测试'), esc.printNewLine(4)])

/** How many bytes a printer takes at once. */
export function chunkOf({type}: Writer, typeId?: unknown) {
  const {sppChunk, bleChunk} = modelOf(typeId)
  return type === BTType.SPP ? sppChunk : bleChunk
}
