import {
  type ImagePickerResult,
  launchCameraAsync,
  launchImageLibraryAsync,
  requestCameraPermissionsAsync,
} from 'expo-image-picker'
import {Platform} from 'react-native'
import type {LocalFile} from '@/platform/transfer'

/** A phone's browser offers its camera among the files that can be picked. */
export const asksForCamera = Platform.OS !== 'web'

const filesOf = ({assets}: ImagePickerResult): LocalFile[] =>
  (assets ?? []).map(({uri, fileName, mimeType}) => ({
    uri,
    name: fileName || uri.slice(uri.lastIndexOf('/') + 1),
    type: mimeType,
  }))

/**
 * Lets the user pick pictures of this device; none when they pick nothing. A browser does not know `most`: it may answer
 * more.
 */
export const pickImages = async (most: number) =>
  filesOf(
    await launchImageLibraryAsync({
      mediaTypes: ['images'],
      allowsMultipleSelection: most > 1,
      selectionLimit: most,
      orderedSelection: true,
    }).catch(error => {
      // A browser lets any file be picked; the library says so in English.
      throw /Unsupported file/.test(String(error)) ? new Error('只能选择图片') : error
    }),
  )

/** A new one; none when the user goes back. */
export async function takePicture() {
  const {granted} = await requestCameraPermissionsAsync()
  if (!granted) throw new Error('无法使用相机\n请前往设备的设置中允许访问相机')
  return filesOf(await launchCameraAsync({mediaTypes: ['images']}))
}
