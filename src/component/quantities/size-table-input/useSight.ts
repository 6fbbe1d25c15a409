import {useMemo, useRef, useState} from 'react'
import {Animated, type LayoutChangeEvent, Platform, type ScrollViewInstance} from 'react-native'
import {useMore} from '@/platform/sideways/shared'
import {type GridLayout, leftOf, type Place, type Size} from './grid'

/** Turns on like a page when the stretch from `start` to `end` is not seen whole: what comes next is then in sight too. */
const turned = (offset: number, room: number, start: number, end: number) =>
  end > offset + room ? start : start < offset ? Math.max(0, end - room) : offset

/** The grid's two scrollers: what stands still above and below follows the sideways one, and the chosen cell stays in sight. */
export function useSight(all: readonly Size[]) {
  const across = useRef<ScrollViewInstance>(null)
  const down = useRef<ScrollViewInstance>(null)
  const scrolledX = useRef(new Animated.Value(0)).current
  const [hasMore, setHasMore] = useState(false)
  const more = useRef(useMore({width: leftOf(all, all.length), onMore: setHasMore})).current
  const sight = useMemo(() => {
    const sight = {x: 0, width: 0, y: 0, height: 0}
    return {
      /** Brings a cell into sight. */
      show({row, column}: Place, {sizes, rowHeight}: GridLayout) {
        const left = leftOf(sizes, column)
        const x = turned(sight.x, sight.width, left, left + (sizes[column]?.width ?? 0))
        if (x !== sight.x) across.current?.scrollTo({x, animated: false})
        const y = turned(sight.y, sight.height, row * rowHeight, (row + 1) * rowHeight)
        if (y !== sight.y) down.current?.scrollTo({y, animated: false})
      },
      follow: {transform: [{translateX: Animated.multiply(scrolledX, -1)}]},
      across: {
        ref: across,
        onScroll: Animated.event<{contentOffset: {x: number}}>([{nativeEvent: {contentOffset: {x: scrolledX}}}], {
          useNativeDriver: Platform.OS !== 'web',
          listener: ({nativeEvent}) => {
            sight.x = nativeEvent.contentOffset.x
            more.scrolled(sight.x)
          },
        }),
        onLayout: (event: LayoutChangeEvent) => {
          sight.width = event.nativeEvent.layout.width
          more.onLayout(event)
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
  }, [scrolledX, more])
  return {sight, hasMore}
}

export type Sight = ReturnType<typeof useSight>['sight']
