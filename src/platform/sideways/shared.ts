import {type ReactElement, type ReactNode, useEffect, useRef} from 'react'
import type {FlatListProps, LayoutChangeEvent, ViewProps} from 'react-native'

type Wide = {
  /** Of what scrolls. */
  width: number
  /** Hears whether more follows at the right. */
  onMore?: (hasMore: boolean) => void
}

export type SidewaysProps = Wide & {
  /** Stays in sight where the rows have to scroll by themselves. */
  header: ReactNode
  children: ReactNode
}

type ScrollerProps = Pick<
  FlatListProps<unknown>,
  'style' | 'contentContainerStyle' | 'onScroll' | 'scrollEventThrottle'
>

export type SidewaysListProps = Wide & {
  /** A list that takes the properties it is given. */
  children: (scroller: ScrollerProps) => ReactElement
}

export type StillProps = ViewProps & {side?: 'left' | 'right'}

/** Tells of more at the right whenever the place or the way it is scrolled changes. */
export function useMore({width, onMore}: Wide) {
  const seen = useRef({x: 0, visible: width}).current
  function look(now: Partial<typeof seen>) {
    Object.assign(seen, now)
    onMore?.(seen.x + seen.visible < width - 1)
  }
  useEffect(() => look({}), [width])
  return {
    onLayout: ({nativeEvent}: LayoutChangeEvent) => look({visible: nativeEvent.layout.width}),
    scrolled: (x: number) => look({x}),
  }
}
