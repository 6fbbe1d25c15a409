// @vitest-environment happy-dom
import {Platform} from 'react-native'
import {afterAll, afterEach, beforeEach, expect, test, vi} from 'vitest'
import {clearGlobalData, useGlobalData} from '@/core/inject'
import type {MiniProgramCard} from '@/share/card'
import {ShareSvc} from '@/share/shareSvc'

/**
 * vi.hoisted runs before the imports, so the app id is set before any module can read it, and the
 * mock factories below can use these objects.
 */
const {native, sheet, phone} = vi.hoisted(() => {
  vi.stubEnv('EXPO_PUBLIC_WECHAT_APP_ID', 'wx0123456789')
  // What the pretended phone is like. Tests change this one object, and the fakes read it at each
  // call; bytesAtBest is the size of a picture at quality 1.
  const phone = {hasWechat: true, takesIt: true, bytesAtBest: 30_000}
  const send = async (content: object, _scene: number) => {
    // Its records know fields that are absent, but none that hold nothing.
    if (Object.values(content).includes(undefined)) throw new Error('NullArgumentException')
    // A refusal is an answer of false, not an exception.
    return phone.takesIt
  }
  const native = {
    register: vi.fn(async () => true),
    isInstalled: vi.fn(async () => phone.hasWechat),
    send: vi.fn(send),
    openProgram: vi.fn(async (_userName: string, _path: string, _type: number) => phone.takesIt),
  }
  return {native, phone, sheet: vi.fn(async (_content: object) => 'shared')}
})
afterAll(() => vi.unstubAllEnvs())
// The rest of expo stays real; whatever native module is asked for, it is this fake.
vi.mock('expo', async load => ({...(await load<object>()), requireNativeModule: () => native}))
// Puts the native implementation behind the plain import, so that its code runs here against the
// fake module.
vi.mock('@/platform/wechat', () => import('@/platform/wechat/index.native'))
vi.mock('@/platform/share', () => ({share: sheet}))
vi.mock('expo-file-system', () => ({
  Paths: {},
  File: Object.assign(class {}, {
    async downloadFileAsync(address: string) {
      // The one address whose download fails; tests use it for a picture that cannot be had.
      if (address.endsWith('gone.png')) throw new Error('404')
      return {uri: `file:///kept/${address.split('/').at(-1)}`}
    },
  }),
}))
// Where a smaller picture lies tells what was asked for.
vi.mock('@/platform/image-resizer', () => ({
  // The size grows with the quality: 30,000 bytes at best give 27,000 at 0.9.
  resizeImage: async ({uri}: {uri: string}, {maxWidth, quality}: {maxWidth: number; quality: number}) => ({
    file: {uri: `${uri}@${maxWidth},${quality.toFixed(1)}`},
    size: phone.bytesAtBest * quality,
  }),
}))

/**
 * Kept before the tests change it, so that afterEach can put it back.
 */
const web = Platform.OS
beforeEach(() => {
  vi.stubGlobal('qxlog', vi.fn())
  Object.assign(Platform, {OS: 'android'})
  // Changed in place, since the fakes hold this very object and would not see a new one.
  Object.assign(phone, {hasWechat: true, takesIt: true, bytesAtBest: 30_000})
  // Forgets the recorded calls only; the fakes go on behaving as defined above.
  vi.clearAllMocks()
})
afterEach(() => {
  Object.assign(Platform, {OS: web})
  clearGlobalData()
})

const url = 'https://f.example/o/5'
const link = {
  type: 1,
  shareUrlLink: url,
  shareThumbUrl: 'https://f.example/logo.png',
  shareTitle: '采购单',
  shareDesc: '5件',
}
/**
 * Resolves when the service calls back, whatever it reports; `but` replaces single fields of the
 * link.
 */
const sendLink = (but = {}) => new Promise<void>(done => useGlobalData(ShareSvc).shareUrlLink({...link, ...but}, done))

const sent = () => native.send.mock.calls

