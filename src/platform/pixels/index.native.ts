import {fromBase64} from '@exodus/bytes/base64.js'
import {ImageManipulator, SaveFormat} from 'expo-image-manipulator'
import {decode} from 'fast-png'
import {fitted, type Pixels, type Size} from './pixels'

/** The picture at an address, as large as fits into the size. The phone gives no pixels, but a file that holds them. */
export async function pixelsOf(url: string, size: Size): Promise<Pixels> {
  const picture = await ImageManipulator.manipulate(url).renderAsync()
  const smaller = await ImageManipulator.manipulate(picture).resize(fitted(picture, size)).renderAsync()
  const {base64 = ''} = await smaller.saveAsync({format: SaveFormat.PNG, base64: true})
  const {width, height, channels, data} = decode(fromBase64(base64))
  // A picture that is opaque everywhere is kept without saying so for each pixel.
  const rgba = channels === 4 ? data : withOpacity(data)
  return {width, height, rgba}
}

function withOpacity(rgb: ArrayLike<number>) {
  const rgba = new Uint8Array((rgb.length / 3) * 4).fill(255)
  for (let from = 0, to = 0; from < rgb.length; from += 3, to += 4)
    for (let i = 0; i < 3; i++) rgba[to + i] = rgb[from + i]
  return rgba
}
