/** Escape closes what floats, but leaves no screen. */
export type BackBy = 'back' | 'escape'
type Handler = (by: BackBy) => boolean

const handlers: Handler[] = []

const isHandled = (by: BackBy) => handlers.toReversed().some(handler => handler(by))

/** The browser has gone back already when it tells us: it is sent forward again, which it tells as well. */
let isReturning = false

function goneBack(event: PopStateEvent) {
  if (isReturning) {
    isReturning = false
    event.stopImmediatePropagation()
  } else if (handlers.length && isHandled('back')) {
    event.stopImmediatePropagation()
    isReturning = true
    history.go(1)
  }
}

function pressed(event: KeyboardEvent) {
  if (event.key === 'Escape' && isHandled('escape')) event.preventDefault()
}

if (typeof document !== 'undefined') {
  // At once, so that it hears of it before the navigation does.
  window.addEventListener('popstate', goneBack)
  window.addEventListener('keydown', pressed)
}

const isFirstPage = () => (window as any).navigation?.canGoBack === false || history.length === 1

/** `handler` answers whether it has dealt with the browser's back or with Escape; the newest is asked first. */
export function onBack(handler: Handler): () => void {
  // From the first page the browser would leave the app without asking.
  if (typeof document !== 'undefined' && isFirstPage()) history.pushState(history.state, '')
  handlers.push(handler)
  return () => {
    handlers.splice(handlers.indexOf(handler), 1)
  }
}
