import {useState} from 'react'
import type {ScrollViewProps} from 'react-native'
import {thinLine} from '@/component/basics/divider-line'
import {store} from '@/core/store'

/** In points. The first rows are drawn before the page is laid out. */
const least = 600

/** From a page's top, in points. */
type Part = {from: number; to: number}

/** The part of a page that is near the screen: what is in sight, and a screen before and after it. */
@store
export class NearScreen {
  from = 0
  to = 2 * least
  /** No more than what is in sight now or within half a screen. */
  inSight: Part = {from: 0, to: 1.5 * least}

  /** It changes with each half screen, so that little is drawn at a time. */
  look(top: number, height: number) {
    const step = Math.max(height, least) / 2
    const first = Math.floor(top / step)
    this.from = (first - 2) * step
    this.to = (first + 5) * step
    this.inSight = {from: first * step, to: (first + 3) * step}
  }
}

/** For a page whose one table may have thousands of rows: `near` goes to the table, `scroller` to what scrolls. */
export function useNearScreen() {
  const [both] = useState(() => {
    const near = new NearScreen()
    const seen = {top: 0, height: 0, content: Infinity}
    const look = (now: Partial<typeof seen>) => {
      Object.assign(seen, now)
      // Where rows have left, the page stands higher, also if nobody says so.
      near.look(Math.max(0, Math.min(seen.top, seen.content - seen.height)), seen.height)
    }
    const scroller: ScrollViewProps = {
      scrollEventThrottle: 50,
      onLayout: ({nativeEvent}) => look({height: nativeEvent.layout.height}),
      onScroll: ({nativeEvent}) => look({top: nativeEvent.contentOffset.y}),
      onContentSizeChange: (_width, content) => look({content}),
    }
    return {near, scroller}
  })
  return both
}

type Lengths = {
  /** From the table's top. */
  top: number
  count: number
  rowHeight: number
}

/** Which of a group's rows are drawn, and what room the others keep before and after them. */
export function rowsNear({top, count, rowHeight}: Lengths, {from, to}: Part) {
  const length = rowHeight + thinLine
  const within = (place: number) => Math.max(0, Math.min(count, place))
  const first = within(Math.floor((from - top) / length))
  const end = Math.max(first, within(Math.ceil((to - top) / length)))
  return {first, end}
}
