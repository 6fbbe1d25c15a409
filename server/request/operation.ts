import type {ApiKey} from '@/core/api/operations'
import type {Notices} from '../outside/notices'
import type {Outbox} from '../outside/outbox'
import type {Phones} from '../outside/phones'
import type {Codes} from '../people/codes'
import type {Printers} from '../played/printers/printers'
import type {Books} from '../store/books'
import type {Db} from '../store/db'
import type {Sent} from '../store/sent'

/** An entry of the app's `permissionMap`: its id is the function code that a role must hold. */
export type Right = {id: string}

/** Whoever is signed in, even without a role: for what is his own, and what the app needs to start. */
export const everyone: Right = {id: 'everyone'}
/** Whoever has any function: for choosers, whose lists serve many screens. */
export const anyFunction: Right = {id: 'anyFunction'}
/** Some things are the general manager's own affair: no function code gives them. */
export const generalManager: Right = {id: 'generalManager'}

/** What the server keeps beside the database. */
export type House = {
  db: Db
  outbox: Outbox
  printers: Printers
  phones: Phones
  codes: Codes
  notices: () => Notices
  /** Decided when the database was made. */
  isExample: boolean
  /** Whether it plays printers and clients' shops: without them, nobody answers for a shop. */
  plays: boolean
}

/** Where a request comes from. */
export type Caller = {
  /** The server as the caller reaches it: "http://192.168.1.5:8300/". */
  address: string
  ip: string
}

export type Operation =
  | SignedIn
  | Waiting
  /** Answered without a session. */
  | {open: (sent: Sent, house: House, caller: Caller) => unknown}

type Restricted = {
  /** Who may call it: any one of these rights will do. */
  right: Right | Right[] | ((sent: Sent, books: Books) => Right | Right[])
  /** What all others get in place of a refusal, where an error would spoil a whole page: zeros, an empty list. */
  others?: unknown
}

export type SignedIn = Restricted & {
  /** Everything inside is one transaction: it must not wait for anything. */
  run: (sent: Sent, books: Books) => unknown
}

/**
 * It has to wait for something, such as another phone's answer, and so is no transaction: the books may have changed
 * after each `await`, and what belongs together is written in one `books.db.transaction`. A repeated request is done
 * again.
 */
export type Waiting = Restricted & {wait: (sent: Sent, books: Books) => Promise<unknown>}

/** An operation of which the app's compiler knows what may be asked and what is answered. Neither is ever there. */
export type Described<Asks, Answers> = SignedIn & {asks?: Asks; answers?: Answers}

/** For `others`. */
export const noRows = {rows: [], total: 0}

/** By the app's own names: a misspelt one does not compile. */
export type Operations = Partial<Record<ApiKey, Operation>>
