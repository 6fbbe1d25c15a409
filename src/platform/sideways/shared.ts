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
export function useMore(wide: Wide) {
  const {width} = wide
  const seen = useRef({x: 0, visible: width}).current
  // A layout may be told of late, when the table has another width by then.
  const latest = useRef(wide)
  latest.current = wide
  function look(now: Partial<typeof seen>) {
    Object.assign(seen, now)
    const {width, onMore} = latest.current
    // The last points are the margin of a cell or the frame around the table.
    onMore?.(seen.x + seen.visible < width - 8)
  }
  useEffect(() => look({}), [width])
  return {
    onLayout: ({nativeEvent}: LayoutChangeEvent) => look({visible: nativeEvent.layout.width}),
    scrolled: (x: number) => look({x}),
  }
}
