import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {DefaultTheme, r, Screen} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'

const {colors, fonts} = DefaultTheme

type Props = {contentArray: {title: string; count: string | number}[]; contentStyle?: StyleProp<ViewStyle>}

/** The figures that matter most, side by side. */
export function RendItem({contentArray, contentStyle}: Props) {
  const fontSize = sizeFor(contentArray.map(({count}) => String(count)))
  return (
    <View style={styles.block}>
      <View style={[styles.card, contentStyle]}>
        {contentArray.map(({title, count}) => (
          <View key={title} style={{alignItems: 'center', gap: 6}}>
            <Txt size={12} color={colors.secondaryInfoColor}>
              {title}
            </Txt>
            <Txt bold figures style={{fontSize, lineHeight: fonts.sizeHeading * 1.4}}>
              {count}
            </Txt>
          </View>
        ))}
      </View>
    </View>
  )
}

/** A figure is never cut off: long ones make them all smaller. */
function sizeFor(counts: string[]) {
  const characters = counts.reduce((sum, count) => sum + count.length + 2, 0)
  return Math.max(10, Math.min(fonts.sizeHeading, (Screen.width - r(24)) / (characters * 0.6)))
}

const styles = StyleSheet.create({
  block: {height: 90, backgroundColor: colors.primaryBackgroundColor},
  card: {
    height: 78,
    marginHorizontal: r(12),
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-evenly',
    borderRadius: 8,
    backgroundColor: colors.primaryGroupBackgroundColor,
  },
})
