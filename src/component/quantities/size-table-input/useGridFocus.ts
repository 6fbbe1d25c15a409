import {useEffect, useRef} from 'react'
import {Platform, type ViewInstance} from 'react-native'
import type {Place} from './grid'

/** For the Tab key the cells are one stop: the focus stays with them all, and the keys choose the cell. */
export function useGridFocus(id: string, chosen: Place | undefined, chooseFirst: () => void) {
  const cells = useRef<ViewInstance>(null)
  const chosenId = chosen && `${id}-${chosen.row}-${chosen.column}`
  useEffect(() => {
    const element = cells.current as unknown as HTMLElement | null
    if (Platform.OS !== 'web' || !element || !chosenId) return
    if (document.activeElement !== element) element.focus({preventScroll: true})
  }, [chosenId])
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
