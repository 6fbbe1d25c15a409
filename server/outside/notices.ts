import {existsSync, readFileSync} from 'node:fs'
import {isObject} from '../store/sent'

/** What the app's users are told by whoever runs the server. */
export type Notices = {
  /**
   * A newer app: its version, what is new, whether it must be taken (2) or may be (1), and where it is had: the package for
   * Android, the store's page for iPhones. Phones of whose system it names no address hear nothing of it.
   */
  upgrade?: {
    version: string
    content?: string
    noticemethod?: 1 | 2
    androidupgradeurl?: string
    iosupgradeurl?: string
  }
  /** A page that is shown at the start. */
  advert?: {marketUrl: string}
}

/** Read anew each time, so that a change needs no restart. What can't be read is told once, and phones hear of none. */
export function noticesIn(file: string, tell: (trouble: string) => void) {
  let told = ''
  return (): Notices => {
    const text = existsSync(file) ? readFileSync(file, 'utf8') : '{}'
    try {
      const notices = JSON.parse(text.replace(/^\uFEFF/, '')) // some editors begin with it
      if (isObject(notices)) return notices
      throw new Error('{…}?')
    } catch (error) {
      if (text !== told) tell(`${file} 写错了，手机收不到其中的通知：${(error as Error).message}`)
      told = text
      return {}
    }
  }
}

/** "1.10" is newer than "1.9.3". */
export function isNewer(version: string, than: string): boolean {
  const [mine = [], others = []] = [version, than].map(text =>
    String(text)
      .split('.')
      .map(part => Number.parseInt(part, 10) || 0),
  )
  const at = mine.findIndex((part, i) => part !== (others[i] ?? 0))
  return at >= 0 && (mine[at] ?? 0) > (others[at] ?? 0)
}
