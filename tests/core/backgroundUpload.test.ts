/*
 * These tests run the upload functions against the iOS background transfer, with the file class of
 * Expo replaced by one that hands each upload to a shared spy. Each test decides through that spy
 * whether the system answers, fails, hangs or reports progress. From this follow the rules for
 * repeating: a server error is tried again, a cancelled upload is not, and only one that stands
 * still is given up.
 */
import {beforeEach, expect, test, vi} from 'vitest'
import {uploadFile, uploadImage} from '@/core/doc/upload'
import {NetErrorType} from '@/core/request/errors'

/**
 * Calls of vi.mock are moved above the imports, so the spy they use has to be hoisted as well.
 */
const upload = vi.hoisted(() => vi.fn())
vi.mock('expo-file-system', () => ({
  File: class {
    constructor(readonly uri: string) {}
    /**
     * The uri goes along as the first argument, so that the tests can see which file was sent.
     */
    upload = (url: string, options: object) => upload(this.uri, url, options)
  },
  UploadType: {BINARY_CONTENT: 0, MULTIPART: 1},
}))
vi.mock('@/platform/image-resizer', () => ({}))
// The iOS variant is named outright, as module resolution in the tests would not choose it by
// platform.
vi.mock('@/platform/transfer/background', () => import('@/platform/transfer/background.ios'))

// A reset also removes implementations and unused answers, which would otherwise leak into the
// next test.
beforeEach(() => void upload.mockReset())

test('an iPhone hands a picture to the system, which sends it while the app sleeps', async () => {
  upload.mockResolvedValueOnce({status: 500, body: ''}).mockResolvedValueOnce({status: 200, body: '{"code":0}'})
  expect(await uploadImage('https://f.example/上传', '/photos/a.jpg')).toEqual({code: 0})
  const form = {sessionType: 'background', uploadType: 1, fieldName: 'a.jpg', parameters: {}, headers: {}}
  // The 500 leads to a second, identical attempt. The path has become a file URI and the Chinese
  // part of the address is percent-encoded.
  expect(upload.mock.calls).toMatchObject(
    Array(2).fill(['file:///photos/a.jpg', 'https://f.example/%E4%B8%8A%E4%BC%A0', form]),
  )
})

test('a cancelled one is not tried again, a slow one is given up', async () => {
  // This upload never ends by itself; it fails only when its signal is aborted.
  upload.mockImplementation(
    (_file, _url, {signal}) => new Promise((_, reject) => signal.addEventListener('abort', () => reject(new Error()))),
  )
  // The abort is put off by a timer, so that it meets an upload already under way. repeatTimes
  // would allow further attempts, yet there is only one.
  const cancelHandle = ({abort}: {abort: () => void}) => void setTimeout(abort)
  const cancelled = uploadFile('https://f.example/', '/a.jpg', {repeatTimes: 2, cancelHandle})
  await expect(cancelled).rejects.toMatchObject({type: NetErrorType.cancelled})
  expect(upload).toHaveBeenCalledTimes(1)
  const slow = uploadFile('https://f.example/', '/a.jpg', {timeout: 5})
  await expect(slow).rejects.toMatchObject({type: NetErrorType.timeout})
})

test('one that moves is not given up, however long it takes', async () => {
  // The clock has to be replaced before the upload starts, or its timers would run in real time.
  vi.useFakeTimers()
  upload.mockImplementation(
    (_file, _url, {signal, onProgress}) =>
      new Promise((resolve, reject) => {
        signal.addEventListener('abort', () => reject(new Error()))
        // Progress every 50 seconds has to keep the upload alive for all of its 500 seconds,
        // though the count of bytes stays the same.
        const moving = setInterval(() => onProgress({bytesSent: 1, totalBytes: 9}), 50_000)
        setTimeout(() => {
          clearInterval(moving)
          resolve({status: 200, body: '{"code":0}'})
        }, 500_000)
      }),
  )
  const sent = uploadFile('https://f.example/', '/a.jpg')
  await vi.advanceTimersByTimeAsync(500_000)
  vi.useRealTimers()
  expect(await sent).toEqual({code: 0})
  expect(upload).toHaveBeenCalledTimes(1)
})
