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
    if (itemWidths?.[index]) width.setValue(lineWidth)
    const slide = (value: Animated.Value, toValue: number) =>
      Animated.timing(value, {toValue, duration: 250, useNativeDriver: false})
    Animated.parallel([slide(left, tab.x + tab.width / 2 - lineWidth / 2), slide(width, lineWidth)]).start()
  }

  const latest = useRef(follow)
  latest.current = follow
  useEffect(() => latest.current(active), [active])

  function measured({tab, ...widths}: Measured) {
    Object.assign(sizes, widths)
    if (tab) sizes.tabs[tab[0]] = tab[1]
    follow(active)
  }
  return {scroller, measured, underline: {left, width}}
}
