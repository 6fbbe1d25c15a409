import type {IObservableValue} from 'mobx'
import {observer} from 'mobx-react-lite'
import {memo, type RefObject} from 'react'
import {Animated, ScrollView, StyleSheet, View, type ViewInstance, type ViewStyle} from 'react-native'
import {DefaultTheme, Screen} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {padHeight, touchedInside} from '@/component/quantities/number-pad'
import {cellHeight, firstPlace, type GridLine, leftOf, type Place, type Size} from './grid'
import {RowName} from './heading'
import {Cursor, Row, RowTint} from './row'
import {GrandTotal, SizeNames, SizeTotal, Strip, stripHeight} from './strip'
import {sum} from './sum'
import {useGridFocus} from './useGridFocus'
import type {Sight} from './useSight'
import type {Chosen} from './useTyping'

const {colors, border} = DefaultTheme

/** The rows scroll by themselves where the whole grid would not fit above the keys, below a title. */
const mostRowsHeight = Math.max(3 * cellHeight, Screen.height - padHeight - 2 * stripHeight - 64)

/** What changes with the keys. */
export type GridContent = {
  /** Begins the ids of the cells. */
  id: string
  lines: GridLine[]
  sizes: readonly Size[]
  chosen?: Chosen & {text: string}
  choose: (place?: Place) => void
  /** Asks for one quantity for a whole colour or size. */
  fill?: {color: (id: string) => void; size: (id: string) => void}
}

/** Observed, so that a key draws only those parts of the grid that show it: a React context would search every cell. */
type PartProps = {content: IObservableValue<GridContent>}

type Props = PartProps & {frame: RefObject<ViewInstance | null>; corner: Size; width: number; sight: Sight}

/** The names and totals stay in sight while the middle scrolls. */
export const GridFrame = memo(({content, frame, corner, width, sight: {follow, across, down}}: Props) => (
  <View ref={frame} onStartShouldSetResponderCapture={touchedInside} style={[styles.frame, {maxWidth: width}]}>
    <Strip nameWidth={corner.width} name={<Corner title={corner.title} />} follow={follow}>
      <Sizes content={content} />
    </Strip>
    <ScrollView {...down} nestedScrollEnabled bounces={false} scrollEventThrottle={16} style={styles.rows}>
      <View style={{flexDirection: 'row'}}>
        <Names content={content} width={corner.width} />
        <Animated.ScrollView
          {...across}
          horizontal
          bounces={false}
          showsHorizontalScrollIndicator={false}
          scrollEventThrottle={16}
          style={{flex: 1}}
        >
          <Cells content={content} />
        </Animated.ScrollView>
      </View>
    </ScrollView>
    <Strip nameWidth={corner.width} name={<Total content={content} />} follow={follow}>
      <SizeTotals content={content} />
    </Strip>
    <View style={[StyleSheet.absoluteFill, styles.border]} />
  </View>
))

const Corner = ({title}: {title: string}) => (
  <Txt size={12} color={colors.tertiaryInfoColor}>
    {title}
  </Txt>
)

const Sizes = observer(({content}: PartProps) => {
  const {sizes, fill} = content.get()
  return <SizeNames sizes={sizes} onPress={fill?.size} />
})

const Names = observer(({content, width}: PartProps & {width: number}) => {
  const {lines, chosen, fill} = content.get()
  return (
    <View style={styles.names}>
      {chosen && <RowTint row={chosen.row} />}
      {lines.map(({color, name, quantities}) => (
        <RowName key={color} color={color} name={name} total={sum(quantities)} width={width} onPress={fill?.color} />
      ))}
    </View>
  )
})

const Cells = observer(({content}: PartProps) => {
  const {id, lines, sizes, chosen, choose} = content.get()
  const focus = useGridFocus(id, chosen, () => choose(firstPlace(lines)))
  return (
    <View {...focus} role="grid" style={styles.cells}>
      {chosen && <RowTint row={chosen.row} />}
      {lines.map((line, row) => (
        <Row key={line.color} id={`${id}-${row}`} line={line} row={row} sizes={sizes} onChoose={choose} />
      ))}
      {chosen && (
        <Cursor
          left={leftOf(sizes, chosen.column)}
          width={sizes[chosen.column]?.width ?? 0}
          row={chosen.row}
          text={chosen.text}
          isTyped={chosen.draft !== undefined}
          hint={lines[chosen.row]?.hints[chosen.column]}
        />
      )}
    </View>
  )
})

const SizeTotals = observer(({content}: PartProps) => {
  const {lines, sizes} = content.get()
  return sizes.map(({key, width}, column) => (
    <SizeTotal key={key} total={sum(lines.map(({quantities}) => quantities[column]))} width={width} />
  ))
})

const Total = observer(({content}: PartProps) => {
  const {lines} = content.get()
  return <GrandTotal total={sum(lines.flatMap(({quantities}) => quantities))} />
})

const styles = StyleSheet.create({
  frame: {width: '100%', overflow: 'hidden', borderRadius: 6, backgroundColor: colors.primaryBackgroundColor},
  border: {
    borderRadius: 6,
    borderWidth: border.borderWidth,
    borderColor: colors.dashLineColor,
    pointerEvents: 'none',
  },
  rows: {flexGrow: 0, maxHeight: mostRowsHeight},
  names: {backgroundColor: colors.cardBackgroundColor},
  // The chosen cell is framed instead; React Native's types do not know the value.
  cells: {outlineStyle: 'none'} as unknown as ViewStyle,
})
