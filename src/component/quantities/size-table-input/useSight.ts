import {useMemo, useRef} from 'react'
import {Animated, type LayoutChangeEvent, Platform, type ScrollViewInstance} from 'react-native'
import {cellHeight, leftOf, type Place, type Size} from './grid'

/** Turns on like a page when the stretch from `start` to `end` is not seen whole: what comes next is then in sight too. */
const turned = (offset: number, room: number, start: number, end: number) =>
  end > offset + room ? start : start < offset ? Math.max(0, end - room) : offset

/** The grid's two scrollers: what stands still above and below follows the sideways one, and the chosen cell stays in sight. */
export function useSight() {
  const across = useRef<ScrollViewInstance>(null)
  const down = useRef<ScrollViewInstance>(null)
  const scrolledX = useRef(new Animated.Value(0)).current
  return useMemo(() => {
    const sight = {x: 0, width: 0, y: 0, height: 0}
    return {
      /** Brings a cell into sight. */
      show({row, column}: Place, sizes: readonly Size[]) {
        const left = leftOf(sizes, column)
        const x = turned(sight.x, sight.width, left, left + (sizes[column]?.width ?? 0))
        if (x !== sight.x) across.current?.scrollTo({x, animated: false})
        const y = turned(sight.y, sight.height, row * cellHeight, (row + 1) * cellHeight)
        if (y !== sight.y) down.current?.scrollTo({y, animated: false})
      },
      follow: {transform: [{translateX: Animated.multiply(scrolledX, -1)}]},
      across: {
        ref: across,
        onScroll: Animated.event<{contentOffset: {x: number}}>([{nativeEvent: {contentOffset: {x: scrolledX}}}], {
          useNativeDriver: Platform.OS !== 'web',
          listener: ({nativeEvent}) => {
            sight.x = nativeEvent.contentOffset.x
          },
        }),
        onLayout: ({nativeEvent}: LayoutChangeEvent) => {
          sight.width = nativeEvent.layout.width
        },
      },
      down: {
        ref: down,
        onScroll: ({nativeEvent}: {nativeEvent: {contentOffset: {y: number}}}) => {
          sight.y = nativeEvent.contentOffset.y
        },
        onLayout: ({nativeEvent}: LayoutChangeEvent) => {
          sight.height = nativeEvent.layout.height
        },
      },
    }
  }, [scrolledX])
}

export type Sight = ReturnType<typeof useSight>
