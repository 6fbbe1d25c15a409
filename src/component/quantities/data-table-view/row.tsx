/*
 * Draws the header, the body rows and the separate right-edge cells of a data table. All three
 * hand their columns to `Strip`, which puts those that stay first, then the scrolling ones, then
 * the oper ones, and asks `drawCell` for the content. Body rows are compared before they are drawn
 * again, while `Cell` observes its record by itself. Handlers reach the cells in a ref that is
 * read only when something is pressed or typed.
 */
import ChevronRight from 'lucide-react-native/icons/chevron-right'
import {observer} from 'mobx-react-lite'
import {type ComponentProps, memo, type ReactNode} from 'react'
import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {DividerLineH} from '@/component/basics/divider-line'
import {Press} from '@/component/basics/press'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {ImageThumbView} from '@/component/pictures/image-thumb-view'
import {valueAtPath} from '@/core/fieldPath'
import {inGroups} from '@/core/numberUtil'
import {Still} from '@/platform/sideways'
import {ColumnHeading, InputCell, ProductCell, textOf} from './cells'
import {type DataTableColumn, gapOf, type TableRow} from './column'
import {cellFont, figureIn, type TableScale} from './fit'
import {Medal} from './medal'
import {RowStrip} from './rowStrip'

const {colors, list} = DefaultTheme

/**
 * Mind the order of the arguments: `onValueChange` takes the key first, `onBatchValueChange` the
 * value first. Both are strings, so the compiler won't notice a swap. `row` is the zero-based
 * place in the table.
 */
export type RowHandlers = {
  selectRowHandler?: (row: number) => void
  onValueChange?: (key: string, text: string, row: number) => void
  onBatchValueChange?: (value: string, key: string) => void
  operHandler?: (row: number, key: string) => void
}

type Look = TableScale & {
  columns: readonly DataTableColumn[]
  /** Without gaps between the columns. */
  isGrid: boolean
  showArrow?: boolean
  style?: StyleProp<ViewStyle>
}

/** Rows of a table have one height, and this one at least. */
export const leastHeight = (style: StyleProp<ViewStyle>) => Number(StyleSheet.flatten([styles.row, style])?.height)

type StripProps = Look & {isPressed?: boolean; drawCell: (column: DataTableColumn) => ReactNode}

/** The cells of a row. What stays at an edge covers what scrolls below it. */
function Strip({columns, scale, isGrid, showArrow, style, isPressed, drawCell}: StripProps) {
  // The blocks that stay lie over scrolling cells and need a background of their own. It follows
  // the row's, also while pressed, when `RowStrip` paints the row in this same colour.
  const backgroundColor = isPressed ? colors.cardBackgroundColor : StyleSheet.flatten(style)?.backgroundColor
  const still = columns.filter(({isStill}) => isStill)
  const opers = columns.filter(({type}) => type === 'oper')
  // An oper cell gets no gap in front; the others get theirs outside the scaled width.
  const cell = (column: DataTableColumn) => (
    <View
      key={column.key}
      style={{width: column.width * scale, marginLeft: column.type === 'oper' ? 0 : gapOf(column, isGrid)}}
    >
      {drawCell(column)}
    </View>
  )
  return (
    <>
      {still.length > 0 && (
        <Still style={[styles.still, !isGrid && styles.apart, {backgroundColor}]}>{still.map(cell)}</Still>
      )}
      {columns.filter(column => !still.includes(column) && !opers.includes(column)).map(cell)}
      {showArrow && <ChevronRight size={14} color={colors.arrowBackgroundColor} style={styles.arrow} />}
      {opers.length > 0 && (
        <Still side="right" style={[styles.opers, {backgroundColor}]}>
          {opers.map(cell)}
        </Still>
      )}
    </>
  )
}

type HeaderProps = Look & Pick<ComponentProps<typeof ColumnHeading>, 'onBatchValueChange' | 'tableName'>

export function HeaderRow({onBatchValueChange, tableName, style, ...look}: HeaderProps) {
  // Given to the `View` and to `Strip` alike, because `Strip` reads the background for its blocks
  // out of it.
  const whole = [styles.row, styles.header, style]
  return (
    <View style={whole}>
      <Strip
        {...look}
        showArrow={false}
        style={whole}
        drawCell={column =>
          column.type !== 'fabricColor' && (
            <ColumnHeading
              column={column}
              textStyle={
                (column.batchEdit || column.type === 'oper' || column.type === 'ranking') && {textAlign: 'center'}
              }
              onBatchValueChange={onBatchValueChange}
              tableName={tableName}
            />
          )
        }
      />
    </View>
  )
}

/**
 * The header is told by an undefined `place`, not by a falsy one, since 0 is the first row.
 */
type OperProps = Look & Pick<RowProps, 'handlers'> & {place?: number}

/** What stays at the right edge beside a row that its caller draws; the header has no place. */
export const OperCells = ({place, handlers, ...look}: OperProps) => (
  <Strip
    {...look}
    style={[styles.row, place === undefined && styles.header]}
    drawCell={column =>
      place === undefined ? (
        <ColumnHeading column={column} textStyle={{textAlign: 'center'}} />
      ) : (
        <Cell column={column} row={{}} place={place} table={look} handlers={handlers} />
      )
    }
  />
)

type RowProps = Look & {
  row: TableRow
  place: number
  isLast: boolean
  /**
   * Decides whether the row can be pressed at all. It has to be a prop: the `handlers` ref stays
   * the same object, so a change inside it would not draw the row anew.
   */
  isSelectable: boolean
  /** Always the newest ones, so that new functions alone draw no row anew. */
  handlers: {current: RowHandlers}
}

