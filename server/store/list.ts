import type {Who} from '../people/sessions'
import {today} from '../time'
import {anyOf, contains, type Db, join, name, oneOf, Sql, sql} from './db'
import {toInt} from './num'
import {Refusal} from './refusal'
import {seenTable} from './seen'
import {idsFrom, type Sent} from './sent'
import {type Column, captionOf, infoOf, type TableInfo} from './tables'
import {type View, viewCaptions, viewSearch} from './views'
import {dateFrom, valueFrom} from './wire'

type Filter = (text: string, who: Who) => Sql

const filtersByTable = new WeakMap<TableInfo, Map<string, Filter>>()

/** For every field x: x, xGte, xLte and xs (a comma list); `searchToken` over all fields with `search`, those of lines too. */
function filtersOf(info: TableInfo): Map<string, Filter> {
  const filters = filtersByTable.get(info) ?? makeFilters(info)
  filtersByTable.set(info, filters)
  return filters
}

function makeFilters({all, own, lists}: TableInfo) {
  const filters = new Map<string, Filter>()
  for (const field of all) {
    if (field.type === 'json' || field.type === 'files' || field.hidden) continue
    const column = name(field.name)
    if (field.type === 'ids') {
      filters.set(field.name, text => hasAny(field.name, idsFrom(text)))
      continue
    }
    const value = (text: string) => bound({...field, signed: true}, text)
    const last = (text: string) => (field.type === 'time' ? lastMoment(text, field.name) : value(text))
    filters.set(field.name, text => sql`${column} = ${value(text)}`)
    filters.set(`${field.name}Gte`, text => sql`${column} >= ${value(text)}`)
    filters.set(`${field.name}Lte`, text => sql`${column} <= ${last(text)}`)
    filters.set(`${field.name}s`, text => sql`${column} ${oneOf(text.split(',').map(value))}`)
  }
  const searched = own.filter(field => field.search)
  const inLines = lists.flatMap(({table, columns}) =>
    columns.filter(field => field.search).map(column => ({table, column})),
  )
  const withLine = ({table, column}: (typeof inLines)[number], text: string, who: Who) =>
    sql`id in (select billId from ${name(table)} where ${searchIn(column, text, who)})`
  if (searched.length)
    filters.set('searchToken', (text, who) => {
      const lines = inLines.map(line => withLine(line, text, who))
      return sql`(${join([...searchesIn(searched, text, who), ...lines], ' or ')})`
    })
  return filters
}

const idsOf = (column: string) => sql`(select value from json_each('[' || ${name(column)} || ']'))`

/** Whether one of these ids is in a column of comma-joined ids: "1" is not in "11,12". */
export const hasAny = (column: string, ids: number[]) =>
  sql`exists (select 1 from ${idsOf(column)} where value ${anyOf(ids)})`

/** Whether all of them are. */
export const hasAll = (column: string, ids: number[]) =>
  sql`not exists (select 1 from json_each(${JSON.stringify(ids)}) wanted where value not in ${idsOf(column)})`

/** A code that isn't offered matches nothing; it is no mistake of the user's. */
const bound = (column: Column, text: string) =>
  column.type === 'code' ? toInt(text, 0, column.name) : (valueFrom(column, text) as string | number | null)

/** People type a number in groups, or write it so. */
export const digitsOf = (phone: Sql) => sql`replace(replace(${phone}, ' ', ''), '-', '')`

const searchesIn = (columns: Column[], text: string, who: Who) => columns.map(column => searchIn(column, text, who))

function searchIn({name: column, ref, type, isPhone}: Column, text: string, who: Who): Sql {
  if (isPhone) return sql`${digitsOf(name(column))} ${contains(text.replace(/[\s-]/g, '') || text)}`
  if (!ref) return sql`${name(column)} ${contains(text)}`
  const found = referredBy(ref, text, who)
  if (type === 'ref') return sql`(${name(column)} > 0 and ${name(column)} in (${found}))`
  return sql`exists (select 1 from ${idsOf(column)} where value in (${found}))`
}

/** The ids of what a search finds in a table, by its own search fields and those of what these refer to. */
export function referredBy(table: string, text: string, who: Who): Sql {
  const searched = table in viewCaptions ? [] : seenTable(who, infoOf(table)).own.filter(field => field.search)
  const places = searchesIn(searched, text, who)
  if (!places.length)
    for (const column of [captionOf(table), ...(viewSearch[table as View] ?? [])])
      places.push(sql`${name(column)} ${contains(text)}`)
  return sql`select id from ${name(table)} where ${join(places, ' or ')}`
}

/** All that a list of this table understands. */
export const filterNames = (table: string) => [
  ...filtersOf(infoOf(table)).keys(),
  ...['pageNo', 'pageSize', 'orderBy', 'proposedDays'],
]

/**
 * Whether nobody has chosen these days: the app names the field by which it has proposed some. They then leave out only
 * what is finished, and nothing that is dated ahead.
 */
const areProposed = (sent: Sent, key: string) => sent.text('proposedDays') === key

const unlessOpen = (condition: Sql, open?: Sql) => (open ? sql`(${condition} or ${open})` : condition)

