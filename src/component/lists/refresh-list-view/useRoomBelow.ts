import {useEffect, useReducer, useRef, useState} from 'react'
import type {LayoutChangeEvent} from 'react-native'
import type {RefreshState} from './refreshState'

/** Longer than a list takes to draw its next few rows. */
const drawingMs = 150

/**
 * A list tells of its end when one scrolls there, and rows that leave room below them can't be scrolled. `askNext` is
 * called when all of them are drawn and there is still room.
 */
export function useRoomBelow(refreshState: RefreshState, askNext: () => void) {
  /** Under another screen a browser's list has none. */
  const heights = useRef({list: -1, rows: 0}).current
  const [, drawAgain] = useReducer((times: number) => times + 1, 0)
  const [scrolls, setScrolls] = useState(false)
  const drawing = useRef<ReturnType<typeof setTimeout>>(undefined)
  const latest = useRef(askNext)
  latest.current = askNext

  const look = useRef(() => {
    setScrolls(heights.list > 0 && heights.rows > heights.list)
    clearTimeout(drawing.current)
    drawing.current = setTimeout(() => {
      if (heights.list > 0 && heights.rows <= heights.list) latest.current()
    }, drawingMs)
  }).current

  useEffect(() => {
    look()
    return () => clearTimeout(drawing.current)
  }, [refreshState, look])

  return {
    /** Whether there are more rows than the list shows at once. */
    scrolls,
    onLayout({nativeEvent}: LayoutChangeEvent) {
      // Whoever comes back to a list that was still moving might see no row until he scrolls.
      if (heights.list === 0) setTimeout(drawAgain, drawingMs)
      heights.list = nativeEvent.layout.height
      look()
    },
    onContentSizeChange(_width: number, height: number) {
      heights.rows = height
      look()
    },
  }
}
