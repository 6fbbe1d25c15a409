import {useRef} from 'react'

const doubleTap = 1000

/**
 * What has to read something before it opens its sheet or screen would open two after a double tap: the second press is
 * passed over while the first is at it, at most for a second.
 */
export function useOneAtATime<Args extends unknown[]>(work: ((...args: Args) => unknown) | null | undefined) {
  const running = useRef<{since: number}>(null)
  if (!work) return undefined
  return (...args: Args) => {
    if (running.current && Math.abs(Date.now() - running.current.since) < doubleTap) return
    const done = work(...args)
    if (!(done instanceof Promise)) return
    const mine = {since: Date.now()}
    running.current = mine
    void done.finally(() => {
      if (running.current === mine) running.current = null
    })
  }
}
