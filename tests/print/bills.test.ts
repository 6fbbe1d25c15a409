/*
 * Pins how bills and labels in XML become printer commands, and how those commands reach a printer
 * in pieces. The bill tables build rows in base64 over GB 18030 and compare the decoded result as
 * text. Tests that write start an engine first, then read from its printers what arrived and in
 * what sizes.
 */
import {fromBase64, toBase64, toGb18030, toHex} from 'print-module/engine/bytes'
import {DeviceType} from 'print-module/engine/models'
import {PrinterParseSvc} from 'print-module/engine/printerParseSvc'
import {BTType} from 'print-module/engine/types'
import {expect, test} from 'vitest'
import {startEngine} from './engine'

/**
 * Taken off their object, these three are called without `this`, so they can't depend on it.
 */
const {getBillCommandByXml, getVktCommandByXml, _parseXml} = PrinterParseSvc
const device = {id: 'A'}

/**
 * Undoes both layers, base64 and GB 18030, so that the expected values below can be plain text.
 */
const printed = async (xml: string) => new TextDecoder('gb18030').decode(fromBase64(await getBillCommandByXml(xml)))
const row = (text: string, attributes = '') => `<row ${attributes}>${toBase64(toGb18030(text))}</row>`
const code = row('Q', 'type="qrcode"')

// Copies count from 0 in `showInNum`: A is on both, B on copy 0 and C on copy 1, which gives AB
// and then AC. With three copies, `pageOfNotPrintBarcode` 2 leaves the code on the first, -1 on
// all and 1 on none. A `printnum` that is no number gives empty output, not an error.
test.each([
  [
    'rows for one copy',
    `<main printnum="2">${row('A')}${row('B', 'showInNum="0"')}${row('C', 'showInNum="1"')}</main>`,
    'ABAC',
  ],
  ['codes on the first copy', `<main printnum="3" pageOfNotPrintBarcode="2">${row('A')}${code}</main>`, 'AQAA'],
  ['codes on every copy', `<main printnum="3" pageOfNotPrintBarcode="-1">${code}</main>`, 'QQQ'],
  ['codes on no copy', `<main printnum="3" pageOfNotPrintBarcode="1">${row('A')}${code}</main>`, 'AAA'],
  ['several bills', `<main printnum="2">${row('甲')}</main>\n<main>${code}</main>`, '甲甲Q'],
  ['base64 in lines', '<main><row type="text">\r\n  QUJD\r\n  REVG\r\n</row><row/></main>', 'ABCDEF'],
  ['no rows', '<main printnum="2"></main>', ''],
  ['copies that are no number', `<main printnum="x">${row('A')}</main>`, ''],
  ['no text', '', ''],
])('bills: %s', async (_, xml, expected) => {
  expect(await printed(xml)).toBe(expected)
})

// The first two start with a good row A, so they also show that nothing goes out before the whole
// text has been parsed. A bare empty row passes in the table above, but one with `showInNum` fails
// here.
test.each([
  ['cut off', `<main>${row('A')}</main><main><row>QQ`],
  ['an unknown entity', `<main>${row('A')}<row>&nbsp;</row></main>`],
  ['not base64', '<main><row>中文</row></main>'],
  ['a million copies', `<main printnum="1000000">${row('A')}</main>`],
  ['an empty row that has its copy', '<main><row showInNum="0"></row></main>'],
])('a broken bill prints nothing: %s', async (_, xml) => {
  const {svc, printers} = await startEngine()
  await expect(svc.printCommandXml(device, xml, 120)).rejects.toThrow()
  expect(printers.written).toEqual([])
})

test('a label keeps the commands as they were sent', async () => {
  const command = 'SIZE 60 mm, 40 mm\r\nTEXT 1,2,"TSS24.BF2", 0,1,1,"裤 <M> & 镕"\r\nPRINT 1\r\n'
  // The ampersand has to go first; otherwise the one in `&lt;` would be escaped again, to
  // `&amp;lt;`.
  const escaped = command.replaceAll('&', '&amp;').replaceAll('<', '&lt;')
  // The same command comes back whether escaped, in CDATA or beside an attribute. The second
  // `data` element is left out of the result.
  for (const data of [
    `<data>${escaped}</data>`,
    `<data><![CDATA[${command}]]></data>`,
    `<data id="1">${escaped}</data>`,
  ])
    expect(await getVktCommandByXml(`<main>${data}<data>PRINT 2</data></main>`)).toBe(command)
  await expect(getVktCommandByXml('<main></main>')).rejects.toThrow('没有打印内容')
})

test('a parsed element', async () => {
  const xml = '<main billNo="X1"> <row type="a">1</row> <!-- a note --> <row>2<b/></row> <row/> </main>'
  // Attributes sit under `$` and text beside them under `_`, while children are arrays by name. An
  // element with neither attributes nor children is just its text, so an empty one is ''.
  const rows = [{$: {type: 'a'}, _: '1'}, {_: '2', b: ['']}, '']
  expect(await _parseXml(xml)).toEqual({main: {$: {billNo: 'X1'}, row: rows}})
})

test('writes come one after another, in the printer’s size', async () => {
  // Values wrap after 255, so byte 256 is 0 again.
  const bytes = Uint8Array.from({length: 400}, (_, i) => i)
  // Each call gets its own engine, so sizes don't add up between cases. Comparing the paper shows
  // that the pieces arrive complete and in order.
  const sizesFor = async (btType: BTType, printerType?: unknown) => {
    const {printers} = await startEngine({btType})
    await PrinterParseSvc.printBase64(device, toBase64(bytes), PrinterParseSvc.getMtuByPrinterType(printerType))
    expect(printers.paper()).toEqual(bytes)
    return printers.sizes()
  }
  expect(await sizesFor(BTType.BLE, DeviceType.SPP_418)).toEqual([182, 182, 36])
  expect(await sizesFor(BTType.BLE, DeviceType.JV_98)).toEqual([400])
  expect(await sizesFor(BTType.BLE, 440)).toEqual([120, 120, 120, 40])
  expect(await sizesFor(BTType.SPP)).toEqual([400])
  expect(PrinterParseSvc.getMtuByPrinterType(DeviceType.SPRT_TL_36)).toBe(4096)

  const {printers} = await startEngine()
  // Each character takes two bytes in GB 18030, so 61 make 122, and a size of 0 falls back to 120:
  // pieces of 120 and 2. The empty text after it adds no write.
  await PrinterParseSvc.printCommand(device, '中'.repeat(61), 0)
  await PrinterParseSvc.printBase64(device, '')
  expect(printers.sizes()).toEqual([120, 2])
  // One fate is used per write. The second piece is refused, the rest of the 1000 bytes isn't
  // tried, and only the first 120 are added to the sizes.
  printers.fates.write = ['works', 'refuses']
  await expect(PrinterParseSvc.printBase64(device, toBase64(new Uint8Array(1000)), 120)).rejects.toThrow('数据传输失败')
  expect(printers.sizes()).toEqual([120, 2, 120])
})

test('the test page', async () => {
  const {printers} = await startEngine()
  await PrinterParseSvc.printTest(device)
  // ESC @, 打印测试 in GB 2312, four lines
  expect(toHex(printers.paper())).toBe('1b40b4f2d3a1b2e2cad40d0a0d0a0d0a0d0a')
})
