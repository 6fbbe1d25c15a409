import {useEffect, useRef} from 'react'
import type {ViewInstance} from 'react-native'

/** Takes a view out of reach of keys and screen readers while `isInert`, and gives the focus back afterwards. */
export function useInert(isInert: boolean) {
  const view = useRef<ViewInstance>(null)
  useEffect(() => {
    const element = view.current as unknown as HTMLElement | null
    if (!isInert || !element) return
    const focused = document.activeElement as HTMLElement | null
    element.inert = true
    return () => {
      element.inert = false
      if (focused && element.contains(focused)) focused.focus({preventScroll: true})
    }
  }, [isInert])
  return view
}
