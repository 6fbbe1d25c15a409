import {idsFrom, type Sent} from '../sent'
import {anyOf, contains, join, name, Sql, sql} from './db'
import {toInt} from './num'
import {Refusal} from './refusal'
import {type Column, captionOf, infoOf, type TableInfo} from './tables'
import {dateFrom, valueFrom} from './wire'

type Filter = (text: string) => Sql

const filtersByTable = new Map<string, Map<string, Filter>>()

/** For every field x: x, xGte, xLte and xs (a comma list); `searchToken` over all fields with `search`. */
function filtersOf(table: string): Map<string, Filter> {
  const filters = filtersByTable.get(table) ?? makeFilters(infoOf(table))
  filtersByTable.set(table, filters)
  return filters
}

function makeFilters({all, own}: TableInfo) {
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
    filters.set(`${field.name}s`, text => sql`${column} ${anyOf(text.split(',').map(value))}`)
  }
  const searched = own.filter(field => field.search)
  const searches = (text: string) => searched.map(field => searchIn(field, text))
  if (searched.length) filters.set('searchToken', text => sql`(${join(searches(text), ' or ')})`)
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

function searchIn({name: column, ref, type}: Column, text: string): Sql {
  const like = contains(text)
  if (!ref) return sql`${name(column)} ${like}`
  const found = sql`select id from ${name(ref)} where ${name(captionOf(ref))} ${like}`
  if (type === 'ref') return sql`${name(column)} in (${found})`
  return sql`exists (select 1 from ${idsOf(column)} where value in (${found}))`
}

export function conditionsOf(table: string, sent: Sent): Sql[] {
  const conditions: Sql[] = []
  for (const [key, filter] of filtersOf(table)) {
    if (!sent.has(key)) continue
    const value = sent.fields[key]
    const text = Array.isArray(value) ? value.join(',') : sent.text(key)
    if (text) conditions.push(filter(text))
  }
  return conditions
}

/** "billTime desc,totalMoney": only fields that are described with `order`. */
export function orderOf({all, kind}: TableInfo, orderBy: string): Sql {
  const isDown = new Map(orderBy.split(',').map(part => [part.trim().split(/\s+/)[0], /\sdesc\s*$/i.test(part)]))
  const wanted = [...isDown].flatMap(([column, down]) => {
    const field = all.find(field => field.order && field.name === column)
    return field ? sql`${name(field.name)} ${new Sql(down ? 'desc' : '', [])}` : []
  })
  if (!wanted.length && kind.sort) return sql`${name(kind.sort)}, id`
  if (!wanted.length && kind.bill) return sql`billTime desc, id desc`
  return join([...wanted, kind.sort ? sql`id` : sql`id desc`], ', ')
}

/** The part of the list that is asked for. `pageSize` 0 means all rows, which a second page has none of. */
export function pageOf(sent: Sent): {size: number; offset: number} {
  const page = number(sent, 'pageNo') || 1
  const size = number(sent, 'pageSize') ?? (sent.has('pageNo') ? 20 : 0)
  if (!size) return {size: page > 1 ? 0 : -1, offset: 0}
  return {size, offset: (page - 1) * size}
}

function number(sent: Sent, key: string): number | undefined {
  const text = sent.text(key)
  if (!text) return
  if (!/^\d{1,7}$/.test(text)) throw new Refusal(`${key}有误`)
  return Number(text)
}

/** The conditions of `<key>Gte` and `<key>Lte` for a column of moments. */
export function rangeOf(sent: Sent, key: string, column: Sql): Sql[] {
  const [from, to] = [sent.text(`${key}Gte`), sent.text(`${key}Lte`)]
  return [
    ...(from ? [sql`${column} >= ${dateFrom(from, key)}`] : []),
    ...(to ? [sql`${column} <= ${lastMoment(to, key)}`] : []),
  ]
}

/** A range may end with a bare day, which is meant whole. */
function lastMoment(text: string, title: string) {
  const date = dateFrom(text, title)
  return date.length === 10 ? `${date} 23:59:59` : date.padEnd(19, ':59')
}
