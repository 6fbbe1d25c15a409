import {useEffect, useRef} from 'react'
import type {TextInstance} from 'react-native'

const smallest = 0.5

/** For a text that stays in one line: where there is too little room, or letters are large, its own get smaller. */
export function useOneLine(text?: string | number) {
  const ref = useRef<TextInstance>(null)
  const fitted = useRef<Fitted>({own: '', now: ''})
  useEffect(() => {
    const element = ref.current as unknown as HTMLElement | null
    if (!element || !globalThis.ResizeObserver) return
    const observer = new ResizeObserver(() => fit(element, fitted.current))
    observer.observe(element)
    // A text that was made smaller has the room that it needs, however much more there is now.
    if (element.parentElement) observer.observe(element.parentElement)
    return () => observer.disconnect()
  }, [text])
  return {ref, numberOfLines: 1}
}

/** The size that the text was given, and the one that it has here. */
type Fitted = {own: string; now: string}

function fit(element: HTMLElement, fitted: Fitted) {
  const {style} = element
  if (style.fontSize !== fitted.now) fitted.own = style.fontSize
  style.fontSize = fitted.own
  if (isCut(element)) {
    // As much as there is: once it fits it may be as narrow as its text.
    const room = element.clientWidth
    const shown = sizeOf(element)
    style.fontSize = `${shown}px`
    // A browser that draws all texts larger tells the size that it draws, and enlarges whatever it is given.
    const size = (shown * shown) / sizeOf(element)
    style.fontSize = `${size}px`
    for (let share = 1; share > smallest && (element.scrollWidth > room || isCut(element)); ) {
      share = Math.max(smallest, (share * room) / element.scrollWidth - 0.01)
      style.fontSize = `${size * share}px`
    }
  }
  fitted.now = style.fontSize
}

/** Both widths are told in whole points: where half a point is lacking, two letters would be. */
function isCut(element: HTMLElement) {
  const text = document.createRange()
  text.selectNodeContents(element)
  const isWider = text.getBoundingClientRect().width > element.getBoundingClientRect().width
  return isWider || element.scrollWidth > element.clientWidth
}

const sizeOf = (element: HTMLElement) => Number.parseFloat(getComputedStyle(element).fontSize)
