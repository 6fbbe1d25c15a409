/*
 * Checks what shareInvitation hands to ShareSvc once it has fetched an invitation and stored its
 * picture. Both ends are replaced: keepPicture returns a fixed path, and a registered ShareSvc
 * records the cards it gets. The invite helper plays the server, whose answer can be extended by
 * each test.
 */
import {afterEach, expect, test, vi} from 'vitest'
import {notice} from '@/component/dialogs/toast'
import {container} from '@/core/inject'
import {UserStore} from '@/core/session/userStore'
import {shareInvitation} from '@/partner/invitation'
import {keepPicture} from '@/platform/share'
import {ShareSvc} from '@/share/shareSvc'

vi.mock('@/platform/share', () => ({keepPicture: vi.fn(async () => '/documents/temp.jpg')}))
vi.stubGlobal('qxlog', () => {})
const shareMiniProgram = vi.fn()
container.registerInstance(ShareSvc, {shareMiniProgram} as unknown as ShareSvc)
// Without this the cards of the first test would still be counted in the second, which expects
// none.
afterEach(() => {
  shareMiniProgram.mockClear()
})

const answer = {webPageUrl: 'http://f/join/1', miniProgramType: 0, userName: 'gh_1', path: 'pages/join'}
const invite = (more = {}) => shareInvitation({title: '邀请你注册', params: async () => ({data: {...answer, ...more}})})

test('a card holds the picture and the link, and whatever the server says of it', async () => {
  container.resolve(UserStore).server = 'factory:8300'
  await invite()
  await invite({title: '欢迎加入', thumImageUrl: 'http://f/own.png'})
  const picture = 'http://factory:8300/join/picture.png'
  expect(vi.mocked(keepPicture).mock.calls[0]).toEqual([picture, 'temp.jpg'])
  // The server's webPageUrl is repeated as webpageUrl, and the number 0 becomes the text '0'.
  const card = {
    ...answer,
    title: '邀请你注册',
    webpageUrl: answer.webPageUrl,
    miniProgramType: '0',
    thumImageUrl: picture,
    hdImageDataFilePath: '/documents/temp.jpg',
  }
  expect(shareMiniProgram.mock.calls).toEqual([
    [card],
    [{...card, title: '欢迎加入', thumImageUrl: 'http://f/own.png'}],
  ])
})

test('without its picture no card is shared, and nothing is said', async () => {
  // The rejection holds for one call; after it the mock returns its path again.
  vi.mocked(keepPicture).mockRejectedValueOnce(new Error('offline'))
  await invite()
  expect([shareMiniProgram.mock.calls, notice.get()]).toEqual([[], null])
})
