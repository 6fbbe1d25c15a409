import {relative} from 'node:path'
import type {ConfigContext, ExpoConfig} from 'expo/config'
import {
  AndroidConfig,
  type ConfigPlugin,
  withAndroidManifest,
  withAppDelegate,
  withMainActivity,
  withPodfile,
  withSettingsGradle,
} from 'expo/config-plugins'
import {baseAddress} from './src/core/request/address.ts'

const {EXPO_PUBLIC_SERVERS, EXPO_PUBLIC_WECHAT_APP_ID, EXPO_PUBLIC_WECHAT_LINK, UPDATE_CERTIFICATE} = process.env

/** What the app asks of an Android phone, and why. What a library would add beyond that is kept out. */
export const permissions: Record<string, string> = {
  INTERNET: '所有数据都在工厂的服务器上',
  ACCESS_NETWORK_STATE: '断网时提示用户，恢复后继续',
  ACCESS_WIFI_STATE: '同一网络中的手机共用蓝牙打印机',
  CAMERA: '拍摄款式、面料和单据的图片，扫描菲票和分发卡',
  POST_NOTIFICATIONS: '订单和审批的消息提醒',
  VIBRATE: '收到消息和拖动排序时振动',
  REQUEST_INSTALL_PACKAGES: '安装应用的新版本',
  BLUETOOTH_SCAN: '查找附近的蓝牙打印机',
  BLUETOOTH_CONNECT: '连接蓝牙打印机，打印单据和标签',
  // Only on phones before Android 12, where a search for printers counts as locating the phone.
  BLUETOOTH: '连接蓝牙打印机，打印单据和标签',
  BLUETOOTH_ADMIN: '查找附近的蓝牙打印机',
  ACCESS_FINE_LOCATION: '查找附近的蓝牙打印机',
  // Only on phones before Android 10, which have no other way into the album.
  WRITE_EXTERNAL_STORAGE: '把二维码和单据图片保存到相册',
}

const android = (name: string) => `android.permission.${name}`

const asked = Object.keys(permissions).map(android)

/** Libraries bring these along for functions that the app doesn't use. */
const blocked = [
  'ACCESS_COARSE_LOCATION',
  'CHANGE_NETWORK_STATE',
  'READ_APP_BADGE',
  'READ_EXTERNAL_STORAGE',
  'RECEIVE_BOOT_COMPLETED',
  'RECORD_AUDIO',
  'SYSTEM_ALERT_WINDOW',
].map(android)

/** What the phone may tell the user: a search for printers doesn't locate anybody. */
const limits: Record<string, object> = {
  [android('BLUETOOTH_SCAN')]: {'android:usesPermissionFlags': 'neverForLocation'},
  [android('BLUETOOTH')]: {'android:maxSdkVersion': '30'},
  [android('BLUETOOTH_ADMIN')]: {'android:maxSdkVersion': '30'},
  [android('ACCESS_FINE_LOCATION')]: {'android:maxSdkVersion': '30'},
}
const withLimits: ConfigPlugin = config =>
  withAndroidManifest(config, manifest => {
    for (const {$: permission} of manifest.modResults.manifest['uses-permission'] ?? [])
      Object.assign(permission, limits[permission['android:name']])
    return manifest
  })

/**
 * What may change while the app is open: a scanner that is connected, the text's size, the language, a window or a SIM card.
 * For whatever isn't named Android begins the app anew, and what was entered is gone.
 */
const changes = ['navigation', 'touchscreen', 'fontScale', 'density', 'locale', 'layoutDirection', 'mcc', 'mnc']
const withoutRestarts: ConfigPlugin = config =>
  withAndroidManifest(config, manifest => {
    const {$: window} = AndroidConfig.Manifest.getMainActivityOrThrow(manifest.modResults)
    const known = window['android:configChanges']?.split('|') ?? []
    window['android:configChanges'] = [...new Set([...known, ...changes])].join('|')
    return manifest
  })

type SourceFile = {modResults: {contents: string}}
function replace<T extends SourceFile>(file: T, old: string | RegExp, now: string) {
  file.modResults.contents = file.modResults.contents.replace(old, now)
  return file
}

