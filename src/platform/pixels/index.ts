import {fitted, type Pixels, type Size} from './pixels'

/** The picture at an address, as large as fits into the size. */
export async function pixelsOf(url: string, size: Size): Promise<Pixels> {
  const answer = await fetch(url)
  if (!answer.ok) throw new Error(`图片无法下载(${answer.status})`)
  const picture = await createImageBitmap(await answer.blob())
  const {width, height} = fitted(picture, size)
  const canvas = Object.assign(document.createElement('canvas'), {width, height})
  const context = canvas.getContext('2d')
  if (!context) throw new Error('图片无法读取')
  context.drawImage(picture, 0, 0, width, height)
  picture.close()
  return {width, height, rgba: context.getImageData(0, 0, width, height).data}
}
