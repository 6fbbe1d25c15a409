import {useEffect, useRef} from 'react'
import {Platform, type ViewInstance, type ViewProps} from 'react-native'

const steps: Record<string, number> = {ArrowDown: 1, ArrowUp: -1}
const rowsOfLists = '[role=list] [tabindex="0"], [role=tree] [role=treeitem]'

/**
 * For the view around a list with `role="list"` or a tree. In a browser the up and down keys walk through its rows,
 * from the search field above them too, and the space bar ticks. `takesFocus` lets that begin without a click, for a
 * sheet that has just opened.
 */
export function useListKeys({takesFocus = false} = {}) {
  const ref = useRef<ViewInstance>(null)
  useEffect(() => {
    const view = ref.current as unknown as HTMLElement | null
    if (Platform.OS !== 'web' || !takesFocus || !view || view.contains(document.activeElement)) return
    view.focus({preventScroll: true})
  }, [takesFocus])
  return Platform.OS === 'web' ? {ref, onKeyDownCapture: walk, tabIndex: -1 as const, style: noFrame} : {ref}
}

const noFrame = {outlineStyle: 'none'} as unknown as ViewProps['style']

const walk: ViewProps['onKeyDown'] = event => {
  const {key, currentTarget, target, nativeEvent} = event as unknown as KeyboardEvent & {nativeEvent: KeyboardEvent}
  // The same keys choose among the characters that an input method offers.
  if (nativeEvent.isComposing) return
  const around = currentTarget as HTMLElement
  // A submitted search field lets go of the focus, which then belongs to what was found.
  if (key === 'Enter' && (target as HTMLElement).tagName === 'INPUT') around.focus({preventScroll: true})
  const step = steps[key]
  if (!step) return
  event.preventDefault()
  const rows = [...around.querySelectorAll<HTMLElement>(rowsOfLists)]
  rows[Math.max(0, rows.indexOf(document.activeElement as HTMLElement) + step)]?.focus()
}

/** A browser's Pressable takes the space bar for buttons only; whoever ticks a box expects it there as well. */
export const tickBySpace: ViewProps['onKeyDown'] = event => {
  const {key, currentTarget} = event as unknown as KeyboardEvent
  if (Platform.OS !== 'web' || key !== ' ') return
  event.preventDefault()
  ;(currentTarget as HTMLElement).click()
}
