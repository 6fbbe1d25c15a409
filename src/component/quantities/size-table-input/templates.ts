import type {TableColumn, TableRow} from '@/component/quantities/data-table-view/column'
import {cellKey} from '@/core/cell'

/** Ids and names of a style's colours or sizes come as two texts with commas; the n-th name belongs to the n-th id. */
export function named(ids?: string, names?: string): {id: string; name: string}[] {
  const allNames = names?.split(',') ?? []
  const allIds = ids?.split(',') ?? []
  return allIds.length === allNames.length ? allIds.map((id, place) => ({id, name: allNames[place] ?? ''})) : []
}

/** The columns of a colour-by-size grid, for any table: the colours' names, then one for each size. */
export function getHeaderTemplate(sizeIds?: string, sizeNames?: string, width = 72): TableColumn[] {
  const sizes = named(sizeIds, sizeNames)
  if (!sizes.length) return []
  return [{title: '尺码表', width, key: 'size'}, ...sizes.map(({id, name}) => ({title: name, width, key: id}))]
}

type Quantities = {get: (cellKey: string) => string | undefined}

/** The rows of a colour-by-size grid, one for each colour. */
export const getAddtionValueTemplate = (
  colorIds: string | undefined,
  colorNames: string | undefined,
  [first, ...sizes]: readonly TableColumn[],
  quantities: Quantities,
): TableRow[] =>
  named(colorIds, colorNames).map(({id, name}) => {
    const row: TableRow = {color: id}
    if (first) row[first.key] = name
    for (const {key} of sizes) row[key] = quantities.get(cellKey(id, key)) || ''
    return row
  })
