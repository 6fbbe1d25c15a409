import type {ComponentProps} from 'react'
import {type StyleProp, StyleSheet, type TextStyle, View, type ViewStyle} from 'react-native'
import {Press} from '@/component/basics/press'
import {DefaultTheme, r, wFactor, withFixFontSize} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {lengthOf, linesOf} from '@/component/basics/txt/lines'
import {TypedInput} from '@/component/forms/typed-input'
import {ProductLine} from '@/component/pictures/product-line'
import type {ImageUrlItem} from '@/core/doc/docSvc'
import {useTextScale} from '@/platform/text-scale'
import {askQuantity} from './askQuantity'
import type {TableColumn} from './column'

const {colors, radius} = DefaultTheme

/** What a cell shows of a value: nothing where there is none. */
export const textOf = (value: unknown) => (value === undefined || value === null ? '' : String(value))

type HeadingProps = {
  column: TableColumn
  style?: StyleProp<ViewStyle>
  textStyle?: StyleProp<TextStyle>
  onBatchValueChange?: (value: string, key: string) => void
  /** Where several tables have this column: which one it is, said when a value for all of it is asked for. */
  tableName?: string
}

/** Where a title needs two lines, its unit stands in the second; without one both are about as long. */
const inTwoLines = (title: string) =>
  title.includes('/') ? title.replace('/', '\n/') : title.replace(/^(\p{Script=Han}+)(\p{Script=Han}{2})$/u, '$1\n$2')

/** A title as it breaks, and as large as two lines of its column hold it: its neighbours must not touch it. */
function fitted(title: string, room: number) {
  const text = lengthOf(title) * withFixFontSize(13) > room ? inTwoLines(title) : title
  const lines = (size: number) =>
    text.split('\n').reduce((sum, part) => sum + linesOf(part, (room - 3) / withFixFontSize(size)), 0)
  return {text, size: ([13, 12, 11, 10] as const).find(size => lines(size) <= 2) ?? (9 as const)}
}

/** What a column holds, without its unit: "采购数/千克" and "损耗(%)" are 采购数 and 损耗. */
const nameOf = ({title}: Pick<TableColumn, 'title'>) => title.split(/[/(（]/)[0]

/**
 * A column's title, which breaks before its unit. A red line under it says that a tap asks for one value for the whole
 * column.
 */
export function ColumnHeading({column, style, textStyle, onBatchValueChange, tableName}: HeadingProps) {
  const {title, key, width, keyboardType, batchEdit} = column
  const {text, size} = fitted(title, (width * wFactor) / useTextScale())
  const label = (
    <Txt
      size={size}
      numberOfLines={2}
      color={colors.secondaryInfoColor}
      style={[styles.title, textStyle, column.textStyle]}
    >
      {text}
    </Txt>
  )
  if (!batchEdit) return <View style={[styles.heading, style]}>{label}</View>
  return (
    <Press
      label={`${title} 批量输入`}
      onPress={() =>
        askQuantity(value => onBatchValueChange?.(value, key), {
          about: [tableName, `${title}（整列）`].filter(Boolean).join(' '),
          what: nameOf(column),
          keyboardType,
        })
      }
      style={[styles.heading, style]}
    >
      {label}
      <View style={styles.underline} />
    </Press>
  )
}

/** A field in a table. */
export const InputCell = ({style, ...rest}: ComponentProps<typeof TypedInput>) => (
  <TypedInput {...rest} place={styles.place} style={[styles.input, style]} />
)

type ProductProps = {pictures?: ImageUrlItem[]; code: unknown; name: unknown}

/** A style: its picture, and its code above its name. */
export const ProductCell = ({pictures, code, name}: ProductProps) => (
  <ProductLine isSmall product={{code: textOf(code), name: textOf(name), imageUrls: pictures}} />
)

const styles = StyleSheet.create({
  heading: {justifyContent: 'center'},
  // A unit must not be cut off: two lines have room.
  title: {lineHeight: r(16)},
  underline: {alignSelf: 'center', width: 20, height: 1, marginTop: 2, backgroundColor: colors.redColor},
  place: {height: 26},
  input: {
    paddingHorizontal: 1,
    borderRadius: radius.radiusXs,
    textAlign: 'center',
    fontVariant: ['tabular-nums'],
    fontSize: DefaultTheme.fonts.sizeS,
  },
})
