/*
 * Keeps each log or crash as a text file of its own, notes it in the outbox and then clears out
 * old ones. Logs and crashes have separate folders, and the limits hold for each.
 */
import {randomUUID} from 'node:crypto'
import {mkdir, readdir, rm, stat, writeFile} from 'node:fs/promises'
import type {FastifyInstance} from 'fastify'
import type {Outbox} from '../outside/outbox'
import {isObject} from '../store/sent'
import {now} from '../time'

const kept = 100
const keptBytes = 200_000_000

/** What the app hands in when something went wrong: a day's log, and each error that nobody caught. */
export function logRoutes(server: FastifyInstance, outbox: Outbox, data: string) {
  async function keep(kind: 'logs' | 'crashes', text: string) {
    const folder = `${data}/${kind}`
    // Time first, as `dropOldest` goes by the order of names; the random end keeps two of the same
    // moment apart.
    const name = `${now().replace(/\D/g, '')}-${randomUUID().slice(0, 8)}.txt`
    await mkdir(folder, {recursive: true})
    await writeFile(`${folder}/${name}`, text)
    await dropOldest(folder)
    outbox.add({kind: '日志', title: name, text: `${Buffer.byteLength(text)} 字节，已存入数据目录的 ${kind}`})
    return {code: 0, msg: ''}
  }

  const missing = {code: -400, msg: '没有收到日志'}
  server.post('/clog/upload', {bodyLimit: 20_000_000}, async ({body}, reply) => {
    const {text} = (body ?? {}) as {text?: unknown}
    return typeof text === 'string' ? keep('logs', text) : reply.code(400).send(missing)
  })
  server.post('/clog/crash', async ({body}, reply) =>
    isObject(body) ? keep('crashes', JSON.stringify(body, null, 2)) : reply.code(400).send(missing),
  )
}

/** They come without a session, so they must not fill the disk. */
async function dropOldest(folder: string) {
  // Counted down from the newest. Of files of 20 MB ten bring it to 0 and stay; the eleventh makes
  // it negative, and it goes with all older ones.
  let room = keptBytes
  for (const [place, name] of (await readdir(folder)).sort().reverse().entries()) {
    const file = `${folder}/${name}`
    room -= (await stat(file).catch(() => undefined))?.size ?? 0
    if (place >= kept || room < 0) await rm(file, {force: true})
  }
}
