import {existsSync, readFileSync} from 'node:fs'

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

/** Read anew each time, so that a change needs no restart. */
export const readNotices = (file: string): Notices => (existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : {})

/** "1.10" is newer than "1.9.3". */
export function isNewer(version: string, than: string): boolean {
  const [mine = [], others = []] = [version, than].map(text =>
    text.split('.').map(part => Number.parseInt(part, 10) || 0),
  )
  const at = mine.findIndex((part, i) => part !== (others[i] ?? 0))
  return at >= 0 && (mine[at] ?? 0) > (others[at] ?? 0)
}
