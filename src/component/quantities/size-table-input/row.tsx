import {observer} from 'mobx-react-lite'
import {memo} from 'react'
import {Pressable, StyleSheet, View} from 'react-native'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {figureBox} from '@/component/quantities/number-pad'
import {quantityProblem} from '@/core/typedNumber'
import {cellAt, cellHeight, leftOf, type Place} from './grid'
import type {GridContent} from './gridFrame'
import type {Typing} from './typing'

const {colors, border} = DefaultTheme

export const Row = observer(({content, row}: {content: GridContent; row: number}) => {
  const {id, layout, texts, typing} = content
  const {sizes, lines} = layout
  const line = lines[row]
  return (
    <View role="row" style={{width: leftOf(sizes, sizes.length), height: cellHeight}}>
      {sizes.map(({key, title, width}, column) => {
        const cell = line?.cells[column]
        const left = leftOf(sizes, column)
        if (!cell) return <View key={key} style={[styles.cell, styles.closed, {left, width}]} />
        return (
          <Cell
            key={key}
            id={`${id}-${row}-${column}`}
            label={`${line?.name} ${title}`}
            quantity={texts.get(cell) ?? ''}
            hint={line?.hints[column]}
            left={left}
            width={width}
            row={row}
            column={column}
            onChoose={typing.choose}
          />
        )
      })}
    </View>
  )
})

type CellProps = Place & {
  id: string
  label: string
  quantity: string
  hint?: string
  left: number
  width: number
  onChoose: (place: Place) => void
}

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
    <Txt size={15} figures numberOfLines={1} color={quantityProblem(text) && colors.redColor}>
      {text}
    </Txt>
  )

/** Frames the cell that the keys write into. It lies over the cells, so that a step draws none of them anew. */
export const Cursor = observer(({content: {layout, typing}}: {content: GridContent}) => {
  const {sizes, lines} = layout
  const place = typing.place.get()
  const cell = place && cellAt(lines, place)
  if (!cell) return null
  const {row, column} = place
  const text = typing.shownIn(cell)
  const isTyped = typing.draft.get() !== undefined
  const at = {transform: [{translateX: leftOf(sizes, column)}, {translateY: row * cellHeight}]}
  return (
    <View aria-hidden style={[styles.cursor, {width: sizes[column]?.width}, at]}>
      {isTyped || Number(text || 0) !== 0 ? (
        <Txt size={15} bold figures numberOfLines={1} color={quantityProblem(text) && colors.redColor}>
          {text}
        </Txt>
      ) : (
        <Quantity text={text} hint={lines[row]?.hints[column]} />
      )}
    </View>
  )
})

/** Lies under the row that the keys write into. */
export const RowTint = observer(({typing}: {typing: Typing}) => {
  const place = typing.place.get()
  return place ? <View style={[styles.tint, {transform: [{translateY: place.row * cellHeight}]}]} /> : null
})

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
    backgroundColor: DefaultTheme.chosen.rowTint,
  },
})
