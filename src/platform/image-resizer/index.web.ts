import type {LocalFile} from '@/platform/transfer'
import {asJpeg, fitted, type Resized, type ResizeLimits} from './limits'

export type {ResizeLimits} from './limits'

export async function resizeImage(file: LocalFile, limits: ResizeLimits): Promise<Resized> {
  const picture = await createImageBitmap(await (await fetch(file.uri)).blob())
  const {width, height} = fitted(picture, limits)
  const canvas = Object.assign(document.createElement('canvas'), {width, height})
  const context = canvas.getContext('2d')
  if (!context) throw new Error('图片无法压缩')
  // JPEG has no transparency; without this it would turn black.
  context.fillStyle = 'white'
  context.fillRect(0, 0, width, height)
  context.drawImage(picture, 0, 0, width, height)
  picture.close()
  const smaller = await new Promise<Blob | null>(resolve => canvas.toBlob(resolve, 'image/jpeg', limits.quality))
  if (!smaller) throw new Error('图片无法压缩')
  return {file: asJpeg(file, URL.createObjectURL(smaller)), size: smaller.size}
}
