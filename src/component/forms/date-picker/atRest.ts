import {useEffect, useReducer, useRef} from 'react'

/** The wheels that a finger has set going, and what waits for them. */
const turning = new Set<object>()
const waiting = new Set<() => void>()

/** No wheel turns longer; a phone that doesn't tell of its rest must not stop the user. */
const longest = 1500

function stop(wheel: object) {
  if (!turning.delete(wheel) || turning.size) return
  for (const go of waiting) go()
  waiting.clear()
}

/** A wheel says when it begins to turn, and when it rests: that counts once what it has come to is drawn. */
export function useTurning() {
  const wheel = useRef({}).current
  const [rests, rest] = useReducer((times: number) => times + 1, 0)
  useEffect(() => stop(wheel), [rests, wheel])
  useEffect(() => () => stop(wheel), [wheel])
  return {begin: () => void turning.add(wheel), rest}
}

/** What is pressed beside wheels that still turn means the values at which they come to rest. */
export function useAtRest(press: () => unknown) {
  const latest = useRef(press)
  latest.current = press
  return async () => {
    if (turning.size)
      await new Promise<void>(go => {
        waiting.add(go)
        setTimeout(go, longest)
      })
    latest.current()
  }
}
