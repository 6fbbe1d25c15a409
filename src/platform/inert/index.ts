import {useEffect, useMemo, useRef} from 'react'
import type {ViewInstance} from 'react-native'

/** Takes a view out of reach of keys and screen readers while `isInert`, and gives the focus back afterwards. */
export function useInert(isInert: boolean) {
  const view = useRef<ViewInstance>(null)
  // Noted while drawing: what comes up above may take the focus as soon as it is there.
  const focused = useMemo(() => (isInert ? (document.activeElement as HTMLElement | null) : null), [isInert])
  useEffect(() => {
    const element = view.current as unknown as HTMLElement | null
    if (!isInert || !element) return
    // Browsers of five years ago know only what screen readers go by.
    const mark = 'inert' in element ? 'inert' : 'aria-hidden'
    element.setAttribute(mark, 'true')
    return () => {
      element.removeAttribute(mark)
      if (focused && element.contains(focused)) focused.focus({preventScroll: true})
    }
  }, [isInert, focused])
  return view
}
