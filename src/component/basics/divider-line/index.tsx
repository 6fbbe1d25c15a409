import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {DefaultTheme, hairline} from '@/component/basics/theme'

const backgroundColor = DefaultTheme.colors.divideLineColor
/** Half a point where the screen can draw that. */
export const thinLine = Math.max(0.5, hairline)

type HorizontalProps = {height?: number; style?: StyleProp<ViewStyle>}

/** The line between rows. It begins where their text begins, and never stands after the last one. */
export function DividerLineH({height = thinLine, style}: HorizontalProps) {
  const color = StyleSheet.flatten(style)?.backgroundColor ?? backgroundColor
  // As a border: a box this thin is rounded away wherever the browser's window plays a phone.
  return <View style={[style, {height, borderTopWidth: height, borderTopColor: color}]} />
}

type VerticalProps = {width?: number; style?: StyleProp<ViewStyle>}

export const DividerLineV = ({width = 1, style}: VerticalProps) => <View style={[{backgroundColor, width}, style]} />
