import {observer} from 'mobx-react-lite'
import {useEffect, useRef} from 'react'
import {
  Animated,
  Easing,
  Platform,
  Pressable,
  StyleSheet,
  useWindowDimensions,
  View,
  type ViewStyle,
} from 'react-native'
import {AboveSystemFoot, useSystemFoot} from '@/component/basics/foot'
import {StrayTaps} from '@/component/basics/stray-taps'
import {DefaultTheme, layoutMetrics, widestPage} from '@/component/basics/theme'
import {AboveKeyboard} from '@/platform/above-keyboard'
import {useInert} from '@/platform/inert'
import {LayerContext} from './layerContext'
import {closeLayer, type Edge, type Layer, leaveLayer, type Rect, removeLayer} from './layers'

type Window = {width: number; height: number}

export const LayerView = observer(({layer, isTop}: {layer: Layer; isTop: boolean}) => {
  const window = useWindowDimensions()
  const whole = useInert(!isTop)
  const {closing, edge, anchor, content, maskClosable, containerStyle} = layer
  const shown = useShown(layer)
  const leave = () => maskClosable && leaveLayer(layer, () => closeLayer(layer.id))
  const from = (start: number) => shown.interpolate({inputRange: [0, 1], outputRange: [start, 0]})
  const motion = {
    top: {transform: [{translateY: from(-window.height)}]},
    bottom: {transform: [{translateY: from(window.height)}]},
    left: {transform: [{translateX: from(-window.width)}]},
    right: {transform: [{translateX: from(window.width)}]},
    center: {opacity: shown, transform: [{scale: shown.interpolate({inputRange: [0, 1], outputRange: [0.94, 1]})}]},
  }[edge]
  const place = anchor ? besides(anchor, window) : placeAt(edge, window)
  const foot = useSystemFoot()
  // What has a place of its own fills the window, as pictures do.
  const isSheet = edge === 'bottom' && !containerStyle
  const floating = (
    <Animated.View style={[styles.content, place, containerStyle, motion]}>
      {isSheet ? <AboveSystemFoot>{content}</AboveSystemFoot> : content}
      {isSheet && <View style={[styles.foot, {height: foot}]} />}
    </Animated.View>
  )
  return (
    <View
      ref={whole}
      aria-modal
      style={[StyleSheet.absoluteFill, {pointerEvents: closing ? 'none' : 'auto'}, layer.isAside && {display: 'none'}]}
    >
      <Animated.View style={[StyleSheet.absoluteFill, !anchor && styles.mask, {opacity: shown}]}>
        <Pressable aria-hidden tabIndex={-1} style={{flex: 1}} onPress={leave} />
      </Animated.View>
      <LayerContext value={layer}>{anchor ? floating : <AboveKeyboard>{floating}</AboveKeyboard>}</LayerContext>
      <StrayTaps />
    </View>
  )
})

/** 0 before it has come and after it has gone. */
function useShown(layer: Layer) {
  const shown = useRef(new Animated.Value(0)).current
  const {closing} = layer
  useEffect(() => {
    const motion = Animated.timing(shown, {
      toValue: closing ? 0 : 1,
      duration: closing ? 160 : 220,
      easing: Easing.out(Easing.cubic),
      useNativeDriver: Platform.OS !== 'web',
    })
    motion.start(({finished}) => {
      if (!finished) return
      if (closing) removeLayer(layer)
      else layer.onModalDidShow?.()
    })
    return () => motion.stop()
  }, [closing, layer, shown])
  return shown
}

function placeAt(edge: Edge, {width}: Window): ViewStyle {
  // As wide as the page below.
  const side = Math.max(0, (width - widestPage) / 2)
  const sideWidth = Math.min(width, widestPage) * (layoutMetrics.isPadSize() ? 0.5 : 0.8)
  const places: Record<Edge, ViewStyle> = {
    top: {left: side, right: side, top: 0},
    bottom: {left: side, right: side, bottom: 0, maxHeight: '90%'},
    left: {left: side, top: 0, bottom: 0, width: sideWidth},
    right: {right: side, top: 0, bottom: 0, width: sideWidth},
    center: {inset: 0, alignItems: 'center', justifyContent: 'center'},
  }
  return places[edge] ?? places.center
}

/** Below the anchor, or above it where more of it has room there; flush with its nearer side. */
function besides(anchor: Rect, window: Window): ViewStyle {
  const isRight = anchor.x + anchor.width / 2 >= window.width / 2
  const roomAbove = anchor.y - 12
  const roomBelow = window.height - anchor.y - anchor.height - 12
  const isAbove = roomBelow < Math.min(roomAbove, window.height / 2)
  return {
    ...(isRight ? {right: Math.max(8, window.width - anchor.x - anchor.width)} : {left: Math.max(8, anchor.x)}),
    ...(isAbove ? {bottom: window.height - anchor.y + 4} : {top: anchor.y + anchor.height + 4}),
    maxHeight: isAbove ? roomAbove : roomBelow,
  }
}

const styles = StyleSheet.create({
  mask: {backgroundColor: DefaultTheme.colors.coverBackgroundColor},
  content: {position: 'absolute', pointerEvents: 'box-none'},
  foot: {backgroundColor: DefaultTheme.colors.primaryBackgroundColor},
})
