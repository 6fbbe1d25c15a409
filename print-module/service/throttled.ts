import {printHost} from '../engine/host'

/** Runs at once, then at most once in so many milliseconds; the last call that had to wait is made up for. */
export function throttled<Args extends unknown[]>(milliseconds: number, action: (...args: Args) => void) {
  let waiting: Args | undefined
  let isResting = false
  function run(args: Args) {
    isResting = true
    printHost().after(milliseconds, () => {
      isResting = false
      const next = waiting
      waiting = undefined
      if (next) run(next)
    })
    action(...args)
  }
  return (...args: Args) => {
    if (isResting) waiting = args
    else run(args)
  }
}
