import type {Row} from './db'
import {short} from './num'
import type {TableInfo} from './tables'

/** What any request may hold; names that were answered may come back with a record. */
const common = [
  ...['sessionId', 'productCode', 'productVersion', 'jsonParam', 'wrapper', 'id', 'ver', 'hashKey', 'shahKey'],
  ...['qzCaption', 'qzDocCaptions'],
]

const told = new Set<string>()

/**
 * A field that nobody here knows is a slip of the app's: what was entered in it is lost, or the list isn't filtered.
 * Said once, where a developer reads it; tests fail on it.
 */
export function tellUnknown(place: string, sent: Row, ...known: Iterable<string>[]) {
  const names = new Set([...common, ...known.flatMap(some => [...some])])
  for (const name of Object.keys(sent)) {
    const slip = `${place}: no field ${short(name)}`
    if (names.has(name) || sent[name] === undefined || told.has(slip) || told.size > 1000) continue
    told.add(slip)
    console.error(slip)
  }
}

/** The same for a record with its lines. */
export function tellUnknownFields({table, kind, all, lists}: TableInfo, {mainBean = {}, ...draft}: Row) {
  const fields = all.map(({name}) => name)
  const own = ['factoryId', 'billId', ...(kind.ignores ?? [])]
  tellUnknown(table, mainBean, fields, own)
  for (const {list, columns} of lists) {
    const names = columns.map(({name}) => name)
    for (const line of [draft[list] ?? []].flat()) tellUnknown(`${table}.${list}`, line, names, own)
  }
}
