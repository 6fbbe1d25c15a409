import {File} from 'expo-file-system'
import {ImageManipulator, SaveFormat} from 'expo-image-manipulator'
import type {LocalFile} from '@/platform/transfer'
import {asJpeg, fitted, type Resized, type ResizeLimits} from './limits'

export type {ResizeLimits} from './limits'

export async function resizeImage(file: LocalFile, limits: ResizeLimits): Promise<Resized> {
  const picture = await ImageManipulator.manipulate(
    file.uri.startsWith('/') ? `file://${file.uri}` : file.uri,
  ).renderAsync()
  const size = fitted(picture, limits)
  // A second copy of a large photo may be more than a phone's memory holds.
  const smaller =
    size.width === picture.width ? picture : await ImageManipulator.manipulate(picture).resize(size).renderAsync()
  const {uri} = await smaller.saveAsync({compress: limits.quality, format: SaveFormat.JPEG})
  return {file: asJpeg(file, uri), size: new File(uri).size ?? 0}
}
