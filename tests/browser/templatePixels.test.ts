import {chromium} from 'playwright-core'
import sharp from 'sharp'
import {expect, test, vi} from 'vitest'
import {pixelsOf} from '@/platform/pixels'
import {pixelsOf as onPhone} from '@/platform/pixels/index.native'
import {fitted} from '@/platform/pixels/pixels'
import {chromiumPath} from '../../tools/chromium'

/** The phone's own tool, as it treats a picture that stands in its address. */
vi.mock('expo-image-manipulator', () => {
  // Nothing is drawn until renderAsync: resize only hands on the source with its new size. A
  // source is either a data address or an earlier result, whose picture is then read.
  const manipulate = (source: string | {picture: Buffer}, size?: {width: number; height: number}) => ({
    resize: (size: {width: number; height: number}) => manipulate(source, size),
    async renderAsync() {
      const picture = typeof source === 'string' ? Buffer.from(source.split(',')[1] ?? '', 'base64') : source.picture
      // 'fill' stretches to exactly the size asked for, and 'nearest' mixes no colours, so the
      // corner pixels stay pure.
      const changed = await sharp(picture)
        .resize(size?.width, size?.height, {kernel: 'nearest', fit: 'fill'})
        .png()
        .toBuffer({resolveWithObject: true})
      const {width, height} = changed.info
      return {width, height, picture: changed.data, saveAsync: async () => ({base64: changed.data.toString('base64')})}
    },
  })
  return {ImageManipulator: {manipulate}, SaveFormat: {PNG: 'png'}}
})

const transparent = {r: 0, g: 0, b: 0, alpha: 0}
const addressOf = (picture: Buffer) => `data:image/png;base64,${picture.toString('base64')}`
const red = await sharp({create: {width: 4, height: 4, channels: 3, background: 'red'}})
  .png()
  .toBuffer()
/** Red at the left, nothing at the right. */
const half = await sharp({create: {width: 8, height: 4, channels: 4, background: transparent}})
  .composite([{input: red, left: 0, top: 0}])
  .png()
  .toBuffer()
const size = {width: 200, height: 200}
/**
 * The picture of 8 by 4 grows by min(200 / 8, 200 / 4) = 25 to 200 by 100. `left` is the very
 * first pixel and `right` the very last, as red, green, blue and alpha.
 */
const expected = {width: 200, height: 100, left: [255, 0, 0, 255], right: [0, 0, 0, 0]}

test('a browser gives the pixels of a picture, as large as fits', async () => {
  // The page knows no imports, so the call of the imported `fitted` is replaced with that
  // function's own source. Another import used inside pixelsOf would need the same treatment.
  const inPage = `${pixelsOf}`.replace(/\(0,\s*__\w+__\.fitted\)/, `(${fitted})`)
  const browser = await chromium.launch({executablePath: chromiumPath})
  try {
    const page = await browser.newPage()
    const pixels = (url: string) =>
      page.evaluate(`(async () => {
        const {width, height, rgba} = await (${inPage})('${url}', ${JSON.stringify(size)})
        return {width, height, left: [...rgba.slice(0, 4)], right: [...rgba.slice(-4)]}
      })()`)
    expect(await pixels(addressOf(half))).toEqual(expected)
    await expect(pixels('data:text/plain,no')).rejects.toThrow()
  } finally {
    await browser.close()
  }
})

test('a phone gives the same, also of a picture without transparency', async () => {
  const pixels = async (picture: Buffer) => {
    const {width, height, rgba} = await onPhone(addressOf(picture), size)
    const all = Array.from(rgba)
    // Four bytes for each pixel, also for the red picture, which has only three channels of its
    // own.
    expect(all).toHaveLength(width * height * 4)
    return {width, height, left: all.slice(0, 4), right: all.slice(-4)}
  }
  expect(await pixels(half)).toEqual(expected)
  expect(await pixels(red)).toEqual({width: 200, height: 200, left: [255, 0, 0, 255], right: [255, 0, 0, 255]})
})
