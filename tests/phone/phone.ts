import {readFileSync} from 'node:fs'
import {format} from 'node:util'
import vm from 'node:vm'
import {expoModules} from './expoModules'
import {type Frame, layOut} from './layout'
import {nativesOf, type Platform} from './natives'
import {reactModules} from './reactModules'

/** One native view, as React Native's renderer makes and changes it. */
export type View = {tag: number; type: string; props: Record<string, any>; instance: any; children: View[]}

/** Known to be said by libraries, and nobody's fault here. */
const idle = /Found screens with the same name|devtools|Cannot copy value/

/** Three buttons at the foot of an Android phone, a strip for gestures at that of an iPhone. */
const barsOf = {android: {top: 24, bottom: 48}, ios: {top: 47, bottom: 34}}

const textInput = {android: 'AndroidTextInput', ios: 'RCTSinglelineTextInputView'}

/**
 * Runs the app's bundle as a phone does: the app's own code on React Native's own renderer, in a world without a page.
 * Only the native side is played. Views are kept as a tree and placed as on a phone; requests reach their server.
 */
export function startPhone(bundle: string, platform: Platform = 'android', size = {width: 375, height: 812}) {
  const bars = barsOf[platform]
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

  const leave = {isGiven: true}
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
  let focused: View | undefined
  let dispatch: (instance: unknown, type: string, event: object) => void
  const fire = (view: View, type: string, event = {}) => {
    movedAt = performance.now()
    guard(() => dispatch(view.instance, type, hand({target: view.tag, ...event})))
  }

  let textScale = 1
  let frames = new Map<number, Frame>()
  const told = new Map<number, string>()
  let nextLayout: NodeJS.Timeout | undefined
  /** Whoever asks for its size hears it whenever it changes. A text in no text is never seen. */
  function place() {
    frames = layOut([...roots.values()].flat(), size, bars, textScale)
    for (const {view, above} of all()) {
      if (view.type === 'RCTRawText' && !above.at(-1)?.type.includes('Text'))
        note('a text in no text:', view.props.text)
      const frame = frames.get(view.tag)
      if (!view.props.onLayout || !frame) continue
      const {x, y, width, height} = frame
      const layout = {x, y, width, height}
      if (told.get(view.tag) === JSON.stringify(layout)) continue
      told.set(view.tag, JSON.stringify(layout))
      fire(view, 'topLayout', {layout})
    }
  }

  function tellSize() {
    const pixels = {width: 3 * size.width, height: 3 * size.height, scale: 3, fontScale: textScale, densityDpi: 480}
    emit('didUpdateDimensions', {windowPhysicalPixels: pixels, screenPhysicalPixels: pixels})
    guard(place)
  }

  const make = (view: View, changes: Partial<View>): View => ({...view, ...changes})
  const withProps = ({props}: View, changed: object) =>
    Object.fromEntries(Object.entries({...props, ...changed}).filter(([, value]) => value !== null))
  const frameOf = ({tag}: View) => frames.get(tag) ?? {x: 0, y: 0, left: 0, top: 0, ...size}
  const tell = (told: (...frame: number[]) => void, frame: () => number[]) =>
    setTimeout(() => guard(() => told(...frame())))
  const inWindow = (view: View) => {
    const {left, top, width, height} = frameOf(view)
    return [left, top, width, height]
  }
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
      clearTimeout(nextLayout)
      nextLayout = setTimeout(() => guard(place))
    },
    dispatchCommand(view: View, command: string) {
      if (command === 'focus' && focused?.tag !== view.tag) {
        focused = view
        fire(view, 'topFocus')
      } else if (command === 'blur' && focused?.tag === view.tag) {
        focused = undefined
        fire(view, 'topBlur')
      }
    },
    registerEventHandler(handler: typeof dispatch) {
      dispatch = handler
    },
    measure: (view: View, told: () => void) =>
      tell(told, () => {
        const {x, y, width, height, left, top} = frameOf(view)
        return [x, y, width, height, left, top]
      }),
    measureInWindow: (view: View, told: () => void) => tell(told, () => inWindow(view)),
    measureLayout: (view: View, other: View, _failed: () => void, told: () => void) =>
      tell(told, () => {
        const [own, from] = [frameOf(view), frameOf(other)]
        return [own.left - from.left, own.top - from.top, own.width, own.height]
      }),
    getBoundingClientRect: (view: View) => inWindow(view),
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
  const native = reactModules({isNative, send, note, emit, hand, promise, guard, size, bars, world})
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
  expoModules({platform, isNative, send, run, hand, promise, leave})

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

  const heightOf = ({tag}: View) => frames.get(tag)?.height ?? 0
  /** How far what stands in a list or a long page can be scrolled up. */
  const hiddenBelow = (view: View) =>
    view.type === 'RCTScrollView' && !view.props.horizontal
      ? Math.max(0, Math.max(0, ...view.children.map(heightOf)) - heightOf(view))
      : 0
  const isMark = ({type}: View, above: View[]) =>
    type === 'RCTText' ||
    type.includes('TextInput') ||
    (type === 'RNSVGSvgView' && above.some(({props}) => props.onClick))

  /** What of a view is in sight once all that it lies in has been scrolled up by so much: nothing where that cuts it off. */
  function seenPart(view: View, above: View[], scrolled: number) {
    const {top = 0, height = 0} = frames.get(view.tag) ?? {}
    let [from, to] = [top - scrolled, top - scrolled + height]
    for (const outer of above.toReversed()) {
      const frame = frames.get(outer.tag)
      if (!frame || !(outer.type === 'RCTScrollView' || /hidden|scroll/.test(outer.props.overflow))) continue
      scrolled -= hiddenBelow(outer)
      const start = frame.top - Math.max(0, scrolled)
      from = Math.max(from, start)
      to = Math.min(to, start + frame.height)
    }
    return {from, to, isSeen: to - from > 1}
  }

  /** Texts, fields and the icons of buttons that lie under the system's bars, and can't be scrolled out from there. */
  function covered() {
    const found: string[] = []
    const front = screenInFront()
    for (const {view, above} of all()) {
      const screen = above.findLast(({type}) => type === 'RNSScreenContentWrapper')
      if (!isMark(view, above) || (screen && screen !== front)) continue
      const end = above.reduce((sum, view) => sum + hiddenBelow(view), 0)
      const [atStart, atEnd] = [seenPart(view, above, 0), seenPart(view, above, end)]
      const isAtFoot = atEnd.isSeen && atEnd.to > size.height - bars.bottom + 1 && atEnd.from < size.height
      const isAtTop = atStart.isSeen && atStart.from < bars.top - 1 && atStart.to > 0
      if (isAtFoot || isAtTop) {
        const {from, to} = isAtTop ? atStart : atEnd
        found.push(`${textOf(view).trim() || view.props.placeholder || view.type} at ${from.toFixed()}–${to.toFixed()}`)
      }
    }
    return found
  }

  const screenInFront = () => [...all()].findLast(({view}) => view.type === 'RNSScreenContentWrapper')?.view

  vm.runInContext(readFileSync(bundle, 'utf8'), world, {filename: 'phone.js'})
  callable.AppRegistry?.().runApplication('Zivizuz', hand({rootTag: 1, initialProps: {}, fabric: true}))

  return {
    problems,
    leave,
    covered,
    /** The user was in another app, such as the system's settings. */
    comeBack() {
      for (const app_state of ['background', 'active']) emit('appStateDidChange', {app_state})
    },
    /** The phone is folded, or its window shared with another app. */
    resize(width: number) {
      size.width = width
      tellSize()
    },
    /** The user wants larger text. */
    enlargeText(scale: number) {
      textScale = scale
      tellSize()
    },
    /** Texts at the right of the window, where nothing brings them into sight. */
    get beyond() {
      const isAcross = ({type, props}: View) => type.includes('HorizontalScroll') || props.horizontal
      const texts = [...all()].filter(({view, above}) => view.type === 'RCTText' && !above.some(isAcross))
      return texts
        .map(({view}) => view)
        .filter(view => frameOf(view).left >= size.width)
        .map(textOf)
    },
    /** All that stands on the screens, for whoever looks for a fault. */
    texts: () => [...all()].map(({view}) => view.props.text ?? '').join(' '),
    /** What the screen in front says. */
    get text() {
      const screen = screenInFront()
      return screen ? textOf(screen) : ''
    },
    /** How far the newest sheet ends above the system's bar at the foot. */
    get gapBelowSheet() {
      const sheet = [...all()].findLast(({view}) => view.props.role === 'dialog')
      if (!sheet) throw new Error('there is no sheet')
      const {top, height} = frameOf(sheet.view)
      return Math.round(size.height - bars.bottom - top - height)
    },
    has: (name: string) => [...all()].some(({view}) => isNamed(view, name)),
    press(name: string) {
      const {view, above} = find(name)
      const pressed = [view, ...above.toReversed()].find(({props}) => props.onClick)
      if (pressed) fire(pressed, 'topClick')
    },
    type: (name: string, text: string) =>
      fire(find(name, textInput[platform]).view, 'topChange', {text, eventCount: 1}),
    /** With the keyboard's key at the end. */
    enter(name: string, text: string) {
      const {view} = find(name, textInput[platform])
      fire(view, 'topChange', {text, eventCount: 1})
      fire(view, 'topSubmitEditing', {text})
    },
    /** As a scanner that is connected as a keyboard: its signs go to the focused field, or nowhere. */
    scan(code: string) {
      const field = [...all()].find(({view}) => view.tag === focused?.tag)?.view
      if (!field) return false
      fire(field, 'topChange', {text: code, eventCount: 1})
      fire(field, 'topSubmitEditing', {text: code})
      return true
    },
    /** A finger on a field, for a moment. */
    async touch(name: string) {
      const {view} = find(name, textInput[platform])
      const {left: pageX, top: pageY} = frameOf(view)
      const finger = {identifier: 0, pageX, pageY, target: view.tag, timestamp: performance.now()}
      const touch = {...finger, changedTouches: [finger], touches: [finger], targetTouches: [finger]}
      fire(view, 'topTouchStart', touch)
      await new Promise(done => setTimeout(done, 150))
      fire(view, 'topTouchEnd', {...touch, touches: [], targetTouches: []})
    },
    /** The phone's own keys stand there, for the focused field. */
    get hasKeys() {
      const field = [...all()].find(({view}) => view.tag === focused?.tag)?.view
      return !!field && field.props.showSoftInputOnFocus !== false
    },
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
