/*
 * Follows pictures from their pixels to the raster commands that a printer gets. The first tests
 * call `dithered` and `rasterCommand` directly; the later ones print whole bills through
 * `svc.printBill`, with a pretend source of pixels whose calls are counted. Converted pictures
 * outlive a test, so each test uses addresses or models of its own wherever a count matters. For
 * QR codes the way is reversed: the printed command is turned back into a picture and read.
 */
import {fromHex, toHex} from 'print-module/engine/bytes'
import svc, {BTType, DeviceType} from 'print-module/template-engine'
import {dithered, rasterCommand} from 'print-module/template-engine/raster'
import {afterEach, beforeEach, describe, expect, test, vi} from 'vitest'
import {codesIn} from '../server/barcodes'
import {templateEngine, through} from './templateEngine'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const {JV_98, ZK_CD41, PRINTER_ZK_80} = DeviceType

/** One number a pixel: how light it is, or -1 for a transparent one. */
const picture = (width: number, shades: number[]) => ({
  width,
  height: shades.length / width,
  rgba: shades.flatMap(shade => (shade < 0 ? [0, 0, 0, 0] : [shade, shade, shade, 255])),
})

describe('from pixels to dots', () => {
  test('black pixels are dots, white and transparent ones are paper', () => {
    // Nine pixels in a row need two bytes. The first row is 10101001 and 1, filled up with zeros,
    // which gives `a9 80`.
    const shades = [0, 255, 0, -1, 0, 255, 255, 0, 0, ...Array(9).fill(255)]
    const command = (left: number) => toHex(rasterCommand(dithered(picture(9, shades)), left))
    expect(command(0)).toBe('1d763000 0200 0200 a980 0000'.replaceAll(' ', ''))
    // Moved right by four dots the same row becomes `0a 98`: 4 + 9 dots still fit into two bytes,
    // so the header doesn't change.
    expect(command(4)).toBe('1d763000 0200 0200 0a98 0000'.replaceAll(' ', ''))
  })

  // The bounds are wide because dithering gives a share of dots near the shade's darkness, not an
  // exact one.
  test.each([
    [64, 0.8, 1],
    [128, 0.4, 0.6],
    [192, 0.1, 0.3],
  ])('the darker a shade, the more dots: %d', (shade, least, most) => {
    const {isDark} = dithered(picture(40, Array(1600).fill(shade)))
    const dots = Array.from({length: 1600}, (_, i) => isDark(i % 40, Math.floor(i / 40))).filter(Boolean).length
    expect(dots / 1600).toBeGreaterThan(least)
    expect(dots / 1600).toBeLessThan(most)
  })
})

const billOf = (image: string, copies = 1) =>
  `<main marginBottom="0" printnum="${copies}"><row><image ${image}/></row></main>`

/** Each test has pictures of its own: what was converted is kept for as long as the app runs. */
async function engineWithPictures(type?: BTType, platform: 'android' | 'ios' = 'android') {
  // The address decides the outcome: an error, a promise that never settles, or a single black
  // pixel.
  const pixels = vi.fn(async (url: string) => {
    if (url.includes('missing')) throw new Error('404')
    if (url.includes('endless')) await new Promise(() => {})
    return picture(1, [0])
  })
  return {...(await templateEngine(type, {pixels, platform})), pixels}
}

/**
 * The command for one dot at column `start`, without its last byte, which the caller adds. For 20
 * the row is (20 >> 3) + 1 = 3 bytes wide and begins with two empty ones; the missing byte is
 * `08`, as 20 is the fifth dot of the third byte.
 */
const dot = (start: number) => `1d763000${toHex(Uint8Array.of((start >> 3) + 1))}000100${'00'.repeat(start >> 3)}`

test.each([
  ['most models', JV_98, '1b40', `${dot(20)}08`],
  ['one with a margin', ZK_CD41, '1d4c20001d57f002', `${dot(32)}80`],
])('a picture is printed as dots: %s', async (_name, id, beginning, command) => {
  const {paper, pixels} = await engineWithPictures()
  await through(svc.printBill(billOf(`imagetype="url" url="https://a.test/${id}"`), {id}))
  // The template gives no size, so the picture is asked for within 200 by 200.
  expect(pixels).toHaveBeenCalledWith(`https://a.test/${id}`, {width: 200, height: 200})
  expect(paper().startsWith(`${beginning}${command}0a0a`)).toBe(true)
})

