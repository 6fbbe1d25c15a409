import type {Right, SignedIn} from '../operation'
import type {Sent} from '../sent'
import type {Books} from '../store/books'
import type {Row, Sql} from '../store/db'
import type {Draft, RecordOf, Table} from '../store/kind'

type Reading = Pick<SignedIn, 'right' | 'others'>

type Listing<T extends Table> = Reading & {
  /** Conditions that the description doesn't give. */
  where?: (sent: Sent, books: Books) => Sql[]
  sum?: (keyof RecordOf<T> & string)[]
  /** Adds to the rows of one page what is computed. */
  more?: (rows: Row[], books: Books, sent: Sent) => void
}

export const list = <T extends Table>(table: T, {right, others, where, sum, more}: Listing<T>): SignedIn => ({
  right,
  others,
  run(sent, books) {
    const answer = books.list(table, sent, {where: where?.(sent, books), sum})
    more?.(answer.rows, books, sent)
    return answer
  },
})

type Detail = Reading & {more?: (data: Row & {mainBean: Row}, books: Books, sent: Sent) => void}

/** `mainBean` and its lines; with the id "0" the defaults of a new one. */
export const getFull = (table: Table, {right, more}: Detail): SignedIn => ({
  right,
  run(sent, books) {
    const data = books.get(table, sent.id('id'), sent)
    more?.(data, books, sent)
    return data
  },
})

type Single = Reading & {more?: (rows: Row[], books: Books, sent: Sent) => void}

/** The record itself, without a header around it. */
export const get = (table: Table, {right, more}: Single): SignedIn => ({
  right,
  run(sent, books) {
    const {mainBean} = books.get(table, sent.id('id'), sent)
    more?.([mainBean], books, sent)
    return mainBean
  },
})

type Rights = Right | Right[]
/** Where the right depends on the record. */
type ByRecord<T extends Table> = Rights | ((record: RecordOf<T>) => Rights)

/** The right to make a new record, by its header if need be, and the one to edit one, where that is another. */
type Saving<T extends Table> =
  {add: Rights; update?: ByRecord<T>} | {add: (header: Sent) => Rights; update: ByRecord<T>}

const rightsTo = <T extends Table>(right: ByRecord<T>, table: T, id: number, books: Books) =>
  typeof right === 'function' ? right(books.find(table, id)) : right

export const save = <T extends Table>(table: T, {add, update = add as Rights}: Saving<T>): SignedIn => ({
  right(sent, books) {
    const header = headerOf(sent)
    const id = header.id('id')
    if (id) return rightsTo(update, table, id, books)
    return typeof add === 'function' ? add(header) : add
  },
  run: (sent, books) => books.save(table, {...sent.fields, mainBean: headerOf(sent).fields} as Draft<Table>),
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
