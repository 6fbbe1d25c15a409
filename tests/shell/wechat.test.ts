// @vitest-environment happy-dom
import {Platform} from 'react-native'
import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import {clearGlobalData, useGlobalData} from '@/core/inject'
import type {MiniProgramCard} from '@/share/card'
import {ShareSvc} from '@/share/shareSvc'

const {library, sheet, phone} = vi.hoisted(() => {
  vi.stubEnv('EXPO_PUBLIC_WECHAT_APP_ID', 'wx0123456789')
  const phone = {hasWechat: true, takesIt: true}
  // The library answers what the phone says, whatever that is.
  const answering = () => vi.fn(async (_request: object) => ({id: 'a', success: phone.takesIt}))
  const library = {
    registerApp: vi.fn(async () => ({success: true})),
    isWechatInstalled: vi.fn(async () => ({success: phone.hasWechat})),
    shareWebpage: answering(),
    shareImage: answering(),
    shareMiniProgram: answering(),
    launchMiniProgram: answering(),
  }
  return {library, phone, sheet: vi.fn(async (_content: object) => 'shared')}
})
vi.mock('expo-native-wechat', () => library)
vi.mock('@/platform/wechat', () => import('@/platform/wechat/index.native'))
vi.mock('@/platform/share', () => ({share: sheet}))
vi.mock('@/core/doc/upload', () => ({uploadImage: async () => '{"data":{"org":["https://f.example/7"]}}'}))

const web = Platform.OS
beforeEach(() => {
  vi.stubGlobal('qxlog', vi.fn())
  Object.assign(Platform, {OS: 'android'})
  Object.assign(phone, {hasWechat: true, takesIt: true})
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
const sendLink = () => new Promise<void>(done => useGlobalData(ShareSvc).shareUrlLink(link, done))

test('a link goes to a friend, a picture to moments', async () => {
  await sendLink()
  const picture = {type: 2, shareImgUrl: 'https://f.example/a.png', shareDesc: ''}
  await new Promise<void>(done => useGlobalData(ShareSvc).shareNetImg(picture, done))
  const page = {webpageUrl: url, title: '采购单', description: '5件', coverUrl: 'https://f.example/logo.png', scene: 0}
  expect(library.shareWebpage.mock.calls).toEqual([[page]])
  expect(library.shareImage.mock.calls).toEqual([[{src: 'https://f.example/a.png', scene: 1}]])
  expect([library.registerApp.mock.calls.length <= 1, sheet.mock.calls.length]).toEqual([true, 0])
})

test('a card opens its mini program; its picture is fetched from the server', async () => {
  const card: MiniProgramCard = {title: '接单', webpageUrl: url, hdImageDataFilePath: '/cache/card.png'}
  const program = {userName: 'gh_1', path: 'work/5', miniProgramType: '2'}
  await useGlobalData(ShareSvc).shareMiniProgram({...card, ...program})
  expect(library.shareMiniProgram.mock.calls).toMatchObject([
    [
      {
        userName: 'gh_1',
        path: 'work/5',
        miniProgramType: 2,
        webpageUrl: url,
        coverUrl: 'https://f.example/7',
        scene: 0,
      },
    ],
  ])
  // Without a mini program it is the link that it carries.
  await useGlobalData(ShareSvc).shareMiniProgram({...card, userName: ''})
  expect(library.shareWebpage.mock.calls).toMatchObject([[{webpageUrl: url, title: '接单', scene: 0}]])
  expect(sheet).not.toHaveBeenCalled()
})

test.each([
  [{hasWechat: false}, 0],
  [{takesIt: false}, 1],
])('where WeChat is not there or refuses, the system shares: %o', async (state, asked) => {
  Object.assign(phone, state)
  await sendLink()
  expect([library.shareWebpage.mock.calls.length, sheet.mock.calls]).toEqual([
    asked,
    [[{title: '采购单', text: '5件', url}]],
  ])
  const launch = {userName: 'gh_1', path: 'a', miniProgramType: 0}
  expect(await new Promise(done => useGlobalData(ShareSvc).launchMiniProgram(launch, done))).toBe(false)
  expect(await new Promise(done => useGlobalData(ShareSvc).isInstall(0, done))).toBe(phone.hasWechat)
})

test('a mini program is opened, and told whether it was', async () => {
  const launch = {userName: 'gh_1', path: 'pages/a?id=1'}
  expect(await new Promise(done => useGlobalData(ShareSvc).launchMiniProgram(launch, done))).toBe(true)
  expect(library.launchMiniProgram.mock.calls).toEqual([[{...launch, miniProgramType: 0}]])
  expect(await new Promise(done => useGlobalData(ShareSvc).isInstall(0, done))).toBe(true)
})
