/*
 * Labels are checked by reading back what was made of them, from a PDF and from printer commands.
 * The PDF is taken apart into pieces of text with their positions, while the commands go as
 * GB18030 bytes through an Interpreter that collects the printed tickets. Texts are compared
 * without white space, so one may be broken over several lines but must not lose a character.
 */
import {toGb18030} from 'print-module/engine/bytes'
import {expect, test} from 'vitest'
import type {Label} from '../../server/docs/document'
import {labelCommands} from '../../server/docs/labelCommands'
import {labelPdf} from '../../server/docs/labelPdf'
import {Interpreter} from '../../server/played/printers/interpreter'
import type {Ticket} from '../../server/played/printers/sheet'
import {bytesOf, piecesIn} from './pdfs'

const number = 'QW-2027-AUTUMN-WINTER-0001234'
const longName = '羊毛混纺圆领落肩提花套头衫'.repeat(3)
const colors = [
  '黑',
  '½灰·浅🎄',
  'PANTONE 19-4052 TCX Classic Blue / Off-White Stripe',
  '本白拼特深藏青色细条纹'.repeat(4),
]
const ticket = (color: string): Label => ({
  title: number,
  name: longName,
  marks: ['100/56　10000件', color],
  lines: ['包号 12-1000', 'SC2701010001', '2027-01-01'],
  qr: 'FP123456',
  copies: 1,
})
const joined = (texts: string[]) => texts.join('').replaceAll(/\s/g, '')
/**
 * The pattern also takes out the ideographic space, so the first mark is looked for as
 * "100/5610000件". The emoji is not expected either, so its loss fails no test.
 */
const wanted = (color: string) => [number, '100/5610000件', color.replaceAll(/\s|🎄/gu, '')]

test.each(colors)('a ticket names number, size, pieces and the colour %s whole, beside its code', async color => {
  const pieces = await piecesIn(await bytesOf(labelPdf({kind: 'labels', title: '', labels: [ticket(color)]})))
  for (const text of wanted(color)) expect(joined(pieces.map(({text}) => text))).toContain(text)
  // The code is 20 mm wide, 3 mm from the edge.
  const code = ((60 - 23) * 72) / 25.4
  // Positions are in points: 37 mm come to about 104.9, so a piece that starts left of the code
  // must end before 100.9. The count keeps the loop from passing with nothing to look at.
  const beside = pieces.filter(({base, left}) => base > 22 && base < 80 && left < code)
  expect(beside.length).toBeGreaterThan(4)
  for (const {right} of beside) expect(right).toBeLessThan(code - 4)
})

const papers = [
  {type: 460, paperWidth: 480},
  {type: 200, paperWidth: 384}, // 58 mm
  {type: 440, paperWidth: 384},
]

test.each(colors.flatMap(color => papers.map(paper => ({color, ...paper}))))(
  'so does one of a printer beside the phone: $type, $color',
  ({color, type, paperWidth}) => {
    const printed: Ticket[] = []
    const silent = {note: () => {}, answer: () => {}, status: () => 0, version: () => '', install: () => {}}
    const printer = new Interpreter({paperWidth, print: ticket => void printed.push(ticket), ...silent})
    const commands = labelCommands([ticket(color)], type)
    printer.read(toGb18030(commands))
    printer.end()
    const text = joined(printed.map(({text}) => text))
    for (const part of wanted(color.replace('½', '1/2'))) expect(text).toContain(part)
    // Its 21 fields of 6 dots have white beside them.
    const [, left] = /^B QR (\d+)/m.exec(commands) ?? []
    // Without a QR command this is NaN, which fails the comparison. On 384 dots the code may start
    // at 234 at most, as 234 + 126 = 384 - 24.
    expect(Number(left) + 21 * 6).toBeLessThanOrEqual(paperWidth - 24)
  },
)

test('each label has a page of its own, as a label printer wants it', async () => {
  const labels = [ticket('黑'), {...ticket('白'), copies: 3}]
  const bytes = await bytesOf(labelPdf({kind: 'labels', title: '', labels}))
  // As latin1 each byte is one character, so binary data can be searched. One copy and three make
  // four pages.
  expect(Buffer.from(bytes).toString('latin1')).toMatch(/\/Count 4\b/)
  expect(joined((await piecesIn(bytes, true)).map(({text}) => text))).toContain('白')
})

test('what a garment is made of stays readable: size and colour make room for it', async () => {
  const made = '大身：羊毛35% 粘胶25% 锦纶20% 腈纶15% 氨纶5%；袖：棉60% 聚酯纤维40%'
  const lines = [`面料成分：${made}`, `里料成分：${made}`, '填充物：白鸭绒90%']
  const label = {title: number, marks: ['100/56　黑'], lines, barcode: '4006381333931', copies: 1}
  const pieces = await piecesIn(await bytesOf(labelPdf({kind: 'labels', title: '', labels: [label]})))
  expect(joined(pieces.map(({text}) => text))).toContain(joined(lines))
  const bases = [...new Set(pieces.map(({base}) => base))].sort((a, b) => a - b)
  expect(bases.length).toBeGreaterThan(6)
  for (const [i, base] of bases.entries()) if (i) expect(base - (bases[i - 1] ?? 0)).toBeGreaterThan(7)
})
