import {useRef} from 'react'
import {Platform, type ScrollViewProps} from 'react-native'

type Drag = {
  onBegin?: () => void
  /** How far it was dragged: above 0 towards what follows. */
  onEnd: (way: number) => void
}

/** For a scroller with pages side by side, which itself decides where a drag ends: `<ScrollView {...drag} />`. */
export function useSidewaysDrag({onBegin, onEnd}: Drag): ScrollViewProps {
  const position = useRef(0)
  const start = useRef(0)
  function begin() {
    start.current = position.current
    onBegin?.()
  }
  const end = () => onEnd(position.current - start.current)
  return {
    horizontal: true,
    showsHorizontalScrollIndicator: false,
    scrollEventThrottle: 16,
    onScroll({nativeEvent}) {
      position.current = nativeEvent.contentOffset.x
    },
    // react-native-web does not tell when a drag of a scroller begins and ends.
    ...(Platform.OS === 'web'
      ? {onTouchStart: begin, onTouchEnd: end}
      : {onScrollBeginDrag: begin, onScrollEndDrag: end, pagingEnabled: true}),
  }
}
