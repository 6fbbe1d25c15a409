import {type RefObject, useEffect, useState} from 'react'
import {Platform, type ViewInstance} from 'react-native'

/**
 * In a browser: tells whether a mouse is over the row, and keeps the click that ends a mouse's drag from opening a row
 * that was only pushed aside.
 */
export function useMouse(view: RefObject<ViewInstance | null>) {
  const [isOver, setOver] = useState(false)
  useEffect(() => {
    const element = view.current as unknown as HTMLElement | null
    if (Platform.OS !== 'web' || !element) return
    const listening = new AbortController()
    const {signal} = listening
    let pressedAt = 0
    const press = (event: PointerEvent) => {
      pressedAt = event.clientX
    }
    const click = (event: MouseEvent) => {
      if (event.detail > 0 && Math.abs(event.clientX - pressedAt) > 8) event.stopPropagation()
    }
    const enter = (event: PointerEvent) => setOver(event.pointerType === 'mouse')
    element.addEventListener('pointerdown', press, {capture: true, signal})
    element.addEventListener('click', click, {capture: true, signal})
    element.addEventListener('pointerenter', enter, {signal})
    element.addEventListener('pointerleave', () => setOver(false), {signal})
    return () => listening.abort()
  }, [view])
  return isOver
}
