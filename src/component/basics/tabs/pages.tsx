import {type ReactNode, useEffect, useRef, useState} from 'react'
import {ScrollView, type ScrollViewInstance, type StyleProp, View, type ViewStyle} from 'react-native'
import {useSidewaysDrag} from '@/component/basics/sideways-drag'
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

  const show = ({index}: Active) => scroller.current?.scrollTo({x: index * width, y: 0, animated})
  const latest = useRef(show)
  latest.current = show
  useEffect(() => latest.current(active), [active, width])

  const drag = useSidewaysDrag({
    onEnd(way) {
      const next = active.index + Math.sign(way)
      if (Math.abs(way) >= distanceToChangeTab && pages[next] !== undefined) onChoose(next)
      else show(active)
    },
  })

  return (
    <View style={props.style} onLayout={({nativeEvent}) => setWidth(nativeEvent.layout.width)}>
      <ScrollView
        ref={scroller}
        testID="content-scroll-view"
        {...drag}
        bounces={false}
        scrollEnabled={swipeable}
        scrollsToTop={false}
        directionalLockEnabled
        keyboardDismissMode="on-drag"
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
