import {fromBase64 as decodeBase64, toBase64} from '@exodus/bytes/base64.js'
import {fromHex, toHex} from '@exodus/bytes/hex.js'
import {createMultibyteEncoder} from '@exodus/bytes/multi-byte.js'

export {fromHex, toBase64, toHex}

/** Some servers break long base64 into lines. */
export const fromBase64 = (base64: string) => decodeBase64(base64.replace(/\s+/g, ''))

const encode = createMultibyteEncoder('gb18030')

/** What printers lack or draw wrongly, and what stands for it. */
const lookalikes: Record<string, string> = {
  '・': '·',
  '―': '—',
  '•': '·',
  '¥': '￥',
  '£': '￡',
  '¢': '￠',
  '✓': '√',
  '✔': '√',
  '✗': '×',
  '✘': '×',
  '⌀': 'Φ',
  '⁄': '/',
  ß: 'ss',
  ø: 'o',
  Ø: 'O',
  '™': '(TM)',
  '®': '(R)',
  '©': '(C)',
  '−': '-',
}
const replaced = new RegExp(`m²|[${Object.keys(lookalikes).join('')}]`, 'g')
/** Marks of direction, joiners, soft hyphens: they only tell a screen how to place the others. */
const invisible = /\p{Cf}|[\ufe00-\ufe0f]|\u3164/gu
/** All but the Chinese one, which printers know. */
const blanks = /[\u00a0\u1680\u2000-\u200a\u2028\u2029\u202f\u205f]/g
export const withLookalikes = (text: string) =>
  text
    .replace(invisible, '')
    .replace(blanks, ' ')
    .replace(replaced, sign => lookalikes[sign] ?? '㎡')
    .replace(uncommon, sign => (isKnown(sign) ? sign : plainOf(sign)))

/** Nothing else takes four bytes. */
const uncommon = /[^\p{ASCII}\u4e00-\u9fa5，。、：；（）￥·—㎡]/gu

/** Two bytes are all that most printers know: of four they would print the digits among them. */
export function isKnown(sign: string) {
  try {
    return encode(sign).length < 4
  } catch {
    return false // half a sign, left where a text was cut
  }
}

/** Without its accents, or as the signs that it is made of: ö is o, ⅓ is 1/3. */
function plainOf(sign: string) {
  const plain = sign.normalize('NFKD').replace(/\p{M}/gu, '').replace('⁄', '/')
  return [...plain].every(isKnown) ? plain : sign
}

const isHan = (sign: string) => /^\p{Script=Han}$/u.test(sign)

/**
 * Text as the printers read it. GB2312, which older ones speak, is a part of GB18030 with the same bytes. Receipt
 * printers know the rare characters of people's names too (`keepsRare`); on labels they become question marks.
 */
export function toGb18030(text: string, keepsRare = false): Uint8Array {
  const isPrinted = (sign: string) => isKnown(sign) || (keepsRare && isHan(sign))
  return encode(withLookalikes(text).replace(uncommon, sign => (isPrinted(sign) ? sign : '?')))
}

export const toUtf8 = (text: string) => new TextEncoder().encode(text)

export function join(pieces: readonly Uint8Array[]): Uint8Array {
  const whole = new Uint8Array(pieces.reduce((sum, {length}) => sum + length, 0))
  let end = 0
  for (const piece of pieces) {
    whole.set(piece, end)
    end += piece.length
  }
  return whole
}

/** Pieces of `size` bytes, the last one shorter; none of nothing. */
export function cut(bytes: Uint8Array, size: number): Uint8Array[] {
  const count = Math.ceil(bytes.length / size)
  return Array.from({length: count}, (_, i) => bytes.subarray(i * size, (i + 1) * size))
}
