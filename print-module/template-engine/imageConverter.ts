import {join, toHex} from '../engine/bytes'
import {printHost} from '../engine/host'
import {withinTime} from '../engine/timeLimit'
import {dithered, qrBitmap, rasterCommand} from './raster'

/** With the `imagetype` "qrcode" it is a code that says `url`, else the picture at that address. */
export type Picture = {url: string; imagetype?: string}

/** In dots. Pictures stand alone in their lines, without a description, so only the first three count here. */
export type ImageOptions = {
  imageWidth: number
  imageHeight: number
  startX: number
  descPosition: number
  margin: number
  printerWidth: number
  align: string
  column: number
}

/** A bill goes on without a picture that doesn't come. */
const patience = 15_000

async function bitmapOf({url, imagetype}: Picture, {imageWidth: width, imageHeight: height}: ImageOptions) {
  if (url && imagetype === 'qrcode') return qrBitmap(url, width)
  const loading = printHost().pixels(url, {width, height})
  return dithered(await withinTime(patience, loading, () => new Error('图片下载超时')))
}

/** Commands that print the pictures below one another, as hexadecimal text. All models take the same ones. */
export async function printImages(pictures: Picture[], _modelId: unknown, options: ImageOptions) {
  const bitmaps = await Promise.all(pictures.map(picture => bitmapOf(picture, options)))
  return toHex(join(bitmaps.map(bitmap => rasterCommand(bitmap, options.startX))))
}
