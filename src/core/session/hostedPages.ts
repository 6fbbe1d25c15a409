import {atServer} from '@/core/session/atServer'

const settings = {
  agreement: {title: '服务协议', setting: process.env.EXPO_PUBLIC_AGREEMENT_PAGE},
  privacy: {title: '隐私政策', setting: process.env.EXPO_PUBLIC_PRIVACY_PAGE},
  help: {title: '帮助', setting: process.env.EXPO_PUBLIC_HELP_PAGE},
}

/** A page of the server, or one that the operator hosts elsewhere, as parameters for the web page screen. */
export function hostedPage(name: keyof typeof settings) {
  const {title, setting} = settings[name]
  return {title, url: atServer(`pages/${name}.html`, setting)}
}

/** The number under which the operator's site is registered. */
export const icpNumber = process.env.EXPO_PUBLIC_ICP_NUMBER
