/*
 * Checks the label commands that `svc.printTag` makes from XML. Most tests go through `linesOf`,
 * which hands in a writer of its own, so that the commands are collected as text and don't go to
 * the connected printer. `layoutOf` then leaves out the page's frame, and the tests compare
 * positions and texts. Settings made on `svc` are shared between tests and have to be cleared by
 * the test that makes them.
 */
import {fromBase64} from 'print-module/engine/bytes'
import svc, {DeviceType, LogUtl} from 'print-module/template-engine'
import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import {templateEngine} from './templateEngine'

beforeEach(async () => {
  vi.useFakeTimers()
  await templateEngine()
})
afterEach(() => void vi.useRealTimers())

const {SPRT_TL54, PRINTER_ZK_80, JV_98, ZK_CC4, SPRT_L53I, PRINTER_CS_3} = DeviceType

/**
 * Labels are sent in this Chinese encoding; read as UTF-8, 中 would come out wrong.
 */
const decoder = new TextDecoder('gb18030')

/** What is printed, as lines without their ends; all of them but the page's frame and the size of fonts. */
async function linesOf(xml: string, id?: number, settings?: Map<string, unknown>) {
  const commands: string[] = []
  const write = async (command: string) => void commands.push(decoder.decode(fromBase64(command)))
  await svc.printTag(xml, {id}, settings, write)
  // The last command ends with a line break too, so splitting leaves an empty string at the end.
  return commands.join('').split('\r\n').slice(0, -1)
}
const isLayout = (line: string) => !/^(!|PAGE|SETBOLD|SETMAG|FORM|PRINT)/.test(line)
const layoutOf = async (...label: Parameters<typeof linesOf>) => (await linesOf(...label)).filter(isLayout)

const labelOf = (rows: string, attributes = 'leftSize="20" marginTop="10"', printnum = 1) =>
  `<main ${attributes}><label printnum="${printnum}">${rows}</label></main>`

// A height of 30 becomes 240 dots, eight to the unit, and a width of 50 becomes 384, which is 16
// less than 400. A size of 0 or one that isn't a number counts as not given. The 2 that ends the
// first line is the number of prints.
test.each([
  ['with a width', SPRT_TL54, {high: 30, width: 50}, ['! 0 200 200 240 2 ', 'PAGE-WIDTH 384']],
  ['without one', PRINTER_ZK_80, {high: 30, width: 50}, ['! 0 200 200 240 2 ']],
  ['of the usual size', SPRT_TL54, {high: 0, width: 'x'}, ['! 0 200 200 320 2 ', 'PAGE-WIDTH 464']],
  ['without settings', SPRT_TL54, undefined, ['! 0 200 200 320 2 ', 'PAGE-WIDTH 464']],
])('a label is a page: %s', async (_name, id, size, beginning) => {
  const settings = size && new Map<string, unknown>(Object.entries(size))
  const lines = await linesOf(labelOf('<row>中</row>', 'leftSize="16"', 2), id, settings)
  expect(lines).toEqual([...beginning, 'SETMAG 1 1', 'SETBOLD 0', 'LEFT', 'T 24 0 16 0 中', 'FORM', 'PRINT'])
})

test('the size of labels can be set once for all', async () => {
  const xml = labelOf('<row>A</row>')
  svc.setPrintSetting('high', '30')
  expect((await linesOf(xml))[0]).toBe('! 0 200 200 240 1 ')
  svc.clearSetting()
  const log = vi.fn()
  // The handler gets the line even with debug off, and exactly once: the label printed while a
  // height was set came before it.
  LogUtl.setDebug(false, log)
  expect((await linesOf(xml))[0]).toBe('! 0 200 200 320 1 ')
  expect(log.mock.calls).toEqual([[expect.stringContaining('未设置标签宽高')]])
  // Takes the handler away again, so that later tests don't log to it.
  LogUtl.setDebug(false)
})

// JV_98 centres on its own and drops the left edge, while ZK_CC4 prints from the left and keeps
// it. SPRT_L53I changes the edge only within a range: 100 and 181 stay as they are, 140 and 180
// both become 120. A negative edge becomes 0.
test.each([
  [JV_98, 145, 'CENTER', 0],
  [ZK_CC4, 145, 'LEFT', 145],
  [SPRT_L53I, 145, 'CENTER', 115],
  [SPRT_L53I, 140, 'CENTER', 120],
  [SPRT_L53I, 180, 'CENTER', 120],
  [SPRT_L53I, 181, 'CENTER', 181],
  [SPRT_L53I, 100, 'CENTER', 100],
  [SPRT_L53I, -5, 'CENTER', 0],
])('on model %d, centred text that begins at %d is printed %s at %d', async (id, left, place, x) => {
  const lines = await layoutOf(labelOf('<row align="center">A</row>', `leftSize="${left}"`), id)
  expect(lines).toEqual([place, `T 24 0 ${x} 0 A`])
})

