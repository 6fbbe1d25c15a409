import {useRef} from 'react'

const mostBetweenTaps = 500

/** Runs something after so many taps that follow each other quickly. */
export function useQuickTaps(taps: number, run: () => void) {
  const series = useRef({count: 0, last: 0})
  return () => {
    const {count, last} = series.current
    const now = Date.now()
    const next = now - last <= mostBetweenTaps ? count + 1 : 1
    series.current = {count: next % taps, last: now}
    if (next === taps) run()
  }
}
