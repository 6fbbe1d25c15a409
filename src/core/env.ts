import {Platform} from 'react-native'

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

/** In a browser the server is the one that the app came from; a phone needs an address built in, or one typed at login. */
const home = globalThis.location?.origin
const [primary, backup] = home?.startsWith('http')
  ? [`${home}/dadurad/`, `${home}/dadurad/`]
  : ['https://factory.example/dadurad/', 'https://backup.factory.example/dadurad/']

export const PRODUCT_ENVIRONMENT = settings.environment || 'release'
const isRelease = PRODUCT_ENVIRONMENT === 'release'
const servers = settings.servers?.split(',') ?? (isRelease ? [primary, backup] : [primary])

/** Each base address ends in "/". */
export const envConfig = {
  IS_PRODUCT_ENV: isRelease,
  entranceServerUrl: servers[0] ?? '',
  entranceServerUrlList: servers,
  /** Query fields are put right behind it. */
  printerServerUrl: settings.templatePage ?? `${home ?? 'https://factory.example'}/cloudprint/#/?`,
  logUploadConfig: {
    url: settings.logServer ?? `${servers[0]}clog/upload`,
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
