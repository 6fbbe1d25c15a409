import {readFileSync} from 'node:fs'
import {format} from 'node:util'
import vm from 'node:vm'
import {expoModules} from './expoModules'
import {nativesOf, type Platform} from './natives'
import {reactModules} from './reactModules'

/** One native view, as React Native's renderer makes and changes it. */
export type View = {tag: number; type: string; props: Record<string, any>; instance: any; children: View[]}

const size = {width: 375, height: 812}

/** Known to be said by libraries, and nobody's fault here. */
const idle = /Found screens with the same name|devtools|Cannot copy value/

const textInput = {android: 'AndroidTextInput', ios: 'RCTSinglelineTextInputView'}

/**
 * Runs the app's bundle as a phone does: the app's own code on React Native's own renderer, in a world without a page.
 * Only the native side is played. Views are kept as a tree and all have the same size; requests reach their server.
 */
export function startPhone(bundle: string, platform: Platform = 'android') {
  const isNative = nativesOf(platform)
  const problems: string[] = []
  const note = (...message: unknown[]) => {
    const text = format(...message)
    if (!idle.test(text)) problems.push(text.slice(0, 1500))
  }
  function guard<T>(work: () => T) {
    try {
      return work()
    } catch (error) {
      note(error)
    }
  }

  const world = vm.createContext({}) as Record<string, any>
  const run = (code: string) => vm.runInContext(code, world)
  /** Libraries ask whether a list is a list of their own world. */
  const hand = (value: unknown) => value && run(`(${JSON.stringify(value)})`)
  const promise = run(`(work => new Promise((resolve, reject) =>
    work().then(resolve, ({message, code}) => reject(Object.assign(new Error(message), {code})))))`)
  const callable: Record<string, () => any> = {}
  const emit = (event: string, ...args: unknown[]) =>
    guard(() => callable.RCTDeviceEventEmitter?.().emit(event, ...args.map(hand)))

  const roots = new Map<number, View[]>()
  let movedAt = 0
  let asked = 0
  /** Goes out into the real network. No screen asks for what the server refuses. */
  const send: typeof fetch = async (url, request) => {
    asked++
    try {
      const answer = await fetch(url, request)
      const text = await answer.clone().text()
      if (!answer.ok || text.startsWith('{"code":-')) note(String(url), answer.status, text)
      return answer
    } finally {
      asked--
    }
  }
  let dispatch: (instance: unknown, type: string, event: object) => void
  const fire = (view: View, type: string, event = {}) => {
    movedAt = performance.now()
    guard(() => dispatch(view.instance, type, hand({target: view.tag, ...event})))
  }

  const measured = new Set<number>()
  /** Whoever asks for its size hears it once. A text in no text is never seen. */
  function layOut() {
    for (const {view, above} of all()) {
      if (view.type === 'RCTRawText' && !above.at(-1)?.type.includes('Text'))
        note('a text in no text:', view.props.text)
      if (!view.props.onLayout || measured.has(view.tag)) continue
      measured.add(view.tag)
      fire(view, 'topLayout', {layout: {x: 0, y: 0, ...size}})
    }
  }

  const make = (view: View, changes: Partial<View>): View => ({...view, ...changes})
  const withProps = ({props}: View, changed: object) =>
    Object.fromEntries(Object.entries({...props, ...changed}).filter(([, value]) => value !== null))
  const tell = (told: (...frame: number[]) => void) =>
    setTimeout(() => guard(() => told(0, 0, size.width, size.height, 0, 0)))
  const views = {
    createNode: (tag: number, type: string, _root: number, props: object, instance: unknown): View => ({
      tag,
      type,
      props: {...props},
      instance,
      children: [],
    }),
    cloneNode: (view: View) => make(view, {}),
    cloneNodeWithNewChildren: (view: View, children: View[] = []) => make(view, {children: [...children]}),
    cloneNodeWithNewProps: (view: View, props: object) => make(view, {props: withProps(view, props)}),
    cloneNodeWithNewChildrenAndProps(view: View, ...changes: (View[] | object)[]) {
      const children = (changes.find(Array.isArray) ?? []) as View[]
      return make(view, {
        props: withProps(view, changes.find(change => !Array.isArray(change)) ?? {}),
        children: [...children],
      })
    },
    createChildSet: () => [],
    appendChild(view: View, child: View) {
      view.children.push(child)
      return view
    },
    appendChildToSet: (set: View[], child: View) => void set.push(child),
    completeRoot(root: number, set: View[]) {
      roots.set(root, set)
      movedAt = performance.now()
      setTimeout(layOut)
    },
    registerEventHandler(handler: typeof dispatch) {
      dispatch = handler
    },
    measure: (_view: View, told: () => void) => tell(told),
    measureInWindow: (_view: View, told: () => void) => tell(told),
    measureLayout: (_view: View, _other: View, _failed: () => void, told: () => void) => tell(told),
    getBoundingClientRect: () => [0, 0, size.width, size.height],
    unstable_getCurrentEventPriority: () => 32,
    unstable_DefaultEventPriority: 32,
    unstable_DiscreteEventPriority: 2,
    unstable_ContinuousEventPriority: 8,
    unstable_IdleEventPriority: 268435456,
  }

  run('for (const name of ["WebAssembly", "SharedArrayBuffer", "Atomics"]) delete globalThis[name]')
  run(
    'for (const name of ["PluralRules", "ListFormat", "RelativeTimeFormat", "Segmenter", "DisplayNames"]) delete Intl[name]',
  )
  const timer =
    (set: typeof setTimeout) =>
    (work: (...args: unknown[]) => void, ms?: number, ...args: unknown[]) =>
      Number(set(() => guard(() => work(...args)), ms))
  const native = reactModules({isNative, send, note, emit, hand, promise, guard, size, world})
  const log = Object.fromEntries(['log', 'info', 'debug', 'trace', 'group', 'groupEnd'].map(level => [level, () => {}]))
  Object.assign(world, {
    global: run('globalThis'),
    window: run('globalThis'),
    self: run('globalThis'),
    console: {...log, warn: note, error: note},
    setTimeout: timer(setTimeout),
    setInterval: timer(setInterval as typeof setTimeout),
    clearTimeout: (id: number) => clearTimeout(id),
    clearInterval: (id: number) => clearInterval(id),
    requestAnimationFrame: (work: (now: number) => void) =>
      Number(setTimeout(() => guard(() => work(performance.now())), 16)),
    cancelAnimationFrame: (id: number) => clearTimeout(id),
    nativePerformanceNow: () => performance.now(),
    atob,
    btoa,
    TextDecoder,
    TextEncoder,
    nativeLoggingHook() {},
    // Promises are the engine's own: a failure that nobody takes ends the test.
    HermesInternal: {hasPromise: () => true, enablePromiseRejectionTracker() {}, getRuntimeProperties: () => ({})},
    nativeFabricUIManager: own(views),
    RN$Bridgeless: true,
    RN$registerCallableModule: (name: string, get: () => unknown) => Object.assign(callable, {[name]: get}),
    RN$isNativeEventTargetEventDispatchingEnabled: () => false,
    __nativeComponentRegistry__hasComponent: () => true,
    __turboModuleProxy: native,
    nativeModuleProxy: new Proxy({}, {get: (_, name) => (typeof name === 'string' ? native(name) : undefined)}),
  })
  expoModules({platform, isNative, send, run, hand, promise})

  function* all(set = [...roots.values()].flat(), above: View[] = []): Generator<{view: View; above: View[]}> {
    for (const view of set) {
      // Screens below the top one stay where they are, hidden.
      if (view.props.display === 'none') continue
      yield {view, above}
      yield* all(view.children, [...above, view])
    }
  }
  const textOf = ({type, props, children}: View): string =>
    type === 'RCTRawText' ? props.text : children.map(textOf).join('')
  const isNamed = (view: View, name: string) =>
    [view.props.accessibilityLabel, view.props.testID, textOf(view).trim()].includes(name)

  /** The newest one of that name, be it a label, a test id or a text. */
  function find(name: string, type?: string) {
    const found = [...all()].findLast(({view}) => (!type || view.type === type) && isNamed(view, name))
    if (!found) throw new Error(`there is no "${name}"`)
    return found
  }

  const screenInFront = () => [...all()].findLast(({view}) => view.type === 'RNSScreenContentWrapper')?.view

  vm.runInContext(readFileSync(bundle, 'utf8'), world, {filename: 'phone.js'})
  callable.AppRegistry?.().runApplication('Zivizuz', hand({rootTag: 1, initialProps: {}, fabric: true}))

  return {
    problems,
    /** All that stands on the screens, for whoever looks for a fault. */
    texts: () => [...all()].map(({view}) => view.props.text ?? '').join(' '),
    /** What the screen in front says. */
    get text() {
      const screen = screenInFront()
      return screen ? textOf(screen) : ''
    },
    has: (name: string) => [...all()].some(({view}) => isNamed(view, name)),
    press(name: string) {
      const {view, above} = find(name)
      const pressed = [view, ...above.toReversed()].find(({props}) => props.onClick)
      if (pressed) fire(pressed, 'topClick')
    },
    type: (name: string, text: string) =>
      fire(find(name, textInput[platform]).view, 'topChange', {text, eventCount: 1}),
    back: () => emit('hardwareBackPress'),
    /** Nothing is asked for, and nothing has been touched or drawn for a while. */
    isCalm: () => !asked && performance.now() - movedAt > 40,
    /** What the screen in front was given to open others with. */
    get navigation() {
      let part = screenInFront()?.instance
      while (part && !part.memoizedProps?.navigation?.popToTop) part = part.child
      return part?.memoizedProps.navigation
    },
  }
}

/** Whatever else is called does nothing. */
export function own<T extends object>(known: T): T {
  return new Proxy(known, {
    get: (known: any, key) => (key in known || typeof key === 'symbol' || key === 'then' ? known[key] : () => {}),
  })
}
