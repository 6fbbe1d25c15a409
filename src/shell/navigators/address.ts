import type {LinkingOptions, NavigationState, PartialState} from '@react-navigation/native'
import {onGlobalDataClear, useGlobalData} from '@/core/inject'
import {NavigationSvc} from '@/core/navigationSvc'
import {beginVisit} from '@/platform/back'
import {routes} from '@/routes'

type State = PartialState<NavigationState> | NavigationState
type Route = {name: string; params?: object; state?: State}
type Kept = {name: string; params?: object; tab?: string}

const shortTypes = ['string', 'number', 'boolean']
const truths = new Map([
  ['true', true],
  ['false', false],
])

const memory = 'vuzavad-openScreens'

/** The push stack's screens, lowest first; the first one is the tab bar. */
function openScreens(state?: State): Route[] {
  const stack = state?.routes.find(route => route.name === 'AppMainPushStack')?.state as State | undefined
  return (stack?.routes.slice(0, (stack.index ?? stack.routes.length - 1) + 1) ?? []) as Route[]
}

const chosenTab = ({state}: Route) => state?.routes[state.index ?? 0]?.name ?? 'HomeScreen'

/** Whoever copies the address gives nobody his session. A reload finds it by itself. */
const isSecret = (value: unknown) => /sessionid=/i.test(String(value))

/** `/tab/WorkbenchScreen` for a tab, `/OverDueListScreen?id=5` for a screen above the tabs. */
function pathOf(screens: Route[]): string {
  const top = screens.at(-1)
  if (!top || screens.length === 1) {
    const tab = top ? chosenTab(top) : 'HomeScreen'
    return tab === 'HomeScreen' ? '/' : `/tab/${tab}`
  }
  const short = Object.entries(top.params ?? {}).filter(
    ([, value]) => shortTypes.includes(typeof value) && !isSecret(value),
  )
  const query = new URLSearchParams(short.map(([key, value]) => [key, String(value)])).toString()
  return `/${top.name}${query && `?${query}`}`
}

/** Functions don't outlive a reload, and an object of a class would come back as something else. */
function canBeKept(value: unknown): boolean {
  if (typeof value !== 'object' || value === null) return typeof value !== 'function'
  const isPlain = Array.isArray(value) || Object.getPrototypeOf(value) === Object.prototype
  return isPlain && Object.values(value).every(canBeKept)
}

/** Whoever has saved something tells the screen that has opened it. After a reload that one hears of it as all others do. */
const reporter = 'completionHandler'

/** A screen that hands its choice back to another can't do so after a reload: what lies above such a one is lost. */
function remember(state: State, path: string) {
  const screens = openScreens(state).map(({name, params, state}) => ({
    name,
    params: params && reporter in params ? {...params, [reporter]: true} : params,
    ...(state && {tab: chosenTab({name, state})}),
  }))
  const lost = screens.findIndex(({params}) => !canBeKept(params))
  const kept = lost < 0 ? screens : screens.slice(0, lost)
  sessionStorage.setItem(memory, JSON.stringify({path, kept}))
}

// Whoever signs in next begins at home, not on the last user's screen.
onGlobalDataClear(() => beginVisit())

function recall(path: string): Kept[] | undefined {
  const {path: last, kept} = JSON.parse(sessionStorage.getItem(memory) ?? '{}')
  if (last !== path) return undefined
  return kept.map(({params, ...screen}: Kept) => ({
    ...screen,
    params: params && reporter in params ? {...params, [reporter]: () => {}} : params,
  }))
}

/** A link from elsewhere must not bring a foreign page under the app's own header, nor a script: as the browser reads it. */
function isForeign(value: string) {
  try {
    return new URL(value, location.origin).origin !== location.origin
  } catch {
    return true
  }
}

function screensAt(path: string): Kept[] {
  const [place = '', query] = path.replace(/^\//, '').split('?')
  if (place.startsWith('tab/')) return [{name: 'HomeScreen', tab: place.slice(4)}]
  const home = {name: 'HomeScreen'}
  if (!Object.hasOwn(routes, place) || place === home.name) return [home]
  const params = [...new URLSearchParams(query)].filter(([, value]) => !isForeign(value))
  return [
    home,
    {name: place, params: Object.fromEntries(params.map(([key, value]) => [key, truths.get(value) ?? value]))},
  ]
}

/** Everything that is drawn goes by its key. */
const opened = ({name, params}: Kept): Route & {key: string} => ({name, params, key: `${name}-${Date.now()}`})

function withTab(home: Route, tab = 'HomeScreen'): Route {
  const state = home.state as NavigationState | undefined
  const index = state?.routes.findIndex(({name}) => name === tab) ?? -1
  const chosen = state?.routes[index]
  if (!state || !chosen) return home
  return {...home, state: {...state, index, history: [{type: 'route', key: chosen.key}]}}
}

/**
 * What the browser goes back or forward to after a reload is unknown to the navigation, which would build all screens
 * anew. Those that are open stay: home, above all, has its duties only once.
 */
function amongOpen(path: string, [first, ...above]: Kept[]): State | undefined {
  const state = useGlobalData(NavigationSvc).navigator?.getRootState()
  const open = openScreens(state)
  const [home] = open
  if (!state || !home) return undefined
  const below = open.findLastIndex((_, place) => pathOf(open.slice(0, place + 1)) === path)
  const other = above.length ? [home, ...above.map(opened)] : [withTab(home, first?.tab)]
  const screens = below < 0 ? other : open.slice(0, below + 1)
  const [main] = state.routes
  const routes = [{...main, state: {...main?.state, index: screens.length - 1, routes: screens}}]
  return {...state, index: 0, routes} as State
}

function stateAt(path: string): PartialState<NavigationState> {
  const screens = recall(path) ?? screensAt(path)
  const open = amongOpen(path, screens)
  if (open) return open as PartialState<NavigationState>
  const routes = screens.map(({name, params, tab}) => ({name, params, ...(tab && {state: {routes: [{name: tab}]}})}))
  return {routes: [{name: 'AppMainPushStack', state: {index: screens.length - 1, routes}}]}
}

/** In a browser every screen has its address: back, forward and reload do what one expects of a page. */
export const addresses: LinkingOptions<object> = {
  prefixes: [],
  getPathFromState(state) {
    const path = pathOf(openScreens(state))
    // Tabs ask for their addresses as well, with states made up for it.
    if ('key' in state) remember(state, path)
    return path
  },
  getStateFromPath: stateAt,
}
