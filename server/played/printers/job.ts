/*
 * Passes a printer's bytes to an Interpreter and gathers the tickets and notes that come back in
 * an outbox entry. The entry is made with the first of them, so bytes that lead to neither leave
 * no trace there.
 */
import type {Entry, Outbox} from '../../outside/outbox'
import {type Device, Interpreter} from './interpreter'
import type {Ticket} from './sheet'

/** In one entry of the outbox. */
const [mostTickets, mostNotes] = [500, 20]

/** What a printer is sent without a break. However many labels come of it, they are one entry of the outbox. */
export class Job {
  private entry?: Entry
  private interpreter: Interpreter

  constructor(
    private outbox: Outbox,
    private printerName: string,
    device: Omit<Device, 'print' | 'note'>,
  ) {
    const install = (version: string) => {
      this.note(`固件已升级到 ${version}`)
      device.install(version)
    }
    // Both callbacks are arrow functions in fields, which are set before this body runs and keep
    // their object when handed on.
    this.interpreter = new Interpreter({...device, install, print: this.print, note: this.note})
  }

  read(bytes: Uint8Array) {
    this.interpreter.read(bytes)
  }
  end() {
    this.interpreter.end()
  }
  get isMidway() {
    return this.interpreter.isMidway
  }

  get isUpgrading() {
    return this.interpreter.isUpgrading
  }

  private print = (ticket: Ticket) => {
    // The 501st ticket opens a new entry, and later notes go there too.
    if (this.entry?.tickets?.length === mostTickets) this.entry = undefined
    this.entry ??= this.newEntry()
    this.entry.title = ticket.kind
    this.outbox.addTicket(this.entry, ticket)
  }

  private note = (message: string) => {
    const text = message.slice(0, 100)
    this.entry ??= this.newEntry()
    const {notes = []} = this.entry
    if (notes.length < mostNotes && !notes.includes(text)) this.entry.notes = [...notes, text]
  }

  /**
   * This title stays if only notes come; a ticket replaces it with its kind.
   */
  private newEntry = () => this.outbox.add({kind: '打印', title: '没有打印出来', to: this.printerName})
}
