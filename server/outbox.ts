import {now} from './time'

/** What would leave the building: a one-time code, a shared card or link, a printed bill, an uploaded log. */
export type Entry = {
  kind: '验证码' | '分享' | '打印' | '日志'
  title: string
  /** To whom: a mobile number, a printer. */
  to?: string
  text?: string
  /** A link, or the address of a file. */
  url?: string
}

const kept = 200

/** Kept in memory only, so that no one-time code is ever written to a disk. */
export class Outbox {
  readonly entries: (Entry & {id: number; at: string})[] = []
  private lastId = 0

  constructor(private print: (line: string) => void = () => {}) {}

  add(entry: Entry) {
    this.entries.unshift({...entry, id: ++this.lastId, at: now()})
    this.entries.length = Math.min(this.entries.length, kept)
    if (entry.kind === '验证码') this.print(`验证码 ${entry.to} ${entry.text}`)
  }
}
