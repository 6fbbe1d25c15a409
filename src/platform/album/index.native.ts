import {requireNativeModule} from 'expo'
import {File, Paths} from 'expo-file-system'
import type {SaveToAlbum} from './album'
import {mayAddToAlbum} from './permission'

const photoAlbum = requireNativeModule<{
  /** An iPhone asks the user by itself, and answers false when he doesn't allow it. */
  add: (uri: string, name: string) => Promise<boolean | undefined>
}>('PhotoAlbum')

export const saveToAlbum: SaveToAlbum = async (address, name) => {
  if (!(await mayAddToAlbum())) return false
  const add = async (uri: string) => {
    // An iPhone asks only once: later nobody would see why nothing is saved.
    if ((await photoAlbum.add(uri, name)) === false) throw new Error('no leave for the album')
    return true
  }
  if (!/^https?:/.test(address)) return add(address.startsWith('/') ? `file://${address}` : address)
  const file = await File.downloadFileAsync(address, new File(Paths.cache, name), {idempotent: true})
  try {
    return await add(file.uri)
  } finally {
    file.delete()
  }
}
