import {
  isWechatInstalled,
  launchMiniProgram,
  registerApp,
  shareImage,
  shareMiniProgram,
  shareWebpage,
} from 'expo-native-wechat'
import type {Wechat} from './wechat'

const appid = process.env.EXPO_PUBLIC_WECHAT_APP_ID
const universalLink = process.env.EXPO_PUBLIC_WECHAT_LINK ?? ''

const scenes = {friend: 0, moments: 1}

let registered: Promise<unknown> | undefined

/** WeChat hears of this app when it is first needed. The library says `true` where it answers a record. */
async function ask(work: () => Promise<unknown>): Promise<boolean> {
  registered ??= Promise.resolve(registerApp({appid: appid ?? '', universalLink}))
  await registered
  return !!((await work()) as {success?: boolean}).success
}

export const wechat: Wechat | undefined = appid
  ? {
      isInstalled: () => ask(isWechatInstalled),
      sendLink: ({url, title, text, picture}, to) =>
        ask(() => shareWebpage({webpageUrl: url, title, description: text, coverUrl: picture, scene: scenes[to]})),
      sendPicture: (picture, to) => ask(() => shareImage({src: picture, scene: scenes[to]})),
      sendProgram({userName, path, type, url, title, text, picture}) {
        const card = {userName, path, webpageUrl: url, title, description: text, coverUrl: picture}
        // The library's types have another name for the kind than its code, and leave out what Android must be told.
        const rest = {miniprogramType: type, miniProgramType: type, withShareTicket: false, scene: scenes.friend}
        return ask(() => shareMiniProgram({...card, ...rest}))
      },
      openProgram: ({userName, path, type}) => ask(() => launchMiniProgram({userName, path, miniProgramType: type})),
    }
  : undefined
