import {join, toGb18030, toUtf8} from '../bytes'

const bytes = (...values: number[]) => Uint8Array.from(values)

/** Chinese characters take their size from a command of their own. */
const size = (ofChinese: number, ofOthers: number) => (isChinese: boolean) =>
  isChinese ? bytes(0x1c, 0x21, ofChinese) : bytes(0x1b, 0x21, ofOthers)

/** ESC/POS, for receipt printers. */
export const esc = {
  printInit: () => bytes(0x1b, 0x40),
  printInitWithLogo: (logo = 2) => bytes(0x1b, 0x40, 0x1d, 0x6c, logo),
  setPageWidth: (low: number, high: number) => bytes(0x1d, 0x57, low, high),
  text: (text: string) => toGb18030(text, true),
  printNewLine: (count = 1) => toUtf8('\r\n'.repeat(count)),
  alignLeft: () => bytes(0x1b, 0x61, 0),
  alignCenter: () => bytes(0x1b, 0x61, 1),
  alignRight: () => bytes(0x1b, 0x61, 2),
  fontSmall: () => bytes(0x1b, 0x4d, 1),
  fontNormal: () => bytes(0x1b, 0x4d, 0),
  fontBold: () => bytes(0x1b, 0x45, 1),
  fontInit: size(0, 0),
  fontWidth: size(0x04, 0x20),
  fontHeight: size(0x08, 0x10),
  fontWidthHeight: size(0x0c, 0x30),
  sound: () => bytes(0x1b, 0x42, 2, 2),
  cutPaper: () => bytes(0x1d, 0x56, 0x31),

  /** 80 dots high. */
  printBarCode: (text: string) =>
    join([bytes(0x1d, 0x68, 80, 0x1d, 0x77, 2, 0x1d, 0x6b, 8), toGb18030(text), bytes(0, 0x0a)]),

  /** Phones read the text in a code as UTF-8. */
  printQRCode(text: string) {
    const data = toUtf8(text)
    const [low, high] = [data.length & 0xff, data.length >> 8]
    return join([bytes(0x1d, 0x5a, 2, 0x1b, 0x5a, 0, 0x51, 8, low, high), data])
  },
}

type Choosable<A, F> = Record<'alignLeft' | 'alignCenter' | 'alignRight', A> &
  Record<'fontInit' | 'fontWidth' | 'fontHeight' | 'fontWidthHeight', F>

/** The builders by the names that documents have for them: where text stands, and how large it is. */
export function choices<A, F>(from: Choosable<A, F>) {
  const alignments = new Map([
    ['left', from.alignLeft],
    ['center', from.alignCenter],
    ['right', from.alignRight],
  ])
  const fonts = new Map([
    ['1', from.fontWidth],
    ['2', from.fontWidthHeight],
    ['3', from.fontHeight],
  ])
  return {
    align: (place = '') => alignments.get(place),
    font: (size = '') => fonts.get(size) ?? from.fontInit,
  }
}
