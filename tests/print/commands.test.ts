/*
 * Pins down what two command engines emit for receipt printers (ESC/POS) and label printers (TSPL
 * and CPCL). The ESC/POS and TSPL builders return base64, which small helpers turn into hex, text
 * or packet lengths for comparison. The CPCL methods instead hand their output to a write function
 * set through config, so a label has to be collected while it is being built. Fixed examples cover
 * the exact wording, and generated texts cover what user input could do to the structure of a
 * label.
 */
import fc from 'fast-check'
import {fromBase64, toBase64, toHex} from 'print-module/engine/bytes'
import {PrinterCommandSvc} from 'print-module/engine/printerCommandSvc'
import {TemplateCommandSvc} from 'print-module/template-engine/templateCommandSvc'
import {expect, test} from 'vitest'

const {esc, TSC, NativePrint, concat} = PrinterCommandSvc

/**
 * An empty command has no pairs to match, so match gives null and the fallback list turns that
 * into an empty string. Bytes 1b and 40 come out as "1B 40".
 */
const hexOf = (base64: string) => (toHex(fromBase64(base64)).match(/../g) ?? []).join(' ').toUpperCase()
/**
 * The default is the Chinese encoding the texts are sent in. Passing latin1 instead gives one
 * character per byte, for checks on the raw bytes.
 */
const textOf = (base64: string, encoding = 'gb18030') => new TextDecoder(encoding).decode(fromBase64(base64))
const sizesOf = (pieces: string[]) => pieces.map(piece => fromBase64(piece).length)
const zeros = (length: number) => toBase64(new Uint8Array(length))

/** What a label sends, as one text. */
function sentBy({CPCL}: Pick<typeof TemplateCommandSvc, 'CPCL'>, build: (cpcl: typeof CPCL) => void) {
  const sent: string[] = []
  // Writes that are not marked as commands are left out. The write function stays configured on
  // the engine after this helper returns.
  CPCL.config({write: (base64, isCommand) => isCommand && sent.push(base64)})
  build(CPCL)
  // The pieces are joined before decoding, so a character or line spread over several writes is
  // still read whole.
  return textOf(concat(...sent))
}

/**
 * A double quote, a character outside GB 2312, a currency sign and both kinds of line break.
 */
const awkward = ['牛仔裤 7/8" 长', '镕', '€5', 'a\r\nb\nc']
/**
 * A run of line breaks becomes one space, so the last awkward text reads "a b c".
 */
const onOneLine = (text: string) => text.replace(/[\r\n]+/g, ' ')

// Each row holds a name, the command and its expected bytes. In the row for width 576, 576 & 255
// is 64 (hex 40) and 576 >> 8 is 2, so the low byte goes first. The flag given to font picks the
// Chinese command FS ! over ESC !, which uses other bits for the same sizes.
test.each([
  // ESC/POS as its references list it
  ['ESC @', esc.printInit(), '1B 40'],
  ['ESC a 1', esc.align('center')?.(), '1B 61 01'],
  ['ESC a 2', esc.align('right')?.(), '1B 61 02'],
  ['no such place', esc.align('justify')?.(), undefined],
  ['ESC !, bit 5: double width', esc.font('1')(false), '1B 21 20'],
  ['ESC !, bit 4: double height', esc.font('3')(false), '1B 21 10'],
  ['ESC !, both', esc.font('2')(false), '1B 21 30'],
  ['ESC !, none', esc.font('9')(false), '1B 21 00'],
  ['FS !, bit 2: double width', esc.font('1')(true), '1C 21 04'],
  ['FS !, bit 3: double height', esc.font('3')(true), '1C 21 08'],
  ['FS !, both', esc.font('2')(true), '1C 21 0C'],
  ['GS W 576', esc.setPageWidth(576 & 255, 576 >> 8), '1D 57 40 02'],
  ['GS V 49', esc.cutPaper(), '1D 56 31'],
  ['lines', esc.printNewLine(2), '0D 0A 0D 0A'],
  ['GB 2312 row 54, column 48', esc.text('A中'), '41 D6 D0'],
  ['GS h, GS w, GS k', esc.printBarCode('No.1'), '1D 68 50 1D 77 02 1D 6B 08 4E 6F 2E 31 00 0A'],
  ['hexadecimal text', NativePrint.hexStr('1b40FF'), '1B 40 FF'],
  ['print check', PrinterCommandSvc.sprtPrintCheck(5), '10 07 05'],
  // the other engine's own
  ['lines of the template engine', TemplateCommandSvc.esc.printNewLine(3), '0A 0A 0A'],
  ['GS L 32', TemplateCommandSvc.esc.setCD41PageWidth(32, 0), '1D 4C 20 00'],
  ['no pause of this length', TemplateCommandSvc.esc.pause(5), ''],
])('%s', (_, command, hex) => {
  // An unknown alignment has no function to call and gives undefined, which must not be decoded.
  // An empty command is decoded and has to give an empty string.
  expect(command === undefined ? command : hexOf(command)).toBe(hex)
})

