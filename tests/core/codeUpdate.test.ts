/*
 * Runs withCodeUpdate against a mocked expo-updates and a captured AppState listener. Each pass
 * goes to the background and back, then counts the checks, the fetches and the log lines. The
 * three passes share one set of mocks, so the call counts add up from pass to pass.
 */
import {AppState} from 'react-native'
import {expect, test, vi} from 'vitest'
import {withCodeUpdate} from '@/platform/code-update/index.native'

/**
 * Vitest moves vi.mock above the imports, so the object its factory returns has to be hoisted as
 * well.
 */
const library = vi.hoisted(() => ({
  isEnabled: true,
  setExtraParamAsync: vi.fn(async () => {}),
  checkForUpdateAsync: vi.fn(async () => ({isAvailable: false})),
  fetchUpdateAsync: vi.fn(async () => ({})),
}))
vi.mock('expo-updates', () => library)

test('newer code is looked for whenever the app is seen again, and fetched without a word', async () => {
  vi.useFakeTimers()
  const log = vi.fn()
  vi.stubGlobal('qxlog', log)
  let change = (_state: 'active' | 'background') => {}
  vi.spyOn(AppState, 'addEventListener').mockImplementation((_event, heard) => {
    // Keeping the registered handler lets the test play the phone's state changes itself.
    change = heard as typeof change
    return {remove() {}} as never
  })
  const App = () => null
  expect(withCodeUpdate(App, {lookFor: 'onResume', install: 'onNextRestart', deploymentKey: 'T1'})).toBe(App)
  expect(library.checkForUpdateAsync, 'the first screen comes first').not.toHaveBeenCalled()

  const {checkForUpdateAsync, fetchUpdateAsync, setExtraParamAsync} = library
  const seenAgain = async () => {
    change('background')
    change('active')
    // Advancing by zero still lets the promises started by the state change settle before the
    // counts are read.
    await vi.advanceTimersByTimeAsync(0)
  }
  await seenAgain()
  expect([checkForUpdateAsync.mock.calls.length, fetchUpdateAsync.mock.calls.length]).toEqual([1, 0])
  expect(setExtraParamAsync.mock.calls).toEqual([['deployment', 'T1']])
  checkForUpdateAsync.mockResolvedValueOnce({isAvailable: true})
  await seenAgain()
  expect(fetchUpdateAsync).toHaveBeenCalledTimes(1)
  checkForUpdateAsync.mockRejectedValueOnce(new Error('no network'))
  await seenAgain()
  expect(log.mock.calls).toEqual([['update: no network']])
  vi.useRealTimers()
})
