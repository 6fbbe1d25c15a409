import {beginVisit, deadEnd, markPages, note} from './pages'

export {beginVisit}

/** Escape closes what floats, but leaves no screen. */
export type BackBy = 'back' | 'escape'
type Handler = (by: BackBy) => boolean

const handlers = new Set<Handler>()

const isHandled = (by: BackBy) => [...handlers].reverse().some(handler => handler(by))

/** The browser has gone back already when it tells us: it is sent forward again, which it tells as well. */
let isReturning = false

/** The navigation goes back as well when a screen closes: that is nobody's press, and must not close what has opened. */
let isOwnStep = false

const {go} = globalThis.History?.prototype ?? {}

let ownStepTimer: ReturnType<typeof setTimeout>

function goByItself(this: History, delta?: number) {
  isOwnStep = true
  // A step that leads nowhere is not told; on a busy phone one that leads somewhere is told seconds later.
  clearTimeout(ownStepTimer)
  ownStepTimer = setTimeout(() => {
    isOwnStep = false
  }, 5000)
  go.call(this, delta)
}

function goneBack(event: PopStateEvent) {
  if (isOwnStep) {
    isOwnStep = false
    note()
  } else if (isReturning) {
    isReturning = false
    event.stopImmediatePropagation()
  } else {
    // Set before they are asked: what they open stands on the page that is returned to.
    isReturning = true
    isReturning = isHandled('back')
    if (isReturning) {
      event.stopImmediatePropagation()
      go.call(history, 1)
    } else moveOn(event)
  }
}

/** Every press of the browser's back shows something else, or leaves the app. */
function moveOn(event: PopStateEvent) {
  const way = event.isTrusted && deadEnd()
  if (way) {
    event.stopImmediatePropagation()
    go.call(history, way)
  } else note()
}

function pressed(event: KeyboardEvent) {
  // The same key drops the characters that an input method offers.
  if (event.key === 'Escape' && !event.isComposing && isHandled('escape')) event.preventDefault()
}

if (typeof document !== 'undefined') {
  window.addEventListener('popstate', goneBack)
  history.go = goByItself
  markPages()
  // Before the field that has the focus, which keeps its keys to itself.
  window.addEventListener('keydown', pressed, true)
}

const isFirstPage = () => window.navigation?.canGoBack === false || history.length === 1

/** `handler` answers whether it has dealt with the browser's back or with Escape; the newest is asked first. */
export function onBack(handler: Handler): () => void {
  // From the first page the browser would leave the app without asking.
  if (typeof document !== 'undefined' && !isReturning && isFirstPage()) history.pushState(history.state, '')
  handlers.add(handler)
  return () => void handlers.delete(handler)
}
