import {joinNames} from '@/core/names'
import type {Who} from '../people/sessions'
import {anyOf, type Db, name, type Row, sql} from './db'
import {idsIn} from './fields'
import {type Column, captionOf} from './tables'

/** The names behind the ids, as `qzCaption` under the field's own name, and the addresses of pictures. */
export function addCaptions(db: Db, columns: Column[], rows: Row[], who: Who, flags?: Record<number, string>) {
  const {named = text => text} = who
  for (const row of rows) row.qzCaption = flags ? {flag: flags[row.flag] ?? ''} : {}
  const known = new Map<string, Map<number, string>>()
  const pointers = columns.filter(column => column.ref)
  // One query for each table referred to, whatever the number of fields and rows.
  for (const [table, fields] of Map.groupBy(pointers, column => column.ref as string)) {
    const ids = rows.flatMap(row => fields.flatMap(field => idsOf(field, row)))
    known.set(table, namesOf(db, table, ids))
  }
  for (const column of columns) {
    const names = column.ref && known.get(column.ref)
    for (const row of rows) {
      const value = row[column.name]
      if (value == null) continue
      if (names && column.type === 'ref') row.qzCaption[column.name] = names.get(value) ?? ''
      else if (names) row.qzCaption[column.name] = joinNames(idsOf(column, row).map(id => names.get(id)))
      else if (column.names) row.qzCaption[column.name] = named(column.names[value] ?? '')
      else if (column.type === 'files' && value) addPictures(row, column.name, who)
    }
  }
}

const idsOf = ({name, type}: Column, row: Row): number[] =>
  type === 'ids' ? idsIn(row[name]) : row[name] ? [row[name]] : []

export function namesOf(db: Db, table: string, ids: Iterable<number>): Map<number, string> {
  const wanted = new Set(ids)
  if (!wanted.size) return new Map()
  const rows = db.all(sql`select id, ${name(captionOf(table))} caption from ${name(table)} where id ${anyOf(wanted)}`)
  return new Map(rows.map(row => [row.id, String(row.caption ?? '')]))
}

/** The addresses of the pictures whose ids stand in this field. */
export function addPictures(row: Row, field: string, who: Who) {
  row.qzDocCaptions ??= {}
  row.qzDocCaptions[field] = String(row[field])
    .split(',')
    .map(id => picture(id, who))
}

/** The same rows, each with what more is told of it. */
export const telling = <R extends Row, const More extends object>(rows: R[], more: (row: R) => More): (R & More)[] =>
  rows.map(row => Object.assign(row, more(row)))

/** Captions beside those that a row has. */
export const captioned = <C extends object>(row: Row, captions: C): {qzCaption?: C} => ({
  qzCaption: {...row.qzCaption, ...captions},
})

/** A field of pictures that a row doesn't hold itself, with their addresses. */
export function pictured<F extends string>(row: Row, field: F, ids: string | null | undefined, who: Who) {
  const told: Row = {...(row.qzDocCaptions && {qzDocCaptions: row.qzDocCaptions}), [field]: ids ?? ''}
  if (ids) addPictures(told, field, who)
  return told as {[K in F]: string} & {qzDocCaptions?: {[K in F]?: ReturnType<typeof picture>[]}}
}

/** Addresses that need no session: an id can't be guessed, and is read together with the factory's `epid`. */
export function picture(id: string, {address, epid}: Pick<Who, 'address' | 'epid'>) {
  const org = `${address}readFile.do?svc=readFile&fileid=${encodeURIComponent(id)}&nosession=1&epid=${epid}`
  return {h120: [`${org}&thumbFlag=1&thumbType=h120`], org: [org]}
}

/** For a page that shows it as large as a stamp: a photo itself may have several megabytes. */
export const smallPicture = (id: string, who: Pick<Who, 'address' | 'epid'>) =>
  `${picture(id, who).org[0]}&thumbFlag=1&thumbType=h240`
