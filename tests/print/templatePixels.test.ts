/*
 * Runs `pixelsOf` in a real Chromium, on a small picture made with sharp, and compares size and
 * corner pixels.
 */
import {chromium} from 'playwright-core'
import sharp from 'sharp'
import {expect, test} from 'vitest'
import {pixelsOf} from '@/platform/pixels'
import {chromiumPath} from '../../tools/chromium'

test('a browser gives the pixels of a picture, as large as fits', async () => {
  const transparent = {r: 0, g: 0, b: 0, alpha: 0}
  const red = await sharp({create: {width: 4, height: 4, channels: 3, background: 'red'}})
    .png()
    .toBuffer()
  // Red on the left half and transparent on the right, so that mirrored pixels or a lost alpha
  // channel would show.
  const picture = await sharp({create: {width: 8, height: 4, channels: 4, background: transparent}})
    .composite([{input: red, left: 0, top: 0}])
    .png()
    .toBuffer()

  const browser = await chromium.launch({executablePath: chromiumPath})
  try {
    const page = await browser.newPage()
    // The source text of `pixelsOf` is put into the page, so that function can't use anything
    // defined outside itself.
    const pixels = (url: string) =>
      page.evaluate<{width: number; height: number; left: number[]; right: number[]}>(`(async () => {
        const {width, height, rgba} = await (${pixelsOf})('${url}', {width: 200, height: 200})
        return {width, height, left: [...rgba.slice(0, 4)], right: [...rgba.slice(-4)]}
      })()`)
    // Eight by four grows 25 times until its width reaches 200; the height follows to 100 and
    // keeps the proportions.
    expect(await pixels(`data:image/png;base64,${picture.toString('base64')}`)).toEqual({
      width: 200,
      height: 100,
      left: [255, 0, 0, 255],
      right: [0, 0, 0, 0],
    })
    await expect(pixels('data:text/plain,no')).rejects.toThrow()
  } finally {
    // A failed expectation would otherwise leave the browser process running.
    await browser.close()
  }
})