test('a link goes to a friend, a picture to moments', async () => {
  await sendLink()
  const picture = {type: 2, shareImgUrl: 'https://f.example/a.png', shareDesc: ''}
  await new Promise<void>(done => useGlobalData(ShareSvc).shareNetImg(picture, done))
  // The second argument is the scene, 0 for a friend and 1 for moments. A link's picture is asked
  // for at width 240, a picture sent for itself at 2000.
  expect(sent()).toEqual([
    [{url, title: '采购单', text: '5件', picture: 'file:///kept/logo.png@240,0.9'}, 0],
    [{picture: 'file:///kept/a.png@2000,0.9'}, 1],
  ])
  expect([native.register.mock.calls.length <= 1, sheet.mock.calls.length]).toEqual([true, 0])
})

test('a card opens its mini program', async () => {
  const card: MiniProgramCard = {title: '接单', webpageUrl: url, hdImageDataFilePath: '/cache/card.png'}
  // The type is text here and must arrive as the number 2.
  const program = {userName: 'gh_1', path: 'work/5', miniProgramType: '2'}
  await useGlobalData(ShareSvc).shareMiniProgram({...card, ...program})
  // Without a mini program it is the link that it carries.
  await useGlobalData(ShareSvc).shareMiniProgram({...card, userName: ''})
  // The same file is asked for at width 1000 for a mini program but at 240 once the card goes as a
  // link. The description that the card lacks is sent as empty text, not as undefined.
  expect(sent()).toEqual([
    [{userName: 'gh_1', path: 'work/5', type: 2, url, title: '接单', text: '', picture: '/cache/card.png@1000,0.9'}, 0],
    [{url, title: '接单', text: '', picture: '/cache/card.png@240,0.9'}, 0],
  ])
  expect(sheet).not.toHaveBeenCalled()
})

test('WeChat gets no more than it takes, and a link without its picture rather than none', async () => {
  const gone = 'https://f.example/gone.png'
  // At quality 0.9 this picture has 54,000 bytes and at 0.5 it has 30,000; the one of 0.5 is what
  // must be sent.
  phone.bytesAtBest = 60_000
  // Each of these characters takes 3 bytes in UTF-8, so the 170 that are kept make 510 bytes, and
  // one more would make 513.
  await sendLink({shareTitle: '布'.repeat(600)})
  await sendLink({shareThumbUrl: gone})
  // Even at quality 0.1 this would be 100,000 bytes, so the link goes without a picture. The field
  // must be absent: toEqual overlooks an undefined one, but the fake `send` throws on it.
  phone.bytesAtBest = 1_000_000
  await sendLink()
  const bare = {url, title: '采购单', text: '5件'}
  expect(sent()).toEqual([
    [{...bare, title: '布'.repeat(170), picture: 'file:///kept/logo.png@240,0.5'}, 0],
    [bare, 0],
    [bare, 0],
  ])
  // A picture alone is nothing without it.
  await new Promise<void>(done => useGlobalData(ShareSvc).shareNetImg({shareImgUrl: gone}, done))
  // Still the three sends from above, so WeChat was not asked, and the system got the picture's
  // address instead.
  expect([sent().length, sheet.mock.calls]).toEqual([3, [[{pictures: [gone]}]]])
})

// The number is how often `send` is called: not at all without WeChat, once where it refuses.
test.each([
  [{hasWechat: false}, 0],
  [{takesIt: false}, 1],
])('where WeChat is not there or refuses, the system shares: %o', async (state, asked) => {
  Object.assign(phone, state)
  await sendLink()
  expect([sent().length, sheet.mock.calls]).toEqual([asked, [[{title: '采购单', text: '5件', url}]]])
  const launch = {userName: 'gh_1', path: 'a', miniProgramType: 0}
  expect(await new Promise(done => useGlobalData(ShareSvc).launchMiniProgram(launch, done))).toBe(false)
  // Being installed is a matter apart from refusing, so the second case still answers true.
  expect(await new Promise(done => useGlobalData(ShareSvc).isInstall(0, done))).toBe(phone.hasWechat)
})

test('a mini program is opened, and told whether it was', async () => {
  const launch = {userName: 'gh_1', path: 'pages/a?id=1'}
  expect(await new Promise(done => useGlobalData(ShareSvc).launchMiniProgram(launch, done))).toBe(true)
  // The launch names no type, and 0 is what goes out.
  expect(native.openProgram.mock.calls).toEqual([['gh_1', 'pages/a?id=1', 0]])
  expect(await new Promise(done => useGlobalData(ShareSvc).isInstall(0, done))).toBe(true)
})
