/*
 * Reads a line-based label language and draws the pages it describes. A line that begins with an
 * exclamation mark opens a Page, later lines change that page's settings or put figures on its
 * Sheet, and PRINT hands it to the callback given to Cpcl. Reading goes through generators over a
 * shared Input, so a command can pause until its bytes arrive. Settings such as bold and alignment
 * live on the Page and end with it, so order matters: they affect only what is put after them.
 */
import {
  type Align,
  type Barcode,
  barcodeFigure,
  barcodeKinds,
  type Figure,
  pictureFigure,
  qrFigure,
  shift,
  textFigure,
} from './figures'
import {portableFace} from './fonts'
import {bytesOf, decode, type Input, lookUp, numberOf, type Reading} from './input'
import {inverse, Sheet} from './sheet'

/** Offset, both resolutions, height, copies. */
export const startsPage = /^ *! *(\d+) +\d+ +\d+ +(\d+) +(\d+) *$/

/**
 * The values are names that the run method knows, so TEXT90, VTEXT and VT all end up as T90. A
 * word that isn't here is looked up as it stands.
 */
const shortNames: Record<string, string> = {
  TEXT: 'T',
  TEXT90: 'T90',
  VTEXT: 'T90',
  VT: 'T90',
  TEXT180: 'T180',
  TEXT270: 'T270',
  BARCODE: 'B',
  VBARCODE: 'VB',
  'BARCODE-TEXT': 'BT',
  'EXPANDED-GRAPHICS': 'EG',
  'PAGE-WIDTH': 'PW',
  LINE: 'L',
  'INVERSE-LINE': 'IL',
}

/** Of the paper and its way through the printer; nothing of them can be seen on the page. */
const unseen = /^(;.*|FORM|GAP-SENSE|BAR-SENSE|TONE|SPEED|CONTRAST|PREFEED|POSTFEED|PACE|NO-PACE|BEEP|SETFF|COUNTRY)$/

export class Page {
  readonly sheet: Sheet
  magnification = [1, 1]
  isBold = false
  align: Align = 'left'
  /** Up to where texts and codes are centred. */
  end?: number
  caption?: Barcode['caption']
  /** Before the next page, so that this one can be torn off. */
  waits = false

  constructor(
    width: number,
    height: number,
    readonly copies: number,
    private offset: number,
  ) {
    this.sheet = new Sheet(width, height)
  }

  /**
   * Alignment uses the room between the figure's right edge and the end, or the sheet's width if
   * no end is set. With no offset, a figure 100 dots wide at 0 on a sheet of 384 leaves 284, so it
   * moves by 142 when centred and by 284 when set right. Turned figures ignore the alignment and
   * keep the given x.
   */
  put(x: string, y: string, figure: Figure, turn = 0) {
    const left = this.offset + numberOf(x)
    const room = (this.end ?? this.sheet.width) - left - figure.width
    this.sheet.put(left + (turn ? 0 : shift(this.align, room)), numberOf(y), figure, turn)
  }
}

/** The first words of a line, and all that stands behind them. */
function wordsOf(line: string, count: number): string[] {
  // Just one space is dropped before the remainder, so further ones belong to the text. The result
  // has one item more than the count, and that item is undefined if nothing follows the last word.
  const found = new RegExp(`^${'(\\S+) +'.repeat(count - 1)}(\\S+)(?: (.*))?$`, 's').exec(line)
  if (!found) throw new Error(`命令参数不足 ${decode(bytesOf(line))}`)
  return found.slice(1)
}

const numbersOf = (line: string, count: number) => wordsOf(line, count).slice(0, count).map(numberOf)

/** The command lines of portable printers. Each page names its size first and ends with PRINT. */
export class Cpcl {
  page?: Page

  constructor(
    private input: Input,
    private paperWidth: number,
    private print: (page: Page) => void,
  ) {}

  *command(): Reading {
    // Its dots may look like anything, also like the end of the line.
    const graphics = /^ *(CG|COMPRESSED-GRAPHICS)( +\d+){4} /.exec(yield* this.input.ahead())
    // The text ahead has one character per byte, so the length of the match is the number of bytes
    // to take.
    if (graphics) return yield* this.graphics(yield* this.input.take(graphics[0].length))
    const line = (yield* this.input.line()).trimStart()
    const [isStart, offset, height, copies] = startsPage.exec(line) ?? []
    // A second start line before PRINT replaces the page, and what was drawn on the old one is
    // dropped.
    if (isStart) this.page = new Page(this.paperWidth, numberOf(height), numberOf(copies), numberOf(offset))
    else if (line) yield* this.run(line)
  }

  private *run(line: string): Reading {
    const [word = '', rest = ''] = line.split(/ +(.*)/s)
    const name = lookUp(shortNames, word) ?? word
    // It has to read further lines, which the plain functions in the table can't do, so it is
    // picked out before them.
    if (name === 'B' && rest.startsWith('QR ')) return yield* this.qr(rest.slice(3))
    const run = lookUp(this.commands, name)
    // Outside a page even a command from the table ends in the error below, while unseen ones pass
    // in silence.
    if (run && this.page) run(this.page, rest)
    else if (!unseen.test(word)) throw new Error(`未知命令 ${decode(bytesOf(line))}`)
  }

