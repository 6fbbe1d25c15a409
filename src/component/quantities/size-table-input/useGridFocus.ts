import {autorun} from 'mobx'
import {useEffect, useRef} from 'react'
import {Platform, type ViewInstance} from 'react-native'
import type {Typing} from './typing'

/**
 * For the Tab key the cells are one stop: the focus stays with them all, and the keys choose the cell. Screen readers are
 * told what is typed there.
 */
export function useGridFocus(id: string, {place, readShown}: Typing, chooseFirst: () => void) {
  const chosen = place.get()
  const cells = useRef<ViewInstance>(null)
  const chosenId = chosen && `${id}-${chosen.row}-${chosen.column}`
  useEffect(() => {
    const element = cells.current as unknown as HTMLElement | null
    if (Platform.OS !== 'web' || !element || !chosenId) return
    if (document.activeElement !== element) element.focus({preventScroll: true})
    return autorun(() => document.getElementById(chosenId)?.setAttribute('aria-valuetext', readShown() || '无'))
  }, [chosenId, readShown])
  if (Platform.OS !== 'web') return {ref: cells}
  return {
    ref: cells,
    tabIndex: 0 as const,
    'aria-activedescendant': chosenId,
    // A mouse that presses a cell focuses them too, and chooses by itself.
    onFocus({target}: {target: unknown}) {
      if (!chosen && (target as HTMLElement).matches(':focus-visible')) chooseFirst()
    },
  }
}
