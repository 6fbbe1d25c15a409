import {File} from 'expo-file-system'
import {ImageManipulator, SaveFormat} from 'expo-image-manipulator'
import type {LocalFile} from '@/platform/transfer'
import {asJpeg, fitted, type Resized, type ResizeLimits} from './limits'

export type {ResizeLimits} from './limits'

export async function resizeImage(file: LocalFile, limits: ResizeLimits): Promise<Resized> {
  const picture = await ImageManipulator.manipulate(
    file.uri.startsWith('/') ? `file://${file.uri}` : file.uri,
  ).renderAsync()
  const smaller = await ImageManipulator.manipulate(picture).resize(fitted(picture, limits)).renderAsync()
  const {uri} = await smaller.saveAsync({compress: limits.quality, format: SaveFormat.JPEG})
  return {file: asJpeg(file, uri), size: new File(uri).size ?? 0}
}
