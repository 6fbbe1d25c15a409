import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import {closeLayer, layers, removeLayer} from '@/component/dialogs/overlay/layers'
import type {ScanOptions} from '@/component/screens/scan-camera'
import {ScanStore} from '@/component/screens/scan-camera/scanStore'
import {installLogFunctions} from '@/core/log/globals'
import {SpeechSynthesizer} from '@/platform/speech'

const said = vi.spyOn(SpeechSynthesizer, 'startSpeech').mockReturnValue()
const answer = {text: '扫码成功', isGood: true}

beforeEach(() => {
  installLogFunctions()
  vi.useFakeTimers()
  said.mockClear()
})
afterEach(() => vi.useRealTimers())

/** Each look-up takes so many milliseconds. */
function scanner(takes: number, options: Partial<ScanOptions> = {}) {
  const asked: string[] = []
  const read = async (code: string) => {
    asked.push(code)
    await new Promise(resolve => setTimeout(resolve, takes))
    return answer
  }
  const scan = new ScanStore(() => ({read, ...options}))
  return {scan, asked}
}
const see = (scan: ScanStore, text: string) => scan.see({text, type: 'qr'})

test.each([
  // Read every 300 ms: A at 0, B at 300, C at 600 …
  {name: 'one read a second, the first of each', takes: 100, options: {}, asked: ['A', 'E', 'I']},
  {name: 'none while the last one is looked up', takes: 1500, options: {}, asked: ['A', 'I']},
  {name: 'or all the same, where the screen says so', takes: 1500, options: {isParallel: true}, asked: ['A', 'E', 'I']},
  {name: 'none while the screen saves', takes: 100, options: {isHeld: () => true}, asked: []},
  {
    name: 'none that is there already',
    takes: 100,
    options: {isRepeat: (code: string) => code === 'E'},
    asked: ['A', 'I'],
  },
])('of what the camera sees it takes $name', async ({takes, options, asked}) => {
  const scanned = scanner(takes, options)
  for (const code of 'ABCDEFGHI') {
    see(scanned.scan, code)
    await vi.advanceTimersByTimeAsync(300)
  }
  expect(scanned.asked).toEqual(asked)
})

test('it goes on reading after somebody has put the clock right', async () => {
  const {scan, asked} = scanner(100, {})
  see(scan, 'A')
  await vi.advanceTimersByTimeAsync(100)
  vi.setSystemTime(Date.now() - 86_400_000)
  see(scan, 'B')
  expect(asked).toEqual(['A', 'B'])
})

test('an answer is said, and stands for a second with its code; a repeat is told without a request', async () => {
  const {scan, asked} = scanner(100, {isRepeat: code => code === 'B'})
  see(scan, 'A')
  await vi.advanceTimersByTimeAsync(100)
  expect(scan.answer).toEqual({...answer, code: 'A'})
  await vi.advanceTimersByTimeAsync(950)
  see(scan, 'B')
  expect(scan.answer).toEqual({text: '重复扫码', isGood: false, code: 'B'})
  await vi.advanceTimersByTimeAsync(900)
  expect(scan.answer?.code).toBe('B')
  await vi.advanceTimersByTimeAsync(100)
  expect(scan.answer).toBe(undefined)
  expect(asked).toEqual(['A'])
  expect(said.mock.calls).toEqual([['扫码成功'], ['重复扫码']])
})

test.each([
  {options: {failed: '扫码失败'}, shown: '断网', spoken: ['扫码失败'], dialogs: 0},
  {options: {failed: '添加失败', alerts: true}, shown: '添加失败', spoken: ['添加失败'], dialogs: 1},
  {options: {alerts: true}, shown: undefined, spoken: [], dialogs: 1},
])('a failure with $options shows $shown and $dialogs dialogs', async ({options, shown, spoken, dialogs}) => {
  const {scan} = scanner(0, {read: () => Promise.reject(new Error('断网')), ...options})
  see(scan, 'A')
  await vi.advanceTimersByTimeAsync(0)
  expect(scan.answer?.text).toBe(shown)
  expect(said.mock.calls.flat()).toEqual(spoken)
  expect(layers).toHaveLength(dialogs)
  for (const layer of [...layers]) {
    closeLayer(layer.id)
    removeLayer(layer)
  }
})

test.each([
  {options: {}, after: [1, 2, 3]},
  {options: {isParallel: true}, after: [3, 3, 3]},
])(
  'a scanner may type quicker than the answers come: with $options so many were asked for',
  async ({options, after}) => {
    const {scan, asked} = scanner(700, options)
    for (const code of 'ABC') scan.type(code)
    const counts: number[] = []
    for (const _ of after) {
      await vi.advanceTimersByTimeAsync(650)
      counts.push(asked.length)
      await vi.advanceTimersByTimeAsync(50)
    }
    expect(counts).toEqual(after)
  },
)
