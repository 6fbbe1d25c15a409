import {execFileSync} from 'node:child_process'
import {cpSync, existsSync, globSync, mkdtempSync, readFileSync, rmSync, symlinkSync, writeFileSync} from 'node:fs'
import {tmpdir} from 'node:os'
import {afterAll, expect, test} from 'vitest'

const folder = mkdtempSync(`${tmpdir()}/android-`)
afterAll(() => rmSync(folder, {recursive: true}))

/** The projects as a phone's own build gets them. */
function prebuild(platform: 'android' | 'ios', settings: Record<string, string> = {}) {
  for (const file of ['package.json', 'app.json', 'app.config.ts', 'src/core/request/address.ts', 'src/resource'])
    cpSync(file, `${folder}/${file}`, {recursive: true})
  if (!existsSync(`${folder}/node_modules`)) symlinkSync(`${process.cwd()}/node_modules`, `${folder}/node_modules`)
  execFileSync('node_modules/.bin/expo', ['prebuild', '--platform', platform, '--no-install', '--clean'], {
    cwd: folder,
    env: {...process.env, CI: '1', EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1', ...settings},
  })
}

test('the Android project asks for what the app needs and for nothing else', () => {
  prebuild('android')
  const main = `${folder}/android/app/src/main`
  const manifest = readFileSync(`${main}/AndroidManifest.xml`, 'utf8')
  const permissions = [...manifest.matchAll(/<uses-permission android:name="android\.permission\.(\w+)"([^>]*)>/g)]
  const asked = permissions.filter(([, , rest]) => !rest?.includes('remove')).map(([, name]) => name)
  expect(asked.sort()).toEqual([
    'ACCESS_FINE_LOCATION',
    'ACCESS_NETWORK_STATE',
    'ACCESS_WIFI_STATE',
    'BLUETOOTH',
    'BLUETOOTH_ADMIN',
    'BLUETOOTH_CONNECT',
    'BLUETOOTH_SCAN',
    'CAMERA',
    'INTERNET',
    'POST_NOTIFICATIONS',
    'REQUEST_INSTALL_PACKAGES',
    'VIBRATE',
    'WRITE_EXTERNAL_STORAGE',
  ])
  const id = readFileSync(`${folder}/android/app/build.gradle`, 'utf8').match(/applicationId '(.+)'/)?.[1]
  const entrance = readFileSync('modules/wechat/android/src/main/AndroidManifest.xml', 'utf8')
  expect(entrance, 'WeChat comes back by the name of the app').toContain(`"${id}.wxapi.WXEntryActivity"`)
  expect(manifest).toContain('WRITE_EXTERNAL_STORAGE" android:maxSdkVersion="32"')
  expect(manifest).toContain('ACCESS_FINE_LOCATION" android:maxSdkVersion="30"')
  expect(manifest).toContain('BLUETOOTH_SCAN" android:usesPermissionFlags="neverForLocation"')
  // A scanner that is connected, or another text size, would begin the app anew: what was entered would be gone.
  const changes = manifest.match(/configChanges="(.*?)"/)?.[1]?.split('|')
  for (const change of ['keyboard', 'navigation', 'fontScale', 'density', 'locale', 'smallestScreenSize'])
    expect(changes).toContain(change)
  // Gradle adds what the libraries ask for, unless it is named here.
  for (const file of globSync('node_modules/{*,@*/*}/android/src/main/AndroidManifest.xml'))
    for (const [, name] of readFileSync(file, 'utf8').matchAll(/<uses-permission\s+android:name="(.*?)"/g))
      expect(manifest, `${name} of ${file}`).toContain(`"${name}"`)
  expect(readFileSync(`${main}/java/com/zivizuz/factory/MainActivity.kt`, 'utf8')).toContain('String = "Zivizuz"')
  expect(readFileSync(`${folder}/android/settings.gradle`, 'utf8'), 'no app id, no WeChat').toMatch(
    /exclude = \['wechat'\]\n.*useExpoModules/,
  )
  // It starts a build tool of its own.
})

test('an iPhone says in Chinese why it asks; updates are taken from the own server, with the certificate alone', () => {
  writeFileSync(`${folder}/certificate.pem`, 'the certificate')
  prebuild('ios', {
    EXPO_PUBLIC_SERVERS: '192.168.1.5:8300',
    UPDATE_CERTIFICATE: 'certificate.pem',
    EXPO_PUBLIC_WECHAT_APP_ID: 'wx1',
  })
  const plist = readFileSync(`${folder}/ios/Zivizuz/Info.plist`, 'utf8')
  const reasons = [...plist.matchAll(/<key>NS(\w+)UsageDescription<\/key>\s*<string>(.*)<\/string>/g)]
  expect(reasons.map(([, name]) => name).sort()).toEqual([
    'BluetoothAlways',
    'Camera',
    'LocalNetwork',
    'PhotoLibrary',
    'PhotoLibraryAdd',
  ])
  for (const [, name, reason] of reasons) expect(reason, name).toMatch(/[一-龥]/)
  expect(plist).toContain('<string>wx1</string>')
  expect(readFileSync(`${folder}/ios/Podfile`, 'utf8')).not.toContain('wechat')
  expect(readFileSync(`${folder}/ios/Zivizuz/AppDelegate.swift`, 'utf8')).toMatch(
    /^class AppDelegate.*ExpoReactNativeFactoryProvider {\n {2}let reactNativeFactoryModuleName = "Zivizuz"$/m,
  )
  const updates = readFileSync(`${folder}/ios/Zivizuz/Supporting/Expo.plist`, 'utf8')
  expect(updates).toContain('<string>http://192.168.1.5:8300/updates</string>')
  expect(updates).toContain('<string>the certificate</string>')
})

test('native modules of our own are listed, and do the same on both phones', () => {
  const functions = {android: new Map<string, string[]>(), apple: new Map<string, string[]>()}
  for (const file of globSync('modules/*/{android,ios}/**/*Module.{kt,swift}')) {
    const [, folder] = file.split('/')
    const platform = file.endsWith('.kt') ? 'android' : 'apple'
    const name = file.match(/(?:java|ios)\/(.+)\./)?.[1]?.replaceAll('/', '.')
    const list = JSON.parse(readFileSync(`modules/${folder}/expo-module.config.json`, 'utf8'))
    expect(list[platform].modules).toContain(name)
    const code = readFileSync(file, 'utf8')
    const called = [...code.matchAll(/AsyncFunction\("(\w+)"\)/g)].map(([, one = '']) => one)
    functions[platform].set(code.match(/Name\("(\w+)"\)/)?.[1] ?? '', called)
  }
  const onBoth = [...functions.android.keys()].filter(name => functions.apple.has(name))
  expect(onBoth.sort()).toEqual(['PhotoAlbum', 'Wechat'])
  for (const name of onBoth) expect(functions.apple.get(name), name).toEqual(functions.android.get(name))
})
