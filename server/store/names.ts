import {namesOf} from './captions'
import {type Db, name, sql} from './db'
import {allTables} from './tables'

/** What a message calls whatever has this id: ids are unique across all tables. Of a line it names the goods. */
export const nameOfAny = (db: Db, id: number): string => findAny(db, id)?.name ?? goodsOf(db, id) ?? String(id)

/** The same after what it is: "供应商锦绣纺织". */
export function titleOfAny(db: Db, id: number): string {
  const {title, name} = findAny(db, id) ?? {}
  return title ? `${title}${name}` : ''
}

/** Whether it was made void for good. */
export const isVoid = (db: Db, id: number): boolean =>
  allTables().some(
    ({table, kind}) => kind.voids && db.get(sql`select 1 from ${name(table)} where id = ${id} and flag < 0`),
  )

/** Whether it is valid, disabled, void, or what its kind has besides. */
export function flagOf(db: Db, id: number): number | undefined {
  for (const {table} of allTables()) {
    const found = db.get(sql`select flag from ${name(table)} where id = ${id}`)
    if (found) return found.flag
  }
}

function findAny(db: Db, id: number) {
  for (const {table, kind} of allTables()) {
    const name = namesOf(db, table, [id]).get(id)
    if (name) return {title: kind.title, name}
  }
}

function goodsOf(db: Db, lineId: number): string | undefined {
  for (const {table, columns} of allTables().flatMap(info => info.lists)) {
    const goods = columns.find(column => column.specs)
    const line = goods && db.get(sql`select * from ${name(table)} where id = ${lineId}`)
    if (line)
      return [goods.name, ...(goods.specs ?? [])]
        .flatMap(field => (line[field] ? nameOfAny(db, line[field]) : []))
        .join(' ')
  }
}

/** Enough of them to know what is meant. */
export const someOf = (names: string[]) =>
  names.slice(0, 3).join('、') + (names.length > 3 ? `等${names.length}项` : '')

/** One field whose name depends on something, for the compiler: `{...under(`${material}Id`, id)}`. */
export const under = <Name extends string, V>(name: Name, value: V) => ({[name]: value}) as Record<Name, V>
