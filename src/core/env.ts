import {Platform} from 'react-native'
import {baseAddress} from './request/address'

/** What a build is told about its surroundings. Expo puts the values of EXPO_PUBLIC_… into the code. */
const settings = {
  environment: process.env.EXPO_PUBLIC_PRODUCT_ENVIRONMENT,
  servers: process.env.EXPO_PUBLIC_SERVERS,
  templatePage: process.env.EXPO_PUBLIC_TEMPLATE_PAGE,
  logServer: process.env.EXPO_PUBLIC_LOG_SERVER,
  logKey: process.env.EXPO_PUBLIC_LOG_KEY,
  logVector: process.env.EXPO_PUBLIC_LOG_VECTOR,
  updateKeyAndroid: process.env.EXPO_PUBLIC_UPDATE_KEY_ANDROID,
  updateKeyIos: process.env.EXPO_PUBLIC_UPDATE_KEY_IOS,
}

export const PRODUCT_ENVIRONMENT = settings.environment || 'release'
const isRelease = PRODUCT_ENVIRONMENT === 'release'

/** In a browser the server is the one that the app came from. A phone is told one here, or at its first login. */
function serverList() {
  const home = globalThis.location?.origin
  if (Platform.OS !== 'web' || !home?.startsWith('http'))
    return settings.servers?.split(',').filter(Boolean).map(baseAddress) ?? []
  const own = `${home}/dadurad/`
  return isRelease ? [own, own] : [own]
}
const servers = serverList()

/** Each base address ends in "/". Pages and servers for one purpose are empty where they are the server's own. */
export const envConfig = {
  IS_PRODUCT_ENV: isRelease,
  entranceServerUrl: servers[0] ?? '',
  entranceServerUrlList: servers,
  /** Query fields are put right behind it. */
  printerServerUrl: settings.templatePage ?? '',
  logUploadConfig: {
    url: settings.logServer ?? '',
    aesKey: settings.logKey ?? '',
    aesIV: settings.logVector ?? '',
  },
} as const

export function getCodePushKey(): string {
  if (!['test', 'release'].includes(PRODUCT_ENVIRONMENT)) return ''
  return (Platform.OS === 'ios' ? settings.updateKeyIos : settings.updateKeyAndroid) ?? ''
}

export const getProductCode = () => (Platform.OS === 'android' ? 'hfnVuzavadAndroid' : 'hfnVuzavadIOS')

export const getDeviceType = () => (Platform.OS === 'android' ? '75' : '70')
