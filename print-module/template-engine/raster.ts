import {encode} from 'uqr'
import {join} from '../engine/bytes'

/** As the host gives them. */
type Pixels = {width: number; height: number; rgba: ArrayLike<number>}

/** What a printer can print: dots, or none. */
export type Bitmap = {width: number; height: number; isDark: (x: number, y: number) => boolean}

/** How light each pixel is on white paper, from 0 to 255. */
function lightness({width, height, rgba}: Pixels) {
  const light = new Float32Array(width * height)
  for (let i = 0; i < light.length; i++) {
    const [red = 0, green = 0, blue = 0, opaque = 0] = [0, 1, 2, 3].map(part => rgba[4 * i + part])
    light[i] = 255 - (opaque / 255) * (255 - (0.299 * red + 0.587 * green + 0.114 * blue))
  }
  return light
}

/** Where an eighth each of a dot's error goes. The last quarter is dropped, which keeps logos and codes clean. */
const neighbours = [
  [1, 0],
  [2, 0],
  [-1, 1],
  [0, 1],
  [1, 1],
  [0, 2],
] as const

/** Shades become more or fewer dots. */
export function dithered(picture: Pixels): Bitmap {
  const {width, height} = picture
  const light = lightness(picture)
  for (let i = 0; i < light.length; i++) {
    const before = light[i] ?? 0
    light[i] = before < 128 ? 0 : 255
    const error = (before - light[i]) / 8
    const x = i % width
    for (const [right, down] of neighbours) {
      if (x + right >= 0 && x + right < width) light[i + right + down * width] += error
    }
  }
  return {width, height, isDark: (x, y) => light[x + y * width] === 0}
}

/** A QR code with the white around it that readers need, as large as fits into so many dots. */
export function qrBitmap(text: string, dots: number): Bitmap {
  const {data, size} = encode(text, {ecc: 'M', border: 4})
  const scale = Math.max(1, Math.floor(dots / size))
  const isDark = (x: number, y: number) => data[Math.floor(y / scale)]?.[Math.floor(x / scale)] ?? false
  return {width: size * scale, height: size * scale, isDark}
}

/** Two bytes, as printers read numbers. */
export const lowHigh = (value: number) => [value & 0xff, value >> 8] as const

/** The command that prints dots (GS v 0), so many dots from the left. */
export function rasterCommand({width, height, isDark}: Bitmap, left = 0): Uint8Array {
  const rowBytes = Math.ceil((left + width) / 8)
  const dots = new Uint8Array(rowBytes * height)
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      if (isDark(x, y)) dots[y * rowBytes + ((left + x) >> 3)] |= 0x80 >> ((left + x) & 7)
    }
  }
  return join([Uint8Array.of(0x1d, 0x76, 0x30, 0, ...lowHigh(rowBytes), ...lowHigh(height)), dots])
}
