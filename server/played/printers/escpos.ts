/*
 * Turns the byte stream for a receipt printer into text, codes and pictures on a Receipt. Each run
 * of the command method takes one sign or one command from the shared Input. Signs are written at
 * once, while control commands are looked up by the hex of their first two bytes, either among
 * those with a fixed number of further bytes or among those that find out their length as they
 * read. Settings for type and codes stay in force until they are changed or 1B 40 resets them.
 * Replies and new firmware go to the device.
 */
import {type Barcode, barcodeFigure, type Face, pictureFigure, qrFigure} from './figures'
import {readHead, restOfHead} from './firmware'
import {decode, gb18030, type Input, type Reading} from './input'
import type {Receipt} from './receipt'

const qrCode = 2

const hex = (...bytes: number[]) => bytes.map(byte => byte.toString(16).padStart(2, '0').toUpperCase()).join(' ')

type Size = {across: number; down: number}
const normal: Size = {across: 1, down: 1}
const doubled = (wide: number, high: number): Size => ({across: wide ? 2 : 1, down: high ? 2 : 1})

const newStyle = () => ({
  latin: normal,
  chinese: normal,
  isSmall: false,
  isBold: false,
  isUnderlined: false,
  isInverse: false,
})
const newCode = () => ({
  height: 162,
  narrow: 3,
  hasDigits: false,
  kind: qrCode,
  field: 3,
  level: 'L',
  content: Buffer.alloc(0),
})

type Device = {
  answer: (bytes: Uint8Array) => void
  status: () => number
  version: () => string
  install: (version: string) => void
}

/** The commands of receipt printers: signs and control characters, as they come. */
export class EscPos {
  private style = newStyle()
  private code = newCode()
  /**
   * Both faces must stand below the style, since fields are set up in order and these are computed
   * from it.
   */
  private latin = this.face('latin')
  private chinese = this.face('chinese')

  constructor(
    private input: Input,
    private receipt: Receipt,
    private device: Device,
  ) {}

  *command(): Reading {
    const {input, receipt} = this
    const first = yield* input.byte()
    if (first > 127) receipt.write(yield* this.chineseSign(first), this.chinese)
    else if (first >= 32) receipt.write(String.fromCharCode(first), this.latin)
    else if (first === 10) receipt.endLine()
    else if (first === 9) receipt.tab(this.latin.width * this.latin.across)
    else if (first === 12) receipt.tearOff()
    else if (first > 13) yield* this.control(first, yield* input.byte())
    else if (first !== 0 && first !== 13) throw new Error(`未知命令 ${hex(first)}`)
  }

  /**
   * A sign has two bytes or four, and a second byte from 0x30 to 0x39 marks the long form: C4 E3
   * is complete, 81 30 needs two more.
   */
  private *chineseSign(first: number): Reading<string> {
    const second = yield* this.input.byte()
    const isLong = second >= 0x30 && second <= 0x39
    return gb18030.decode(Buffer.of(first, second, ...(isLong ? yield* this.input.take(2) : [])))
  }

  private *control(first: number, second: number): Reading {
    const name = hex(first, second)
    const [short, long] = [this.short[name], this.long[name]]
    // The length of a function counts its declared parameters, but none from the first default on
    // and no rest parameter. Unused ones must stay declared too, or their bytes would be printed
    // as text or taken for commands: 1B 70 has to swallow three.
    if (short) short(...(yield* this.input.take(short.length)))
    else if (long) yield* long()
    else throw new Error(`未知命令 ${name}`)
  }

  /**
   * The faces are computed copies, so a change made to the style alone wouldn't show in the next
   * sign.
   */
  private set(style: Partial<EscPos['style']>) {
    Object.assign(this.style, style)
    this.latin = this.face('latin')
    this.chinese = this.face('chinese')
  }

  /**
   * Small type narrows only the Latin cell, from 12 to 9 dots; the wide cell stays at 24. Across
   * and down come from the size kept for the signs asked for, so Latin and Chinese ones can be
   * enlarged separately.
   */
  private face(signs: 'latin' | 'chinese'): Face {
    const {isSmall, ...style} = this.style
    return {...(isSmall ? {width: 9, height: 17} : {width: 12, height: 24}), wide: 24, ...style, ...style[signs]}
  }

