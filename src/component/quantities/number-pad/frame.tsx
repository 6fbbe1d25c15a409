import {observer} from 'mobx-react-lite'
import {type ReactNode, useEffect, useState} from 'react'
import {StyleSheet, useWindowDimensions, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {usePageWidth} from '@/component/basics/theme'
import {Slide} from '@/platform/slide'
import {motion} from '@/platform/slide/shared'
import {padHeight} from './keys'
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
  const last = useLast(open)
  const {bottom} = useSafeAreaInsets()
  const side = (useWindowDimensions().width - usePageWidth()) / 2
  const height = padHeight + bottom
  const lift = useLift(open?.view, height)
  return (
    <View style={{flex: 1, overflow: 'hidden'}}>
      <Slide up={lift} style={{flex: 1}} onStartShouldSetResponderCapture={touched}>
        {children}
      </Slide>
      {last && (
        <Slide up={open ? height : 0} style={[styles.dock, {height, bottom: -height, paddingHorizontal: side}]}>
          <last.Pad decimals={last.decimals} canFillRow={last.canFillRow} />
        </Slide>
      )}
    </View>
  )
})

/** The keys are still drawn while they go down. */
function useLast(open: Typist | null) {
  const [last, setLast] = useState<Typist | null>(null)
  if (open && open !== last) setLast(open)
  useEffect(() => {
    if (open) return
    const timer = setTimeout(() => setLast(null), motion.wait + motion.down)
    return () => clearTimeout(timer)
  }, [open])
  return last
}

/** How far the app has to move for the whole grid to stand above the keys. */
function useLift(view: Typist['view'] | undefined, height: number) {
  const window = useWindowDimensions()
  const [lift, setLift] = useState(0)
  useEffect(() => {
    const grid = view?.current
    if (!grid) {
      setLift(0)
      return
    }
    // A browser can bring the whole grid into its page's scroller.
    const element = grid as unknown as Partial<HTMLElement>
    element.scrollIntoView?.({block: 'nearest'})
    grid.measureInWindow((_x, y, _width, gridHeight) =>
      setLift(lift => Math.min(height, Math.max(0, y + lift + gridHeight + 8 - (window.height - height)))),
    )
  }, [view, height, window.height])
  return lift
}

const styles = StyleSheet.create({
  dock: {
    position: 'absolute',
    left: 0,
    right: 0,
    backgroundColor: '#EDEDED',
  },
})
