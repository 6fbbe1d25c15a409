import type {Ticket} from '../played/printers/sheet'
import type {Db} from '../store/db'
import {now} from '../time'

/**
 * What would leave the building: a one-time code, a shared card or link, a printed bill, an uploaded log. And what whoever
 * runs the server has to put right.
 */
export type Entry = {
  kind: '验证码' | '分享' | '打印' | '日志' | '提醒'
  title: string
  /** To whom: a mobile number, a printer. */
  to?: string
  text?: string
  /** A link, or the address of a file. */
  url?: string
  /** What a simulated printer has printed, the first one first. */
  tickets?: Ticket[]
  /** What was wrong with it. */
  notes?: string[]
}

type Kept = Entry & {id: number; at: string}

const kept = 200
/** They come from whoever likes to send some, and must not push out anything else. */
const keptLogs = 20
/** Characters of tickets' drawings. */
const roomForTickets = 50_000_000

/** Kept in memory only, so that no one-time code is ever written to a disk. */
export class Outbox {
  readonly entries: Kept[] = []
  /** Ids are new after each start: browsers keep the pictures under them. */
  private lastId = Date.now()

  constructor(
    private print: (line: string) => void = () => {},
    private db?: Db,
  ) {}

  /** Answers the entry, for a print job that goes on. What belongs to a save is gone with it, should that fail. */
  add(entry: Entry): Kept {
    const added = {...entry, id: ++this.lastId, at: now()}
    this.entries.unshift(added)
    this.db?.ifUndone(() => {
      if (this.entries.includes(added)) this.entries.splice(this.entries.indexOf(added), 1)
    })
    this.entries.length = Math.min(this.entries.length, kept)
    const oldLog = this.entries.filter(({kind}) => kind === '日志')[keptLogs]
    if (oldLog) this.entries.splice(this.entries.indexOf(oldLog), 1)
    if (entry.kind === '验证码') this.print(`验证码 ${entry.to} ${entry.text}`)
    if (entry.kind === '提醒') this.print(`注意：${entry.text}`)
    return added
  }

  addTicket(entry: Entry, ticket: Ticket) {
    entry.tickets ??= []
    entry.tickets.push(ticket)
    let room = roomForTickets
    const full = this.entries.findIndex(({tickets = []}) => {
      for (const {drawing} of tickets) room -= drawing.length
      return room < 0
    })
    if (full > 0) this.entries.length = full
  }
}
