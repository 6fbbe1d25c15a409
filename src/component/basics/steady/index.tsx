import {memo, type ReactNode, useRef} from 'react'

type Call = (...args: unknown[]) => unknown

/**
 * A part that is drawn anew only when what it shows has changed, though its owner hands it new functions each time.
 * These must be told of something; what draws has to stay the same function.
 */
export function steady<Props extends object>(Part: (props: Props) => ReactNode) {
  const Still = memo(Part) as unknown as (props: Props) => ReactNode
  return function Steady(props: Props) {
    const latest = useRef(props as Record<string, unknown>)
    latest.current = props as Record<string, unknown>
    const calls = useRef<Record<string, Call>>({})
    const same = Object.entries(props).map(([name, value]) => {
      if (typeof value !== 'function') return [name, value]
      calls.current[name] ??= (...args) => (latest.current[name] as Call | undefined)?.(...args)
      return [name, calls.current[name]]
    })
    return <Still {...(Object.fromEntries(same) as Props)} />
  }
}
