import {LinearGradient} from 'expo-linear-gradient'
import {StyleSheet} from 'react-native'

const shades = ['rgba(0, 0, 0, 0)', 'rgba(0, 0, 0, 0.08)'] as const

type Props = {
  /** How much stays there: the shade stands before it. */
  right?: number
}

/** Over a table's right edge, while more columns follow there. */
export const MoreShade = ({right = 0}: Props) => (
  <LinearGradient colors={shades} start={{x: 0, y: 0}} end={{x: 1, y: 0}} style={[styles.shade, {right}]} />
)

const styles = StyleSheet.create({
  shade: {position: 'absolute', top: 0, bottom: 0, width: 16, pointerEvents: 'none'},
})
