/*
 * Reads one label command at a time from the input and draws it on `label`, until PRINT hands that
 * sheet on with a number of copies. Origin and text decoding are state too: REFERENCE and CODEPAGE
 * change them for the commands that follow, and neither CLS nor SIZE resets them. Arguments keep
 * their quotation marks until `plain` takes them off.
 */
import {
  type Align,
  barcodeFigure,
  barcodeKinds,
  type Figure,
  pictureFigure,
  qrFigure,
  shift,
  textFigure,
} from './figures'
import {labelFace} from './fonts'
import {bytesOf, decode, type Input, lookUp, numberOf, type Reading} from './input'
import {inverse, Sheet} from './sheet'

/** How a job of labels can begin in the midst of something else. */
export const startsLabels = /^(SIZE +[\d.]+ *(mm|dot)? *,|CLS *$)/
/** How one can begin where nothing has been printed yet. */
export const isLabelCommand = /^(SIZE|GAP|BLINE|DIRECTION|REFERENCE|SPEED|DENSITY|SOUND|TEXT|BARCODE|PRINT) +[\d"]/

/** Of the paper and its way through the printer; nothing of them can be seen on the label. */
const unseen = /^(GAP|BLINE|OFFSET|SHIFT|SPEED|DENSITY|DIRECTION|COUNTRY|SET|SOUND|FEED|BACKFEED|HOME|FORMFEED|CUT)$/

const aligns: Align[] = ['left', 'left', 'center', 'right']

function dotsOf(size = ''): number {
  const [, number, unit] = /^([\d.]+) *(mm|dot)?$/.exec(size) ?? []
  // "40 mm" gives 320 dots; a bare "2" counts as inches and gives 406.
  const dots = Math.round(Number(number) * (unit === 'mm' ? 8 : unit === 'dot' ? 1 : 203))
  // Written as a negation so that NaN, from a size that can't be read, is refused too.
  if (!(dots > 0 && dots <= 24_000)) throw new Error(`标签尺寸有误 ${size}`)
  return dots
}

/** The command lines of label printers. What they draw stays for the next label until it is cleared. */
export class Tspl {
  private label: Sheet
  private origin = {x: 0, y: 0}
  private decode = decode
  /** Whether something waits to be printed. */
  isDrawn = false

  constructor(
    private input: Input,
    private paperWidth: number,
    private print: (label: Sheet, copies: number) => void,
  ) {
    this.label = new Sheet(paperWidth, 320)
  }

  *command(): Reading {
    // Its dots may look like anything, also like the end of the line.
    const head = /^BITMAP +([\d.]+ *,){5}/.exec(yield* this.input.ahead())
    if (head) return yield* this.bitmap(yield* this.input.take(head[0].length))
    const line = (yield* this.input.line()).trimStart()
    if (!line) return
    // Splits at the first blanks only, so those inside the arguments survive.
    const [word = '', rest = ''] = line.split(/ +(.*)/s)
    const run = lookUp(this.commands, word)
    if (!run) {
      if (!unseen.test(word)) throw new Error(`未知命令 ${decode(bytesOf(line))}`)
      return
    }
    // A quotation mark inside a text is written \["].
    const args = rest.match(/"(\\\["]|[^"])*"|[^,"]+/g) ?? []
    // The quotation marks keep "a, b" together as one argument, and keep an empty text from being
    // filtered out. An unquoted gap does vanish: 1,,2 arrives as two arguments.
    run(...args.map(arg => arg.trim()).filter(Boolean))
  }

  private *bitmap(head: Buffer): Reading {
    // For "BITMAP 10,20,6,48,0," the dots are the next 6 × 48 = 288 bytes, whatever they contain.
    // The fifth number isn't used.
    const [x = 0, y = 0, rowBytes = 0, rows = 0] = String(head).slice(6).split(',').map(Number)
    // Here a set bit is white.
    const bits = (yield* this.input.take(rowBytes * rows)).map(byte => ~byte)
    this.put(x, y, pictureFigure(bits, rowBytes))
  }

  private put(x: number, y: number, figure: Figure, turn = 0) {
    this.label.put(this.origin.x + x, this.origin.y + y, figure, turn)
    this.isDrawn = true
  }

  private bar(x: number, y: number, width: number, height: number, fill?: string) {
    this.label.bar(this.origin.x + x, this.origin.y + y, width, height, fill)
    this.isDrawn = true
  }

  private clear() {
    // A new sheet, so that one already handed to `print` keeps its drawing.
    this.label = new Sheet(this.label.width, this.label.height)
    this.isDrawn = false
  }

  private commands: Record<string, (...args: string[]) => void> = {
    SIZE: (width, height) => {
      // Begins an empty label, no wider than the paper: 100 mm on paper of 576 dots gives 576, not
      // 800. Without a height the former one stays.
      this.label = new Sheet(Math.min(dotsOf(width), this.paperWidth), height ? dotsOf(height) : this.label.height)
    },
    REFERENCE: (x, y) => {
      this.origin = {x: numberOf(x), y: numberOf(y)}
    },
    CODEPAGE: page => {
      this.decode = page === 'UTF-8' ? bytes => Buffer.from(bytes).toString() : decode
    },
    CLS: () => this.clear(),
    TEXT: (x, y, font, turn, wider, higher, ...more) => {
      const face = labelFace(plain(font), numberOf(wider), numberOf(higher))
      const figure = textFigure(this.decode(bytesOf(plain(more.at(-1)))), face)
      // The alignment is optional and stands before the text, which is last: with 2,"A" the text
      // is centred, with "A" alone it is left.
      const align = aligns[more.length > 1 ? numberOf(more[0]) : 0] ?? 'left'
      // `x` is the point to align to, so a text that isn't left-aligned begins before it.
      this.put(numberOf(x) - shift(align, figure.width), numberOf(y), figure, numberOf(turn))
    },
    BAR: (x, y, width, height) => this.bar(numberOf(x), numberOf(y), numberOf(width), numberOf(height)),
    ERASE: (x, y, width, height) =>
      this.bar(numberOf(x), numberOf(y), numberOf(width), numberOf(height), ' fill="#fff"'),
    // Swaps black and white in what has been drawn so far, so it has to come after the text that
    // it covers.
    REVERSE: (x, y, width, height) => this.bar(numberOf(x), numberOf(y), numberOf(width), numberOf(height), inverse),
    BOX: (...args) => {
      // Two corners come in, but `frame` takes a size: 10,10,110,60 is 100 wide and 50 high.
      const [left = 0, top = 0, right = 0, bottom = 0, line = 1] = args.map(numberOf)
      this.label.frame(this.origin.x + left, this.origin.y + top, right - left, bottom - top, line)
      this.isDrawn = true
    },
    BARCODE: (x, y, kind, height, digits, turn, narrow, _wide, ...more) => {
      const format = lookUp(barcodeKinds, plain(kind))
      if (!format) throw new Error(`不支持的条码类型 ${plain(kind)}`)
      // Here 0 means no caption, while 1, 2 and 3 place it left, centre and right.
      const align = numberOf(digits) ? aligns[numberOf(digits)] : undefined
      const figure = barcodeFigure({
        format,
        content: plain(more.at(-1)),
        narrow: numberOf(narrow),
        height: numberOf(height),
        caption: align && {face: labelFace('3', 1, 1), gap: 4, align},
      })
      this.put(numberOf(x), numberOf(y), figure, numberOf(turn))
    },
    QRCODE: (x, y, level = 'M', field, _mode, turn, ...more) =>
      this.put(numberOf(x), numberOf(y), qrFigure(bytesOf(plain(more.at(-1))), numberOf(field), level), numberOf(turn)),
    PRINT: (sets, copies = '1') => {
      // PRINT 2,3 makes 6 copies. The sheet itself is passed, not a copy, and later commands go on
      // drawing on it until CLS or SIZE replaces it.
      this.print(this.label, numberOf(sets) * numberOf(copies))
      this.isDrawn = false
    },
  }
}

/**
 * The text "5\["]" becomes 5" and a missing argument becomes an empty text.
 */
const plain = (quoted = '') => quoted.replace(/^"|"$/g, '').replaceAll('\\["]', '"')
