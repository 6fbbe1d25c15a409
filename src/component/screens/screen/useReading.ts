import {NavigationContext} from '@react-navigation/native'
import {useCallback, useContext, useEffect, useRef} from 'react'
import {busy} from '@/component/dialogs/busy'

type Reading = {work: () => Promise<any>; options?: Parameters<typeof busy>[1]}

/**
 * `busy` for what a screen or a sheet reads. The way back works meanwhile; with `letsTouch` all does, where nothing that
 * is half there can be acted upon. Whoever leaves, or opens another screen, takes the sign along and hears of no failure,
 * unless he comes back before the answer.
 */
export function useReading(): typeof busy {
  // A sheet has none.
  const navigation = useContext(NavigationContext)
  const visit = useRef(new AbortController())
  const newest = useRef<Reading>(undefined)
  const read = useCallback(
    async (work: Reading['work'], options?: Reading['options']) => {
      const isInFront = navigation?.isFocused()
      if (isInFront === false) visit.current.abort()
      else if (isInFront && visit.current.signal.aborted) visit.current = new AbortController()
      let answer: Promise<any> | undefined
      const mine = {work: () => (answer ??= work()), options}
      if (!options?.quiet) newest.current = mine
      const outcome = await busy(mine.work, {letsTouch: 'back', ...options, left: visit.current.signal})
      if (newest.current === mine) newest.current = undefined
      return outcome
    },
    [navigation],
  )
  useEffect(() => {
    const leave = () => visit.current.abort()
    const comeBack = () => {
      if (newest.current && visit.current.signal.aborted) read(newest.current.work, newest.current.options)
    }
    const stops = [navigation?.addListener('blur', leave), navigation?.addListener('focus', comeBack)]
    return () => {
      for (const stop of stops) stop?.()
      leave()
    }
  }, [navigation, read])
  return read
}