  private *graphics(head: Buffer): Reading {
    const [, rowBytes, rows, x = '', y = ''] = String(head).trim().split(/ +/)
    // Taken even if there is no page, or the dots would be read as commands. CG 48 100 0 0 is
    // followed by 48 * 100 = 4800 bytes.
    const bits = yield* this.input.take(numberOf(rowBytes) * numberOf(rows))
    this.page?.put(x, y, pictureFigure(bits, numberOf(rowBytes)))
  }

  /** Its content stands on the next lines: error correction, how it was entered, a comma, then the text. */
  private *qr(rest: string): Reading {
    const lines: string[] = []
    for (let line = ''; line !== 'ENDQR'; line = yield* this.input.line()) if (line) lines.push(line)
    // MA,ABC gives level M and the text ABC.
    const [, level = 'M', text = ''] = /^([LMQH])(?:A|M[ANBK]?)?,(.*)$/s.exec(lines.join('\n')) ?? []
    // Checked only after ENDQR has been read, so that a bad position doesn't leave the content
    // lines to be run as commands.
    const [x = '', y = ''] = wordsOf(rest, 2)
    this.page?.put(x, y, qrFigure(bytesOf(text), numberOf(/\bU (\d+)/.exec(rest)?.[1] ?? '6'), level))
  }

  private text(page: Page, rest: string, turn = 0) {
    const [font = '', size = '', x = '', y = '', text = ''] = wordsOf(rest, 4)
    const face = {...portableFace(font, size, page.magnification), isBold: page.isBold}
    page.put(x, y, textFigure(decode(bytesOf(text)), face), turn)
  }

  private barcode(page: Page, rest: string, turn = 0) {
    // 128 2 1 50 10 20 A-1 is a Code128 at 10, 20 with a narrowest bar of 2 dots and a height of
    // 50. The ratio is read but has no effect.
    const [kind = '', narrow, _ratio, height, x = '', y = '', content = ''] = wordsOf(rest, 6)
    const format = lookUp(barcodeKinds, kind)
    if (!format) throw new Error(`不支持的条码类型 ${kind}`)
    const size = {narrow: numberOf(narrow), height: numberOf(height)}
    page.put(x, y, barcodeFigure({format, content, ...size, caption: page.caption}), turn)
  }

  private commands: Record<string, (page: Page, rest: string) => void> = {
    PW: ({sheet}, rest) => {
      sheet.width = Math.min(numberOf(rest), this.paperWidth)
    },
    SETMAG: (page, rest) => {
      // A factor of 0 counts as 1, so that text can't shrink to nothing.
      page.magnification = numbersOf(rest, 2).map(times => times || 1)
    },
    SETBOLD: (page, rest) => {
      page.isBold = numberOf(rest) > 0
    },
    LEFT: page => Object.assign(page, {align: 'left'}),
    CENTER: (page, rest) => Object.assign(page, {align: 'center', end: rest ? numberOf(rest) : undefined}),
    RIGHT: (page, rest) => Object.assign(page, {align: 'right', end: rest ? numberOf(rest) : undefined}),
    T: (page, rest) => this.text(page, rest),
    T90: (page, rest) => this.text(page, rest, -90),
    T180: (page, rest) => this.text(page, rest, 180),
    T270: (page, rest) => this.text(page, rest, 90),
    B: (page, rest) => this.barcode(page, rest),
    VB: (page, rest) => this.barcode(page, rest, -90),
    BT: (page, rest) => {
      if (rest === 'OFF') page.caption = undefined
      else {
        const [font = '', size = '', gap] = wordsOf(rest, 3)
        // Made without the page's magnification, so SETMAG doesn't stretch captions.
        page.caption = {face: portableFace(font, size), gap: numberOf(gap), align: 'center'}
      }
    },
    L: ({sheet}, rest) => {
      // All five numbers must be there, otherwise numbersOf throws, so the defaults only satisfy
      // the type checker.
      const [x = 0, y = 0, toX = 0, toY = 0, width = 1] = numbersOf(rest, 5)
      sheet.line(x, y, toX, toY, width)
    },
    IL: ({sheet}, rest) => {
      const [x = 0, y = 0, toX = 0, toY = 0, width = 1] = numbersOf(rest, 5)
      sheet.line(x, y, toX, toY, width, inverse)
    },
    BOX: ({sheet}, rest) => {
      const [x = 0, y = 0, toX = 0, toY = 0, width = 1] = numbersOf(rest, 5)
      // The line names two corners, the frame wants a size: 10 20 110 70 becomes 100 wide and 50
      // high.
      sheet.frame(x, y, toX - x, toY - y, width)
    },
    EG: (page, rest) => {
      const [rowBytes, _rows, x = '', y = '', dots = ''] = wordsOf(rest, 4)
      // The height follows from the bytes, not from the rows named: FF00FF00 with 2 bytes a row is
      // 16 dots wide and 2 high.
      page.put(x, y, pictureFigure(Buffer.from(dots, 'hex'), numberOf(rowBytes)))
    },
    WAIT: page => {
      page.waits = true
    },
    ABORT: () => {
      this.page = undefined
    },
    PRINT: page => {
      // Cleared first, because printing may throw, for example on 0 copies, and a page left here
      // would keep the interpreter in this language.
      this.page = undefined
      this.print(page)
    },
  }
}
