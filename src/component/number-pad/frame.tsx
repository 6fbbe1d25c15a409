import {observer} from 'mobx-react-lite'
import {type ReactNode, useEffect, useRef, useState} from 'react'
import {Animated, Easing, Platform, StyleSheet, useWindowDimensions, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {NumberPad, padHeight} from './numberPad'
import {closeNumberPad, type Typist, typist} from './typist'

let isInside = false

/** A grid says so of the touches on it: they leave the keys open. */
export function touchedInside() {
  isInside = true
  return false
}

function touched() {
  isInside = false
  if (typist.get()) setTimeout(() => isInside || closeNumberPad())
  return false
}

/** Frames the whole app. The keys come up over everything, and the app moves up where they would hide the grid. */
export const NumberPadFrame = observer(({children}: {children: ReactNode}) => {
  const open = typist.get()
  // Still drawn while the keys go down.
  const [last, setLast] = useState<Typist | null>(null)
  if (open && open !== last) setLast(open)
  const {bottom} = useSafeAreaInsets()
  const height = padHeight + bottom
  const {shown, lift} = useMotion(open?.view, height, () => setLast(null))
  const up = (distance: number) => ({
    transform: [{translateY: shown.interpolate({inputRange: [0, 1], outputRange: [0, -distance]})}],
  })
  return (
    <View style={{flex: 1, overflow: 'hidden'}}>
      <Animated.View style={[{flex: 1}, lift > 0 && up(lift)]} onStartShouldSetResponderCapture={touched}>
        {children}
      </Animated.View>
      {last && (
        <Animated.View style={[styles.dock, {height, bottom: -height}, up(height)]}>
          <NumberPad decimals={last.decimals} canFillRow={last.canFillRow} />
        </Animated.View>
      )}
    </View>
  )
})

function useMotion(view: Typist['view'] | undefined, height: number, onGone: () => void) {
  const window = useWindowDimensions()
  const shown = useRef(new Animated.Value(0)).current
  const [lift, setLift] = useState(0)
  const gone = useRef(onGone)
  gone.current = onGone

  useEffect(() => {
    const motion = Animated.timing(shown, {
      toValue: view ? 1 : 0,
      duration: view ? 220 : 160,
      // What was pressed beside the grid must not slip away under the finger.
      delay: view ? 0 : 120,
      easing: Easing.out(Easing.cubic),
      useNativeDriver: Platform.OS !== 'web',
    })
    motion.start(({finished}) => {
      if (!finished || view) return
      setLift(0)
      gone.current()
    })
    return () => motion.stop()
  }, [view, shown])

  useEffect(() => {
    const grid = view?.current
    if (!grid) return // A browser can bring the whole grid into its page's scroller.
    ;(grid as {scrollIntoView?: (options: object) => void}).scrollIntoView?.({block: 'nearest'})
    grid.measureInWindow((_x, y, _width, gridHeight) =>
      setLift(Math.min(height, Math.max(0, y + gridHeight + 8 - (window.height - height)))),
    )
  }, [view, height, window.height])

  return {shown, lift}
}

const styles = StyleSheet.create({
  dock: {position: 'absolute', left: 0, right: 0, backgroundColor: '#EDEDED'},
})
