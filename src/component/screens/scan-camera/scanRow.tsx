import {StyleSheet, View} from 'react-native'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {type SwipeAction, SwipeRow} from '@/component/lists/swipe-row'

const {colors} = DefaultTheme

type Props = {
  title: string
  note?: string
  /** What is done with it, and by whom: it must not be overlooked. */
  work?: string
  /** From which plan or bill it is, where its title doesn't tell. */
  source?: string
  /** Why it may not be what the user expects. */
  hint?: string
  num: number | string
  /** Behind the number: what is wrong with some of the pieces. */
  flaws?: string
  /** While the answer is about this row. */
  isRead?: boolean
  actions?: SwipeAction[]
}

/** One of the things that were scanned. */
export const ScanRow = ({title, note, work, source, hint, num, flaws, isRead, actions}: Props) => (
  <SwipeRow rightItems={actions}>
    <View style={[styles.row, isRead && {backgroundColor: DefaultTheme.chosen.rowTint}]}>
      <View style={{flex: 1}}>
        <Txt size={15} bold figures>
          {title}
        </Txt>
        {!!(note || work) && (
          <View style={styles.notes}>
            {!!note && (
              <Txt size={13} numberOfLines={1} color={colors.secondaryInfoColor}>
                {note}
              </Txt>
            )}
            {!!work && (
              <Txt size={13} bold numberOfLines={1}>
                {work}
              </Txt>
            )}
          </View>
        )}
        {!!source && (
          <Txt size={12} figures color={colors.tertiaryInfoColor}>
            {source}
          </Txt>
        )}
        {!!hint && (
          <Txt size={12} figures color={colors.secondaryInfoColor}>
            {hint}
          </Txt>
        )}
      </View>
      <Txt size={17} bold figures>
        {num}
      </Txt>
      {!!flaws && (
        <Txt size={13} figures color={colors.redColor}>
          | {flaws}
        </Txt>
      )}
    </View>
  </SwipeRow>
)

const styles = StyleSheet.create({
  notes: {flexDirection: 'row', flexWrap: 'wrap', columnGap: 12},
  row: {
    minHeight: 60,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: r(12),
    paddingVertical: 6,
  },
})
