/*
 * Builds the lookup by which an app's JavaScript finds its native modules, answered from plain
 * objects instead of a phone. For a name, the returned function joins the constants and the
 * methods written out here, and wraps them in a proxy that makes up the remaining methods on first
 * use. The storage and the modules already made live in the closure, so they last as long as one
 * call's result. Timed callbacks into the app run through `guard`.
 */
import type {Bars} from './layout'

type Tools = {
  isNative: (name: string) => boolean
  send: typeof fetch
  note: (...message: unknown[]) => void
  emit: (event: string, ...args: unknown[]) => void
  hand: (value: unknown) => any
  promise: (work: () => Promise<unknown>) => Promise<unknown>
  guard: (work: () => unknown) => unknown
  size: {width: number; height: number}
  bars: Bars
  world: Record<string, any>
}

/** React Native's modules, and those of packages that were written for it: those that the app waits for answer. */
export function reactModules({isNative, send, note, emit, hand, promise, guard, size, bars, world}: Tools) {
  // `Number` turns Node's timer object into its numeric id, so that callers such as
  // `requestIdleCallback` return a plain number.
  const soon = (work: () => unknown, ms = 0) => Number(setTimeout(() => guard(work), ms))
  // A window of 360 by 800 points gives 1080 by 2400 pixels here. The density of 480 belongs to
  // the scale of 3, since Android counts 160 dpi as 1, so the two have to change together.
  const screen = {width: size.width * 3, height: size.height * 3, scale: 3, fontScale: 1, densityDpi: 480}
  const points = {...size, scale: 3, fontScale: 1}
  const reactNativeVersion = {major: 0, minor: 0, patch: 0, prerelease: null}
  const constants: Record<string, object> = {
    PlatformConstants: {
      ...{Version: 34, Release: '14', uiMode: 'normal'},
      ...{osVersion: '17.4', systemName: 'iOS', interfaceIdiom: 'phone', forceTouchAvailable: false},
      isTesting: false,
      reactNativeVersion,
    },
    DeviceInfo: {
      Dimensions: {windowPhysicalPixels: screen, screenPhysicalPixels: screen, window: points, screen: points},
      isEdgeToEdge: true,
    },
    SourceCode: {scriptURL: 'assets://index.android.bundle'},
    AppState: {initialAppState: 'active'},
    I18nManager: {isRTL: false, localeIdentifier: 'zh_CN'},
    StatusBarManager: {HEIGHT: bars.top},
    RNCSafeAreaContext: {
      initialWindowMetrics: {frame: {x: 0, y: 0, ...size}, insets: {...bars, left: 0, right: 0}},
    },
    BlobModule: {BLOB_URI_SCHEME: 'content', BLOB_URI_HOST: 'x'},
  }
  const stored = new Map<string, string>()
  const always = (value: unknown) => () => promise(async () => hand(value))
  /** Every motion is over when it would be. */
  const motions = {
    queueAndExecuteBatchedOperations: undefined,
    // Jumps to the end: 50 ms later `done` hears that the motion finished at `toValue`, with no
    // steps in between.
    startAnimatingNode: (_id: number, _node: number, {toValue}: any, done?: (end: object) => void) =>
      void soon(() => done?.(hand({finished: true, value: toValue})), 50),
  }
  const known: Record<string, object> = {
    ExceptionsManager: {reportException: ({message, stack}: any) => note(message, JSON.stringify(stack?.slice(0, 12)))},
    Networking: {
      /** Uploads; all else goes through Expo's `fetch`. */
      async sendRequest(method: string, url: string, id: number, _headers: unknown, data: {string?: string}) {
        // Only a string body is passed on, and the headers are dropped. The three events carry the
        // request's id and follow the order response, data, completion; if `send` rejects, none of
        // them is emitted.
        const answer = await send(url, {method, body: data.string})
        emit('didReceiveNetworkResponse', [id, answer.status, {}, url])
        emit('didReceiveNetworkData', [id, await answer.text()])
        emit('didCompleteNetworkResponse', [id, null, false])
      },
    },
    RNCAsyncStorage: {
      // The first argument of `done` is the error, null for none. Pairs come back in the order of
      // the keys, and `??` gives null for a key that was never set but keeps a stored empty
      // string.
      multiGet: (keys: string[], done: (...answer: unknown[]) => void) =>
        done(null, hand([...keys].map(key => [key, stored.get(key) ?? null]))),
      multiSet(pairs: [string, string][], done: (error: null) => void) {
        for (const [key, value] of pairs) stored.set(key, value)
        done(null)
      },
      multiRemove(keys: string[], done: (error: null) => void) {
        for (const key of keys) stored.delete(key)
        done(null)
      },
    },
    NativeAnimatedModule: {...motions},
    // An iPhone's.
    NativeAnimatedTurboModule: {...motions},
    AppState: {getCurrentAppState: (tell: (state: object) => void) => tell(hand({app_state: 'active'}))},
    Appearance: {getColorScheme: () => 'light'},
    IntentAndroid: {getInitialURL: always(null)},
    NativePerformanceCxx: {now: () => performance.now()},
    NativeMicrotasksCxx: {queueMicrotask: (work: () => void) => queueMicrotask(() => guard(work))},
    NativeIdleCallbacksCxx: {
      requestIdleCallback: (work: (deadline: object) => void) =>
        soon(() => work({didTimeout: false, timeRemaining: () => 20})),
    },
    ImageLoader: {getSize: always([320, 240])},
    WorkletsModule: {
      installTurboModule() {
        // What runs on the thread of the views is only handed over.
        const handedOver = () => ({__serializableRef: true})
        // Reading a property gives a function whatever its name, so calls on this proxy don't fail
        // for a missing method. Names that start with "create" return a fresh marker object,
        // others undefined. `String` is needed because a key may be a symbol.
        world.__workletsModuleProxy = new Proxy({} as Record<string, unknown>, {
          get: (_, key) => (String(key).startsWith('create') ? handedOver : () => undefined),
        })
        return true
      },
    },
    ReanimatedModule: {
      installTurboModule() {
        world.__reanimatedModuleProxy = answering(
          () => undefined,
          {},
          () => true,
        )
        return true
      },
    },
  }
  const made = new Map<string, unknown>()
  return (name: string) => {
    // React Native's own core is written in C++, and answers at once.
    const isCore = name.endsWith('Cxx')
    // A name ending in "Cxx" gets a module without asking `isNative`. Any other has to be listed
    // here or be known to `isNative`; null tells the caller that there is no such module.
    if (!isCore && !known[name] && !constants[name] && !isNative(name)) return null
    const own = {getConstants: () => hand(constants[name] ?? {}), ...known[name]}
    const module =
      made.get(name) ??
      (isCore
        ? answering(
            () => undefined,
            own,
            () => true,
          )
        : answering(always(undefined), own, isNative))
    made.set(name, module)
    return module
  }
}

/**
 * Wraps `known` so that a missing method that `knows` accepts becomes `answer`. Core modules
 * answer undefined directly, the others with a promise.
 */
const answering = (
  answer: (...args: unknown[]) => unknown,
  known: Record<string, unknown>,
  knows: (name: string) => boolean,
) =>
  new Proxy(known, {
    get(known, key) {
      // `in` also finds keys that are set to undefined, so `queueAndExecuteBatchedOperations`
      // stays undefined and isn't made up. `then` is left out because a promise resolved with the
      // module would otherwise take it for a thenable and wait for it.
      if (key in known || typeof key === 'symbol' || key === 'then' || !knows(key)) return known[key as string]
      known[key] = answer
      return answer
    },
  })
