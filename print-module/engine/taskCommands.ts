import {utf8toStringLoose} from '@exodus/bytes/utf8.js'
import {getBillCommandByXml, getVktCommandByXml} from './billXml'
import {fromBase64, join, toBase64, toGb18030, toUtf8} from './bytes'
import {lines} from './commands/builders'
import {esc} from './commands/esc'
import {labelsOf} from './labels'
import {type PrintTask, TcpContentType} from './types'

/** What the printer is sent, as base64. Fails where no printer could read the content, or nothing would come out. */
export async function commandsOf(task: PrintTask): Promise<string> {
  const commands = await read(task)
  if (!commands) throw new Error('没有可打印的内容')
  return commands
}

/** The same in the pieces that the printer is sent one after another: a label each. */
export const piecesOf = ({contentType, content}: PrintTask, commands: string) =>
  contentType === TcpContentType.barcode ? labelsOf(content).map(label => toBase64(toGb18030(label))) : [commands]

async function read({contentType, content}: PrintTask): Promise<string> {
  switch (contentType) {
    case TcpContentType.bill:
      return getBillCommandByXml(content)
    case TcpContentType.barcode:
      return toBase64(toGb18030(content))
    case TcpContentType.vktBarcode:
      return toBase64(toGb18030(await getVktCommandByXml(content)))
    case TcpContentType.base64Cmd:
      return toBase64(fromBase64(content))
    default:
      throw new Error('不兼容的 contentType')
  }
}

const hasDots = /[^\t\n\r -\uffff]|^ *(BITMAP|CG|COMPRESSED-GRAPHICS) /m
const hasPages = /^ *! *\d+ +\d+ +\d+ +\d+ +\d+/m
const startsLabel = /^\s*(!|[A-Z]{3,}\b)/

/**
 * What a printer must hear before the next job when this one broke off, for it reads on where that happened: the rest of
 * a picture is white, half a line ends, and so does an open page, with the code that may stand open in it.
 */
export function endOf(commands: string): Uint8Array {
  const bytes = fromBase64(commands)
  const text = utf8toStringLoose(bytes)
  return join([
    new Uint8Array(hasDots.test(text) ? bytes.length : 0),
    toUtf8('\r\n'),
    toUtf8(hasPages.test(text) ? lines('! 0 200 200 1 1', 'ENDQR', 'ABORT') : ''),
    startsLabel.test(text) ? new Uint8Array() : esc.printInit(),
  ])
}
