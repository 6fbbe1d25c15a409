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
