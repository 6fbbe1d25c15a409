import {createHash, createSign, randomUUID} from 'node:crypto'
import {existsSync, globSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync} from 'node:fs'
import {extname} from 'node:path'

/** Which phones some code is for. */
type Audience = {platform: string; runtimeVersion: string; deployment?: string}

/** As phones get it: its text, and the maker's signature over that. */
type Update = {manifest: string; signature: string}

/** Nothing else becomes part of a file's name. */
const isName = (text: string) => /^[\w.-]{1,60}$/.test(text) && !text.startsWith('.')

function placeOf(folder: string, {platform, runtimeVersion, deployment = 'all'}: Audience) {
  const names = [platform, runtimeVersion, deployment]
  return names.every(isName) ? `${folder}/${names.join('_')}.json` : undefined
}

export function readUpdate(folder: string, audience: Audience): Update | undefined {
  const place = placeOf(folder, audience)
  return place && existsSync(place) ? JSON.parse(readFileSync(place, 'utf8')) : undefined
}

/** As `expo export` leaves it. */
type Exported = {root: string; bundle: string; assets: {path: string; ext: string}[]}

/**
 * Puts the app's code where the server offers it, signed with the maker's key. The key stays with the maker: whoever gets
 * into the server can't sign anything.
 */
export function publishUpdate(folder: string, audience: Audience, {root, bundle, assets}: Exported, key: string) {
  const place = placeOf(folder, audience)
  if (!place) throw new Error(`no name for a file: ${Object.values(audience)}`)
  mkdirSync(`${folder}/files`, {recursive: true})
  function add(path: string, ending: string) {
    const content = readFileSync(`${root}/${path}`)
    const hash = createHash('sha256').update(content).digest('base64url')
    write(`${folder}/files/${hash}${ending}`, content)
    // Phones put it behind the address that they ask for updates.
    return {
      hash,
      key: createHash('md5').update(content).digest('hex'),
      url: `updates/files/${hash}${ending}`,
      contentType: types[ending] ?? 'application/octet-stream',
    }
  }
  const manifest = JSON.stringify({
    id: randomUUID(),
    createdAt: new Date().toISOString(),
    runtimeVersion: audience.runtimeVersion,
    launchAsset: add(bundle, extname(bundle)),
    assets: assets.map(({path, ext}) => ({...add(path, `.${ext}`), fileExtension: `.${ext}`})),
    metadata: {},
    extra: {},
  })
  const signature = createSign('RSA-SHA256').update(manifest).sign(key, 'base64')
  write(place, JSON.stringify({manifest, signature} satisfies Update))
  dropOld(folder)
}

/** What no phone is told of any more. One that is in the middle of it asks anew. */
function dropOld(folder: string) {
  const told = globSync(`${folder}/*.json`).map(file => readFileSync(file, 'utf8'))
  for (const file of readdirSync(`${folder}/files`))
    if (!told.some(update => update.includes(file))) rmSync(`${folder}/files/${file}`)
}

const types: Record<string, string> = {
  '.hbc': 'application/javascript',
  '.js': 'application/javascript',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
}

/** Whole or not at all: phones may be asking. */
function write(path: string, content: string | Buffer) {
  writeFileSync(`${path}.new`, content)
  renameSync(`${path}.new`, path)
}
