import {StyleSheet} from 'react-native'
import {withFixFontSize} from '@/component/basics/theme'
import {cellText, linesOf} from '@/component/basics/txt/lines'
import type {TableColumn, TableRow} from './column'

/** A number, with its unit: it stays in one line. */
export const figureIn = (text: string) => /^([-¥\d.,]+)(\D{0,3})$/.exec(text)

/** How texts stand in a table's cells. */
export type CellTexts = {
  /** Of the columns' widths. */
  scale: number
  textScale: number
  size: number
}

/** What the small picture of a style takes beside its code and name, and the swatch of a fabric beside its colour. */
const [pictureWidth, swatchWidth] = [40, 12]

type Column = TableColumn & {type?: string}

function heightIn(column: Column, row: TableRow, shown: unknown, {scale, textScale, size}: CellTexts) {
  const width = column.width * scale
  const heightOf = (text: unknown, size: number, room: number, most = 9) => {
    const signs = room / (withFixFontSize(size) * textScale)
    const lines = Math.min(most, linesOf(String(text ?? ''), signs))
    return lines * cellText(size).lineHeight * textScale
  }
  if (column.type === 'product') {
    const room = width - pictureWidth
    return heightOf(row.code, 12, room) + heightOf(row.name, 10, room, 2)
  }
  if (typeof shown !== 'string' || figureIn(shown)) return 0
  const {paddingLeft = 0, paddingRight = 0} = StyleSheet.flatten([column.textStyle, column.valueTextStyle]) ?? {}
  const beside = column.type === 'fabricColor' ? swatchWidth : Number(paddingLeft) + Number(paddingRight)
  return heightOf(shown, size, width - beside)
}

/** All rows are as high as the longest name in them needs, and `least`. `shownIn` tells what a cell shows. */
export function rowHeightFor<Of extends Column>(
  columns: readonly Of[],
  rows: readonly TableRow[],
  texts: CellTexts & {least: number; shownIn: (column: Of, row: TableRow, place: number) => unknown},
) {
  let height = texts.least
  for (const column of columns)
    if (column.width)
      rows.forEach((row, place) => {
        height = Math.max(height, heightIn(column, row, texts.shownIn(column, row, place), texts))
      })
  return height > texts.least ? Math.ceil(height) + 4 : height
}
