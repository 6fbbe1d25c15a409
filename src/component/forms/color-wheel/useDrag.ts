import {useRef} from 'react'
import type {GestureResponderEvent, ViewProps} from 'react-native'

/** Neither scrolls the page nor marks texts; React Native's types do not know the first one. */
const style = {touchAction: 'none', userSelect: 'none'} as ViewProps['style']

/** For a view that follows the finger or the mouse from where it goes down, also past the view's edge. */
export function useDrag(onMove: (x: number, y: number) => void, onEnd: () => void): ViewProps {
  const corner = useRef({x: 0, y: 0})
  const follow = ({nativeEvent: {pageX, pageY}}: GestureResponderEvent) =>
    onMove(pageX - corner.current.x, pageY - corner.current.y)
  return {
    style,
    onStartShouldSetResponder: () => true,
    onResponderTerminationRequest: () => false,
    onResponderGrant(event) {
      const {pageX, pageY, locationX, locationY} = event.nativeEvent
      corner.current = {x: pageX - locationX, y: pageY - locationY}
      follow(event)
    },
    onResponderMove: follow,
    onResponderRelease: onEnd,
    onResponderTerminate: onEnd,
  }
}
