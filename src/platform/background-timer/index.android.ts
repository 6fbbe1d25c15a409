import {createWorkletRuntime, scheduleOnRN, scheduleOnRuntime, type WorkletRuntime} from 'react-native-worklets'

let clock: WorkletRuntime | undefined
let lastTimer = 0
const actions = new Map<number, () => void>()

function ring(timer: number) {
  const action = actions.get(timer)
  actions.delete(timer)
  action?.()
}

function start(timer: number, milliseconds: number) {
  'worklet'
  setTimeout(() => scheduleOnRN(ring, timer), milliseconds)
}

/** Android stops the app's own timers when it leaves the screen; those of a second runtime go on. */
export function after(milliseconds: number, action: () => void): () => void {
  clock ??= createWorkletRuntime({name: 'background-timer'})
  const timer = ++lastTimer
  actions.set(timer, action)
  scheduleOnRuntime(clock, start, timer, milliseconds)
  return () => void actions.delete(timer)
}
