import {memo} from 'react'
import {Pressable, StyleSheet, View} from 'react-native'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {figureBox} from '@/component/quantities/number-pad'
import {areSame, cellHeight, type GridLine, leftOf, type Place, type Size} from './grid'

const {colors, border} = DefaultTheme

type RowProps = {
  /** Begins the ids of the row's cells. */
  id: string
  line: GridLine
  row: number
  sizes: readonly Size[]
  onChoose: (place: Place) => void
}

/** The owner builds all lines anew for each key; only those that differ are drawn. */
const isSameRow = ({line: a, ...before}: RowProps, {line: b, ...after}: RowProps) =>
  areSame(a.quantities, b.quantities) &&
  areSame(a.hints, b.hints) &&
  areSame(before.sizes, after.sizes) &&
  a.name === b.name &&
  before.id === after.id &&
  before.row === after.row

export const Row = memo(
  ({id, line, row, sizes, onChoose}: RowProps) => (
    <View role="row" style={{width: leftOf(sizes, sizes.length), height: cellHeight}}>
      {sizes.map(({key, title, width}, column) => {
        const quantity = line.quantities[column]
        const place = {left: leftOf(sizes, column), width}
        if (quantity === undefined) return <View key={key} style={[styles.cell, styles.closed, place]} />
        return (
          <Cell
            key={key}
            id={`${id}-${column}`}
            label={`${line.name} ${title}`}
            quantity={quantity}
            hint={line.hints[column]}
            {...place}
            row={row}
            column={column}
            onChoose={onChoose}
          />
        )
      })}
    </View>
  ),
  isSameRow,
)

type CellProps = {id: string; label: string; quantity: string; hint?: string; left: number; width: number} & Place &
  Pick<RowProps, 'onChoose'>

/** A text, not an input: hundreds of inputs are slow, and the phone's keyboard would hide half of the grid. */
const Cell = memo(({id, label, quantity, hint, left, width, row, column, onChoose}: CellProps) => (
  <Pressable
    id={id}
    role="spinbutton"
    aria-label={label}
    aria-valuetext={quantity || '无'}
    tabIndex={-1}
    onPress={() => onChoose({row, column})}
    style={[styles.cell, {left, width}]}
  >
    <Quantity text={quantity} hint={hint} />
  </Pressable>
))

/** Nothing is a dash, not 0, or the quantity that is expected here. */
const Quantity = ({text, hint}: {text: string; hint?: string}) =>
  Number(text || 0) === 0 ? (
    <Txt size={15} figures color={colors.placeholderColor}>
      {(!text && hint) || '–'}
    </Txt>
  ) : (
    <Txt size={15} figures>
      {text}
    </Txt>
  )

type CursorProps = {left: number; width: number; row: number; text: string; isTyped: boolean; hint?: string}

/** Frames the cell that the keys write into. It lies over the cells, so that a step draws none of them anew. */
export const Cursor = ({left, width, row, text, isTyped, hint}: CursorProps) => (
  <View aria-hidden style={[styles.cursor, {width, transform: [{translateX: left}, {translateY: row * cellHeight}]}]}>
    {isTyped || Number(text || 0) !== 0 ? (
      <Txt size={15} bold figures>
        {text}
      </Txt>
    ) : (
      <Quantity text={text} hint={hint} />
    )}
  </View>
)

/** Lies under the row that the keys write into. */
export const RowTint = ({row}: {row: number}) => (
  <View style={[styles.tint, {transform: [{translateY: row * cellHeight}]}]} />
)

const styles = StyleSheet.create({
  cell: {
    ...figureBox,
    top: 0,
    height: cellHeight,
    borderLeftWidth: border.borderWidth,
    borderTopWidth: border.borderWidth,
    borderColor: colors.divideLineColor,
  },
  closed: {backgroundColor: colors.primaryGroupBackgroundColor},
  cursor: {
    ...figureBox,
    left: 0,
    top: 0,
    height: cellHeight,
    borderWidth: 2,
    borderColor: colors.primaryThemeColor,
    backgroundColor: colors.primaryBackgroundColor,
    pointerEvents: 'none',
  },
  tint: {
    position: 'absolute',
    left: 0,
    right: 0,
    top: 0,
    height: cellHeight,
    backgroundColor: colors.lightOrangeBackgColor,
  },
})
