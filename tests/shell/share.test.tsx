// @vitest-environment happy-dom
import {cleanup, fireEvent, render, screen} from '@testing-library/react'
import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import {AppFrame} from '@/appFrame'
import {clearGlobalData, useGlobalData} from '@/core/inject'
import {ShareSvc} from '@/share/shareSvc'

// Shares links, cards and pictures through `ShareSvc` in a browser whose abilities each test
// chooses with `browserCan`. The empty `AppFrame` is drawn because notices and dialogs appear in
// it. Where a test passes `done`, it waits for that callback; elsewhere it waits for the notice.
// The last test is about Android's permission to save pictures and uses neither.
beforeEach(() => {
  vi.stubGlobal('qxlog', vi.fn())
  // Makes a new response for each call, since a body can be read only once.
  vi.stubGlobal('fetch', async () => new Response('a picture', {headers: {'Content-Type': 'image/png'}}))
  render(<AppFrame>{null}</AppFrame>)
})
afterEach(() => {
  vi.unstubAllGlobals()
  clearGlobalData()
  cleanup()
})

const link = {type: 1, shareUrlLink: 'https://f.example/o/5', shareTitle: '采购单', shareDesc: '请查收'}

/**
 * Replaces the whole navigator. Without an argument it has neither `share` nor `canShare`, which
 * leaves only the clipboard, whose mock is returned.
 */
function browserCan(share?: (content: ShareData) => Promise<void>) {
  const writeText = vi.fn(async () => {})
  vi.stubGlobal('navigator', {...(share && {share, canShare: () => true}), clipboard: {writeText}})
  return writeText
}

test('a link goes to the app that the user picks, or is copied where none can be picked', async () => {
  const share = vi.fn(async () => {})
  const copied = browserCan(share)
  await new Promise<void>(done => useGlobalData(ShareSvc).shareUrlLink(link, done))
  expect(share.mock.calls).toEqual([[{title: '采购单', text: '请查收', url: link.shareUrlLink}]])
  expect(copied).not.toHaveBeenCalled()

  const nowCopied = browserCan()
  useGlobalData(ShareSvc).shareUrlLink(link)
  await screen.findByText('链接已复制，可粘贴发送给好友')
  expect(nowCopied.mock.calls).toEqual([[link.shareUrlLink]])
})

test('a link that comes too long after the tap is shown, to be copied by the next one', async () => {
  const tooLate = () => Promise.reject(new DOMException('', 'NotAllowedError'))
  const copied = browserCan(tooLate)
  // Only the first attempt to copy fails; the one made by the tap on the button succeeds, which
  // makes two calls in all.
  copied.mockImplementationOnce(tooLate)
  useGlobalData(ShareSvc).shareUrlLink(link)
  await screen.findByText(link.shareUrlLink)
  fireEvent.click(screen.getByRole('button', {name: '复制链接'}))
  await screen.findByText('链接已复制，可粘贴发送给好友')
  expect(copied.mock.calls).toEqual([[link.shareUrlLink], [link.shareUrlLink]])
})

test('who sends a link that only leads there in the house hears it, once', async () => {
  browserCan(async () => {})
  // Resolves when `done` is called, which doesn't wait for the dialog to be closed.
  const share = (shareUrlLink: string) =>
    new Promise<void>(done => useGlobalData(ShareSvc).shareUrlLink({...link, shareUrlLink}, done))
  // These come close to house addresses but aren't: the private range ends at 172.31, and the last
  // one is a name that merely begins with 10.
  for (const outside of ['https://f.example/o/5', 'http://172.32.0.1/o/5', 'https://10.example.com/'])
    await share(outside)
  expect(screen.queryByText(/只能在工厂的网络里打开/)).toBeNull()
  await share('http://192.168.1.5:8300/o/5')
  await screen.findByText(/只能在工厂的网络里打开/)
  fireEvent.click(screen.getByRole('button', {name: '确定'}))
  // The first dialog has to be gone, or the check after the next link couldn't tell an old one
  // from a new one.
  await vi.waitFor(() => expect(screen.queryByRole('alertdialog')).toBeNull())
  await share('http://localhost:8300/o/5')
  expect(screen.queryByRole('alertdialog')).toBeNull()
})

test('who changes their mind is told nothing, and nothing is copied', async () => {
  // Browsers report a closed share sheet with `AbortError`. The callback must still come, or this
  // test would never go on.
  const copied = browserCan(() => Promise.reject(new DOMException('', 'AbortError')))
  await new Promise<void>(done => useGlobalData(ShareSvc).shareUrlLink(link, done))
  expect([copied.mock.calls.length, screen.queryByText(/复制/)]).toEqual([0, null])
})

test('a card that has neither a link nor a picture is not taken for shared', async () => {
  browserCan()
  useGlobalData(ShareSvc).shareMiniProgram({title: '邀请'})
  await screen.findByText('分享失败，请重试')
})

test('a card keeps its own picture; a picture that does not come is a failure', async () => {
  const share = vi.fn(async (_: ShareData) => {})
  browserCan(share)
  const shareSvc = useGlobalData(ShareSvc)
  Object.assign(shareSvc, {miniprogramLogo: 'https://f.example/logo.png'})
  await new Promise<void>(done => shareSvc.shareMiniProgram({hdImageDataFilePath: 'https://f.example/order.png'}, done))
  await new Promise<void>(done => shareSvc.shareMiniProgram({title: '邀请'}, done))
  // The files are named after the last part of their addresses; the second card, without a picture
  // of its own, gets the logo.
  expect(share.mock.calls.map(([{files}]) => files?.[0]?.name)).toEqual(['order.png', 'logo.png'])

  // `fetch` resolves for a 404 too, so the failure has to be seen from the status.
  vi.stubGlobal('fetch', async () => new Response('', {status: 404}))
  shareSvc.saveImage('https://f.example/gone.png')
  await screen.findByText('保存失败，请重试')
  shareSvc.shareImageURLs(['https://f.example/gone.png'])
  await screen.findByText('分享失败，请重试')
  expect(share).toHaveBeenCalledTimes(2)
})

// Up to API 28 the answer decides; from 29 on nobody is asked, and even 'denied' makes no
// difference.
test.each([
  [28, 'denied', 1, false],
  [28, 'granted', 1, true],
  [29, 'denied', 0, true],
  [34, 'denied', 0, true],
])('Android API %i, answer %s: asked %i times before a picture is saved', async (Version, answer, times, allowed) => {
  const request = vi.fn(async () => answer)
  // Makes the import below load the module afresh, so that each row gets its own `Version`.
  // `doMock` isn't hoisted and can therefore use the row's values.
  vi.resetModules()
  vi.doMock('react-native', () => ({
    Platform: {Version},
    PermissionsAndroid: {request, PERMISSIONS: {}, RESULTS: {GRANTED: 'granted'}},
  }))
  const {mayAddToAlbum} = await import('@/platform/album/permission')
  // The list is built from left to right, so the requests are counted after the permission has
  // been settled.
  expect([await mayAddToAlbum(), request.mock.calls.length]).toEqual([allowed, times])
  vi.doUnmock('react-native')
})
