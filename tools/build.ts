// Builds the app for browsers where something of it has changed since, and puts it in place once it is whole.
import {spawnSync} from 'node:child_process'
import {createHash} from 'node:crypto'
import {existsSync, globSync, mkdirSync, readFileSync, renameSync, rmSync, statSync, writeFileSync} from 'node:fs'
import {hold} from '../server/hold'
import {Refusal} from '../server/store/refusal'

const place = 'dist/web'
/** Says of what the app in place was made. */
const mark = `${place}.made`

/** All that the app is made of: its code, its packages, its settings. */
const sources = ['{src,print-module,modules,public}/**', '*.{json,cjs}', 'app.config.ts', '.env*']

function madeOf(): string {
  const hash = createHash('sha256')
  for (const file of globSync(sources).sort())
    if (statSync(file).isFile()) hash.update(`\n${file}\n`).update(readFileSync(file))
  const settings = Object.entries(process.env).filter(([name]) => /^(EXPO_PUBLIC_|PRODUCT_ENVIRONMENT$)/.test(name))
  return hash.update(JSON.stringify(settings.sort())).digest('hex')
}

export function build() {
  const wanted = madeOf()
  const isThere = () => existsSync(`${place}/index.html`) && existsSync(mark) && readFileSync(mark, 'utf8') === wanted
  if (isThere()) return
  mkdirSync('dist', {recursive: true})
  // Another factory of this folder may be starting, too: one builds for both.
  const letGo = hold(`${place}.lock`, 30 * 60_000)
  try {
    if (isThere()) return
    const begun = `${place}.part`
    rmSync(begun, {recursive: true, force: true})
    const env = {...process.env, EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1', CI: '1'}
    const {status} = spawnSync('expo', ['export', '--platform', 'web', '--output-dir', begun], {stdio: 'inherit', env})
    if (status !== 0) {
      rmSync(begun, {recursive: true, force: true})
      throw new Refusal('应用没有建成，原因在上面；数据没有动过')
    }
    rmSync(mark, {force: true})
    rmSync(place, {recursive: true, force: true})
    renameSync(begun, place)
    writeFileSync(mark, wanted)
  } finally {
    letGo?.()
  }
}

if (import.meta.main) build()
