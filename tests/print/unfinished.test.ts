// @vitest-environment happy-dom
import {expect, test, vi} from 'vitest'
import {appStorage} from '@/core/storage'
import {tellUnfinished} from '@/print/unfinished'

const told = vi.hoisted(() => vi.fn())
vi.mock('@/component/dialogs/alert', () => ({alert: told}))

test('what another tab of the browser is still printing is not broken off', async () => {
  const key = 'PRINTUNFINISHED'
  const held = [{name: key}]
  vi.stubGlobal('navigator', {locks: {query: async () => ({held})}})
  await appStorage.save({key, data: {userId: 5, work: 'tickets'}})
  await tellUnfinished(5)
  expect(told).not.toHaveBeenCalled()
  held.pop()
  await tellUnfinished(5)
  await tellUnfinished(5)
  expect(told.mock.calls).toEqual([[expect.stringContaining('可能没有打完')]])
})