test.each([...awkward, 'x'.repeat(300)])('a QR code says how many bytes follow: %j', text => {
  const command = fromBase64(esc.printQRCode(text))
  // Bytes 8 and 9 hold the length, low byte first, and the data starts at byte 10. For 300 letters
  // they are 44 and 1, since 44 + 256 is 300; the shorter texts leave the high byte at 0.
  const [low = 0, high = 0] = command.slice(8)
  const data = command.slice(10)
  // The length counts UTF-8 bytes, not characters: a Chinese character adds three.
  expect(low + 256 * high).toBe(data.length)
  expect(new TextDecoder().decode(data)).toBe(text)
})

test('signs of four bytes, which printers take for digits, are replaced; rare names stay on receipts', () => {
  const text = '¥128.00 180g/m² •½ 👗 㐀𠮷'
  // On a label the two rare characters at the end become question marks, while a receipt keeps
  // them.
  expect(textOf(TSC.text(0, 0, text))).toContain('"￥128.00 180g/㎡ ·1/2 ? ??"')
  expect(textOf(esc.text(text))).toBe('￥128.00 180g/㎡ ·1/2 ? 㐀𠮷')
  // Invisible characters vanish, special spaces become plain ones and the minus sign becomes a
  // hyphen. The emoji and its variation selector together give a single question mark.
  expect(textOf(TSC.text(0, 0, 'A\u200bB\ufeff\u00a0−5\u2009℃\u202e👗\ufe0f'))).toContain('"AB -5 ℃?"')
  // Accents are dropped and ß is spelt out, so the text stays readable in an encoding without
  // those letters.
  expect(textOf(esc.text('Größe ñ ✓ £5 ⅓ 樂 5µm'))).toBe('Grosse n √ ￡5 1/3 樂 5μm')
})

test('a TSPL label as the manual writes it', () => {
  const label = [
    TSC.size(100, 50),
    TSC.direction(),
    TSC.reference(10, 10),
    TSC.drawBar(100, 100, 300, 200),
    TSC.drawBox(100, 100, 200, 200, 5),
    TSC.sound(5, 200),
    TSC.drawQrcode(10, 10, 'H', 4, 'A', 0, 'ABCabc123'),
    TSC.print(3),
  ]
  // Each command ends in CR LF, so splitting leaves an empty string after the last one.
  expect(textOf(concat(...label)).split('\r\n')).toEqual([
    'SIZE 100 mm, 50 mm',
    'DIRECTION 0',
    'REFERENCE 10,10',
    'BAR 100,100,300,200',
    'BOX 100,100,200,200,5',
    'SOUND 5,200',
    'QRCODE 10,10,H,4,A,0,"ABCabc123"',
    'PRINT 3',
    '',
  ])
})

test('a text never runs as a command', () => {
  // Inside the quotes a double quote may stand only within the escape \["], and a line break may
  // not occur at all. The closing quote and CR LF must therefore be the end of the whole command.
  const quoted = /^(TEXT 1,2,"TSS24\.BF2", 0,1,1|QRCODE 1,2,M,4,A,0),"((\\\["\]|[^"\r\n])*)"\r\n$/
  const commandsWith = (text: string) => [TSC.text(1, 2, text), TSC.drawQrcode(1, 2, 'M', 4, 'A', 0, text)]
  for (const text of awkward)
    for (const command of commandsWith(text))
      expect(quoted.exec(textOf(command))?.[2]?.replaceAll('\\["]', '"')).toBe(onOneLine(text))

  const nasty = fc
    .array(fc.constantFrom('"', '\\', '[', ']', '\r', '\n', 'PRINT 9', '縗', '𠮷', '\ud842'))
    .map(x => x.join(''))
  // Arbitrary UTF-16 units, so control characters and unpaired surrogates come up too.
  const anything = fc.array(fc.nat(0xffff)).map(codes => String.fromCharCode(...codes))
  fc.assert(
    fc.property(fc.oneof(nasty, anything), text => {
      // Read byte by byte, a quote or line break inside the encoded text breaks the pattern,
      // whichever character it belongs to.
      for (const command of commandsWith(text)) expect(textOf(command, 'latin1')).toMatch(quoted)
      const label = sentBy(TemplateCommandSvc, cpcl => {
        cpcl.text(24, 1, 0, 0, text)
        cpcl.barCode(128, 1, 1, 50, 0, 0, false, 7, 0, 5, text)
        cpcl.qrcCode(0, 0, 2, 10, text)
      })
      // The text takes 4 lines (size, weight, alignment, text), the barcode without its caption 1
      // and the QR code 3; the last 1 is the empty piece after the final line break. A break let
      // through from the text would raise the count.
      expect(label.split(/[\r\n]+/)).toHaveLength(4 + 1 + 3 + 1)
    }),
  )
})

