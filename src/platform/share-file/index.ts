import {Directory, File, Paths} from 'expo-file-system'
import {shareAsync} from 'expo-sharing'
import type {SharedFile} from './sharedFile'

export {fileNameOf, type SharedFile} from './sharedFile'

/** Fetches the file and hands it to the system's share sheet. */
export async function shareFile(shared: SharedFile) {
  const {name, type} = shared
  const file = await (shared.keptAs ? keptFile(shared) : freshFile(shared))
  await shareAsync(file.uri, {mimeType: type, dialogTitle: name})
}

function freshFile({url, name}: SharedFile) {
  const folder = new Directory(Paths.cache, 'shared')
  // The app that was chosen may still be reading when the share sheet has gone, so the last file goes only now.
  if (folder.exists) folder.delete()
  folder.create({intermediates: true})
  return File.downloadFileAsync(url, new File(folder, name))
}

/** It gets its name only once it has come whole: an answer other than 200 fails the download. */
async function keptFile({url, name, keptAs = ''}: SharedFile) {
  const folder = new Directory(Paths.cache, 'kept', keptAs)
  const file = new File(folder, name)
  if (file.exists) return file
  folder.create({intermediates: true, idempotent: true})
  const arriving = await File.downloadFileAsync(url, new File(folder, 'arriving'), {idempotent: true})
  await arriving.move(file)
  return file
}
