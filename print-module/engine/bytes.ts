import {fromBase64 as decodeBase64, toBase64} from '@exodus/bytes/base64.js'
import {fromHex, toHex} from '@exodus/bytes/hex.js'
import {createMultibyteEncoder} from '@exodus/bytes/multi-byte.js'

export {fromHex, toBase64, toHex}

/** Some servers break long base64 into lines. */
export const fromBase64 = (base64: string) => decodeBase64(base64.replace(/\s+/g, ''))

const encode = createMultibyteEncoder('gb18030')

/** Two signs that label printers draw from another place than the standard says. */
const printed: Record<string, string> = {'・': '·', '―': '—'}

const encodeSign = (sign: string) => {
  try {
    return encode(printed[sign] ?? sign)
  } catch {
    return encode('?') // half a sign, left where a text was cut
  }
}

/** Text as the printers read it. GB2312, which older ones speak, is a part of GB18030 with the same bytes. */
export function toGb18030(text: string): Uint8Array {
  try {
    return /[・―]/.test(text) ? join([...text].map(encodeSign)) : encode(text)
  } catch {
    return join([...text].map(encodeSign))
  }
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
