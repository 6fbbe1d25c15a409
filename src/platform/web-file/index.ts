/** What lies at a web address, for a browser. Rejects with a sentence for the user. */
export async function fetchContent(address: string): Promise<Blob> {
  const answer = await fetch(address).catch(() => undefined)
  if (!answer?.ok) throw new Error('文件下载失败，请稍后重试')
  return answer.blob()
}

/** Saves a file among the browser's downloads. */
export function download(content: Blob, name: string) {
  const href = URL.createObjectURL(content)
  Object.assign(document.createElement('a'), {href, download: name}).click()
  // The browser reads it after the click has returned.
  setTimeout(() => URL.revokeObjectURL(href), 60_000)
}
