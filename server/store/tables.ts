import type {post} from '../ledger/post'
import type {Db} from './db'
import type {Field} from './fields'
import {commonFields, type Fields, type Kind, type Table} from './kind'
import {type View, viewCaptions, viewTypes} from './views'

export type Column = Field & {name: string}
type LineTable = {list: string; table: string; columns: Column[]}

/** What follows from a description, worked out once. */
export type TableInfo = {
  table: Table
  kind: Kind
  /** The described fields, and these after the common ones. */
  own: Column[]
  all: Column[]
  lists: LineTable[]
  /** The column that shows as the record's name. */
  caption: string
}

const columns = (fields: Fields): Column[] => Object.entries(fields).map(([name, field]) => ({name, ...field}))

export const lineTable = (table: string, list: string) => `${table}_${list}`

function describe(table: string, kind: Kind): TableInfo {
  const own = columns(kind.fields)
  const lists = Object.entries(kind.lines as Record<string, Fields>).map(([list, fields]) => ({
    list,
    table: lineTable(table, list),
    columns: columns(fields),
  }))
  const caption = kind.caption ?? (own.some(column => column.name === 'name') ? 'name' : 'id')
  return {table: table as Table, kind, own, all: [...columns(commonFields), ...own], lists, caption}
}

type Ledger = {
  tables: string
  /** Made after the tables of all kinds, which the ledger reads by them. */
  indexes: string
  /** For a database whose bills stored less, or less rightly. */
  carryFlowsOver(db: Db): void
  allotAnew(db: Db): void
  followAll(db: Db): void
  carryPlacesOver(db: Db): void
  post: typeof post
}

const infos = new Map<string, TableInfo>()
/** How a bill is booked. */
export let ledger: Ledger

/** What there is to keep, told at the start: the store itself knows no kind and no ledger. */
export function keep(kinds: Record<string, Kind>, ledgerOfKinds: Ledger) {
  for (const [table, kind] of Object.entries(kinds)) infos.set(table, describe(table, kind))
  ledger = ledgerOfKinds
}

export const allTables = () => [...infos.values()]

export function infoOf(table: string): TableInfo {
  const info = infos.get(table)
  if (!info) throw new Error(`no table ${table}`)
  return info
}

/** The days by which lists are narrowed, beside a bill's own time. */
export const daysIn = (columns: Column[]) => columns.filter(({type, order}) => type === 'day' && order)

/** The column that shows as the name of what stands in a table or view. */
export const captionOf = (table: string) => viewCaptions[table as View] ?? infoOf(table).caption

/** The field by which records of one table are of several types. */
export function typeFieldOf(table: string): Pick<Column, 'name' | 'names'> {
  const ofView = viewTypes[table as View]
  if (ofView) return ofView
  const {kind, own} = infoOf(table)
  const field = own.find(column => column.name === (kind.typedBy ?? 'typeId'))
  if (!field) throw new Error(`${table} has no types`)
  return field
}

export function ownerOf(kind: Kind): TableInfo {
  const owner = allTables().find(info => info.kind === kind)
  if (!owner) throw new Error(`kinds/index.ts lacks ${kind.title}`)
  return owner
}

/** The table in which a column's ids stand. */
export const referredTable = ({ref, lineOf}: Field): string | undefined =>
  lineOf ? lineTable(ownerOf(lineOf.kind).table, lineOf.list) : ref

/** Whether a column points at what can be made void, or at a line of it. */
export const isBillRef = ({ref, lineOf}: Field) =>
  lineOf ? !!lineOf.kind.voids : ref === 'bill' || !!infos.get(ref ?? '')?.kind.voids

export type Referrer = {owner: Table; place: string; isLine: boolean; column: string} & Pick<Field, 'partOf' | 'holds'>

/** Where records, or lines of them, point at a table. */
export const referrers = (table: string): Referrer[] =>
  allTables().flatMap(({table: owner, own, lists}) => {
    const pointing = (place: string, columns: Column[], isLine: boolean) =>
      columns
        .filter(column => column.type === 'ref' && referredTable(column) === table)
        .map(({name: column, partOf, holds}) => ({owner, place, isLine, column, partOf, holds}))
    return [...pointing(owner, own, false), ...lists.flatMap(list => pointing(list.table, list.columns, true))]
  })