  /** Each is followed by as many bytes as its function takes. */
  private short: Record<string, (...bytes: number[]) => void> = {
    '1B 40': () => {
      this.set(newStyle())
      this.code = newCode()
      this.receipt.reset()
    },

    // Paper
    '1B 61': n => {
      // The remainder lets a number and its digit in ASCII mean the same: 2 and 50 both give
      // right. Anything outside the three falls back to left.
      this.receipt.align = (['left', 'center', 'right'] as const)[n % 48] ?? 'left'
    },
    '1B 32': () => {
      this.receipt.lineHeight = 30
    },
    '1B 33': n => {
      this.receipt.lineHeight = n
    },
    '1B 4A': n => this.receipt.feed(n),
    '1B 64': n => this.receipt.feed(n * this.receipt.lineHeight),
    '1B 24': (low, high) => this.receipt.moveTo(low + 256 * high),
    '1D 4C': (low, high) => {
      this.receipt.margin = low + 256 * high
    },
    '1D 57': (low, high) => {
      this.receipt.width = low + 256 * high
    },

    // Type
    '1B 4D': n => this.set({isSmall: n % 48 > 0}),
    '1B 45': n => this.set({isBold: n % 2 > 0}),
    '1B 47': n => this.set({isBold: n % 2 > 0}),
    '1B 2D': n => this.set({isUnderlined: n % 48 > 0}),
    '1D 42': n => this.set({isInverse: n % 2 > 0}),
    '1B 21': n =>
      this.set({latin: doubled(n & 32, n & 16), isSmall: !!(n & 1), isBold: !!(n & 8), isUnderlined: !!(n & 128)}),
    '1C 21': n => this.set({chinese: doubled(n & 4, n & 8)}),
    '1D 21': n => {
      // Three bits for each direction, from 1 to 8 times: 0x10 gives 2 across and 1 down, 0x11
      // gives 2 and 2.
      const size = {across: ((n >> 4) & 7) + 1, down: (n & 7) + 1}
      this.set({latin: size, chinese: size})
    },

    // Codes
    '1D 68': n => {
      this.code.height = n
    },
    '1D 77': n => {
      this.code.narrow = n
    },
    '1D 48': n => {
      this.code.hasDigits = n % 48 > 0
    },
    '1D 5A': n => {
      this.code.kind = n
    },

    // Answers
    '10 07': n => this.device.answer(Buffer.of(0x53, n)),
    '10 08': (first, second) => {
      if (hex(first, second) !== '4A 56') throw new Error(`未知命令 ${hex(0x10, 8, first, second)}`)
      this.device.answer(Buffer.of(this.device.status()))
    },
    '1D 49': n => {
      if (n !== 0x41) throw new Error(`未知命令 ${hex(0x1d, 0x49, n)}`)
      this.device.answer(Buffer.from(this.device.version()))
    },

    // Nothing of these can be seen: a sound, the cash drawer, code page and country, the stored logo, Chinese signs on.
    '1B 42': (_times, _length) => {},
    '1B 70': (_drawer, _on, _off) => {},
    '1B 74': _page => {},
    '1B 52': _country => {},
    '1D 6C': _logo => {},
    '1C 26': () => {},
  }

  /**
   * These are generators, so they can wait for more bytes midway, after a length or a mode has
   * been read.
   */
  private long: Record<string, () => Reading> = {
    '1D 56': () => this.cut(),
    '1D 6B': () => this.barcode(),
    '1B 5A': () => this.qr(),
    '1D 28': () => this.storedQr(),
    '1D 76': () => this.picture(),
    '1F 46': () => this.upgrade(),
  }
  /** Nothing but the connection's end breaks it off. */
  isUpgrading = false

  private *upgrade(): Reading {
    this.isUpgrading = true
    try {
      // The two bytes of the mark were taken as the command's name, so 18 of the head's 20 are
      // left.
      const {length, version, isWhole} = readHead(yield* this.input.take(restOfHead))
      // The content is taken whole before its checksum is compared, and a mismatch throws before
      // anything is installed.
      if (!isWhole(yield* this.input.take(length))) throw new Error('固件有误，没有安装')
      this.device.install(version)
    } finally {
      // Also reached when the input ends early and take throws, so the flag can't outlast a broken
      // upgrade.
      this.isUpgrading = false
    }
  }

