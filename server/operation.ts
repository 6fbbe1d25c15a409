import type {ApiKey} from '@/core/api/operations'
import type {Codes} from './codes'
import type {Notices} from './notices'
import type {Outbox} from './outbox'
import type {Printers} from './printers/printers'
import type {Sent} from './sent'
import type {Books} from './store/books'
import type {Db} from './store/db'

/** An entry of the app's `permissionMap`: its id is the function code that a role must hold. */
export type Right = {id: string}

/** What the server keeps beside the database. */
export type House = {db: Db; outbox: Outbox; printers: Printers; codes: Codes; notices: () => Notices}

export type Operation =
  | SignedIn
  /** Answered without a session. */
  | {open: (sent: Sent, house: House, address: string) => unknown}

export type SignedIn = {
  /** Any one of these rights will do. Without it, every signed-in user may. */
  right?: Right | Right[] | ((sent: Sent, books: Books) => Right | Right[])
  /** Everything inside is one transaction: it must not wait for anything. */
  run: (sent: Sent, books: Books) => unknown
}

/** By the app's own names: a misspelt one does not compile. */
export type Operations = Partial<Record<ApiKey, Operation>>
