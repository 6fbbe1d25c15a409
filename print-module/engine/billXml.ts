import {fromBase64, join, toBase64} from './bytes'
import {PrintLogUtl} from './log'
import {_parseXml} from './xml'

/** A row without attributes is its text alone. */
type Row = string | {$?: {showInNum?: string; type?: string}; _?: string}
type Bill = {$?: {printnum?: string; pageOfNotPrintBarcode?: string}; row?: Row[]}

const billEnd = '</main>'

/** More are a mistake, which would keep the printer, or the phone, busy for hours. */
export function needFew(copies: number) {
  if (copies > 1000) throw new Error(`打印份数有误：${copies}`)
  return copies
}

/** Several bills may follow one another in one text. */
const billsIn = (xml: string): Promise<Bill[]> =>
  Promise.all(
    xml
      .split(billEnd)
      .filter(bill => bill.trim())
      .map(async bill => (await _parseXml(bill + billEnd)).main),
  )

/** The commands of a bill, copy after copy. QR codes are left out from the copy `pageOfNotPrintBarcode` on. */
function commandsOf({$: {printnum, pageOfNotPrintBarcode} = {}, row: rows = []}: Bill) {
  const copies = needFew(Number.parseInt(printnum || '1', 10))
  const firstWithoutCodes = Number.parseInt(pageOfNotPrintBarcode || '100000', 10)
  const commands: string[] = []
  for (let copy = 0; copy < copies; copy++) {
    const hasCodes = firstWithoutCodes === -1 || firstWithoutCodes > copy + 1
    for (const row of rows) {
      const {$: {showInNum, type} = {}, _: text = ''} = typeof row === 'string' ? {_: row} : row
      const isInCopy = showInNum ? showInNum === String(copy) : text
      if (isInCopy && (hasCodes || type !== 'qrcode')) commands.push(text)
    }
  }
  return commands
}

function bytesOf(command: string) {
  if (!command) throw new Error('单据有一行没有打印内容')
  return fromBase64(command)
}

export async function getBillCommandByXml(xml: string) {
  const start = Date.now()
  const bills = await billsIn(xml)
  const command = toBase64(join(bills.flatMap(commandsOf).map(bytesOf)))
  PrintLogUtl.i(`数据合并耗时->${Date.now() - start}-(${command.length})`)
  return command
}

/** Labels come in a document of their own, as one text of commands. */
export async function getVktCommandByXml(xml: string): Promise<string> {
  const data = (await _parseXml(xml)).main?.data?.[0]
  const command = data?._ ?? data
  if (typeof command !== 'string') throw new Error('标签没有打印内容')
  return command
}
