import type {MatType} from '../fixed/goods'
import type * as kinds from '../kinds'
import type {Posting} from '../ledger/post'
import type {Right} from '../request/operation'
import type {Books} from './books'
import type {Row} from './db'
import {type Field, ref, text, time} from './fields'
import type {Sent} from './sent'

export type Fields = Record<string, Field>
export type Lists = Record<string, Fields>

/** Every table has the name under which `kinds/index.ts` hands out its description. */
export type Table = keyof typeof kinds

type Values<F extends Fields> = {-readonly [K in keyof F]: F[K] extends Field<infer V> ? V : never}
/** What every record has beside its described fields. */
export type Common = {
  id: number
  factoryId: number
  flag: number
  ver: number
  createdDate: string
  createdBy: number
  updatedDate: string
}
type LinesOf<L extends Lists> = {[K in keyof L]: (Values<L[K]> & {id: number; billId: number})[]}

/** A stored record; decimals are whole numbers (see num.ts). */
export type RecordOf<T extends Table> = T extends Table
  ? (typeof kinds)[T] extends Kind<infer F, any>
    ? Values<F> & Common
    : never
  : never
export type ListsOf<T extends Table> = (typeof kinds)[T] extends Kind<any, infer L> ? LinesOf<L> : never

type Filled<R> = {[K in keyof R as null extends R[K] ? never : K]: R[K]}
type MayBeEmpty<R> = {[K in keyof R as null extends R[K] ? K : never]?: Told<NonNullable<R[K]>>}
/** Some of what is only kept comes back as JSON text. */
type Told<V> = V extends object ? V | string : V
type Captions<R> = {
  qzCaption?: {[K in keyof R]?: string}
  qzDocCaptions?: {[K in keyof R]?: Record<string, string[]>[]}
}
type Wire<R> = Filled<R> & MayBeEmpty<R> & Captions<R>
/** A record as the app gets it: decimals are plain numbers, empty fields are absent, names stand in `qzCaption`. */
export type Answered<T extends Table> = Wire<RecordOf<T>>
/** The same with its lines beside it. */
export type FullAnswered<T extends Table> = {mainBean: Answered<T>} & {
  [L in keyof ListsOf<T>]: ListsOf<T>[L] extends (infer R)[] ? Wire<R>[] : never
}

/** What the app may ask of a list: see `makeFilters`. */
export type Query<T extends Table> = {
  [K in keyof RecordOf<T> & string as K | `${K}Gte` | `${K}Lte` | `${K}s`]?: unknown
} & {
  searchToken?: string
  orderBy?: string
  pageNo?: number
  pageSize?: number
  wrapper?: boolean | string
  /** The field whose days nobody has chosen. */
  proposedDays?: string
}

/** What the server itself enters, as it is stored: quantities and money are whole numbers. */
export type Entry<T extends Table> = {mainBean: Entered<RecordOf<T>>} & {
  [L in keyof ListsOf<T>]?: ListsOf<T>[L] extends (infer R)[] ? Entered<R>[] : never
}
type Entered<R> = {[K in keyof R]?: R[K] | null}

/** What to save, as it comes over the wire: decimals are plain numbers or text. */
export type Draft<T extends Table> =
  (typeof kinds)[T] extends Kind<infer F, infer L>
    ? {mainBean: {[K in keyof F | 'id' | 'ver']?: unknown}} & {[K in keyof L]?: {[C in keyof L[K] | 'id']?: unknown}[]}
    : never

/** What a description can't say. All of it runs inside the save's transaction; a `Refusal` undoes everything. */
export type Rules<F extends Fields, L extends Lists> = {
  /** Where a bill is of one of several types, by what was sent. No edit makes one into another. */
  type?(record: Values<F> & Common): number
  /** The defaults of a new record, asked for with the id "0", and by what else was sent with that. */
  start?(books: Books, sent: Sent): Partial<Values<F>>
  /** Checks, and fills in what follows from what was sent. `old` is there when a record is edited. */
  work?(record: Values<F> & Common, lines: LinesOf<L>, books: Books, old?: Values<F> & Common): void
  /** What a valid bill books. Editing or voiding it takes back what no longer holds. */
  post?(record: Values<F> & Common, lines: LinesOf<L>, books: Books): Posting
  /** After everything was written and booked, also after `flag` has changed: effects on other records. */
  after?(record: Values<F> & Common, lines: LinesOf<L>, books: Books): void
}

