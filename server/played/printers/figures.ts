import {encode} from 'uqr'
import {barcodeModules, type Modules} from '@/core/codes'
import {decode} from './input'
import {png} from './png'

/** Something printed, with its upper left corner at 0, 0. Sizes are dots. */
export type Figure = {
  width: number
  height: number
  svg: string
  /** What can be read on it. */
  text?: string
  /** What a reader finds in it, such as "Code128 A-001". */
  code?: string
}

/** A type with cells of one size. Signs outside ASCII, such as Chinese ones, take a wide cell. */
export type Face = {
  width: number
  wide: number
  height: number
  /** How many times as wide and as high it is printed. */
  across: number
  down: number
  isBold?: boolean
  isUnderlined?: boolean
  /** White on black. */
  isInverse?: boolean
}

export type Align = 'left' | 'center' | 'right'

export const shift = (align: Align, room: number) => ({left: 0, center: Math.floor(room / 2), right: room})[align]

export const at = (x: number, y: number, svg: string, more = '') =>
  `<g transform="translate(${x} ${y})${more}">${svg}</g>`

const isWide = (sign: string) => sign > '\x7f'

const cellOf = (sign: string, {width, wide}: Face) => (isWide(sign) ? wide : width)

export const widthOf = (text: string, face: Face) =>
  [...text].reduce((sum, sign) => sum + cellOf(sign, face), 0) * face.across

/** One that XML doesn't allow would spoil the whole picture. */
const escaped = (sign: string) =>
  /[^\x20-\ud7ff\ue000-\ufffd\u{10000}-\u{10ffff}]/u.test(sign) ? '□' : `&#${sign.codePointAt(0)};`

export function textFigure(text: string, face: Face): Figure {
  const {across, down, height} = face
  let width = 0
  const cells = [...text].map(sign => {
    const cell = cellOf(sign, face)
    width += cell
    return {sign, middle: width - cell / 2}
  })
  const signs = (wide: boolean) => {
    const shown = cells.filter(({sign}) => isWide(sign) === wide && sign !== ' ')
    if (!shown.length) return ''
    const size = Math.min(height, wide ? face.wide : face.width / 0.6)
    // Printers' Latin signs are narrower than those of other types.
    const stretch = wide ? 1 : height / size
    return `<text class="${wide ? 'wide' : 'narrow'}" font-size="${size.toFixed(1)}" y="${(height * 0.84) / stretch}"
      transform="scale(1 ${stretch})"
      x="${shown.map(({middle}) => middle).join(' ')}">${shown.map(({sign}) => escaped(sign)).join('')}</text>`
  }
  const ground = face.isInverse ? `<rect width="${width}" height="${height}"/>` : ''
  const line = face.isUnderlined ? `<rect y="${height - 1}" width="${width}" height="2"/>` : ''
  const style = `${face.isInverse ? ' fill="#fff"' : ''}${face.isBold ? ' font-weight="700"' : ''}`
  const svg = `<g transform="scale(${across} ${down})">${ground}${line}<g${style}>${signs(false)}${signs(true)}</g></g>`
  return {width: width * across, height: height * down, svg, text}
}

function codeFigure({width, height, isDark}: Modules, across: number, down: number, code: string): Figure {
  let path = ''
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++) {
      const start = x
      while (x < width && isDark(x, y)) x++
      if (x > start) path += `M${start} ${y}h${x - start}v1h${start - x}z`
    }
  const svg = `<path transform="scale(${across} ${down})" d="${path}"/>`
  return {width: width * across, height: height * down, svg, code}
}

const barcodeFormats = {Code128: 'CODE128', EAN13: 'EAN13'} as const

/** As label printers name them. */
export const barcodeKinds: Record<string, keyof typeof barcodeFormats> = {128: 'Code128', EAN13: 'EAN13'}

export type Barcode = {
  format: keyof typeof barcodeFormats
  content: string
  /** How wide its narrowest bar is. */
  narrow: number
  height: number
  /** Its content in plain signs, so far below the bars. */
  caption?: {face: Face; gap: number; align: Align}
}

export function barcodeFigure({format, content, narrow, height, caption}: Barcode): Figure {
  const bars = codeFigure(barsOf(format, content), narrow, height, `${format} ${content}`)
  if (!caption) return bars
  const {face, gap, align} = caption
  const signs = textFigure(content, face)
  const svg = bars.svg + at(shift(align, bars.width - signs.width), height + gap, signs.svg)
  return {...bars, height: height + gap + signs.height, svg}
}

function barsOf(format: Barcode['format'], content: string): Modules {
  try {
    return barcodeModules(content, barcodeFormats[format])
  } catch {
    throw new Error(`条码内容有误 ${format} ${content}`)
  }
}

/** Reading apps take the bytes for UTF-8 where they can be that. */
function readOf(bytes: Uint8Array): string {
  try {
    return new TextDecoder('utf-8', {fatal: true}).decode(bytes)
  } catch {
    return decode(bytes)
  }
}

/** `level` is L, M, Q or H: how much of it may be damaged. */
export function qrFigure(bytes: Uint8Array, field: number, level: string): Figure {
  const ecc = (['L', 'M', 'Q', 'H'] as const).find(known => known === level) ?? 'M'
  try {
    const {data, size} = encode([...bytes], {ecc, border: 0})
    const modules = {width: size, height: size, isDark: (x: number, y: number) => data[y]?.[x] ?? false}
    return codeFigure(modules, field, field, `QRCode ${readOf(bytes)}`)
  } catch {
    throw new Error('二维码内容过长')
  }
}

export function pictureFigure(bits: Uint8Array, rowBytes: number, across = 1, down = 1): Figure {
  const [width, height] = [rowBytes * 8, Math.floor(bits.length / rowBytes)]
  if (!width || !height) throw new Error('图片没有内容')
  const address = `data:image/png;base64,${png(bits, rowBytes).toString('base64')}`
  const svg = `<image width="${width * across}" height="${height * down}" preserveAspectRatio="none" href="${address}"/>`
  return {width: width * across, height: height * down, svg}
}
