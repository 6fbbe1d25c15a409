/*
 * Draws the oper columns as a block of its own beside the table, with a header that stays put. The
 * rows are not scrolled here: they are shifted up by `scrolledY`, so 30 scrolled beside them moves
 * them by -30. An empty header row leads them, so that the first one starts below the real header.
 * A press reports the row's index and the column's key.
 */
import {Animated, type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {DividerLineH} from '@/component/basics/divider-line'
import {Press} from '@/component/basics/press'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import type {DataTableColumn} from './column'
import type {RowHandlers} from './row'

const {colors, list} = DefaultTheme

/**
 * Only `count` is needed and not the rows themselves, since a cell here shows nothing of its
 * record.
 */
type Props = Pick<RowHandlers, 'operHandler'> & {
  columns: readonly DataTableColumn[]
  count: number
  width: number
  /**
   * Multiplies each column's width: 60 at a scale of 1.5 takes 90.
   */
  scale: number
  /**
   * Goes to the header as well, where `headerStyle` comes later and wins.
   */
  rowStyle?: StyleProp<ViewStyle>
  headerStyle?: StyleProp<ViewStyle>
  /** How far the rows beside it are scrolled. */
  scrolledY: Animated.Value
}

/** The "删除" of each row, which stays at the right edge while the rest scrolls sideways. */
export const PinnedColumns = ({columns, count, width, scale, scrolledY, operHandler, ...look}: Props) => (
  <View style={[styles.box, {width}]}>
    <Animated.View style={{transform: [{translateY: Animated.multiply(scrolledY, -1)}]}}>
      <View style={[styles.row, look.rowStyle, look.headerStyle]} />
      {Array.from({length: count}, (_, row) => (
        <View key={row}>
          <View style={[styles.row, look.rowStyle]}>
            {columns.map(column => (
              <Press
                key={column.key}
                reach={4}
                onPress={() => operHandler?.(row, column.key)}
                style={{width: column.width * scale}}
              >
                <Txt size={13} color={colors.redColor} style={styles.text}>
                  删除
                </Txt>
              </Press>
            ))}
          </View>
          {row < count - 1 && <DividerLineH />}
        </View>
      ))}
    </Animated.View>
    <View style={[styles.row, styles.header, look.rowStyle, look.headerStyle]}>
      {columns.map(({key, title, width}) => (
        <Txt key={key} size={13} color={colors.secondaryInfoColor} style={[styles.text, {width: width * scale}]}>
          {title}
        </Txt>
      ))}
    </View>
  </View>
)

/**
 * `box` has to clip, or the shifted rows would show above the table.
 */
const styles = StyleSheet.create({
  box: {overflow: 'hidden', backgroundColor: colors.primaryBackgroundColor},
  row: {height: list.listHeightSm, flexDirection: 'row', alignItems: 'center'},
  // Over the rows, which scroll away under it.
  header: {
    position: 'absolute',
    left: 0,
    right: 0,
    top: 0,
    backgroundColor: colors.primaryGroupBackgroundColor,
  },
  text: {textAlign: 'center'},
})
