// @vitest-environment happy-dom
import {afterEach, expect, test, vi} from 'vitest'
import {request} from '@/core/request/client'
import {appStorage} from '@/core/storage'
import {hasStopped, noteRecord, tellUnfinished} from '@/print/unfinished'

/**
 * vi.mock is moved above the imports, so the functions it uses have to be created earlier still,
 * which vi.hoisted does.
 */
const {told, asked} = vi.hoisted(() => ({told: vi.fn(), asked: vi.fn()}))
vi.mock('@/component/dialogs/alert', () => ({alert: told, alertConfirm: asked}))
afterEach(() => void vi.unstubAllGlobals())

test('what another tab of the browser is still printing is not broken off', async () => {
  const key = 'PRINTUNFINISHED'
  const held = [{name: key}]
  // A held lock named like the storage key means that the work is still alive in another tab.
  // While it is in this list, nothing may be told or asked.
  vi.stubGlobal('navigator', {locks: {query: async () => ({held})}})
  await appStorage.save({key, data: {userId: 5, work: 'tickets'}})
  await noteRecord({userId: 5, recordId: '1', about: 'A1 床次1', count: 3})
  // The server can't say what became of the record, and the user is asked about it all the same.
  vi.spyOn(request, 'post').mockRejectedValue(new Error('offline'))
  await tellUnfinished(5)
  expect([told, asked].map(({mock}) => mock.calls.length)).toEqual([0, 0])
  held.pop()
  await tellUnfinished(5)
  // The bare mock answers undefined, which counts as a no, so this second call has nothing left to
  // tell or ask.
  await tellUnfinished(5)
  expect(told.mock.calls).toEqual([[expect.stringContaining('可能没有打完')]])
  expect(asked).toHaveBeenCalledTimes(1)
})

test('each start names the cutting records whose tickets aren’t all out, but no void ones, until somebody says they are', async () => {
  const note = {userId: 6, count: 300}
  await noteRecord({...note, recordId: '11', about: 'MS7101 床次3'})
  await noteRecord({...note, recordId: '12', about: 'MS7101 床次4'})
  await noteRecord({...note, userId: 7, recordId: '13', about: 'MS7101 床次5'})
  vi.spyOn(request, 'post').mockImplementation(async (_url, params) => {
    const {id} = params as {id: string}
    // Record 12 is void by its flag of -1 and must not appear in the question.
    return {code: 0, data: {mainBean: {flag: id === '12' ? -1 : 1}}}
  })
  // True keeps the note for the next start and false settles it. The third start therefore asks
  // nothing, which leaves two identical texts.
  asked.mockReset().mockResolvedValueOnce(true).mockResolvedValueOnce(false)
  for (const _ of ['next morning', 'the morning after', 'later']) await tellUnfinished(6)
  const texts = asked.mock.calls.map(([text]) => text)
  expect(texts).toEqual([expect.stringMatching(/^MS7101 床次3：共300张\n[^：]*$/), texts[0]])
  expect(await Promise.all(['11', '12'].map(id => hasStopped(id, 6)))).toEqual([false, false])
  // Record 13 belongs to another user, whose note must outlive the answers given by user 6.
  expect(await hasStopped('13', 7)).toBe(true)
})
