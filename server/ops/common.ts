import type {Described, Right, SignedIn} from '../request/operation'
import type {Books} from '../store/books'
import {telling} from '../store/captions'
import type {Row, Sql} from '../store/db'
import type {Answered, Draft, FullAnswered, Query, RecordOf, Table} from '../store/kind'
import {type Beside, filterNames} from '../store/list'
import {Refusal} from '../store/refusal'
import type {Saved} from '../store/save'
import {Sent} from '../store/sent'
import {tellUnknown} from '../store/unknown'
import {unlessOverpaid} from './finance/overpaid'

type Reading = Pick<SignedIn, 'right' | 'others'>

type Listing<T extends Table, Also, Told> = Reading & {
  /** What the app may ask beside the filters that the description gives. */
  also?: readonly Also[]
  /** Conditions that the description doesn't give. */
  where?: (sent: Sent, books: Books) => Sql[]
  /** What is unfinished. A list whose days are only proposed shows it whatever its day. */
  open?: Sql
  /** The field whose days stand above the list and hold: the answer says on which day before them the oldest is open. */
  daysInSight?: keyof RecordOf<T> & string
  sum?: (keyof RecordOf<T> & string)[]
  /** The rows of one page with what is computed beside. */
  more?: (rows: Answered<T>[], books: Books, sent: Sent) => Told[]
}

type Rows<Told> = {rows: Told[]; total: number; sum?: Row} & Beside

export const list = <T extends Table, const Also extends string = never, Told = Answered<T>>(
  table: T,
  {right, others, also = [], where, open, daysInSight, sum, more}: Listing<T, Also, Told>,
): Described<Query<T> & {[K in Also]?: unknown}, Rows<Told>> => ({
  right,
  others,
  run(sent, books) {
    tellUnknown(`${table} list`, sent.fields, filterNames(table), also)
    const answer = books.list(table, sent, {where: where?.(sent, books), open, daysInSight, sum})
    return {...answer, rows: more ? more(answer.rows, books, sent) : answer.rows}
  },
})

/** Who made a bill, under the name by which its screens call him. */
export const addMaker =
  <F extends string>(field: F) =>
  <R extends Row>(rows: R[]) =>
    telling(rows, ({createdBy, qzCaption}) => {
      const maker = {[field]: createdBy, ...(qzCaption && {qzCaption: {...qzCaption, [field]: qzCaption.createdBy}})}
      return maker as {[K in F]: number} & {qzCaption?: {[K in F]?: string}}
    })

type Detail<T extends Table, More> = Reading & {more?: (data: FullAnswered<T>, books: Books, sent: Sent) => More}

/** `mainBean` and its lines; with the id "0" the defaults of a new one. */
export type One = {id: unknown; wrapper?: boolean | string}

export const getFull = <T extends Table, More = unknown>(
  table: T,
  {right, more}: Detail<T, More>,
): Described<One, Omit<FullAnswered<T>, keyof More> & More> => ({
  right,
  run(sent, books) {
    const data = books.get(table, sent.id('id'), sent)
    return {...data, ...more?.(data, books, sent)}
  },
})

/** What reads one scanned code, `shortLink`, for several `shortLinks` at once. Of each that is refused it says why. */
export const ofEachCode =
  <A>(read: (sent: Sent, books: Books) => A) =>
  (sent: Sent, books: Books): {codes: {data?: A; refusal?: string}[]} => ({
    codes: [sent.fields.shortLinks].flat().map(shortLink => {
      try {
        return {data: read(new Sent({...sent.fields, shortLink}), books)}
      } catch (error) {
        if (!(error instanceof Refusal)) throw error
        return {refusal: error.message}
      }
    }),
  })

/** The record itself, without a header around it. */
export const get = <T extends Table, Told = Answered<T>>(
  table: T,
  {right, more}: Pick<Listing<T, never, Told>, 'right' | 'more'>,
): Described<One, Told> => ({
  right,
  run(sent, books) {
    const {mainBean} = books.get(table, sent.id('id'), sent)
    const [told] = more ? more([mainBean], books, sent) : [mainBean]
    return told
  },
})

type Rights = Right | Right[]
/** Where the right depends on the record. */
type ByRecord<T extends Table> = Rights | ((record: RecordOf<T>, books: Books) => Rights)

/** The right to make a new record, by its header if need be, and the one to edit one, where that is another. */
type Saving<T extends Table> =
  {add: Rights; update?: ByRecord<T>} | {add: (header: Sent, books: Books) => Rights; update: ByRecord<T>}

const rightsTo = <T extends Table>(right: ByRecord<T>, table: T, id: number, books: Books) =>
  typeof right === 'function' ? right(books.find(table, id), books) : right

export const save = <T extends Table>(
  table: T,
  {add, update = add as Rights}: Saving<T>,
): Described<{jsonParam: unknown; hashKey?: string}, Saved> => ({
  right(sent, books) {
    const header = headerOf(sent)
    const id = header.id('id')
    if (id) return rightsTo(update, table, id, books)
    return typeof add === 'function' ? add(header, books) : add
  },
  run(sent, books) {
    const header = headerOf(sent)
    const draft = {...sent.fields, mainBean: header.fields} as Draft<Table>
    return unlessOverpaid(header.id('id'), books, () => books.save(table, draft))
  },
})

/** What has lines comes as `mainBean` beside them, anything else as the whole of `jsonParam`. */
const headerOf = (sent: Sent) => (sent.has('mainBean') ? sent.part('mainBean') : sent)

const setFlag =
  (flag: number) =>
  <T extends Table>(table: T, right: ByRecord<T>): SignedIn => ({
    right(sent, books) {
      const rights = idsOf(sent).map(id => [rightsTo(right, table, id, books)].flat())
      // He needs one for each of the records: those of one for which he has none decide.
      return rights.find(some => !some.some(books.who.may)) ?? rights[0] ?? []
    },
    run(sent, books) {
      for (const id of idsOf(sent)) books.setFlag(table, id, flag, sent.fields.ver)
    },
  })

const idsOf = (sent: Sent) => (sent.has('ids') ? sent.ids('ids') : [sent.id('id')])

/** Each takes one `id` or a list of `ids`. */
export const enable = setFlag(1)
export const disable = setFlag(0)
/** Voids a bill for good. */
export const invalidate = setFlag(-1)