test('lines follow one another by the size of their fonts', async () => {
  const rows = ['0', '1', '2', '3', '7', '-1', 'x'].map(font => `<row font="${font}">${font}</row>`).join('')
  const attributes = 'leftSize="20" marginTop="9.5" lineMarginBottom="2"'
  const lines = await layoutOf(labelOf(`${rows}<row align="center" font="3">B</row><row>C</row>`, attributes))
  // Leaves the printer's font, the height on the page and the text; the left edge is 20 in all of
  // them.
  const texts = lines.filter(line => line.startsWith('T')).map(line => line.replace(/^T (\d+) 0 20 /, '$1 '))
  // The step to the next line depends on the font of the line above: 33 after 0, 1 and the unknown
  // ones, 41 after 2, 49 after 3 and 7. The top margin of 9.5 is rounded to 10.
  const [a, b, c, d, e, f, g] = ['55 10 0', '24 43 1', '55 76 2', '24 117 3', '24 166 7', '24 215 -1', '24 248 x']
  // From 281 to 340 is 59, ten more than after the same font without centring.
  expect(texts).toEqual([a, b, c, d, e, f, g, '24 281 B', '24 340 C'])
})

/**
 * The second image must not show up in any result: a row has room for one code, even if its first
 * image is none.
 */
const barcode = (attributes: string) => `<row><image ${attributes}/><image imagetype="barcode" url="no"/></row>`

test('a barcode has its text below, and takes its height and that of the text', async () => {
  const rows = [
    barcode('imagetype="barcode" url="12345"'),
    barcode('imagetype="url" url="https://a.test"'),
    barcode('imagetype="barcode" url="6" barcodeWidth="9" barcodeHeight="80" codetype="EAN-13"'),
    barcode('imagetype="barcode" url="7" barcodeWidth="0" barcodeHeight=""'),
  ]
  const lines = await layoutOf(labelOf(rows.join('')), JV_98)
  // The next code starts 40 below the end of the last: 10 + 50 + 40 = 100, then 100 + 80 + 40 =
  // 220, so the row with a picture takes no room. A width of 9 is cut to 6, a width of 0 becomes
  // 1, and an empty height becomes 50. This model gets type 128 even when EAN-13 is asked for.
  const codes = ['128 1 1 50 20 10 12345', '128 6 1 80 20 100 6', '128 1 1 50 20 220 7']
  // The text is switched on before a code and off after it, so it doesn't carry over to the next.
  expect(lines).toEqual(codes.flatMap(code => ['BARCODE-TEXT 7 0 5 ', `BARCODE ${code}`, ' BARCODE-TEXT OFF ']))
})

// The 13 digits are printed as 1 + 6 + 6, at places of their own. With bars twice as wide, spaces
// spread the groups.
test.each([
  [1, ['T 24 0 20 45 6', 'T 24 0 44 45 901234 ', 'T 24 0 140 45 567892']],
  [2, ['T 24 0 20 45 6', 'T 24 0 44 45   901234   ', 'T 24 0 189 45   567892  ']],
])('below an EAN-13 code of width %d, some printers need the digits as text', async (width, texts) => {
  const code = barcode(`imagetype="barcode" url="6901234567892" codetype="EAN-13" barcodeWidth="${width}"`)
  const lines = await layoutOf(labelOf(code), PRINTER_CS_3)
  // The bars begin at 36 and not at 20, which leaves room for the first digit on their left.
  expect(lines[0]).toBe(`BARCODE EAN13 ${width} 1 50 36 10 6901234567892`)
  expect(lines.filter(line => line.startsWith('T'))).toEqual(texts)
})

test('what a text says never runs as a command', async () => {
  // The line break is what matters: if it got through, `PRINT` would stand on a line of its own
  // and run.
  const text = 'A&#13;&#10;PRINT'
  const ean = barcode(`imagetype="barcode" url="${text}" codetype="EAN-13"`)
  const rows = `<row>${text}</row><row align="center">${text}</row>${barcode(`imagetype="barcode" url="${text}"`)}${ean}`
  const lines = await linesOf(labelOf(rows), PRINTER_CS_3)
  // The one that is left ends the label itself. The four places with the text each keep it on one
  // line, with a space for the break.
  expect(lines.filter(line => line === 'PRINT')).toHaveLength(1)
  expect(lines.filter(line => line.includes('A PRINT'))).toHaveLength(4)
})

test('an empty label ends the print after those before it', async () => {
  const {paper} = await templateEngine()
  const labels = '<label><row>A</row></label><label/><label><row>B</row></label>'
  await expect(svc.printTag(`<main>${labels}</main>`)).rejects.toThrow('请在标签打印设置中打开需要打印的内容')
  // The first label was sent and printed before the empty one was reached; B was not sent.
  expect(decoder.decode(Buffer.from(paper(), 'hex')).match(/PRINT|[AB]\r/g)).toEqual(['A\r', 'PRINT'])
  await expect(svc.printTag('<main><label>')).rejects.toThrow()
  // No labels at all is no error, unlike a label without content.
  await svc.printTag('<main/>')
})
