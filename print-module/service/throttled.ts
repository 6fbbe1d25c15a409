import {printHost} from '../engine/host'

/** Runs at most once in so many milliseconds: at once, at the end of that time with what it was called with last, or both. */
function throttle<Args extends unknown[]>(
  action: (...args: Args) => void,
  milliseconds: number,
  leading: boolean,
  trailing: boolean,
) {
  let waiting: Args | undefined
  let isResting = false
  function rest() {
    isResting = true
    printHost().after(milliseconds, () => {
      isResting = false
      const next = waiting
      waiting = undefined
      if (next) run(next)
    })
  }
  function run(args: Args) {
    rest()
    action(...args)
  }
  return (...args: Args) => {
    if (!isResting && leading) return run(args)
    if (trailing) waiting = args
    if (!isResting) rest()
  }
}

/** The last call that had to wait is made up for. */
export const throttled = <Args extends unknown[]>(milliseconds: number, action: (...args: Args) => void) =>
  throttle(action, milliseconds, true, true)

/** Of two quick taps one counts. */
export const clickThrottle = <Args extends unknown[]>(
  action: (...args: Args) => void,
  wait: number,
  leading = true,
  trailing = false,
) => throttle(action, wait, leading, trailing)
