import {File, Paths} from 'expo-file-system'
import type {LocalFile} from '@/platform/transfer'

/** Of each picked picture the phone makes a copy for the app, which nobody else removes: gigabytes in a year. */
export function dropCopies(pictures: LocalFile[]) {
  try {
    for (const {uri} of pictures) {
      const copy = new File(uri)
      if (uri.startsWith(Paths.cache.uri) && copy.exists) copy.delete()
    }
  } catch (error) {
    qxlog(`dropCopies: ${error}`)
  }
}