test('a CPCL label as the manual writes it', () => {
  const label = sentBy(TemplateCommandSvc, cpcl => {
    cpcl.printAreaSize(undefined, 200, 200, 500, 1)
    cpcl.printPageWidth(384)
    cpcl.centerText(4, 0, 30, 40, 'Hello World')
    cpcl.resetFont()
    // With true, the barcode is wrapped in BARCODE-TEXT 7 0 5 and BARCODE-TEXT OFF, so the caption
    // does not carry over to later barcodes.
    cpcl.barCode(128, 1, 1, 50, 0, 20, true, 7, 0, 5, '123456789')
    cpcl.qrcCode(10, 100, 2, 10, 'QR code ABC123')
    cpcl.form()
    cpcl.print()
  })
  // The manual has no blanks at the ends of lines, nor after MA and its comma.
  expect(label.split('\r\n').map(line => line.trim().replace('MA, ', 'MA,'))).toEqual([
    '! 0 200 200 500 1',
    'PAGE-WIDTH 384',
    'SETMAG 0 0',
    'SETBOLD 0',
    'CENTER',
    'T 4 0 30 40 Hello World',
    'SETMAG 0 0',
    'BARCODE-TEXT 7 0 5',
    'BARCODE 128 1 1 50 0 20 123456789',
    'BARCODE-TEXT OFF',
    'B QR 10 100 M 2 U 6',
    'MA,QR code ABC123',
    'ENDQR',
    'FORM',
    'PRINT',
    '',
  ])
})

test('each engine writes labels to its own printer, and answers what the writing answers', () => {
  const {CPCL} = PrinterCommandSvc
  // This holds only while nothing earlier in the file has configured this engine; sentBy is given
  // the template engine alone.
  expect(() => CPCL.print()).toThrow('config')
  CPCL.config({write: () => 'written'})
  TemplateCommandSvc.CPCL.config({write: () => 'written by the other'})
  expect(CPCL.print()).toBe('written')
})

test('long data is cut, firmware with a head of its own', () => {
  expect(sizesOf(esc.split(zeros(250)))).toEqual([120, 120, 10])
  // Data that fills a packet exactly is not followed by an empty one.
  expect(sizesOf(esc.split(zeros(120)))).toEqual([120])
  expect(esc.split('')).toEqual([])
  expect(esc.splitFirmwarmCommand(zeros(19))).toEqual([])
  expect(sizesOf(esc.splitFirmwarmCommand(zeros(300)))).toEqual([128, 128, 44])
  // The head takes the first 20 bytes and the rest is cut at 4096: 4200 is 20 + 4096 + 84. Data
  // shorter than the head gives no packets at all, and exactly 20 bytes give the head alone.
  expect(sizesOf(esc.splitFirmwarmCommand(zeros(4200), 4096, true))).toEqual([20, 4096, 84])
  expect(sizesOf(esc.splitFirmwarmCommand(zeros(20), 4096, true))).toEqual([20])
  expect(sizesOf(NativePrint.hexStrToBase64Arr('00'.repeat(250), 120))).toEqual([120, 120, 10])
  // A size of -1 turns the cutting off.
  expect(sizesOf(NativePrint.hexStrToBase64Arr('00'.repeat(250), -1))).toEqual([250])
})

test('the template engine has the printer wait, and reads its state', () => {
  const {esc, printerStateCheck} = TemplateCommandSvc
  // WAIT counts eighths of a second: 24 goes with the 3 seconds in the text, and 32 with the 4
  // seconds below.
  expect(textOf(esc.pause(2))).toBe('! 0 200 200 5 1\nWAIT 24 \nTEXT 5 0 0 20 DELAY 3 SECONDS \nPRINT \n')
  expect(textOf(esc.pause(4))).toContain('WAIT 32 \nTEXT 5 0 0 20 DELAY 4 SECONDS')
  // The answer is a hexadecimal bit field. 03 has two bits set and gives two messages, each on its
  // own line, but one state.
  expect(printerStateCheck('03')).toEqual({state: 2, val: '打印机 开盖\n缺纸\n'})
  expect(printerStateCheck('08')).toEqual({state: 4, val: '打印机 打印头过热\n'})
  // An empty answer counts as no trouble, and so do the upper four bits.
  for (const answer of ['00', '', 'f0']) expect(printerStateCheck(answer)).toEqual({state: 0, val: ''})
})
