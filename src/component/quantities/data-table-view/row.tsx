import ChevronRight from 'lucide-react-native/icons/chevron-right'
import {observer} from 'mobx-react-lite'
import {memo} from 'react'
import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {DividerLineH} from '@/component/basics/divider-line'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {ImageThumbView} from '@/component/pictures/image-thumb-view'
import {valueAtPath} from '@/core/fieldPath'
import {ColumnHeading, InputCell, ProductCell, textOf} from './cells'
import {type DataTableColumn, gapOf, type TableRow} from './column'
import {Medal} from './medal'
import {RowStrip} from './rowStrip'

const {colors, list} = DefaultTheme

export type RowHandlers = {
  selectRowHandler?: (row: number) => void
  onValueChange?: (key: string, text: string, row: number) => void
  onBatchValueChange?: (value: string, key: string) => void
  operHandler?: (row: number, key: string) => void
}

type Look = {
  columns: readonly DataTableColumn[]
  scale: number
  showArrow?: boolean
  style?: StyleProp<ViewStyle>
}

type HeaderProps = Look & Pick<RowHandlers, 'onBatchValueChange'>

export const HeaderRow = ({columns, scale, style, onBatchValueChange}: HeaderProps) => (
  <View style={[styles.row, styles.header, style]}>
    {columns.map(column => {
      const place = {width: column.width * scale, marginLeft: gapOf(column)}
      if (column.type === 'fabricColor') return <View key={column.key} style={place} />
      return (
        <ColumnHeading
          key={column.key}
          column={column}
          style={place}
          textStyle={column.batchEdit && {textAlign: 'center'}}
          onBatchValueChange={onBatchValueChange}
        />
      )
    })}
  </View>
)

type RowProps = Look & {
  row: TableRow
  place: number
  isLast: boolean
  isSelectable: boolean
  /** Always the newest ones, so that new functions alone draw no row anew. */
  handlers: {current: RowHandlers}
}

const Row = observer(({row, place, isLast, isSelectable, handlers, columns, scale, showArrow, style}: RowProps) => (
  <>
    <RowStrip
      onPress={isSelectable ? () => handlers.current.selectRowHandler?.(place) : undefined}
      style={[styles.row, style]}
    >
      {columns.map(column => (
        <View key={column.key} style={{width: column.width * scale, marginLeft: gapOf(column)}}>
          <Cell
            column={column}
            row={row}
            place={place}
            onChange={text => handlers.current.onValueChange?.(column.key, text, place)}
          />
        </View>
      ))}
      {showArrow && <ChevronRight size={14} color={colors.arrowBackgroundColor} style={styles.arrow} />}
    </RowStrip>
    {!isLast && <DividerLineH />}
  </>
))

const isSame = (a: TableRow, b: TableRow) => {
  const keys = Object.keys(a)
  return a === b || (keys.length === Object.keys(b).length && keys.every(key => Object.is(a[key], b[key])))
}

/** Stores build their rows anew for each key that is typed; only those that differ are drawn. */
export const BodyRow = memo(Row, ({row, style, columns, ...before}, next) => {
  const {row: newRow, style: newStyle, columns: newColumns, ...after} = next
  return (
    isSame(row, newRow) &&
    isSame(before, after) &&
    isSame(columns, newColumns) &&
    isSame(StyleSheet.flatten(style) ?? {}, StyleSheet.flatten(newStyle) ?? {})
  )
})

type CellProps = {column: DataTableColumn; row: TableRow; place: number; onChange: (text: string) => void}

function Cell({column, row, place, onChange}: CellProps) {
  const {type, key, width, title, keyboardType, textStyle, valueTextStyle, batchEdit} = column
  const value = valueAtPath(row, key)
  if (type === 'image' || key === 'image') return <ImageThumbView url={value} style={styles.picture} />
  if (type === 'fabricColor') return <View style={{width, height: width, backgroundColor: value}} />
  if (type === 'product') return <ProductCell pictures={value} code={row.code} name={row.name} />
  if (type === 'ranking' && place < 3) return <Medal rank={place + 1} />
  if (type === 'input')
    return (
      <InputCell
        label={title}
        text={textOf(value)}
        placeholder="请输入"
        keyboardType={keyboardType}
        onChangeText={onChange}
        style={[styles.input, textStyle, valueTextStyle]}
      />
    )
  return (
    <Txt
      figures
      numberOfLines={1}
      style={[(batchEdit || type === 'ranking') && {textAlign: 'center'}, textStyle, valueTextStyle]}
    >
      {textOf(value)}
    </Txt>
  )
}

const styles = StyleSheet.create({
  row: {
    height: list.listHeightSm,
    flexDirection: 'row',
    alignItems: 'center',
    backgroundColor: colors.primaryBackgroundColor,
  },
  header: {backgroundColor: colors.primaryGroupBackgroundColor},
  arrow: {marginLeft: 'auto', marginRight: 8},
  picture: {width: 24, height: 24, borderRadius: 4},
  input: {backgroundColor: colors.primaryGroupBackgroundColor},
})