/** With `open`, what is unfinished: proposed days leave none of it out. */
export function conditionsOf(info: TableInfo, sent: Sent, who: Who, open?: Sql): Sql[] {
  const conditions: Sql[] = []
  const proposed = sent.text('proposedDays')
  for (const [key, filter] of filtersOf(info)) {
    if (!sent.has(key) || (proposed && key === `${proposed}Lte`)) continue
    const value = sent.fields[key]
    const text = Array.isArray(value) ? value.join(',') : sent.text(key)
    if (text) conditions.push(unlessOpen(filter(text, who), key === `${proposed}Gte` ? open : undefined))
  }
  return conditions
}

/** "billTime desc,totalMoney": only fields that are described with `order`. */
export function orderOfKind({all, kind}: TableInfo, orderBy: string): Sql {
  const wanted = orderOf(
    all.filter(field => field.order),
    orderBy,
  )
  if (!wanted.length && kind.sort) return sql`${name(kind.sort)}, id`
  if (!wanted.length && kind.bill) return sql`billTime desc, id desc`
  // What was entered in the same second follows the order that was asked for.
  const isUp = wanted.length > 0 && !/\sdesc\s*$/i.test(orderBy)
  return join([...wanted, kind.sort || isUp ? sql`id` : sql`id desc`], ', ')
}

/** What of a request's `orderBy` names one of these columns. */
export function orderOf(columns: {name: string}[], orderBy: string): Sql[] {
  const isDown = new Map(orderBy.split(',').map(part => [part.trim().split(/\s+/)[0], /\sdesc\s*$/i.test(part)]))
  return [...isDown].flatMap(([wanted, down]) => {
    const column = columns.find(column => column.name === wanted)
    return column ? sql`${name(column.name)} ${new Sql(down ? 'desc' : '', [])}` : []
  })
}

/** The part of the list that is asked for. `pageSize` 0 means all rows, which a second page has none of. */
export function pageOf(sent: Sent): {size: number; offset: number} {
  const page = number(sent, 'pageNo') || 1
  const size = number(sent, 'pageSize') ?? (number(sent, 'pageNo') ? 20 : 0)
  if (!size) return {size: page > 1 ? 0 : -1, offset: 0}
  return {size, offset: (page - 1) * size}
}

function number(sent: Sent, key: string): number | undefined {
  const text = sent.text(key)
  if (!text) return
  if (!/^\d{1,7}$/.test(text)) throw new Refusal(`${key}有误`)
  return Number(text)
}

type Unfinished = {day: Sql; from: Sql; where: Sql[]; open?: Sql}

/** Told with the first page of a list whose days somebody has chosen. */
export type Beside = {
  /** The oldest day before them on which something is unfinished. */
  openSince?: string
  /** The last day after them on which something is unfinished, or has been entered though it is still to come. */
  thereUntil?: string
}

export function besideDays(db: Db, sent: Sent, key: string, {day, from, where, open}: Unfinished): Beside {
  if (!open || !sent.has(`${key}Gte`) || areProposed(sent, key) || Number(sent.text('pageNo')) > 1) return {}
  const find = (conditions: Sql[], direction: Sql) => {
    const query = sql`select ${day} day from ${from} where ${join([...conditions, ...where], ' and ')}
      order by ${day} ${direction} limit 1`
    return db.recall(JSON.stringify(query), () => db.get<{day: string}>(query)?.day ?? '').slice(0, 10)
  }
  const dayOf = (end: string) => dateFrom(sent.text(end), key).slice(0, 10)
  const openSince = find([sql`${day} < ${dayOf(`${key}Gte`)}`, open], sql``)
  const isThere = sql`(${open} or ${day} > ${`${today()} 23:59:59`})`
  const last = sent.has(`${key}Lte`) && `${dayOf(`${key}Lte`)} 23:59:59`
  const thereUntil = last && find([sql`${day} > ${last}`, isThere], sql`desc`)
  return {...(openSince && {openSince}), ...(thereUntil && {thereUntil})}
}

/** The conditions of `<key>` and of `<key>s`, a list, for a column of whole numbers. An id of 0 means all. */
export function among(sent: Sent, key: string, column: Sql): Sql[] {
  const isId = key.endsWith('Id')
  const one = sent.has(key) ? sent.int(key) : undefined
  const several = isId ? sent.ids(`${key}s`) : sent.codes(`${key}s`)
  return [
    ...(one === undefined || (isId && !one) ? [] : [sql`${column} = ${one}`]),
    ...(several.length ? [sql`${column} ${anyOf(several)}`] : []),
  ]
}

/**
 * The conditions of `<key>Gte` and `<key>Lte`. They are whole days, for columns of days and of moments alike. With `open`,
 * what is unfinished: proposed days leave none of it out.
 */
export function rangeOf(sent: Sent, key: string, column: Sql, open?: Sql): Sql[] {
  const [from, to] = [`${key}Gte`, `${key}Lte`].map(end => sent.has(end) && dateFrom(sent.text(end), end).slice(0, 10))
  if (areProposed(sent, key)) return from ? [unlessOpen(sql`${column} >= ${from}`, open)] : []
  return [...(from ? [sql`${column} >= ${from}`] : []), ...(to ? [sql`${column} <= ${`${to} 23:59:59`}`] : [])]
}

/** A range may end with a bare day, which is meant whole. */
function lastMoment(text: string, title: string) {
  const date = dateFrom(text, title)
  return date.length === 10 ? `${date} 23:59:59` : date.padEnd(19, ':59')
}
