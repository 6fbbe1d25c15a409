import {useEffect, useRef} from 'react'
import {Platform, type ViewInstance} from 'react-native'

const steps: Record<string, number> = {ArrowLeft: -1, ArrowUp: -1, ArrowRight: 1, ArrowDown: 1}

/** Only a browser sends these, and only there do they come with a page's elements. */
type KeyEvent = {nativeEvent: {key: string}; currentTarget: unknown; preventDefault: () => void}

function moveFocus(event: KeyEvent, role: string) {
  const step = steps[event.nativeEvent.key]
  if (!step) return
  const items = [...(event.currentTarget as HTMLElement).querySelectorAll<HTMLElement>(`[role=${role}]`)]
  const next = items[(items.indexOf(document.activeElement as HTMLElement) + step + items.length) % items.length]
  event.preventDefault()
  next?.focus()
  return next
}

/** Arrow keys walk through the tabs of a strip; each opens as it gets the focus. */
export const onTabKey = (event: KeyEvent) => moveFocus(event, 'tab')?.click()

/** For the view with `role="menu"`: arrow keys walk through its entries, Enter chooses. */
export function useMenuKeys() {
  const ref = useRef<ViewInstance>(null)
  useEffect(() => {
    if (Platform.OS !== 'web') return
    // Not at once: the page behind first has to remember what had the focus.
    const frame = requestAnimationFrame(() =>
      (ref.current as unknown as HTMLElement | null)?.querySelector<HTMLElement>('[role=menuitem]')?.focus(),
    )
    return () => cancelAnimationFrame(frame)
  }, [])
  return {ref, onKeyDown: onMenuKey}
}

function onMenuKey(event: KeyEvent) {
  moveFocus(event, 'menuitem')
}
