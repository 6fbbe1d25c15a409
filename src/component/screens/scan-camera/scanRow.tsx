import {StyleSheet, View} from 'react-native'
import {Press} from '@/component/basics/press'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {SwipeRow} from '@/component/lists/swipe-row'
import {useInSight} from './scanFrame'

const {colors} = DefaultTheme

/** Pieces that are not good, and what enters how many they are. */
type Flaws = {text: string; num?: number; backgroundColor: string; onPress: () => void}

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
  /** Behind the number, in sight: whoever brings bundles back has them in his hand. */
  flaws?: Flaws[]
  /** While the answer is about this row. */
  isRead?: boolean
  onDelete: () => void
}

/** One of the things that were scanned. */
export const ScanRow = ({title, note, work, source, hint, num, flaws = [], isRead = false, onDelete}: Props) => (
  <SwipeRow rightItems={[...flaws, {text: '删除', type: 'delete', onPress: onDelete}]}>
    <View ref={useInSight(isRead)} style={[styles.row, isRead && {backgroundColor: DefaultTheme.chosen.rowTint}]}>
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
      <View style={flaws.length > 1 ? styles.below : styles.beside}>
        <Txt size={17} bold figures>
          {num}
        </Txt>
        <View style={styles.beside}>
          {flaws.map(({text, num, onPress}) => (
            <Press key={text} reach={{top: 5, bottom: 6}} onPress={onPress} style={styles.flaws}>
              <Txt size={13} figures color={num ? colors.redColor : colors.primaryThemeColor}>
                {`${text}${num || ''}`}
              </Txt>
            </Press>
          ))}
        </View>
      </View>
    </View>
  </SwipeRow>
)

const styles = StyleSheet.create({
  beside: {flexDirection: 'row', alignItems: 'center', gap: 4},
  below: {alignItems: 'flex-end'},
  flaws: {minWidth: 44, minHeight: 30, alignItems: 'center', justifyContent: 'center'},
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
