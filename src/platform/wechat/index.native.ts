import {requireNativeModule} from 'expo'
import {fittingPicture, limits} from './picture'
import type {MiniProgram, Wechat} from './wechat'

type Message = Partial<MiniProgram> & {title?: string; text?: string; url?: string; picture?: string}

type WechatModule = {
  register: (appId: string, universalLink: string) => Promise<boolean>
  isInstalled: () => Promise<boolean>
  send: (message: Message, scene: number) => Promise<boolean>
  openProgram: (userName: string, path: string, type: number) => Promise<boolean>
}

const appId = process.env.EXPO_PUBLIC_WECHAT_APP_ID
const universalLink = process.env.EXPO_PUBLIC_WECHAT_LINK ?? ''

const scenes = {friend: 0, moments: 1}

let registered: Promise<WechatModule> | undefined

/** WeChat hears of this app when it is first needed. */
function registeredModule() {
  registered ??= register()
  return registered
}

async function register() {
  const module = requireNativeModule<WechatModule>('Wechat')
  await module.register(appId ?? '', universalLink)
  return module
}

/** WeChat counts bytes: a Chinese sign has three. Half a sign at the end is none. */
const cut = (text = '', bytes: number) => text.slice(0, Math.floor(bytes / 3)).replace(/[\uD800-\uDBFF]$/, '')

async function send({title, text, picture, ...message}: Message, limit: typeof limits.link, scene = scenes.friend) {
  const module = await registeredModule()
  const file = picture && (await fittingPicture(picture, limit).catch(error => qxlog(`wechat picture: ${error}`)))
  return module.send({...message, title: cut(title, 512), text: cut(text, 1024), ...(file && {picture: file})}, scene)
}

export const wechat: Wechat | undefined = appId
  ? {
      isInstalled: async () => (await registeredModule()).isInstalled(),
      sendLink: (link, to) => send(link, limits.link, scenes[to]),
      sendPicture: async (picture, to) =>
        (await registeredModule()).send({picture: await fittingPicture(picture, limits.picture)}, scenes[to]),
      sendProgram: card => send(card, limits.card),
      openProgram: async ({userName, path, type}) => (await registeredModule()).openProgram(userName, path, type),
    }
  : undefined
