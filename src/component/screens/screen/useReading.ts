import {NavigationContext} from '@react-navigation/native'
import {useCallback, useContext, useEffect, useRef} from 'react'
import {busy} from '@/component/dialogs/busy'

/**
 * `busy` for what a screen or a sheet reads. The way back works meanwhile; with `letsTouch` all does, where nothing that
 * is half there can be acted upon. Whoever leaves, or opens another screen, takes the sign along and hears of no failure.
 */
export function useReading(): typeof busy {
  // A sheet has none.
  const navigation = useContext(NavigationContext)
  const visit = useRef(new AbortController())
  useEffect(() => {
    const leave = () => visit.current.abort()
    const stop = navigation?.addListener('blur', leave)
    return () => {
      stop?.()
      leave()
    }
  }, [navigation])
  return useCallback(
    (work, options) => {
      const isInFront = navigation?.isFocused()
      if (isInFront === false) visit.current.abort()
      else if (isInFront && visit.current.signal.aborted) visit.current = new AbortController()
      return busy(work, {letsTouch: 'back', ...options, left: visit.current.signal})
    },
    [navigation],
  )
}