test('a picture to be kept is converted once and kept across starts of the app, another one for each copy', async () => {
  const {pixels, host} = await engineWithPictures()
  await through(svc.printBill(billOf('imagetype="url" url="https://a.test/once"', 2), {id: PRINTER_ZK_80}))
  // Without `cacheable`, two copies mean two conversions.
  expect(pixels).toHaveBeenCalledTimes(2)
  for (const _ of [1, 2])
    await through(
      svc.printBill(billOf('imagetype="url" url="https://a.test/kept" cacheable="1"', 2), {id: PRINTER_ZK_80}),
    )
  // Two bills of two copies show the kept picture four times, yet the count rises by just one.
  expect(pixels).toHaveBeenCalledTimes(3)
  // The key begins with the model, as the same picture may need other commands on another one. The
  // picture without `cacheable` is not stored.
  expect([...host.stored.keys()]).toEqual([`${PRINTER_ZK_80}_https://a.test/kept`])

  // Stands for what an earlier start of the app left behind: a JSON list of commands in base64. It
  // is printed as it is, and `pixels` is not called for it.
  await host.store.save(`${PRINTER_ZK_80}_https://a.test/stored`, '["Kg=="]')
  const stored = billOf('imagetype="url" url="https://a.test/stored" cacheable="1"')
  host.printers.written = []
  await through(svc.printBill(stored, {id: PRINTER_ZK_80}))
  expect(toHex(host.printers.paper())).toContain('1b402a0a0a')
  expect(pixels).toHaveBeenCalledTimes(3)
})

test('an iPhone converts a picture while it begins to build the bill, and no second time', async () => {
  const {pixels} = await engineWithPictures(BTType.BLE, 'ios')
  await through(svc.printBill(billOf('imagetype="url" url="https://a.test/early"'), {id: JV_98}))
  // The picture isn't cacheable, so building the bill has to pick up the early conversion itself
  // to stay at one call.
  expect(pixels).toHaveBeenCalledTimes(1)
})

// The endless picture tests a time limit: its pixels never come, so the bill can end only if the
// engine stops waiting.
test.each([
  ['android', 'missing'],
  ['ios', 'missing'],
  ['android', 'endless'],
] as const)('on %s a picture that is %s is told, and the rest is printed', async (platform, url) => {
  const {paper} = await engineWithPictures(BTType.SPP, platform)
  const onFailed = vi.fn()
  const row = '<row><image imagetype="barcode" url="12"/></row><row cpcl="">A</row>'
  const xml = billOf(`imagetype="url" url="${url}" cacheable="1"`).replace('</main>', `${row}</main>`)
  await through(svc.printBill(xml, {id: PRINTER_ZK_80}, undefined, onFailed))
  // Told once and with the address as the template has it, also where the conversion began early.
  expect(onFailed.mock.calls).toEqual([[url]])
  // Only line feeds are left in the picture's place; the barcode and the text after it are
  // complete.
  expect(paper()).toBe('1b40 0a 0a 1d68501d77021d6b083132000a 41 0a'.replaceAll(' ', ''))
})

/** A picture of what a raster command prints, for a reader of codes. */
function printed(hex: string) {
  // Reads the header as `rasterCommand` writes it: bytes per row at index 4, rows at 6 and 7 with
  // the low byte first, dots from 8 on. The second width byte is skipped, so a row must be under
  // 256 bytes. What follows the dots, such as line feeds, is cut off.
  const bytes = fromHex(hex)
  const [, , , , rowBytes = 0, , low = 0, high = 0] = bytes
  const dots = [...bytes.subarray(8, 8 + rowBytes * (low + 256 * high))]
  // The highest bit is the leftmost dot, and a set bit is black.
  const shades = dots.flatMap(byte => Array.from({length: 8}, (_, bit) => (byte & (0x80 >> bit) ? 0 : 255)))
  const {width, height, rgba} = picture(8 * rowBytes, shades)
  return {width, height, data: Uint8ClampedArray.from(rgba), colorSpace: 'srgb'} as ImageData
}

test('a printer of pictures gets QR codes as pictures', async () => {
  const {paper} = await engineWithPictures()
  await through(svc.printBill(billOf('imagetype="qrcode" url="https://a.test/单据?id=1"'), {id: PRINTER_ZK_80}))
  // Four hexadecimal digits are the `1b40` before the picture; `printed` needs the raster header
  // first.
  expect(await codesIn(printed(paper().slice(4)))).toEqual(['QRCode https://a.test/单据?id=1'])
})
