import type {ReactNode} from 'react'
import {Platform, type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'

/**
 * The box of a text that changes with every key. A browser lays out only such a box anew, and not the page around it,
 * if it stands on its own and its size does not depend on what it holds.
 */
export const figureBox: ViewStyle = {
  position: 'absolute',
  alignItems: 'center',
  justifyContent: 'center',
  ...(Platform.OS === 'web' && ({contain: 'size layout'} as ViewStyle)),
}

/** Holds such a text in its middle; `style` gives the size. */
export const Figure = ({style, children}: {style: StyleProp<ViewStyle>; children: ReactNode}) => (
  <View style={style}>
    <View style={styles.box}>{children}</View>
  </View>
)

const styles = StyleSheet.create({box: {...figureBox, inset: 0}})
