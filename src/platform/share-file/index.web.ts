import type {SharedFile} from './sharedFile'

export {fileNameOf, type SharedFile} from './sharedFile'

/** Shares the file where the browser can, else saves it among the downloads. */
export async function shareFile({url, name, type}: SharedFile) {
  const answer = await fetch(url)
  if (!answer.ok) throw new Error('文件下载失败，请稍后重试')
  const file = new File([await answer.blob()], name, {type})
  if (!(await wasShared(file))) save(file)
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

function save(file: File) {
  const link = Object.assign(document.createElement('a'), {href: URL.createObjectURL(file), download: file.name})
  link.click()
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000)
}
