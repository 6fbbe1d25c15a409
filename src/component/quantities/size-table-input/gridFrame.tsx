import {observer} from 'mobx-react-lite'
import {memo, type ReactNode, type RefObject} from 'react'
import {Animated, ScrollView, StyleSheet, View, type ViewInstance, type ViewStyle} from 'react-native'
import {DefaultTheme, Screen} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {MoreShade} from '@/component/quantities/data-table-view/moreShade'
import {padHeight, touchedInside} from '@/component/quantities/number-pad'
import {hasMouse} from '@/platform/mouse'
import {cellHeight, firstPlace, type GridLayout, leftOf, type Size} from './grid'
import {RowName} from './heading'
import {Cursor, Row, RowTint} from './row'
import {GrandTotal, SizeNames, SizeTotal, Strip, stripHeight} from './strip'
import type {Totals} from './totals'
import type {Texts, Typing} from './typing'
import {useGridFocus} from './useGridFocus'
import type {Sight} from './useSight'

const {colors, border} = DefaultTheme

/** The rows scroll by themselves where the whole grid would not fit above the keys, below a title. */
const mostRowsHeight = Math.max(3 * cellHeight, Screen.height - padHeight - 2 * stripHeight - 64)

/** What all parts of a grid know. It stays the same while one types: each part watches what it shows. */
export type GridContent = {
  /** Begins the ids of the cells. */
  id: string
  layout: GridLayout
  texts: Texts
  typing: Typing
  totals: Totals
  /** Ask for one quantity for a whole colour or size. */
  headings?: {color: (id: string) => void; size: (id: string) => void}
}

type PartProps = {content: GridContent}

type Props = PartProps & {frame: RefObject<ViewInstance | null>; corner: Size; sight: Sight; hasMore: boolean}

/** The names and totals stay in sight while the middle scrolls. */
export const GridFrame = memo(({content, frame, corner, sight: {follow, across, down}, hasMore}: Props) => {
  const {layout, totals, headings} = content
  const {lines, sizes} = layout
  const maxWidth = corner.width + leftOf(sizes, sizes.length)
  return (
    <View ref={frame} onStartShouldSetResponderCapture={touchedInside} style={[styles.frame, {maxWidth}]}>
      <Strip nameWidth={corner.width} name={<Corner title={corner.title} />} follow={follow}>
        <SizeNames sizes={sizes} onPress={headings?.size} />
      </Strip>
      <ScrollView {...down} nestedScrollEnabled bounces={false} scrollEventThrottle={16} style={styles.rows}>
        <View style={{flexDirection: 'row'}}>
          <View style={styles.names}>
            <RowTint typing={content.typing} height={layout.rowHeight} />
            {totals.rows.map((total, row) => (
              <RowName
                key={row}
                {...lines[row]}
                total={total}
                width={corner.width}
                height={layout.rowHeight}
                onPress={headings?.color}
              />
            ))}
          </View>
          <Animated.ScrollView
            {...across}
            horizontal
            bounces={false}
            showsHorizontalScrollIndicator={hasMouse}
            scrollEventThrottle={16}
            style={{flex: 1}}
          >
            <Cells content={content}>
              <RowTint typing={content.typing} height={layout.rowHeight} />
              {lines.map(({color}, row) => (
                <Row key={color} content={content} row={row} />
              ))}
              <Cursor content={content} />
            </Cells>
          </Animated.ScrollView>
        </View>
      </ScrollView>
      <Strip nameWidth={corner.width} name={<GrandTotal total={totals.all} />} follow={follow}>
        {totals.columns.map((total, column) => (
          <SizeTotal key={column} total={total} width={sizes[column]?.width ?? 0} />
        ))}
      </Strip>
      {hasMore && <MoreShade />}
      <View style={[StyleSheet.absoluteFill, styles.border]} />
    </View>
  )
})

const Corner = ({title}: {title: string}) => (
  <Txt size={12} color={colors.secondaryInfoColor}>
    {title}
  </Txt>
)

/** Has the focus for all cells. What it holds is made outside, so that a step does not draw it anew. */
const Cells = observer(({content: {id, layout, typing}, children}: PartProps & {children: ReactNode}) => {
  const focus = useGridFocus(id, typing, () => typing.choose(firstPlace(layout.lines)))
  return (
    <View {...focus} role="grid" style={styles.cells}>
      {children}
    </View>
  )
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
