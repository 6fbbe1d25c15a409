import {launchImageLibraryAsync} from 'expo-image-picker'
import type {LocalFile} from '@/platform/transfer'

/**
 * Lets the user pick pictures of this device; none when they pick nothing. A browser does not know `most`: it may answer
 * more.
 */
export async function pickImages(most: number): Promise<LocalFile[]> {
  const {assets} = await launchImageLibraryAsync({
    mediaTypes: ['images'],
    allowsMultipleSelection: most > 1,
    selectionLimit: most,
    orderedSelection: true,
  })
  return (assets ?? []).map(({uri, fileName, mimeType}) => ({
    uri,
    name: fileName || uri.slice(uri.lastIndexOf('/') + 1),
    type: mimeType,
  }))
}
