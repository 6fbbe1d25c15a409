import {mkdir, readdir, unlink, writeFile} from 'node:fs/promises'
import type {FastifyInstance} from 'fastify'
import type {Outbox} from '../outbox'
import {now} from '../time'

const kept = 100

/** Log files that the app hands in: as JSON with `text`, as a form with a file, or as the plain body. */
export function logRoutes(server: FastifyInstance, outbox: Outbox, folder: string) {
  server.addContentTypeParser('text/plain', {parseAs: 'buffer'}, (_request, body, done) => done(null, body))

  server.post('/clog/upload', {bodyLimit: 20_000_000}, async (request, reply) => {
    const part = request.isMultipart() ? await request.file() : undefined
    const sent = (part ? {text: await part.toBuffer(), key: part.filename} : request.body) as
      | Buffer
      | {text?: unknown; key?: unknown}
      | undefined
    const {text, key} = Buffer.isBuffer(sent) ? {text: sent, key: ''} : (sent ?? {})
    if (!Buffer.isBuffer(text) && typeof text !== 'string')
      return reply.code(400).send({code: -400, msg: '没有收到日志'})
    const shownKey = typeof key === 'string' ? key.replace(/[^\w.-]/g, '_').slice(0, 80) : ''
    const name = `${now().replace(/\D/g, '')}-${shownKey || 'log'}.txt`
    await mkdir(folder, {recursive: true})
    await writeFile(`${folder}/${name}`, text)
    await dropOldest(folder)
    outbox.add({kind: '日志', title: name, text: `${text.length} 字节，已存入数据目录的 logs`})
    return {code: 0, msg: ''}
  })
}

/** Logs come without a session, so they must not fill the disk. */
async function dropOldest(folder: string) {
  const names = (await readdir(folder)).sort()
  for (const name of names.slice(0, -kept)) await unlink(`${folder}/${name}`)
}
