import {createContext, type ReactNode, useContext, useMemo, useRef, useState} from 'react'
import {Animated, type LayoutChangeEvent, Platform, ScrollView, View} from 'react-native'
import {type SidewaysListProps, type SidewaysProps, type StillProps, useMore} from './shared'

/** How far cells move to stay where they are. */
const still = new Animated.Value(0)
const Moves = createContext<Record<'left' | 'right', Animated.Node>>({left: still, right: still})

let draggedAt = 0
/** Android takes the end of a drag for a tap on the row below the finger. */
export const isJustDragged = () => Platform.OS === 'android' && Date.now() - draggedAt < 500

type FrameProps = {width: number; onMore?: (hasMore: boolean) => void; isList?: boolean; children: ReactNode}

function Frame({children, isList, ...wide}: FrameProps) {
  const {width} = wide
  const {onLayout, scrolled} = useMore(wide)
  const [visible, setVisible] = useState(width)
  const x = useRef(new Animated.Value(0)).current
  const moves = useMemo(
    () => ({left: x, right: Animated.subtract(x, Math.max(0, width - visible))}),
    [x, width, visible],
  )
  function measure(event: LayoutChangeEvent) {
    setVisible(event.nativeEvent.layout.width)
    onLayout(event)
  }
  return (
    <Moves value={moves}>
      <Animated.ScrollView
        horizontal
        bounces={false}
        nestedScrollEnabled
        showsHorizontalScrollIndicator={false}
        keyboardShouldPersistTaps="handled"
        scrollEventThrottle={16}
        onLayout={measure}
        onScrollEndDrag={() => {
          draggedAt = Date.now()
        }}
        onScroll={Animated.event([{nativeEvent: {contentOffset: {x}}}], {
          useNativeDriver: true,
          listener: ({nativeEvent}: any) => scrolled(nativeEvent.contentOffset.x),
        })}
        style={{flexGrow: 1, flexShrink: 1}}
      >
        <View style={{width: Math.max(width, visible)}}>{children}</View>
      </Animated.ScrollView>
    </Moves>
  )
}

export const Sideways = ({header, children, ...wide}: SidewaysProps) => (
  <Frame {...wide}>
    <ScrollView nestedScrollEnabled bounces={false} stickyHeaderIndices={[0]} keyboardShouldPersistTaps="handled">
      <View>{header}</View>
      {children}
    </ScrollView>
  </Frame>
)

export const SidewaysList = ({children, ...wide}: SidewaysListProps) => <Frame {...wide}>{children({})}</Frame>

export function Still({side = 'left', style, ...rest}: StillProps) {
  const translateX = useContext(Moves)[side]
  return <Animated.View {...rest} style={[style, {zIndex: 1, transform: [{translateX}]}]} />
}
