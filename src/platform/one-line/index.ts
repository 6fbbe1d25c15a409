import {useEffect, useRef} from 'react'
import type {TextInstance} from 'react-native'

const smallest = 0.6

/** For a text that stays in one line: where there is too little room, or letters are large, its own get smaller. */
export function useOneLine(text?: string | number) {
  const ref = useRef<TextInstance>(null)
  useEffect(() => {
    const element = ref.current as unknown as HTMLElement | null
    if (!element || !globalThis.ResizeObserver) return
    const observer = new ResizeObserver(() => fit(element))
    observer.observe(element)
    return () => observer.disconnect()
  }, [text])
  return {ref, numberOfLines: 1}
}

function fit(element: HTMLElement) {
  const {style} = element
  style.fontSize = ''
  if (element.scrollWidth <= element.clientWidth) return
  const size = Number.parseFloat(getComputedStyle(element).fontSize)
  for (let share = 1; share > smallest && element.scrollWidth > element.clientWidth; ) {
    share = Math.max(smallest, (share * element.clientWidth) / element.scrollWidth - 0.01)
    style.fontSize = `${size * share}px`
  }
}
