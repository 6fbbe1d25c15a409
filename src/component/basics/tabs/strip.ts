import {useEffect, useRef} from 'react'
import {
  Animated,
  type LayoutRectangle,
  type ScrollViewInstance,
  type StyleProp,
  StyleSheet,
  type ViewStyle,
} from 'react-native'

/** A record of its own for each choice, so that a tap on the active tab brings it back into sight. */
export type Active = {index: number}

type Measured = {visible?: number; full?: number; tab?: [index: number, layout: LayoutRectangle]}
type UnderlineOptions = {underlineStyle?: StyleProp<ViewStyle>; itemWidths?: number[]}

/** Keeps the active tab in sight, the one behind it too, and the underline below its middle. */
export function useStrip(active: Active, count: number, {underlineStyle, itemWidths}: UnderlineOptions) {
  const scroller = useRef<ScrollViewInstance>(null)
  const sizes = useRef<{visible?: number; full?: number; tabs: LayoutRectangle[]}>({tabs: []}).current
  const left = useRef(new Animated.Value(0)).current
  const width = useRef(new Animated.Value(0)).current
  const isPlaced = useRef(false)

  function follow({index}: Active) {
    const {visible, full, tabs} = sizes
    const tab = tabs[index]
    const next = tabs[index + 1]
    const isLast = index === count - 1
    if (visible === undefined || full === undefined || !tab || !(isLast || next)) return
    if (full > visible) {
      const end = full - visible
      const wanted = isLast || !next ? end : next.x + next.width - visible
      scroller.current?.scrollTo({x: Math.min(end, Math.max(0, wanted)), y: 0, animated: true})
    }
    const fixedWidth = StyleSheet.flatten(underlineStyle)?.width
    const lineWidth = itemWidths?.[index] ?? (typeof fixedWidth === 'number' ? fixedWidth : 44)
    const start = tab.x + tab.width / 2 - lineWidth / 2
    if (itemWidths?.[index] || !isPlaced.current) width.setValue(lineWidth)
    // It slides from tab to tab, not in from the edge of a screen that has just opened.
    if (!isPlaced.current) left.setValue(start)
    isPlaced.current = true
    const slide = (value: Animated.Value, toValue: number) =>
      Animated.timing(value, {toValue, duration: 250, useNativeDriver: false})
    Animated.parallel([slide(left, start), slide(width, lineWidth)]).start()
  }

  // A browser measures a moment later, when another tab may be active already.
  const latest = useRef(() => follow(active))
  latest.current = () => follow(active)
  useEffect(() => latest.current(), [active])

  function measured({tab, ...widths}: Measured) {
    Object.assign(sizes, widths)
    if (tab) sizes.tabs[tab[0]] = tab[1]
    latest.current()
  }
  return {scroller, measured, underline: {left, width}}
}
