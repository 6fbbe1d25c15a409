/**
 * The browser keeps a page for each screen that was opened, also after a reload and for the next user. Each page is
 * marked with its place and with the visit that it belongs to, which ends when the user does.
 */
type Mark = {id?: string; place?: number; visit?: string}

const key = 'vuzavad-visit'
const visit = () => sessionStorage.getItem(key) ?? ''

const address = () => location.pathname + location.search
const mark = (): Mark => history.state ?? {}

/** What the app shows now, and by whose id the navigation knows it. */
let shown = {path: '', place: 0, id: undefined as string | undefined}
/** Pages that the navigation has written since the app was loaded: it knows what stood on them. */
const known = new Set<string | undefined>()

export function note() {
  const {id, place = 0} = mark()
  shown = {path: address(), place, id}
}

const {pushState, replaceState} = globalThis.History?.prototype ?? {}

function writer(write: typeof pushState, step: number): typeof pushState {
  return function (this: History, state, title, url) {
    write.call(this, {...state, place: shown.place + step, visit: visit()}, title, url)
    known.add(state?.id)
    note()
  }
}

export function markPages() {
  history.pushState = writer(pushState, 1)
  history.replaceState = writer(replaceState, 0)
  note()
}

/**
 * Whether a page that the browser has moved to would show nothing else than what stands there, or what somebody else has
 * opened. Answers where to go on to: back or forward, as the user was going.
 */
export function deadEnd(): -1 | 1 | undefined {
  const {id, place = 0, visit: of = ''} = mark()
  const isForeign = of !== visit()
  const isSame = id === shown.id || (!known.has(id) && address() === shown.path)
  if (!isForeign && !isSame) return undefined
  const way = place > shown.place ? 1 : -1
  replaceState.call(history, {id: shown.id, place, visit: visit()}, '', shown.path)
  note()
  return way
}

/** Whether nobody has been signed in since the page was opened. */
let isFresh = true

/**
 * The next user begins at home, and finds nothing of this one by going back or forward. Who has opened a link, and
 * `arrives` by signing in for it, gets to where it leads.
 */
export function beginVisit(arrives = false) {
  const path = arrives && isFresh ? address() : '/'
  isFresh = false
  sessionStorage.clear()
  sessionStorage.setItem(key, String(Date.now()))
  history.replaceState(history.state, '', path)
}