type Description<F extends Fields, L extends Lists> = {
  /** For messages: "供应商不存在". */
  title: string
  fields: F
  /** Lists of lines, each in a table of its own: "details" and others. */
  lines?: L
  /** The field that shows as the record's name where others refer to it. Default: `name`. */
  caption?: NoInfer<keyof F & string>
  /** Together they may occur only once: ['typeId', 'name']. Empty values don't count. */
  unique?: NoInfer<keyof F & string>[]
  /** An edit must send the `ver` that it saw. Without this only a `ver` that is sent is compared. */
  needsVer?: true
  /** Lists are in this field's order unless they ask for another. Default: newest first. */
  sort?: NoInfer<keyof F & string>
  /** What the app sends although nothing here needs it. */
  ignores?: string[]
  /** The names of the values of `flag`. */
  flags?: Record<number, string>
  /** The app never edits one, or none that this says: a wrong one is made void, and entered anew. */
  isFinal?: true | ((record: Row) => boolean)
  /** It can be made void for good, with all that it has booked. Bills always can. */
  voids?: true
  /** The field that says of which type a record is, for `of` of a `ref`. Default: `typeId`. */
  typedBy?: NoInfer<keyof F & string>
  /** The type under which the ledgers have it. */
  type?: number
  /** Which goods it moves, and under which types: their lists are filtered by these, and its lines of cloth turn with its unit. */
  moves?: Partial<Record<MatType, number[]>>
  /** Who enters one that takes goods out: he reads how much there is. */
  takenBy?: Right[]
}

export type Kind<F extends Fields = any, L extends Lists = any> = Required<Pick<Description<F, L>, 'lines' | 'flags'>> &
  Omit<Description<F, L>, 'lines' | 'flags'> & {
    rules: Rules<F, L>
    /** Only bills: the letters before the number. */
    bill?: {prefix: string}
  }

/** Master data, which is enabled and disabled; with `voids` anything that is no bill of its own. */
export const record = <F extends Fields, L extends Lists = Record<never, never>>(
  description: Description<F, L>,
): Kind<F, L> => ({
  lines: {} as L,
  flags: description.voids ? {1: '正常', [-1]: '已作废'} : {1: '启用', 0: '停用'},
  rules: {},
  ...description,
})

export const typeOf = ({rules, type = 0}: Kind, record: Row): number => rules.type?.(record as any) ?? type

const billFields = {
  billNo: text({computed: true, search: true, order: true}),
  billTime: time({title: '日期', order: true, once: true}),
}
type BillFields = Omit<typeof billFields, 'billTime'> & {billTime: Field<string>}

/**
 * A bill has a number, a time (now, unless sent or set by `work`), and is made void for good. Voiding gives back what it
 * has booked, and is refused while a later valid bill refers to it.
 */
export const bill = <F extends Fields, L extends Lists = Record<never, never>>({
  prefix,
  ...description
}: Description<F, L> & {type: number; prefix: string}): Kind<F & BillFields, L> => ({
  lines: {} as L,
  flags: {1: '正常', [-1]: '已作废'},
  rules: {},
  caption: 'billNo',
  needsVer: true,
  voids: true,
  ...(description as Description<F & BillFields, L>),
  fields: {...(billFields as BillFields), ...description.fields},
  bill: {prefix},
})

/** What every record has beside its described fields. `flag`: 1 valid, 0 disabled, -1 void. */
export const commonFields = {
  id: {type: 'number', digits: 0, order: true},
  flag: {type: 'number', digits: 0},
  ver: {type: 'number', digits: 0},
  createdDate: time({order: true}),
  createdBy: ref('staff'),
  updatedDate: time({order: true}),
} satisfies Fields
