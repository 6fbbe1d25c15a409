import type {Installer} from './installer'

/** A browser can fetch a version but has nothing to install it with. */
export const installer: Installer = {
  mayStore: async () => true,
  async download(url, _name, {onProgress, signal}) {
    const answer = await fetch(url, {signal})
    if (answer.status !== 200 || !answer.body) throw new Error(`HTTP ${answer.status}`)
    const total = Number(answer.headers.get('content-length'))
    const reader = answer.body.getReader()
    let written = 0
    for (let part = await reader.read(); !part.done; part = await reader.read()) {
      written += part.value.length
      onProgress(written, total)
    }
    return url
  },
  isGenuine: async () => true,
  remove() {},
  async open() {
    throw new Error('新版本只能在手机上安装')
  },
}