/** Nothing of WeChat's becomes part of an app that it doesn't know. */
const withoutWechat: ConfigPlugin = config =>
  withSettingsGradle(
    withPodfile(config, file => replace(file, 'use_expo_modules!', "use_expo_modules!(exclude: ['wechat'])")),
    file => replace(file, 'expoAutolinking.useExpoModules()', "expoAutolinking.exclude = ['wechat']\n$&"),
  )

/** What an iPhone tells the user when the app first asks. */
const reasons = {
  NSBluetoothAlwaysUsageDescription: '连接蓝牙打印机，打印单据和标签',
  NSCameraUsageDescription: permissions.CAMERA,
  NSPhotoLibraryUsageDescription: '选择款式、面料和单据的图片',
  NSPhotoLibraryAddUsageDescription: permissions.WRITE_EXTERNAL_STORAGE,
  NSLocalNetworkUsageDescription: '连接工厂的服务器，与其他手机共用打印机',
}

/** Newer code comes from the server that the app was built for, and only what this certificate's owner has signed. */
const updates: ExpoConfig['updates'] =
  EXPO_PUBLIC_SERVERS && UPDATE_CERTIFICATE
    ? {
        url: `${baseAddress(EXPO_PUBLIC_SERVERS.split(',')[0])}updates`,
        codeSigningCertificate: relative(process.cwd(), UPDATE_CERTIFICATE),
        codeSigningMetadata: {keyid: 'root', alg: 'rsa-v1_5-sha256'},
        // The app looks for it by itself, once it can be used.
        checkAutomatically: 'ON_ERROR_RECOVERY',
      }
    : undefined

/** The phone starts the component that `src/index.ts` registers. */
const withRoot: ConfigPlugin<{name: string}> = (config, {name}) =>
  withAppDelegate(
    withMainActivity(config, file => replace(file, /(getMainComponentName\(\): String = )"\w+"/, `$1"${name}"`)),
    file => replace(file, /^class AppDelegate.*\n/m, `$&  let reactNativeFactoryModuleName = "${name}"\n`),
  )

export default ({config}: ConfigContext): ExpoConfig => ({
  ...(config as ExpoConfig),
  runtimeVersion: {policy: 'appVersion'},
  ...(updates && {updates}),
  ios: {
    bundleIdentifier: 'com.zivizuz.factory',
    supportsTablet: true,
    infoPlist: {
      ...reasons,
      CFBundleDevelopmentRegion: 'zh-Hans',
      // As on Android: the app itself lets plain http go only to the factory's own server.
      NSAppTransportSecurity: {NSAllowsArbitraryLoads: true},
      ...(EXPO_PUBLIC_WECHAT_APP_ID && {LSApplicationQueriesSchemes: ['weixin', 'weixinULAPI', 'weixinURLParamsAPI']}),
    },
    ...(EXPO_PUBLIC_WECHAT_APP_ID && {scheme: EXPO_PUBLIC_WECHAT_APP_ID}),
    ...(EXPO_PUBLIC_WECHAT_LINK && {associatedDomains: [`applinks:${new URL(EXPO_PUBLIC_WECHAT_LINK).host}`]}),
  },
  android: {
    package: 'com.zivizuz.factory',
    permissions: asked,
    blockedPermissions: blocked,
    adaptiveIcon: {
      foregroundImage: './src/resource/img/app/icon-foreground.png',
      backgroundImage: './src/resource/img/app/icon-background.png',
    },
  },
  plugins: [
    [withRoot as never, {name: config.name}],
    withLimits as never,
    withoutRestarts as never,
    ...(EXPO_PUBLIC_WECHAT_APP_ID ? [] : [withoutWechat as never]),
    // A factory may run its server in its own network, without a certificate. The app itself lets plain http go
    // nowhere but to the server that it was built for or that the user has typed in.
    ['expo-build-properties', {android: {usesCleartextTraffic: true}}],
    ['expo-splash-screen', {image: './src/resource/img/app/splash.png', backgroundColor: '#FF5B3A', imageWidth: 160}],
    // Android shows no more than its outline beside a message.
    ['expo-notifications', {icon: './src/resource/img/app/notice.png', color: '#FF5B3A'}],
    [
      'expo-image-picker',
      {
        cameraPermission: permissions.CAMERA,
        photosPermission: reasons.NSPhotoLibraryUsageDescription,
        microphonePermission: false,
      },
    ],
  ],
})
