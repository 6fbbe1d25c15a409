import type {Id} from '@/component/screens/edit-screen'
import {useGlobalData} from '@/core/inject'
import {singletonStore} from '@/core/store'
import {forgetRecord, noteRecord} from './unfinished'

/** Whose tickets they are: a cutting record's, or those of one of its bundles. */
export type TicketsOf = {recordId: Id; bundleId?: Id; about?: string}

/** How many the printer has taken. */
export type TicketProgress = {taken: number; count: number}

/** "142 / 300". Of what another phone prints nobody here knows how far it is. */
export const textOf = ({taken, count}: TicketProgress) => (taken ? `${taken} / ${count}` : `共${count}张`)

const keyOf = ({recordId, bundleId = ''}: TicketsOf) => `${recordId} ${bundleId}`

/** The tickets that are just being printed from here: pressed once more, each bundle would have two. */
@singletonStore
export class TicketsUnderWay {
  private jobs: Record<string, TicketProgress | undefined> = {}

  set(tickets: TicketsOf, progress?: TicketProgress) {
    this.jobs[keyOf(tickets)] = progress
  }
  /** A bundle's ticket is also among those of its record. */
  of(tickets: TicketsOf) {
    return this.jobs[keyOf({recordId: tickets.recordId})] ?? this.jobs[keyOf(tickets)]
  }
}

/** From the press of the button until the last ticket is out, or the user gives up. */
export class TicketWork {
  private underWay = useGlobalData(TicketsUnderWay)
  private count: number
  /** Some may be out, or come out yet. */
  hasBegun: boolean

  /** `first`: the user goes on with that one, where an earlier print has stopped. */
  constructor(
    private userId: unknown,
    readonly packageNos: string[],
    private tickets?: TicketsOf,
    first?: number,
  ) {
    this.count = packageNos.length
    this.hasBegun = !!first
    this.tell(first ? first - 1 : 0)
    this.note()
  }

  get about() {
    return this.tickets?.about
  }

  /** What the printer has taken may still lie in its memory. */
  hasTaken(taken: number) {
    this.hasBegun = true
    this.tell(taken)
  }

  private tell(taken: number) {
    if (this.tickets) this.underWay.set(this.tickets, {taken, count: this.count})
  }
  /** Also when all were taken, but the printer has stopped before the last came out. */
  note() {
    const {userId, count} = this
    const {recordId, bundleId, about = ''} = this.tickets ?? {}
    if (recordId && !bundleId) void noteRecord({userId, recordId: String(recordId), about, count})
  }

  /** What may have begun and isn't out somebody may want to go on with later. */
  end(isOut: boolean) {
    const {tickets} = this
    if (!tickets) return
    this.underWay.set(tickets)
    if (!tickets.bundleId && (isOut || !this.hasBegun)) void forgetRecord(tickets.recordId)
  }
}
