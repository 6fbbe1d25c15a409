import {withFixListHeight} from '@/component/basics/theme'
import type {DataTableColumn, TableRow} from '@/component/quantities/data-table-view/column'
import {cellKey} from './templates'

export const cellHeight = withFixListHeight(40)

/** The column of a size. */
export type Size = {key: string; title: string; width: number}

export type GridLine = {
  color: string
  name: string
  /** By size; undefined where nothing may be entered. */
  quantities: (string | undefined)[]
  /** Shown where there is no quantity. */
  hints: (string | undefined)[]
}

export type GridProps = {
  /** As `getHeaderTemplate` builds it. */
  header: readonly DataTableColumn[]
  /** As `getAddtionValueTemplate` builds it. */
  values: readonly TableRow[]
  /** The cells that take a quantity; all of them when it is absent. */
  enableKeys?: readonly string[]
  placeholder?: {get: (cellKey: string) => unknown}
}

export function linesOf({header, values, enableKeys, placeholder}: GridProps): GridLine[] {
  const enabled = enableKeys && new Set(enableKeys)
  const [first, ...sizes] = header
  return values.map(row => {
    const keys = sizes.map(({key}) => cellKey(row.color, key))
    return {
      color: row.color,
      name: first ? row[first.key] : '',
      quantities: sizes.map(({key}, column) =>
        !enabled || enabled.has(keys[column] as string) ? String(row[key] ?? '') : undefined,
      ),
      hints: keys.map(key => placeholder?.get(key)?.toString()),
    }
  })
}

export type Place = {row: number; column: number}

/** The first cell that takes a quantity. */
export function firstPlace(lines: GridLine[]): Place | undefined {
  const row = lines.findIndex(({quantities}) => quantities.some(quantity => quantity !== undefined))
  return row < 0 ? undefined : {row, column: lines[row]?.quantities.findIndex(quantity => quantity !== undefined) ?? 0}
}

const isOpen = (lines: GridLine[], {row, column}: Place) => lines[row]?.quantities[column] !== undefined

/** Where a key leads to, over the cells that take a quantity: along the rows, or up and down in one column. */
export function stepFrom({row, column}: Place, key: string, lines: GridLine[]): Place | undefined {
  const width = lines[0]?.quantities.length ?? 0
  const by = {next: 1, previous: -1, down: width, up: -width}[key]
  if (!by) return
  for (let at = row * width + column + by; at >= 0 && at < lines.length * width; at += by) {
    const place = {row: Math.floor(at / width), column: at % width}
    if (isOpen(lines, place)) return place
  }
}

export const areSame = (a: readonly unknown[], b: readonly unknown[]) =>
  a.length === b.length && a.every((value, place) => value === b[place])

/** Where a column begins. */
export const leftOf = (sizes: readonly Size[], column: number) =>
  sizes.slice(0, column).reduce((sum, {width}) => sum + width, 0)
