import {type ReactNode, useEffect, useRef, useState} from 'react'
import {Platform, ScrollView, type ScrollViewInstance, type StyleProp, View, type ViewStyle} from 'react-native'
import type {Active} from './strip'

type Props = {
  pages: ReactNode[]
  active: Active
  onChoose: (index: number) => void
  /** Whether a page slides in when its tab is chosen. */
  animated?: boolean
  swipeable?: boolean
  /** How far a page must be pushed for the next one to come. */
  distanceToChangeTab?: number
  style?: StyleProp<ViewStyle>
}

/** One page for each tab, side by side. */
export function Pages({pages, active, onChoose, ...props}: Props) {
  const {animated = true, swipeable = true, distanceToChangeTab = 60} = props
  const scroller = useRef<ScrollViewInstance>(null)
  const [width, setWidth] = useState(0)
  const position = useRef(0)
  const dragStart = useRef(0)

  const show = ({index}: Active) => scroller.current?.scrollTo({x: index * width, y: 0, animated})
  const latest = useRef(show)
  latest.current = show
  useEffect(() => latest.current(active), [active, width])

  function begin() {
    dragStart.current = position.current
  }
  function end() {
    const way = position.current - dragStart.current
    const next = active.index + Math.sign(way)
    if (Math.abs(way) >= distanceToChangeTab && pages[next] !== undefined) onChoose(next)
    else show(active)
  }
  // react-native-web does not tell when a drag of a scroller begins and ends.
  const drag =
    Platform.OS === 'web'
      ? {onTouchStart: begin, onTouchEnd: end}
      : {onScrollBeginDrag: begin, onScrollEndDrag: end, pagingEnabled: true}

  return (
    <View style={props.style} onLayout={({nativeEvent}) => setWidth(nativeEvent.layout.width)}>
      <ScrollView
        ref={scroller}
        testID="content-scroll-view"
        horizontal
        bounces={false}
        scrollEnabled={swipeable}
        scrollsToTop={false}
        directionalLockEnabled
        showsHorizontalScrollIndicator={false}
        keyboardDismissMode="on-drag"
        scrollEventThrottle={16}
        onScroll={({nativeEvent}) => {
          position.current = nativeEvent.contentOffset.x
        }}
        {...drag}
      >
        {pages.map((page, index) => (
          <View key={index} style={{width}} aria-hidden={index !== active.index}>
            {page}
          </View>
        ))}
      </ScrollView>
    </View>
  )
}
