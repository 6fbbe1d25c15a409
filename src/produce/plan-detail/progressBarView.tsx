import {StyleSheet, View} from 'react-native'
import {DefaultTheme, withFixFontSizeManual} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'

/** Room for four digits and the sign, also in a tablet's larger letters. */
const badgeWidth = withFixFontSizeManual(34, 44)

/** Where the fill ends, and where the badge stands that never leaves the track. */
export const barLayout = (progress: number, width: number) => ({
  fill: (width * Math.min(100, progress)) / 100,
  badge: Math.min(Math.max(0, (width * progress) / 100 - badgeWidth / 2), width - badgeWidth),
})

/** A whole percentage, which may be above 100. */
export function ProgressBarView({progress, width = 125}: {progress: number; width?: number}) {
  const {fill, badge} = barLayout(progress, width)
  return (
    <View style={styles.bar}>
      <View style={[styles.track, {width}]}>
        <View style={[styles.fill, {width: fill}]} />
      </View>
      <View style={[styles.badge, {left: badge}]}>
        <Txt size={10} figures color={DefaultTheme.colors.depthBgInfoColor}>
          {progress}%
        </Txt>
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  bar: {height: 34, marginLeft: 8, justifyContent: 'center'},
  track: {height: 4, borderRadius: 2, backgroundColor: '#FFEDDE'},
  fill: {height: 4, borderRadius: 2, backgroundColor: '#FF8C29'},
  badge: {
    position: 'absolute',
    width: badgeWidth,
    borderRadius: 6,
    alignItems: 'center',
    backgroundColor: '#FF8C29',
  },
})
