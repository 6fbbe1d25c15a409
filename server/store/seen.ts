import type {Who} from '../people/sessions'
import type {Column, TableInfo} from './tables'

/** The columns that this user may see. */
export const seenBy = ({may}: Who, columns: Column[]) =>
  columns.filter(({seenBy}) => !seenBy || [seenBy].flat().some(may))

const partlySeen = new Map<string, TableInfo>()

/** A table as this user sees it: what he may not see is no column of it, to be answered, searched or sorted by. */
export function seenTable(who: Who, info: TableInfo): TableInfo {
  const columns = [info.own, ...info.lists.map(list => list.columns)].flat()
  const seen = new Set(seenBy(who, columns))
  if (seen.size === columns.length) return info
  // Few sets of rights hide something, and what follows from a table is worked out once for each.
  const key = [info.table, ...columns.flatMap((column, place) => (seen.has(column) ? [] : place))].join()
  const known = partlySeen.get(key)
  if (known) return known
  const made = {
    ...info,
    own: seenBy(who, info.own),
    all: seenBy(who, info.all),
    lists: info.lists.map(list => ({...list, columns: seenBy(who, list.columns)})),
  }
  partlySeen.set(key, made)
  return made
}
