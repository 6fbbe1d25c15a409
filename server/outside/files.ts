import {randomBytes} from 'node:crypto'
import {mkdirSync} from 'node:fs'
import {readFile, writeFile} from 'node:fs/promises'
import sharp from 'sharp'
import {type Db, sql} from '../store/db'
import {Refusal} from '../store/refusal'
import {now} from '../time'

const pictureTypes: Record<string, string> = {
  jpeg: 'image/jpeg',
  png: 'image/png',
  webp: 'image/webp',
  gif: 'image/gif',
}

/** Some phones' own kinds no browser shows: the picture would be missing wherever it is wanted. */
const pictureName = /\.(jpe?g|png|webp|gif|bmp|hei[cf])$/i

type Kept = {bytes: Buffer; type: string; name: string}

/** Uploaded pictures and attachments: the bytes in a folder, what is known of them in the database. */
export class Files {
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
    await writeFile(`${this.folder}/${id}`, bytes)
    this.db.run(sql`insert into file values(${id}, ${factoryId}, ${name.slice(0, 200)}, ${type}, ${now()})`)
    return id
  }

  /** The file, if it belongs to that factory; a picture at most `height` high when that is given. */
  async read(id: string, factory: {epid: string} | {factoryId: number}, height?: number): Promise<Kept | undefined> {
    const owner = 'epid' in factory ? sql`epid = ${factory.epid}` : sql`factory.id = ${factory.factoryId}`
    const found = this.db.get(sql`select name, type from file join factory on factory.id = factoryId
      where file.id = ${id} and ${owner}`)
    if (!found) return
    const {name, type} = found as {name: string; type: string}
    const bytes = await readFile(`${this.folder}/${id}`)
    if (!height || !type.startsWith('image/')) return {bytes, type, name}
    return {bytes: await smaller(bytes, height), type: 'image/jpeg', name}
  }
}

/** Upright, on white where it was transparent. Of a damaged picture this shows what there is. */
const smaller = (bytes: Buffer, height: number) =>
  sharp(bytes, {failOn: 'none'})
    .rotate()
    .resize({height, withoutEnlargement: true})
    .flatten({background: '#fff'})
    .jpeg({quality: 80})
    .toBuffer()

/** By its content. Whatever is no picture is only handed out as a download, so that no page of ours can run it. */
async function typeOf(bytes: Buffer): Promise<string> {
  if (bytes.subarray(0, 5).toString('latin1') === '%PDF-') return 'application/pdf'
  const format = await sharp(bytes)
    .metadata()
    .then(({format}) => format)
    .catch(() => '')
  return pictureTypes[format] ?? 'application/octet-stream'
}
