import {StyleSheet} from 'react-native'
import {withFixFontSize} from '@/component/basics/theme'
import {cellText, linesOf, longestPart} from '@/component/basics/txt/lines'
import type {TableColumn, TableRow} from './column'

/** A number, with its unit: it stays in one line. */
export const figureIn = (text: string) => /^([-¥\d.,]+)(\D{0,3})$/.exec(text)

/** How a table stands on the screen. */
export type TableScale = {
  /** Of the columns' widths. */
  scale: number
  /** By how much the user has texts drawn larger. */
  textScale: number
}

type Column = TableColumn & {type?: string}

/** What the small picture of a style takes beside its code and name, and the swatch of a fabric beside its colour. */
const [pictureWidth, swatchWidth] = [40, 12]
/** Two figures beside each other must not read as one. */
const besideTexts = 6
/** Fabrics differ at the end of their names. */
export const nameLines = 4

/** What a column has for its texts, in points. */
function roomIn({width, type, textStyle, valueTextStyle}: Column, {scale}: TableScale) {
  const {paddingLeft = 0, paddingRight = 0} = StyleSheet.flatten([textStyle, valueTextStyle]) ?? {}
  const beside = type === 'fabricColor' ? swatchWidth : Number(paddingLeft) + Number(paddingRight)
  return width * scale - beside - besideTexts
}

/** In signs as wide as they are high. */
function lengthOfFigure(text: string) {
  const [, number = '', unit = ''] = figureIn(text) ?? []
  return number.length * 0.56 + unit.length
}

/** In points, as drawn: no figure gets smaller than the first, and its column gets wider before it is as small as that. */
const [leastFigure, legible] = [8, 10]

/**
 * Of a text in a cell. Broken or cut off, a long number would be another one: it gets smaller. So does a code that would
 * break where it has no hyphen.
 */
export function cellFont(column: Column, text: string, size: number, table: TableScale) {
  const usual = cellText(size)
  // Nearly all there is, and asked for with each row that is drawn.
  if (!/[!-~]{4}/.test(text)) return usual
  const isFigure = !!figureIn(text)
  const length = isFigure ? lengthOfFigure(text) : longestPart(text)
  const fitting = Math.floor(roomIn(column, table) / table.textScale / length)
  const least = isFigure ? leastFigure / table.textScale : usual.fontSize * 0.75
  const fontSize = Math.max(least, Math.min(usual.fontSize, fitting))
  return {fontSize, lineHeight: Math.round(fontSize * 1.25)}
}

/** How wide a column must be for a figure to be read in its usual size. */
export function widthOfFigure(column: Column, text: string, size: number, table: TableScale) {
  const lacking = lengthOfFigure(text) * cellText(size).fontSize * table.textScale - roomIn(column, table)
  return lacking > 0 ? Math.ceil(column.width + lacking) : column.width
}

type Shown<Of> = TableScale & {
  size: number
  /** What a cell shows; texts alone count. */
  shownIn: (column: Of, row: TableRow, place: number) => unknown
}

function heightIn(column: Column, row: TableRow, shown: unknown, size: number, table: TableScale) {
  const heightOf = (text: string, {fontSize, lineHeight}: ReturnType<typeof cellText>, room: number, most = 9) =>
    Math.min(most, linesOf(text, room / (fontSize * table.textScale))) * lineHeight * table.textScale
  if (column.type === 'product') {
    const room = column.width * table.scale - pictureWidth
    return (
      heightOf(String(row.code ?? ''), cellText(12), room) +
      heightOf(String(row.name ?? ''), cellText(10), room, nameLines)
    )
  }
  if (typeof shown !== 'string' || figureIn(shown)) return 0
  return heightOf(shown, cellFont(column, shown, size, table), roomIn(column, table))
}

/** All rows are as high as the longest name in them needs, and `least`. */
export function rowHeightFor<Of extends Column>(
  columns: readonly Of[],
  rows: readonly TableRow[],
  {least, shownIn, size, ...table}: Shown<Of> & {least: number},
) {
  let height = least
  for (const column of columns)
    if (column.width)
      rows.forEach((row, place) => {
        height = Math.max(height, heightIn(column, row, shownIn(column, row, place), size, table))
      })
  return height > least ? Math.ceil(height) + 4 : height
}

/** How wide the columns must be for all their figures to be read. */
export function widthsFor<Of extends Column>(
  columns: readonly Of[],
  rows: readonly TableRow[],
  {shownIn, size: _size, ...table}: Shown<Of>,
): number[] {
  return columns.map(column => {
    if (!column.width) return 0
    const lengths = rows.map((row, place) => {
      const shown = shownIn(column, row, place)
      return typeof shown === 'string' || typeof shown === 'number' ? lengthOfFigure(String(shown)) : 0
    })
    const lacking = Math.max(0, ...lengths) * withFixFontSize(legible) * table.textScale - roomIn(column, table)
    return lacking > 0 ? Math.ceil(column.width + lacking / table.scale) : column.width
  })
}

const widened = new WeakMap<object, Column>()

/** The same columns as long as their widths are the same: no row is drawn anew for them. */
export const withWidths = <Of extends Column>(columns: readonly Of[], widths: readonly number[]): Of[] =>
  columns.map((column, place) => {
    const width = widths[place] ?? column.width
    if (width === column.width) return column
    const known = widened.get(column)
    if (known?.width === width) return known as Of
    const wider = {...column, width}
    widened.set(column, wider)
    return wider
  })
