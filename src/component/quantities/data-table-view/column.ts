import type {ReactNode} from 'react'
import type {KeyboardTypeOptions, StyleProp, TextStyle} from 'react-native'
import {wFactor} from '@/component/basics/theme'
import type {PathIn} from '@/core/fieldPath'

/** What the columns of every table have in common. */
export type TableColumn<R = any> = {
  title: string
  /** The field of the row that the column shows; dots lead into nested records. */
  key: PathIn<R>
  /** In design units. */
  width: number
  textStyle?: StyleProp<TextStyle>
  /** Laid over the text of the body cells. */
  valueTextStyle?: StyleProp<TextStyle>
  /** The heading asks for one value for the whole column. */
  batchEdit?: boolean
  keyboardType?: KeyboardTypeOptions
}

/** Of a column of figures: their digits stand under each other. */
export const atRight = {textAlign: 'right'} as const

/** A column of `DataTableView`. */
export type DataTableColumn<R = any> = Omit<TableColumn<R>, 'key'> & {
  /** "oper" is a "删除" that stays at the right edge. */
  type?: 'oper' | 'ranking' | 'image' | 'fabricColor' | 'input' | 'product'
  marginLeft?: number
  /** Of the first columns: they stay at the left edge while the others scroll. */
  isStill?: boolean
  /** What a body cell shows, where that is more than the value: a text, or something drawn. */
  cell?: (row: R, place: number) => ReactNode
} & (Pick<TableColumn<R>, 'key'> | ShowsNoField<R>)
type ShowsNoField<R> = {key: string} & ({type: 'oper'} | {cell: (row: R, place: number) => ReactNode})

export type TableRow = {[field: string]: any}

/** Widths stand in design units, or in points when the caller has measured the screen itself. */
export const widthScale = (widthByScreen?: boolean) => (widthByScreen ? 1 : wFactor)

const defaultGap = 8
const arrowWidth = 28

/** The gap left of a column; rows that the caller draws have none by themselves. */
export const gapOf = ({marginLeft = 0}: DataTableColumn, isOwnDrawing = false) =>
  marginLeft > 0 ? marginLeft : isOwnDrawing ? 0 : defaultGap

type Table = {widthByScreen?: boolean; showArrow?: boolean; containerWidthMinus?: number; isOwnDrawing?: boolean}

/** The width of what scrolls sideways, which fills the window at least, and of what stays at the right edge. */
export function tableWidths(header: readonly DataTableColumn[], table: Table, pageWidth: number) {
  const scale = widthScale(table.widthByScreen)
  const widthOf = (columns: DataTableColumn[], gap: (column: DataTableColumn) => number) =>
    columns.reduce((sum, column) => sum + column.width * scale + gap(column), 0)
  const pinned = widthOf(
    header.filter(({type}) => type === 'oper'),
    () => 0,
  )
  const content = widthOf(
    header.filter(({type}) => type !== 'oper'),
    column => gapOf(column, table.isOwnDrawing),
  )
  const least = pageWidth - pinned - 26 - (table.containerWidthMinus ?? 0)
  return {pinned, content: Math.max(content + (table.showArrow ? arrowWidth : 0), least)}
}
