import {createHash, createSign, randomUUID} from 'node:crypto'
import {
  cpSync,
  existsSync,
  globSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs'
import {extname} from 'node:path'
import {gzipSync} from 'node:zlib'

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
  const files = `${folder}/files`
  mkdirSync(files, {recursive: true})
  /** Whole or not at all: phones may be asking, and another release may be on its way. */
  function write(path: string, content: string | Buffer) {
    const begun = `${files}/${randomUUID()}`
    writeFileSync(begun, content)
    renameSync(begun, path)
  }
  function add(path: string, ending: string) {
    const content = readFileSync(`${root}/${path}`)
    const hash = createHash('sha256').update(content).digest('base64url')
    write(`${files}/${hash}${ending}`, content)
    // Phones in the workshop have a slow network: less than half of the bytes.
    if (path === bundle) write(`${files}/${hash}${ending}.gz`, gzipSync(content))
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
    // Phones take nothing older than what they have, also where a clock had been wrong.
    createdAt: new Date(Math.max(Date.now(), createdAt(readUpdate(folder, audience)) + 1)).toISOString(),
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

const createdAt = (update?: Update) => (update ? Date.parse(JSON.parse(update.manifest).createdAt) : 0)

const day = 24 * 3600_000

/**
 * What no phone is told of any more; one that is in the middle of it asks anew. What is young may belong to a release that
 * hasn't ended.
 */
function dropOld(folder: string) {
  const told = toldFiles(folder)
  for (const file of readdirSync(`${folder}/files`)) {
    const path = `${folder}/files/${file}`
    const isYoung = Date.now() - (statSync(path, {throwIfNoEntry: false})?.mtimeMs ?? 0) < day
    if (!isYoung && !told.has(file.replace(/\.gz$/, ''))) rmSync(path, {force: true})
  }
}

/** The names of the files that phones are told to fetch. */
function toldFiles(folder: string) {
  const updates: Update[] = globSync(`${folder}/*.json`).map(file => JSON.parse(readFileSync(file, 'utf8')))
  return new Set(updates.flatMap(({manifest}) => manifest.match(/(?<="updates\/files\/)[^"]+/g) ?? []))
}

/** For a backup: what is offered at this moment, with all that belongs to it. */
export function copyUpdates(from: string, to: string) {
  for (const file of globSync('*.{json,apk}', {cwd: from})) cpSync(`${from}/${file}`, `${to}/${file}`)
  for (const file of toldFiles(to))
    for (const name of [file, `${file}.gz`])
      if (existsSync(`${from}/files/${name}`)) cpSync(`${from}/files/${name}`, `${to}/files/${name}`)
}

const types: Record<string, string> = {
  '.hbc': 'application/javascript',
  '.js': 'application/javascript',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
}
