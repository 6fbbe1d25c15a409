import {observer} from 'mobx-react-lite'
import {memo, useMemo} from 'react'
import {Pressable, StyleSheet, View} from 'react-native'
import {LiveText} from '@/component/basics/live-text'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {figureBox} from '@/component/quantities/number-pad'
import {leftOf, type Place} from './grid'
import type {GridContent} from './gridFrame'
import type {Typing} from './typing'

const {colors, border} = DefaultTheme

type RowProps = {content: GridContent; row: number}

export const Row = observer(({content, row}: RowProps) => {
  const {id, layout, texts, typing} = content
  const {sizes, lines, rowHeight} = layout
  const line = lines[row]
  const quantities = useMemo(() => typing.rowTexts(row, layout, texts), [typing, row, layout, texts])
  return (
    <View role="row" style={{width: leftOf(sizes, sizes.length), height: rowHeight}}>
      {quantities.get()?.map((quantity, column) => {
        const place = {left: leftOf(sizes, column), width: sizes[column]?.width ?? 0}
        if (quantity === undefined) return <View key={column} style={[styles.cell, styles.closed, place]} />
        return (
          <Cell
            key={column}
            id={`${id}-${row}-${column}`}
            label={`${line?.name} ${sizes[column]?.title}`}
            quantity={quantity}
            isWrong={!!typing.problemOf(quantity)}
            hint={line?.hints[column]}
            {...place}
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
  isWrong: boolean
  hint?: string
  left: number
  width: number
  onChoose: (place: Place) => void
}

/** A text, not an input: hundreds of inputs are slow, and the phone's keyboard would hide half of the grid. */
const Cell = memo(({id, label, quantity, isWrong, hint, left, width, row, column, onChoose}: CellProps) => (
  <Pressable
    id={id}
    role="spinbutton"
    aria-label={label}
    aria-valuetext={quantity || '无'}
    tabIndex={-1}
    onPress={() => onChoose({row, column})}
    style={[styles.cell, {left, width}]}
  >
    <Quantity text={quantity} isWrong={isWrong} hint={hint} />
  </Pressable>
))

/** Nothing is a dash, not 0, or the quantity that is expected here. */
const Quantity = ({text, isWrong, hint}: {text: string; isWrong?: boolean; hint?: string}) =>
  Number(text || 0) === 0 ? (
    <Txt size={15} figures color={colors.placeholderColor}>
      {(!text && hint) || '–'}
    </Txt>
  ) : (
    <Txt size={15} figures {...(isWrong && wrong)}>
      {text}
    </Txt>
  )

const wrong = {color: colors.redColor, numberOfLines: 1}

/** Frames the cell that the keys write into. It lies over the cells, so that a step draws none of them anew. */
export const Cursor = observer(({content}: {content: GridContent}) => {
  const {layout, typing} = content
  const {sizes, lines, rowHeight} = layout
  const place = typing.place.get()
  if (!place) return null
  const {row, column} = place
  const at = {transform: [{translateX: leftOf(sizes, column)}, {translateY: row * rowHeight}]}
  return (
    <View aria-hidden style={[styles.cursor, {width: sizes[column]?.width, height: rowHeight}, at]}>
      {typing.state.get() === 'empty' ? (
        <Quantity text="" hint={lines[row]?.hints[column]} />
      ) : (
        <LiveText size={15} bold figures read={typing.readShown} {...(typing.state.get() === 'wrong' && wrong)} />
      )}
    </View>
  )
})

/** Lies under the row that the keys write into. */
export const RowTint = observer(({typing, height}: {typing: Typing; height: number}) => {
  const place = typing.place.get()
  return place ? <View style={[styles.tint, {height, transform: [{translateY: place.row * height}]}]} /> : null
})

const styles = StyleSheet.create({
  cell: {
    ...figureBox,
    top: 0,
    bottom: 0,
    borderLeftWidth: border.borderWidth,
    borderTopWidth: border.borderWidth,
    borderColor: colors.divideLineColor,
  },
  closed: {backgroundColor: colors.primaryGroupBackgroundColor},
  cursor: {
    ...figureBox,
    left: 0,
    top: 0,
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
    backgroundColor: DefaultTheme.chosen.rowTint,
  },
})
