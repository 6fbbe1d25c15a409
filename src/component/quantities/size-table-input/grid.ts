import {withFixFontSize, withFixListHeight} from '@/component/basics/theme'
import {linesOf} from '@/component/basics/txt/lines'
import type {DataTableColumn, TableRow} from '@/component/quantities/data-table-view/column'
import {cellKey} from '@/core/cell'

export const cellHeight = withFixListHeight(40)

/** The column of a size. */
export type Size = {key: string; title: string; width: number}

export type GridLine = {
  color: string
  name: string
  /** The keys of its cells, by size; undefined where nothing may be entered. */
  cells: (string | undefined)[]
  /** Shown where there is no quantity. */
  hints: (string | undefined)[]
}

/** What a grid consists of. The quantities change with every key, and stand elsewhere. */
export type GridLayout = {corner?: Size; sizes: Size[]; lines: GridLine[]; rowHeight: number}

export type GridProps = {
  /** As `getHeaderTemplate` builds it. */
  header: readonly DataTableColumn[]
  /** As `getAddtionValueTemplate` builds it. */
  values: readonly TableRow[]
  /** The cells that take a quantity; all of them when it is absent. */
  enableKeys?: readonly string[]
  placeholder?: {get: (cellKey: string) => unknown}
}

const nameSize = withFixFontSize(13)
/** Left and right of a colour's name together. */
export const nameMargin = 8

/** All rows are as high as the longest name needs, with its total below. */
function heightFor(names: readonly string[], width: number, textScale: number) {
  const most = Math.max(1, ...names.map(name => linesOf(name, (width - nameMargin) / (nameSize * textScale))))
  return Math.max(cellHeight, Math.ceil((most * nameSize * 1.4 + 13) * textScale) + 4)
}

export function layoutOf({header, values, enableKeys, placeholder}: GridProps, textScale = 1): GridLayout {
  const enabled = enableKeys && new Set(enableKeys)
  const [corner, ...sizes] = header.map(({key, title, width}) => ({key, title, width}))
  const lines = values.map(row => {
    const keys = sizes.map(({key}) => cellKey(row.color, key))
    return {
      color: row.color,
      name: corner ? row[corner.key] : '',
      cells: keys.map(key => (!enabled || enabled.has(key) ? key : undefined)),
      hints: keys.map(key => placeholder?.get(key)?.toString()),
    }
  })
  const names = lines.map(({name}) => String(name ?? ''))
  return {corner, sizes, lines, rowHeight: heightFor(names, corner?.width ?? 0, textScale)}
}

export type Place = {row: number; column: number}

export const cellAt = (lines: readonly GridLine[], {row, column}: Place) => lines[row]?.cells[column]

/** The first cell that takes a quantity. */
export function firstPlace(lines: readonly GridLine[]): Place | undefined {
  const row = lines.findIndex(({cells}) => cells.some(Boolean))
  return row < 0 ? undefined : {row, column: lines[row]?.cells.findIndex(Boolean) ?? 0}
}

/** Where a key leads to, over the cells that take a quantity: along the rows, or up and down in one column. */
export function stepFrom({row, column}: Place, key: string, lines: readonly GridLine[]): Place | undefined {
  const width = lines[0]?.cells.length ?? 0
  const by = {next: 1, previous: -1, down: width, up: -width}[key]
  if (!by) return
  for (let at = row * width + column + by; at >= 0 && at < lines.length * width; at += by) {
    const place = {row: Math.floor(at / width), column: at % width}
    if (cellAt(lines, place)) return place
  }
}

/** Where a column begins. */
export const leftOf = (sizes: readonly Size[], column: number) =>
  sizes.slice(0, column).reduce((sum, {width}) => sum + width, 0)
