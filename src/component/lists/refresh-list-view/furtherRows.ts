import {startTransition} from 'react'
// @ts-expect-error Only the browser's version still has an InteractionManager.
import {InteractionManager, VirtualizedList} from 'react-native'

// How lists draw their further rows in a browser, where a finger waits for whatever is being drawn.

// They do so when the browser is idle, which Chromium puts off for two seconds after a touch. With a limit, in
// milliseconds, they do so at once.
InteractionManager.setDeadline(16)

type List = {
  setState: (change: unknown, done?: () => void) => void
  /** The last rows are in sight, or will be in a moment. */
  _hiPriInProgress: boolean
}
type Round = {next?: unknown}
type Scrolled = {nativeEvent: {layoutMeasurement: {width: number; height: number}}}

const list: List = VirtualizedList.prototype as any
const {setState} = list
const rounds = new WeakMap<List, Round>()

/**
 * Bit by bit, and one round after another: while one is being drawn the list asks for more, which would come all at once.
 * Only what a finger is about to reach is drawn at once: it would see nothing there.
 */
list.setState = function (this: List, change) {
  if (this._hiPriInProgress) return setState.call(this, change)
  const current = rounds.get(this)
  if (current) {
    current.next = change
    return
  }
  const round: Round = {}
  rounds.set(this, round)
  const end = () => {
    rounds.delete(this)
    if (round.next) this.setState(round.next)
  }
  startTransition(() => setState.call(this, change, end))
}

/**
 * A list hears where it stands once more 100 ms after it was scrolled. Under a screen that was opened meanwhile it has no
 * size and stands nowhere: it would draw its first rows, and who comes back would see none until he scrolls.
 */
Object.defineProperty(list, '_onScroll', {
  set(this: List, hear: (event: Scrolled) => void) {
    const value = (event: Scrolled) => {
      const {width, height} = event.nativeEvent.layoutMeasurement
      if (width || height) hear(event)
    }
    Object.defineProperty(this, '_onScroll', {value})
  },
})
