// Sends the app's newest code to the phones that have it: exports, signs, and lays it where the server offers it.
import {execFileSync} from 'node:child_process'
import {readFileSync} from 'node:fs'
import app from '../app.json'
import {publishUpdate} from '../server/outside/updates'

const {UPDATE_KEY, DATA = 'data', EXPO_PUBLIC_UPDATE_KEY_ANDROID, EXPO_PUBLIC_UPDATE_KEY_IOS} = process.env
const deployments = {android: EXPO_PUBLIC_UPDATE_KEY_ANDROID, ios: EXPO_PUBLIC_UPDATE_KEY_IOS}
const root = 'dist/release'

if (!UPDATE_KEY) {
  console.error('没有发布：请用 UPDATE_KEY 说明签名私钥的文件')
  process.exit(1)
}
const key = readFileSync(UPDATE_KEY, 'utf8')
const platforms = Object.keys(deployments) as (keyof typeof deployments)[]
const asked = platforms.flatMap(platform => ['--platform', platform])
execFileSync('expo', ['export', ...asked, '--output-dir', root], {stdio: 'inherit'})
const {fileMetadata} = JSON.parse(readFileSync(`${root}/metadata.json`, 'utf8'))
for (const platform of platforms) {
  const audience = {platform, runtimeVersion: app.expo.version, deployment: deployments[platform] || undefined}
  publishUpdate(`${DATA}/updates`, audience, {root, ...fileMetadata[platform]}, key)
}
console.log(`已发布：版本 ${app.expo.version} 的手机应用下次打开时更新`)