const Row = observer(({row, place, isLast, isSelectable, handlers, style, ...look}: RowProps) => {
  const whole = [styles.row, style]
  return (
    <>
      <RowStrip onPress={isSelectable ? () => handlers.current.selectRowHandler?.(place) : undefined} style={whole}>
        {isPressed => (
          <Strip
            {...look}
            style={whole}
            isPressed={isPressed}
            drawCell={column => <Cell column={column} row={row} place={place} table={look} handlers={handlers} />}
          />
        )}
      </RowStrip>
      {!isLast && <DividerLineH />}
    </>
  )
})

/**
 * Compares one level deep, arrays too, by their indexes. Two rows built separately as {num: 5} are
 * the same, but a nested object that was built anew makes them differ.
 */
const isSame = (a: TableRow, b: TableRow) => {
  const keys = Object.keys(a)
  return a === b || (keys.length === Object.keys(b).length && keys.every(key => Object.is(a[key], b[key])))
}

/** Stores build their rows anew for each key that is typed; only those that differ are drawn. */
export const BodyRow = memo(Row, ({row, style, columns, ...before}, next) => {
  // These three may be new objects with the same content, so they are compared by content; the
  // rest, `handlers` included, by identity. The column objects themselves must be kept between
  // renders, or every row is drawn again.
  const {row: newRow, style: newStyle, columns: newColumns, ...after} = next
  return (
    isSame(row, newRow) &&
    isSame(before, after) &&
    isSame(columns, newColumns) &&
    isSame(StyleSheet.flatten(style) ?? {}, StyleSheet.flatten(newStyle) ?? {})
  )
})

/** A text, or something drawn. */
export function shownIn(column: DataTableColumn, row: TableRow, place: number) {
  // A column's own `cell` goes before the path. An input keeps its number ungrouped, since that
  // text is edited and handed back.
  const value = column.cell ? column.cell(row, place) : valueAtPath(row, column.key)
  return typeof value === 'number' && column.type !== 'input' ? inGroups(value) : value
}

type CellProps = Pick<RowProps, 'row' | 'place' | 'handlers'> & {column: DataTableColumn; table: TableScale}

/** By itself, so that it follows the record wherever it is drawn. */
const Cell = observer(({column, row, place, table, handlers}: CellProps) => {
  const {type, key, width, title, keyboardType, textStyle, valueTextStyle, batchEdit} = column
  // Has to come before the row is read: `OperCells` passes an empty one.
  if (type === 'oper')
    return (
      <Press reach={4} onPress={() => handlers.current.operHandler?.(place, key)}>
        <Txt size={13} color={colors.redColor} style={{textAlign: 'center'}}>
          删除
        </Txt>
      </Press>
    )
  const value = shownIn(column, row, place)
  // Covers drawn elements and also null, whose type is 'object' and which leaves the cell empty.
  // Texts and numbers from `cell` go on to the cases below.
  if (column.cell && typeof value === 'object') return value
  if (type === 'image' || key === 'image') return <ImageThumbView url={value} style={styles.picture} />
  if (type === 'fabricColor') return <View style={{width, height: width, backgroundColor: value}} />
  if (type === 'product') return <ProductCell pictures={value} code={row.code} name={row.name} />
  // Places 0 to 2 get medals 1 to 3; from place 3 on the value is shown as text.
  if (type === 'ranking' && place < 3) return <Medal rank={place + 1} />
  if (type === 'input')
    return (
      <InputCell
        label={title}
        text={textOf(value)}
        placeholder="请输入"
        keyboardType={keyboardType}
        onChangeText={text => handlers.current.onValueChange?.(key, text, place)}
        style={[
          styles.input,
          {fontSize: cellFont(column, textOf(value), 13, table).fontSize},
          textStyle,
          valueTextStyle,
        ]}
      />
    )
  const text = textOf(value)
  return (
    <Txt
      figures
      numberOfLines={figureIn(text) ? 1 : undefined}
      style={[
        cellFont(column, text, 14, table),
        (batchEdit || type === 'ranking') && {textAlign: 'center'},
        textStyle,
        valueTextStyle,
      ]}
    >
      {text}
    </Txt>
  )
})

/**
 * Taken back as negative margin wherever it is drawn. If it is 1, `apart` adds 4 of padding and 1
 * of line and takes back 5, so the next column starts where it would without them.
 */
const line = DefaultTheme.border.borderWidth

/**
 * `row` needs its height, which `leastHeight` reads, and its background, without which scrolling
 * cells would show through those that stay.
 */
const styles = StyleSheet.create({
  row: {
    height: list.listHeightSm,
    flexDirection: 'row',
    alignItems: 'center',
    backgroundColor: colors.primaryBackgroundColor,
  },
  header: {backgroundColor: colors.primaryGroupBackgroundColor},
  still: {
    alignSelf: 'stretch',
    flexDirection: 'row',
    alignItems: 'center',
    // The line takes no room of its own: the columns were given all of it.
    borderRightWidth: line,
    marginRight: -line,
    borderRightColor: colors.dashLineColor,
  },
  apart: {paddingRight: 4, marginRight: -line - 4},
  opers: {alignSelf: 'stretch', flexDirection: 'row', alignItems: 'center', marginLeft: 'auto'},
  arrow: {marginLeft: 'auto', marginRight: 8},
  picture: {width: 24, height: 24, borderRadius: 4},
  input: {backgroundColor: colors.primaryGroupBackgroundColor},
})
