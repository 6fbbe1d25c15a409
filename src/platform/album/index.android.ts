import {requireNativeModule} from 'expo'
import {File, Paths} from 'expo-file-system'
import type {SaveToAlbum} from './album'
import {mayAddToAlbum} from './permission'

const photoAlbum = requireNativeModule<{add: (uri: string, name: string) => Promise<void>}>('PhotoAlbum')

export const saveToAlbum: SaveToAlbum = async (address, name) => {
  if (!(await mayAddToAlbum())) return false
  if (!/^https?:/.test(address)) {
    await photoAlbum.add(address.startsWith('/') ? `file://${address}` : address, name)
    return true
  }
  const file = await File.downloadFileAsync(address, new File(Paths.cache, name), {idempotent: true})
  try {
    await photoAlbum.add(file.uri, name)
  } finally {
    file.delete()
  }
  return true
}
