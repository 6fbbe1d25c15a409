import type {Row} from './db'
import type {TableInfo} from './tables'

/** What any request may hold; names that were answered may come back with a record. */
const common = [
  ...['sessionId', 'productCode', 'productVersion', 'jsonParam', 'wrapper', 'id', 'ver', 'hashKey', 'shahKey'],
  // What the user was asked about, and which fields a form has.
  ...['sure', 'formFields'],
  ...['qzCaption', 'qzDocCaptions'],
]

let tell: ((slip: string) => void) | undefined

/**
 * Tests of the app hear of every field that nobody here knows: what was entered in it would be lost, a list would not be
 * filtered by it.
 */
export function onUnknownField(listener: typeof tell) {
  tell = listener
}

export function tellUnknown(place: string, sent: Row, ...known: Iterable<string>[]) {
  if (!tell) return
  const names = new Set([...common, ...known.flatMap(some => [...some])])
  for (const name of Object.keys(sent)) if (!names.has(name) && sent[name] != null) tell(`${place}: no field ${name}`)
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
