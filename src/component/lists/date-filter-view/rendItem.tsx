import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {type Figure, Figures} from '@/component/basics/figures'
import {DefaultTheme, r} from '@/component/basics/theme'

const {colors} = DefaultTheme

type Counted = Pick<Figure, 'title' | 'sums'> & {count?: Figure['value']}
type Props = {contentArray: readonly Counted[]; contentStyle?: StyleProp<ViewStyle>}

/** The figures that matter most, in a card of their own. */
export const RendItem = ({contentArray, contentStyle}: Props) => (
  <View style={styles.block}>
    <View style={[styles.card, contentStyle]}>
      <Figures isCentred figures={contentArray.map(({count: value, ...figure}) => ({...figure, value}))} />
    </View>
  </View>
)

const styles = StyleSheet.create({
  block: {minHeight: 90, paddingBottom: 12, backgroundColor: colors.primaryBackgroundColor},
  card: {
    minHeight: 78,
    marginHorizontal: r(12),
    paddingHorizontal: 12,
    paddingVertical: 10,
    justifyContent: 'center',
    borderRadius: 8,
    backgroundColor: colors.primaryGroupBackgroundColor,
  },
})
