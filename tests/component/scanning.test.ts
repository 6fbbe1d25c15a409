/*
 * Feeds codes to a ScanStore as the camera or the keyboard would and checks which are taken, in
 * what order, and what is shown and spoken meanwhile. Look-ups are simulated with a fixed duration
 * and run on fake timers, so a test moves the time itself before it looks at the result. A code
 * goes from see or type through the look-up to its turn, and is taken after that. A lost
 * connection leads to another try, any other error to a refusal that stays on the list.
 */
import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import type {ScanOptions} from '@/component/screens/scan-camera'
import {ScanStore} from '@/component/screens/scan-camera/scanStore'
import {installLogFunctions} from '@/core/log/globals'
import {NetErrorType, QXError} from '@/core/request/errors'
import {SpeechSynthesizer} from '@/platform/speech'

/**
 * The spy keeps the voice silent and records its texts. It is shared by all tests, so it is
 * cleared before each.
 */
const said = vi.spyOn(SpeechSynthesizer, 'startSpeech').mockReturnValue()
const answer = {text: '扫码成功', isGood: true}

beforeEach(() => {
  installLogFunctions()
  vi.useFakeTimers()
  said.mockClear()
})
afterEach(() => vi.useRealTimers())

type Answers = (asked: number, code: string) => unknown

/** Each look-up takes so many milliseconds. What `fails` answers for the nth request is thrown. */
function scanner(takes: number, options: Partial<ScanOptions> = {}, fails: Answers = () => undefined) {
  // A code enters asked when its look-up starts and taken when its turn has come, so the two
  // differ by what is under way, failed or removed.
  const [asked, taken]: string[][] = [[], []]
  async function read(code: string, inTurn: () => Promise<void>) {
    const failure = fails(asked?.push(code) ?? 0, code)
    await new Promise(resolve => setTimeout(resolve, takes))
    if (failure) throw failure
    // Look-ups may overlap, but the code is taken after inTurn has let it pass, and that keeps the
    // order of scanning.
    await inTurn()
    taken?.push(code)
    return answer
  }
  const scan = new ScanStore(() => ({read, isRepeat: code => !!taken?.includes(code), ...options}))
  return {scan, asked, taken}
}
const see = (scan: ScanStore, text: string) => scan.see({text, type: 'qr'})
const [lost, strange] = [new QXError({type: NetErrorType.network}), new Error('这不是本厂的分发卡')]

test('eleven tickets in ten seconds: each stands there at once, and is taken once and in its turn, though answers get lost', async () => {
  // Every second request fails as if the network were lost, so codes have to be asked for again
  // without losing their place.
  const {scan, taken} = scanner(5000, {}, asked => asked % 2 === 0 && lost)
  const codes = [...'ABCDEFGHIJK']
  for (const [place, code] of codes.entries()) {
    // Held before the camera for most of the time.
    for (let i = 0; i < 3; i++) {
      see(scan, code)
      expect(scan.codes[0]?.code).toBe(code)
      await vi.advanceTimersByTimeAsync(300)
    }
    // Waiting and taken codes together make up those seen so far, so none is dropped or counted
    // twice.
    expect(scan.openCount + (taken?.length ?? 0)).toBe(place + 1)
  }
  await vi.advanceTimersByTimeAsync(90_000)
  expect(taken).toEqual(codes)
  expect(scan.codes).toEqual([])
})

test('a ticket that stays before the camera is read once; taken off the list it is not there again by itself', async () => {
  const {scan, asked, taken} = scanner(100)
  const hold = async (milliseconds: number) => {
    for (let i = 0; i < milliseconds; i += 200) {
      see(scan, 'A')
      await vi.advanceTimersByTimeAsync(200)
    }
  }
  await hold(3000)
  expect(said.mock.calls.flat()).toEqual(['扫码成功', '重复扫码', '重复扫码'])
  // Emptying taken makes isRepeat false for A. The ticket is still before the camera, though, so
  // it must not be looked up again.
  taken?.splice(0)
  await hold(3000)
  expect(asked).toEqual(['A'])
  // Somebody puts the phone's clock right.
  vi.setSystemTime(Date.now() - 86_400_000)
  see(scan, 'A')
  await vi.advanceTimersByTimeAsync(100)
  expect(asked).toEqual(['A', 'A'])
})

test('what is refused stays with its reason until it is taken away or read anew; the others go on', async () => {
  const {scan, taken} = scanner(100, {failed: '添加失败'}, (asked, code) => code === 'X' && asked < 3 && strange)
  // X is the second request and is refused. Typed once more it is the fourth, which succeeds.
  for (const code of 'AXB') scan.type(code)
  await vi.advanceTimersByTimeAsync(5000)
  expect(taken).toEqual(['A', 'B'])
  expect(scan.codes).toMatchObject([{code: 'X', refusal: '这不是本厂的分发卡'}])
  expect(said.mock.calls.flat()).toContain('添加失败')
  expect(scan.openCount).toBe(0)
  scan.type('X')
  await vi.advanceTimersByTimeAsync(100)
  expect([taken, scan.codes]).toEqual([['A', 'B', 'X'], []])
})

test('nothing is taken while the screen saves, nor what was taken away meanwhile, nor after the screen was left', async () => {
  const {scan, taken} = scanner(100, {isHeld: () => true})
  for (const code of 'AB') scan.type(code)
  await vi.advanceTimersByTimeAsync(500)
  expect([taken, scan.openCount]).toEqual([[], 2])

  const other = scanner(2000)
  for (const code of 'ABC') other.scan.type(code)
  await vi.advanceTimersByTimeAsync(1000)
  // The voice has told that they were read: whoever looks elsewhere goes on.
  expect(said.mock.calls.flat()).toContain('已读取')
  // The look-up of A is halfway through its 2000 ms. Its answer still comes, but A must no longer
  // be taken, and B and C must not wait for it.
  other.scan.remove(other.scan.codes.find(({code}) => code === 'A')?.key ?? 0)
  await vi.advanceTimersByTimeAsync(1000)
  expect(other.taken).toEqual(['B', 'C'])
  other.scan.type('D')
  other.scan.clear()
  await vi.advanceTimersByTimeAsync(9000)
  expect(other.taken).toEqual(['B', 'C'])
})
