import {LinearGradient} from 'expo-linear-gradient'
import {StyleSheet} from 'react-native'

const shades = ['rgba(0, 0, 0, 0)', 'rgba(0, 0, 0, 0.08)'] as const

/** Over a table's right edge, while more columns follow there. */
export const MoreShade = () => (
  <LinearGradient colors={shades} start={{x: 0, y: 0}} end={{x: 1, y: 0}} style={styles.shade} />
)

const styles = StyleSheet.create({
  shade: {position: 'absolute', right: 0, top: 0, bottom: 0, width: 16, pointerEvents: 'none'},
})
