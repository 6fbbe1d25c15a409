import type {Who} from '../people/sessions'
import type {Books} from './books'
import {addCaptions} from './captions'
import {contains, join, name, type Row, Sql, sql} from './db'
import type {Field} from './fields'
import type {Table} from './kind'
import {among, type Beside, besideDays, orderOf, pageOf, rangeOf, referredBy} from './list'
import {times} from './num'
import type {Sent} from './sent'
import type {Column} from './tables'
import type {View} from './views'
import {toWire} from './wire'

export type Shown<V = unknown> = Field & {sql: Sql; drop?: number; shows?: V}

/** sql`…` with what it holds: so no amount can be answered in cents. */
const shown =
  <V = number>(field: Partial<Omit<Shown, 'sql'>>) =>
  (...query: Parameters<typeof sql>) =>
    ({type: 'number', digits: 0, ...field, sql: sql(...query)}) as Shown<V>

/** Stored in cents, answered in yuan. */
export const cents = shown({digits: 2})
/** Money in ten-thousandths, as wages are: it is rounded when it has been added up, answered in yuan. */
export const exact = shown({digits: 2, drop: 2})
/** Stored in ten-thousandths: quantities, prices. */
export const qty = shown({digits: 4})
/** An id with its name in `qzCaption`: idOf('trader')`owner`. */
export const idOf = (ref: Table | View) => shown({type: 'ref', ref})
/** A code with its name in `qzCaption`. */
export const codeOf = <V extends number>(names: Record<V, string>) => shown<V>({type: 'code', names})
/** Uploaded pictures, with their addresses in `qzDocCaptions`. */
export const pictures = shown<string>({type: 'files'})

type Columns = Record<string, Sql | Shown>
type Cell<S> = S extends {shows?: infer V} ? (unknown extends V ? any : NonNullable<V>) : any
/** What the app gets: its compiler knows the columns. */
export type Reported<C extends Columns> = {
  rows: ({[K in keyof C]: Cell<C[K]>} & {
    qzCaption?: {[K in keyof C]?: string}
    qzDocCaptions?: {[K in keyof C]?: any}
  })[]
  total: number
  sum?: {[K in keyof C]?: number}
} & Beside

type Report<C extends Columns> = {
  /** By the names under which they are answered. Plain sql`…` is for texts, days, ids and counts. */
  columns: C
  from: Sql
  where?: Sql[]
  group?: Sql
  /** Whole numbers that a request may ask for: `traderId`, and `traderIds` for any of several. An id of 0 means all. */
  filters?: Record<string, Sql>
  /** Columns of days or moments: `billTimeGte`, `billTimeLte`. */
  ranges?: Record<string, Sql>
  /** What is unfinished: days that nobody has chosen leave none of it out. */
  open?: Sql
  /** The range whose days stand above the list and hold: the answer says on which day before them the oldest is open. */
  daysInSight?: string
  /** What `searchToken` is looked for in: texts, and the search fields of what a column with `idOf` points at. */
  search?: (Sql | Shown)[]
  order: Sql
  /** The columns by which `orderBy` may sort instead. */
  orderBy?: NoInfer<keyof C & string>[]
  /** Columns that are added up over the whole filtered list, not only this page. */
  sum?: NoInfer<keyof C & string>[]
}

/** A page of a query over the ledgers, in the shape of every list: `rows`, `total`, `sum`. */
export function report<C extends Columns>({db, who}: Books, sent: Sent, report: Report<C>): Reported<C> {
  const {
    where = [],
    filters = {},
    ranges = {},
    open,
    daysInSight,
    search = [],
    group,
    order,
    orderBy = [],
    sum = [],
  } = report
  const columns = Object.entries<Sql | Shown>(report.columns).map(([name, column]) => ({
    name,
    ...(column instanceof Sql ? {type: 'text' as const, digits: 0, sql: column} : column),
  }))
  const token = sent.text('searchToken')
  const found = search.map(place =>
    place instanceof Sql ? sql`${place} ${contains(token)}` : foundBy(place, token, who),
  )
  const ofAllDays = [
    ...where,
    ...Object.entries(filters).flatMap(([key, column]) => among(sent, key, column)),
    ...(token && found.length ? [sql`(${join(found, ' or ')})`] : []),
  ]
  const conditions = [
    ...ofAllDays,
    ...Object.entries(ranges).flatMap(([key, column]) => rangeOf(sent, key, column, open)),
  ]
  const select = (chosen: typeof columns, beside: Sql[] = []) => sql`select
    ${listed([sql`1`, ...chosen.map(column => sql`${column.sql} ${name(column.name)}`), ...beside])}
    from ${report.from} where ${join([sql`true`, ...conditions], ' and ')} ${group ? sql`group by ${group}` : sql``}`

  const {size, offset} = pageOf(sent)
  const sorted = orderOf(
    columns.filter(column => orderBy.includes(column.name as keyof C & string)),
    sent.text('orderBy'),
  )
  const summed = columns.filter(column => sum.includes(column.name as keyof C & string))
  // Groups are worked out once, and each row says what they come to. Single rows are quicker to find than to count.
  const over = (total: Sql, key: string) => sql`ifnull(${total} over (), 0) ${name(`over_${key}`)}`
  const beside = group
    ? [over(sql`count(*)`, 'all'), ...summed.map(column => over(sql`sum(${column.sql})`, column.name))]
    : []
  const query = sql`${select(columns, beside)} order by ${listed([...sorted, order])} limit ${size} offset ${offset}`
  const rows = db.all(query)
  const [first] = rows
  addCaptions(db, columns, rows, who)

  function counted(): Row {
    if (first && group)
      return {found: first.over_all, ...Object.fromEntries(summed.map(({name}) => [name, first[`over_${name}`]]))}
    const sums = summed.map(column => sql`, ifnull(sum(${name(column.name)}), 0) ${name(column.name)}`)
    return db.get(sql`select count(*) found ${join(sums, '')} from (${select(summed)})`) as Row
  }
  const day = daysInSight && ranges[daysInSight]
  const further = day && besideDays(db, sent, daysInSight, {day, from: report.from, where: ofAllDays, open})
  // A column may be called "total" too.
  const {found: total, ...totals} = counted()
  return {
    rows: rows.map(row => answered(columns, row)),
    total: total as number,
    ...(sum.length && {sum: answered(summed, totals)}),
    ...further,
  } as Reported<C>
}

function answered(columns: (Column & {drop?: number})[], row: Row) {
  for (const {name, drop} of columns) if (drop) row[name] = times(row[name] ?? 0, 1, drop)
  return toWire(columns, row)
}

const listed = (parts: Sql[]) => join(parts, ', ')

const foundBy = ({sql: column, ref}: Shown, token: string, who: Who) =>
  ref ? sql`${column} in (${referredBy(ref, token, who)})` : sql`${column} ${contains(token)}`
