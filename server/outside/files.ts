import {randomBytes} from 'node:crypto'
import {mkdirSync} from 'node:fs'
import {type FileHandle, open, readFile, rename, rm} from 'node:fs/promises'
import {dirname} from 'node:path'
import sharp, {type Metadata} from 'sharp'
import {type Db, sql, whenFree} from '../store/db'
import {Refusal} from '../store/refusal'
import {now} from '../time'

const pictureTypes: Record<string, string> = {
  jpeg: 'image/jpeg',
  png: 'image/png',
  webp: 'image/webp',
  gif: 'image/gif',
}

/** Some phones' own kinds no browser shows: the picture would be missing wherever it is wanted. */
const pictureName = /\.(jpe?g|png|webp|gif|bmp|hei[cf]|avif|tiff?|dng|svg)$/i

/** As many as phones' cameras have. Each takes four bytes while a thumbnail is made. */
const mostPixels = 65_000_000

type Kept = {bytes: Buffer; type: string; name: string}

/** Uploaded pictures and attachments: the bytes in a folder, what is known of them in the database. */
export class Files {
  /** Those that are being made, so that none is made twice at once. */
  private thumbnails = new Map<string, Promise<Buffer>>()

  constructor(
    private db: Db,
    private folder: string,
  ) {
    mkdirSync(folder, {recursive: true})
  }

  /** Answers an id that can't be guessed: whoever knows it may see the file. */
  async save(factoryId: number, name: string, bytes: Buffer): Promise<string> {
    const type = await typeOf(bytes)
    if (pictureName.test(name) && !type.startsWith('image/')) throw new Refusal('图片无法识别，请换一张JPG或PNG图片')
    const id = randomBytes(18).toString('base64url')
    await writeWhole(`${this.folder}/${id}`, bytes)
    const add = () =>
      this.db.run(sql`insert into file values(${id}, ${factoryId}, ${name.slice(0, 200)}, ${type}, ${now()})`)
    try {
      await whenFree(add)
    } catch (error) {
      await rm(`${this.folder}/${id}`, {force: true})
      throw error
    }
    return id
  }

  async drop(id: string) {
    await rm(`${this.folder}/${id}`, {force: true})
    await whenFree(() => this.db.run(sql`delete from file where id = ${id}`))
  }

  /** The file, if it belongs to that factory; a picture at most `height` high when that is given. */
  async read(id: string, factory: {epid: string} | {factoryId: number}, height?: number): Promise<Kept | undefined> {
    const owner = 'epid' in factory ? sql`epid = ${factory.epid}` : sql`factory.id = ${factory.factoryId}`
    const found = this.db.get(sql`select name, type from file join factory on factory.id = factoryId
      where file.id = ${id} and ${owner}`)
    if (!found) return
    const {name, type} = found as {name: string; type: string}
    const file = `${this.folder}/${id}`
    if (!height || !type.startsWith('image/')) return {bytes: await readFile(file), type, name}
    return {bytes: await this.thumbnail(file, height), type: 'image/jpeg', name}
  }

  private thumbnail(file: string, height: number): Promise<Buffer> {
    const place = `${file}.${height}`
    const begun = this.thumbnails.get(place)
    if (begun) return begun
    const made = readFile(place)
      .catch(() => Buffer.alloc(0))
      .then(async kept => {
        // A power cut has emptied copies that were made by older versions.
        if (kept.length) return kept
        const bytes = await smaller(await readFile(file), height)
        // Where the disk is full it is made anew each time.
        await writeWhole(place, bytes).catch(() => {})
        return bytes
      })
    this.thumbnails.set(place, made)
    const forget = () => void this.thumbnails.delete(place)
    made.then(forget, forget)
    return made
  }
}

/** Half a file would be handed out for good. It's on the disk when this returns, as the bill is that will name it. */
async function writeWhole(file: string, bytes: Buffer) {
  const begun = `${file}.${process.pid}`
  try {
    await flushed(begun, 'w', written => written.writeFile(bytes))
    await rename(begun, file)
  } catch (error) {
    await rm(begun, {force: true})
    throw error
  }
  // The new name is the folder's content. Windows opens no folder.
  if (process.platform !== 'win32') await flushed(dirname(file), 'r')
}

async function flushed(path: string, flags: string, work?: (handle: FileHandle) => Promise<void>) {
  const handle = await open(path, flags)
  try {
    await work?.(handle)
    await handle.sync()
  } finally {
    await handle.close()
  }
}

/** Upright, on white where it was transparent. Of a damaged picture this shows what there is. */
const smaller = (bytes: Buffer, height: number) =>
  sharp(bytes, {failOn: 'none', limitInputPixels: mostPixels})
    .rotate()
    .resize({height, withoutEnlargement: true})
    .flatten({background: '#fff'})
    .jpeg({quality: 80})
    .toBuffer()

/** By its content. Whatever is no picture is only handed out as a download, so that no page of ours can run it. */
async function typeOf(bytes: Buffer): Promise<string> {
  if (bytes.subarray(0, 5).toString('latin1') === '%PDF-') return 'application/pdf'
  const {
    format = '',
    width = 0,
    height = 0,
  } = await sharp(bytes)
    .metadata()
    .catch((): Partial<Metadata> => ({}))
  if (width * height > mostPixels) throw new Refusal('图片过大，请换一张尺寸小一些的')
  return pictureTypes[format] ?? 'application/octet-stream'
}
