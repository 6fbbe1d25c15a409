import {envConfig} from '@/core/env'

const pages = `${envConfig.entranceServerUrl}pages`

/** Pages that the operator may host elsewhere. Each is a set of parameters for the web page screen. */
export const hostedPages = {
  agreement: {title: '服务协议', url: process.env.EXPO_PUBLIC_AGREEMENT_PAGE || `${pages}/agreement.html`},
  privacy: {title: '隐私政策', url: process.env.EXPO_PUBLIC_PRIVACY_PAGE || `${pages}/privacy.html`},
  help: {title: '帮助', url: process.env.EXPO_PUBLIC_HELP_PAGE || `${pages}/help.html`},
}

/** The number under which the operator's site is registered. */
export const icpNumber = process.env.EXPO_PUBLIC_ICP_NUMBER || '粤ICP备00000000号'
