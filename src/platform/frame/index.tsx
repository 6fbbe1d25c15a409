import {type ReactNode, useEffect} from 'react'
import {followPageKeys} from '@/platform/page-keys'

/** A browser knows gestures by itself. */
export function PhoneFrame({children}: {children: ReactNode}) {
  useEffect(giveWayToKeyboard, [])
  useEffect(followPageKeys, [])
  return children
}

/**
 * The app takes the room that the keyboard leaves, with the field that is typed into in sight. Safari lays its keyboard
 * over the page; other browsers make the page smaller, but look for the field before the app has drawn itself anew.
 */
function giveWayToKeyboard() {
  const {visualViewport: seen, document: page} = globalThis
  if (!seen) return
  keepSize(page)

  function fit() {
    // Two fingers make the page larger: that is no keyboard.
    if (!seen || seen.scale > 1) return
    page.documentElement.style.height = `${seen.height}px`
    scrollTo(0, 0)
    requestAnimationFrame(() => show(page.activeElement))
  }
  seen.addEventListener('resize', fit)
  return () => seen.removeEventListener('resize', fit)
}

function show(field: Element | null) {
  if (!(field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement)) return
  field.style.scrollMargin = '16px'
  field.scrollIntoView({block: 'nearest'})
}

/** iPhones enlarge the page at every field with small letters, unless it says no; two fingers still can. */
function keepSize(page: Document) {
  const size = page.querySelector<HTMLMetaElement>('meta[name=viewport]')
  if (size && CSS.supports('-webkit-touch-callout', 'none')) size.content += ', maximum-scale=1'
}
