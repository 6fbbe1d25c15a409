// Sends the app's newest code to the phones that have it: exports, signs, and lays it where the server offers it.
import {execFileSync} from 'node:child_process'
import {createPrivateKey, X509Certificate} from 'node:crypto'
import {existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync} from 'node:fs'
import app from '../app.json'
import {publishUpdate} from '../server/outside/updates'

// What the app was built with.
if (existsSync('.env')) process.loadEnvFile('.env')
const {DATA = 'data', UPDATE_KEY = '', UPDATE_CERTIFICATE = '', EXPO_PUBLIC_SERVERS} = process.env
const deployments = {
  android: process.env.EXPO_PUBLIC_UPDATE_KEY_ANDROID,
  ios: process.env.EXPO_PUBLIC_UPDATE_KEY_IOS,
}

/** Phones would refuse it without a word, or no longer find their server. */
function problem() {
  if (!existsSync(UPDATE_KEY)) return '请用 UPDATE_KEY 说明签名私钥的文件'
  if (!existsSync(UPDATE_CERTIFICATE)) return '请用 UPDATE_CERTIFICATE 说明手机应用所带证书的文件'
  const certificate = new X509Certificate(readFileSync(UPDATE_CERTIFICATE))
  if (!certificate.checkPrivateKey(createPrivateKey(readFileSync(UPDATE_KEY)))) return '私钥与证书不是一对'
  if (!EXPO_PUBLIC_SERVERS) return '请用 EXPO_PUBLIC_SERVERS 说明手机连接的服务器'
  if (!existsSync(`${DATA}/data.db`)) return `目录 ${DATA} 里没有数据，请用 DATA 说明服务器的数据目录`
}

const found = problem()
if (found) {
  console.error(`没有发布：${found}`)
  process.exit(1)
}
const key = readFileSync(UPDATE_KEY, 'utf8')
const platforms = Object.keys(deployments) as (keyof typeof deployments)[]
const asked = platforms.flatMap(platform => ['--platform', platform])
mkdirSync('dist', {recursive: true})
const root = mkdtempSync('dist/release-')
try {
  execFileSync('expo', ['export', ...asked, '--output-dir', root], {stdio: 'inherit'})
  const {fileMetadata} = JSON.parse(readFileSync(`${root}/metadata.json`, 'utf8'))
  for (const platform of platforms) {
    const audience = {platform, runtimeVersion: app.expo.version, deployment: deployments[platform] || undefined}
    publishUpdate(`${DATA}/updates`, audience, {root, ...fileMetadata[platform]}, key)
  }
} finally {
  rmSync(root, {recursive: true})
}
console.log(`已发布：版本 ${app.expo.version} 的手机应用下次打开时更新`)