  private *cut(): Reading {
    // From 65 on, one more byte says how far to feed before the cut. Below that none follows, and
    // taking one would swallow the start of the next command.
    const feeds = (yield* this.input.byte()) >= 65
    if (feeds) this.receipt.feed(yield* this.input.byte())
    this.receipt.tearOff()
  }

  /** The older form ends with a zero, the newer one begins with its length. */
  private *barcode(): Reading {
    const {input, code} = this
    const system = yield* input.byte()
    // Read in full before the kind is checked, so that the content of an unsupported code isn't
    // printed as text.
    const bytes = system < 65 ? yield* input.until(0) : yield* input.take(yield* input.byte())
    const format = ({2: 'EAN13', 67: 'EAN13', 8: 'Code128', 73: 'Code128'} as const)[system]
    if (!format) throw new Error(`不支持的条码类型 ${system}`)
    const content = system === 73 ? ofCode128(bytes) : decode(bytes)
    const caption: Barcode['caption'] = code.hasDigits ? {face: this.latin, gap: 4, align: 'center'} : undefined
    this.receipt.place(barcodeFigure({format, content, narrow: code.narrow, height: code.height, caption}))
  }

  private *qr(): Reading {
    const {input, code} = this
    // The first of the three is passed over. The level comes as a letter, so 76 stands for L.
    const [, level = 0, field = 0] = yield* input.take(3)
    const content = yield* input.take(yield* input.word())
    if (code.kind !== qrCode) throw new Error(`不支持的二维码类型 ${code.kind}`)
    this.receipt.place(qrFigure(content, field, String.fromCharCode(level)))
  }

  /**
   * Settings, content and printing are separate commands that share the stored code, so 31 51 can
   * place the same content more than once. 31 41 is accepted without effect.
   */
  private *storedQr(): Reading {
    const {input, code} = this
    const group = yield* input.byte()
    // The length includes kind, action and value. For 31 50 the value is a byte ahead of the
    // content, so a length of 8 leaves 5 bytes to store.
    const [kind = 0, action = 0, value = 0, ...more] = yield* input.take(yield* input.word())
    const name = hex(0x1d, 0x28, group, kind, action)
    if (name === '1D 28 6B 31 43') code.field = value
    else if (name === '1D 28 6B 31 45') code.level = 'LMQH'[value % 48] ?? 'L'
    else if (name === '1D 28 6B 31 50') code.content = Buffer.from(more)
    else if (name === '1D 28 6B 31 51') this.receipt.place(qrFigure(code.content, code.field, code.level))
    else if (name !== '1D 28 6B 31 41') throw new Error(`未知命令 ${name}`)
  }

  private *picture(): Reading {
    const {input} = this
    const [, scale = 0] = yield* input.take(2)
    const rowBytes = yield* input.word()
    // The bytes of a row come before the number of rows: 48 and 100 make 4800 bytes, a picture of
    // 384 by 100 dots.
    const bits = yield* input.take(rowBytes * (yield* input.word()))
    // The lowest bit doubles the width, the next one the height, so 3 doubles both.
    this.receipt.place(pictureFigure(bits, rowBytes, scale & 1 ? 2 : 1, scale & 2 ? 2 : 1))
  }
}

/** It says between its signs from which set the next ones are. In set C each byte stands for two digits. */
function ofCode128(bytes: Uint8Array): string {
  let [set, text] = ['B', '']
  for (let i = 0; i < bytes.length; i++) {
    const [sign, next] = [bytes[i] ?? 0, String.fromCharCode(bytes[i + 1] ?? 0)]
    // 7B 42 41 7B 43 0C 22 reads as A1234: set B, the letter A, then set C with 12 and 34. A
    // doubled brace stands for one, and a brace before any other sign is content like the rest.
    if (sign === 0x7b && 'ABC{'.includes(next)) {
      i++
      if (next === '{') text += next
      else set = next
    } else text += set === 'C' ? String(sign).padStart(2, '0') : String.fromCharCode(sign)
  }
  return text
}
