// @vitest-environment happy-dom
import {beforeEach, expect, test, vi} from 'vitest'
import {container, useGlobalData} from '@/core/inject'
import {signOut} from '@/core/session/signOut'
import {kLoginDataKey, UserStore} from '@/core/session/userStore'
import {appStorage} from '@/core/storage'

const key = 'size'

// The container lives as long as the module, so its stores are dropped before each case: otherwise
// a UserStore of one case would bring its session into the next.
beforeEach(() => {
  vi.stubGlobal('qxlog', () => {})
  vi.restoreAllMocks()
  container.clearInstances()
})

test('what is written while something is read stays written', async () => {
  localStorage.setItem(key, '"S"')
  // The read is begun but not awaited, so the save falls in the middle of it. Both this read and a
  // later one must give 'M', not the 'S' that lay in localStorage when it began.
  const read = appStorage.load({key})
  await appStorage.save({key, data: 'M'})
  expect([await read, await appStorage.load({key})]).toEqual(['M', 'M'])

  await appStorage.remove({key})
  localStorage.setItem(key, '"S"')
  // The load rejects when there is nothing to read; the catch makes that a value that can be
  // compared.
  const readAgain = appStorage.load({key}).catch(() => 'nothing')
  await appStorage.remove({key})
  expect([await readAgain, await appStorage.load({key}).catch(() => 'nothing')]).toEqual(['nothing', 'nothing'])
})

test.each([
  {own: 's1', kept: 's1', left: null},
  {own: 's1', kept: 's2', left: '{"sessionId":"s2"}'},
  // At the start the session is that of the record.
  {own: undefined, kept: 's1', left: null},
])('a tab that signs out of $own while $kept is signed in leaves $left', async ({own, kept, left}) => {
  await appStorage.save({key: kLoginDataKey, data: {sessionId: own}})
  useGlobalData(UserStore).setupLoginInfo({sessionId: own})
  localStorage.setItem(kLoginDataKey, JSON.stringify({sessionId: kept})) // by another tab
  const removed = vi.spyOn(appStorage, 'remove')
  signOut()
  // Nothing awaits what signOut begins, so the test takes the promise of the removal from the spy,
  // if there was one.
  await removed.mock.results[0]?.value
  expect(localStorage.getItem(kLoginDataKey)).toBe(left)
})
