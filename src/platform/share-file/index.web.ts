import {hasMouse} from '@/platform/mouse'
import {download, fetchContent} from '@/platform/web-file'
import type {SharedFile} from './sharedFile'

export {fileNameOf, type SharedFile} from './sharedFile'

/** Shares the file where the browser can, else, and at a desk, saves it among the downloads. */
export async function shareFile({url, name, type}: SharedFile) {
  const file = new File([await fetchContent(url)], name, {type})
  if (hasMouse || !(await wasShared(file))) download(file, name)
}

async function wasShared(file: File) {
  const content = {files: [file]}
  if (!navigator.canShare?.(content)) return false
  try {
    await navigator.share(content)
    return true
  } catch (error) {
    // The user has closed the share sheet. Any other refusal, as after a slow download, leaves the way of saving it.
    return (error as Error).name === 'AbortError'
  }
}
