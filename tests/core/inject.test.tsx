// @vitest-environment happy-dom
import {cleanup, render} from '@testing-library/react'
import {afterEach, expect, test, vi} from 'vitest'
import {
  clearGlobalData,
  injectable,
  onGlobalDataClear,
  useGlobalData,
  useLocalStore,
  useModuleStore,
  withLocalStore,
  withModuleStore,
} from '@/core/inject'
import {singletonStore, store} from '@/core/store'

// Unmounting after each test also lets go of the module stores that its screens held.
afterEach(cleanup)

@singletonStore
class Session {
  user = 'A'
}

@store
class PlanModule {
  static moduleName = 'Plan'
}

@store
class PlanStore {
  /**
   * The container fills these parameters by their types, so a PlanStore gets the app-wide session
   * and the module store of its screen.
   */
  constructor(
    public session: Session,
    public module: PlanModule,
  ) {}
}

/**
 * Can be injected but has neither store decorator, which is what the refusals below need.
 */
@injectable()
class Unmarked {}

test('an app-wide store lives until the sign-out, and tells who wants to know', () => {
  const session = useGlobalData(Session)
  expect(useGlobalData(Session)).toBe(session)
  const heard = vi.fn()
  onGlobalDataClear(heard)
  // The same function is registered twice but must be called once for each clearing, and removing
  // it once is enough.
  const remove = onGlobalDataClear(heard)
  clearGlobalData()
  expect(heard).toHaveBeenCalledTimes(1)
  // The old session isn't emptied; the next request builds another one.
  expect(useGlobalData(Session)).not.toBe(session)
  remove()
  clearGlobalData()
  expect(heard).toHaveBeenCalledTimes(1)
  expect(() => useGlobalData(Unmarked)).toThrow('Unmarked must be decorated with singleton!')
})

test('a store that lacks its decorator is refused, also where it extends one that has it', () => {
  class Lists extends PlanStore {}
  expect(() => withLocalStore(() => null, Unmarked)).toThrow('Unmarked lacks @store')
  // The parent's decorator doesn't count for a subclass. It is refused on construction, even with
  // both arguments given by hand.
  expect(() => new Lists(new Session(), new PlanModule())).toThrow('Lists lacks @store')
})

test('each screen has a store of its own; the screens of a module share one until the last has closed', () => {
  const seen: {own: PlanStore; module: PlanModule}[] = []
  function Screen() {
    // Each render records the two stores it got, so the tests can compare them by identity.
    seen.push({own: useLocalStore<PlanStore>(), module: useModuleStore<PlanModule>()})
    return null
  }
  // The module wrapper has to be the outer one, since PlanStore takes a PlanModule and needs it to
  // exist already.
  const Plan = withModuleStore(withLocalStore(Screen, PlanStore), PlanModule)
  expect(Plan.displayName).toBe('WithModuleStoreHoc(WithLocalStoreHoc(Screen))')

  const first = render(<Plan />)
  const second = render(<Plan />)
  const [a, b] = seen as [(typeof seen)[0], (typeof seen)[0]]
  expect(a.own).not.toBe(b.own)
  expect(a.module).toBe(b.module)
  expect(a.own.module).toBe(a.module)
  expect(a.own.session).toBe(useGlobalData(Session))

  first.unmount()
  render(<Plan />)
  // The second screen is still open, so the module store outlives the first and the new screen
  // joins it.
  expect(seen.at(-1)?.module).toBe(a.module)
  cleanup()
  render(<Plan />)
  // After cleanup no screen holds the module, so the next one starts with a new store.
  expect(seen.at(-1)?.module).not.toBe(a.module)
  second.unmount()
})

test('a wrapper in the wrong place says so', () => {
  // React reports errors thrown while rendering on the console; both failures here are expected.
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const NeedsStore = () => void useLocalStore()
  // A module wrapper below a local one is not at the page's top, so rendering it throws.
  const Inner = withModuleStore(() => null, PlanModule)
  const Outer = withLocalStore(() => <Inner />, Session)
  expect(() => render(<NeedsStore />)).toThrow('local store is not exist!')
  expect(() => render(<Outer />)).toThrow('module store only support inject to page component')
})
