import {type ReactNode, useImperativeHandle, useRef} from 'react'
import Swipeable, {type SwipeableMethods} from 'react-native-gesture-handler/ReanimatedSwipeable'
import Animated, {type SharedValue, useAnimatedStyle} from 'react-native-reanimated'
import {enough, friction, type PushAsideProps} from './shared'

/** What can be pushed to the left. */
export function PushAside({ref, isMovable, behind, onTurn, children}: PushAsideProps) {
  const row = useRef<SwipeableMethods>(null)
  useImperativeHandle(ref, () => ({close: () => row.current?.close()}))
  return (
    <Swipeable
      ref={row}
      enabled={isMovable}
      friction={friction}
      rightThreshold={enough}
      overshootRight={false}
      onSwipeableWillOpen={() => onTurn(true)}
      onSwipeableWillClose={() => onTurn(false)}
      renderRightActions={isMovable ? progress => <Behind progress={progress}>{behind}</Behind> : undefined}
    >
      {children}
    </Swipeable>
  )
}

function Behind({progress, children}: {progress: SharedValue<number>; children: ReactNode}) {
  // It lies there all the time; at rest its colour would shine through at a card's round corners.
  const hiddenAtRest = useAnimatedStyle(() => ({opacity: progress.value > 0 ? 1 : 0}))
  return <Animated.View style={hiddenAtRest}>{children}</Animated.View>
}
