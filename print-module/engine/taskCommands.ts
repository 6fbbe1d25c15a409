import {getBillCommandByXml, getVktCommandByXml} from './billXml'
import {fromBase64, join, toBase64, toGb18030} from './bytes'
import {esc} from './commands/esc'
import {type PrintTask, TcpContentType} from './types'

/** What the printer is sent, as base64. Fails where no printer could read the content. */
export async function commandsOf({contentType, content}: PrintTask): Promise<string> {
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

/**
 * A printer reads on where a job broke off. Half a line ends with the line; the rest of a picture is white, and what
 * is too much of it means nothing.
 */
export const endOf = ({contentType}: PrintTask, commands: string) =>
  contentType === TcpContentType.bill || contentType === TcpContentType.base64Cmd
    ? join([new Uint8Array(fromBase64(commands).length), esc.printInit()])
    : Uint8Array.of(13, 10)
