import {useEffect, useRef} from 'react'
import {handlerOf} from '@/component/screens/screen'
import {useGlobalData} from '@/core/inject'
import {UserStore} from '@/core/session/userStore'

/**
 * A chooser that lacks a record opens its form with a `quickAddHandler`. That hears of the new record, or of nothing
 * when the form is left without one, by whatever way: the chooser then opens again.
 */
export function useQuickAdd(given?: Parameters<typeof handlerOf>[0]) {
  const handler = handlerOf(given)
  const isTold = useRef(!handler)
  const latest = useRef(handler)
  latest.current = handler

  useEffect(
    () => () => {
      const isSignedIn = !!useGlobalData(UserStore).user.sessionId
      if (!isTold.current && isSignedIn) latest.current?.()
    },
    [],
  )
  return (
    handler &&
    ((record: unknown) => {
      isTold.current = true
      handler(record)
    })
  )
}
