import {Directory, File, Paths} from 'expo-file-system'
import {shareAsync} from 'expo-sharing'
import type {SharedFile} from './sharedFile'

export {fileNameOf, type SharedFile} from './sharedFile'

/** Fetches the file and hands it to the system's share sheet. */
export async function shareFile({url, name, type}: SharedFile) {
  const file = await freshFile(url, name)
  await shareAsync(file.uri, {mimeType: type, dialogTitle: name})
}

function freshFile(url: string, name: string) {
  const folder = new Directory(Paths.cache, 'shared')
  // The app that was chosen may still be reading when the share sheet has gone, so the last file goes only now.
  if (folder.exists) folder.delete()
  folder.create({intermediates: true})
  return File.downloadFileAsync(url, new File(folder, name))
}
