import type {KeyboardTypeOptions, StyleProp, TextStyle} from 'react-native'
import {wFactor} from '@/component/theme'

/** What the columns of every table have in common. */
export type TableColumn = {
  title: string
  /** The field of the row that the column shows; dots lead into nested records. */
  key: string
  /** In design units. */
  width: number
  textStyle?: StyleProp<TextStyle>
  /** Laid over the text of the body cells. */
  valueTextStyle?: StyleProp<TextStyle>
  /** The heading asks for one value for the whole column. */
  batchEdit?: boolean
  keyboardType?: KeyboardTypeOptions
}

/** A column of `DataTableView`. */
export type DataTableColumn = TableColumn & {
  type?: 'oper' | 'ranking' | 'image' | 'fabricColor' | 'input' | 'product'
  marginLeft?: number
}

export type TableRow = {[field: string]: any}

/** Widths stand in design units, or in points when the caller has measured the screen itself. */
export const widthScale = (widthByScreen?: boolean) => (widthByScreen ? 1 : wFactor)
