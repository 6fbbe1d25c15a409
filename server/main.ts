import {mkdirSync, mkdtempSync, rmSync} from 'node:fs'
import {tmpdir} from 'node:os'
import {resolve} from 'node:path'
import {parse} from 'node:querystring'
import {setTimeout} from 'node:timers/promises'
import {promisify} from 'node:util'
import {gzip} from 'node:zlib'
import multipart from '@fastify/multipart'
import fastify, {type FastifyInstance, type FastifyReply, type FastifyRequest} from 'fastify'
import {onlyReads} from '@/core/api/operations'
import {sessionHeader} from '@/core/request/sessionHeader'
import {textPage} from './docs/sheetPage'
import {clockTrouble, forgetOld, openHouse} from './house'
import {operations} from './ops'
import {longReports} from './ops/statistics'
import {Files} from './outside/files'
import {openMessages} from './outside/messages'
import {noticesIn} from './outside/notices'
import {printMilliseconds} from './outside/phones'
import {ownerOf} from './people/sessions'
import {firmwareOf} from './played/printers/firmware'
import {createApi} from './request/api'
import {Reader} from './request/reader'
import {appRoutes} from './routes/app'
import {documentRoutes} from './routes/documents'
import {addressOf, fileRoutes} from './routes/files'
import {joinRoutes} from './routes/join'
import {logRoutes} from './routes/logs'
import {outboxRoutes} from './routes/outbox'
import {updateRoutes} from './routes/updates'
import {firstWarehouses, seed} from './seed'
import {drawExamples} from './seed/pictures'
import {type Row, troubleOf, whenFree} from './store/db'
import {Refusal} from './store/refusal'
import {isObject} from './store/sent'

type Options = {
  port?: number
  host?: string
  /** The folder of database and files. Without one the data is gone when the server stops. */
  data?: string
  /** Whether an empty database gets the example factory. */
  seed?: boolean
  /** With which the owner of a new factory signs in. */
  mobile?: string
  /** Whether the folder must hold a factory already. */
  isOld?: boolean
  /** Whether it plays printers and clients' shops. Only the example factory needs them. */
  plays?: boolean
  /** The folder of the built app. */
  web?: string
  print?: (line: string) => void
}

const megabyte = 1_000_000

/** App, requests, files and messages on one port. */
export async function startServer({
  port = 0,
  host = '127.0.0.1',
  data,
  seed: isSeeded = false,
  mobile,
  isOld,
  plays,
  web = 'dist/web',
  print,
}: Options = {}) {
  const folder = resolve(data ?? mkdtempSync(`${tmpdir()}/factory-`))
  mkdirSync(folder, {recursive: true})
  const house = openHouse(`${folder}/data.db`, {print, mobile, isOld, fill: isSeeded ? seed : firstWarehouses})
  const remind = (text: string) => house.outbox.add({kind: '提醒', title: '请处理', text})
  house.notices = noticesIn(`${folder}/notices.json`, remind)
  house.notices()
  const clock = clockTrouble(house.db)
  if (clock) remind(clock)
  house.db.waitNoMore()
  const forget = () => whenFree(() => forgetOld(house.db)).catch(console.error)
  await forget()
  const forgetting = setInterval(forget, 24 * 3600_000)
  house.plays = plays ?? house.isExample
  const answer = createApi(house, operations)
  const reader = new Reader(`${folder}/data.db`)

  const server = fastify({
    bodyLimit: 5 * megabyte,
    // A connection on which nothing comes any more, and a request that never ends.
    connectionTimeout: printMilliseconds + 10_000,
    requestTimeout: 5 * 60_000,
    forceCloseConnections: true,
    // A proxy for https stands on this machine; what it says of the caller is true.
    trustProxy: 'loopback',
    routerOptions: {ignoreDuplicateSlashes: true},
    // An address that was cut in the middle of a sign. Such are links that somebody has copied with a text.
    frameworkErrors(_error, _request, reply) {
      const page = textPage('链接不完整', '请重新复制完整的链接，再打开一次。')
      ;(reply as FastifyReply).code(404).type('text/html; charset=utf-8').send(page)
    },
    // The app's base addresses end in "/dadurad/", and some requests put another slash behind it.
    rewriteUrl: request => (request.url ?? '/').replace(/^\/+dadurad(?=\/)/, ''),
  })
  answerErrors(server)
  const answersGiven = awaited(server)
  server.addHook('onSend', compressed)
  server.addContentTypeParser('application/x-www-form-urlencoded', {parseAs: 'string'}, (_request, body, done) =>
    done(null, {...parse(String(body))}),
  )
  async function api(request: FastifyRequest, reply: FastifyReply) {
    const caller = {address: addressOf(request), ip: request.ip}
    const sessionId = request.headers[sessionHeader]
    const fields: Row = {...(sessionId && {sessionId}), ...(request.query as Row), ...fieldsOf(request.body)}
    // Some of the operations have another field for their name.
    const asked = {apiKey: fields.interfaceid, ...fields}
    const key = String(asked.apiKey)
    // Who reads while others save needn't wait for them.
    const isReport = longReports.has(key)
    const isReader = isReport || (house.db.isSaving && onlyReads(key))
    const read = isReader && (await reader.answer(asked, caller, isReport))
    if (read) return reply.type('application/json; charset=utf-8').send(read)
    if (!onlyReads(key)) await house.db.turn()
    const answered = answer(asked, caller, () => !request.raw.socket.destroyed)
    return answered.later ?? answered
  }
  // The log, printer and configuration servers of a larger installation are all this one.
  for (const path of ['/api.do', '/:area/api.do']) server.route({method: ['GET', 'POST'], url: path, handler: api})
  await server.register(multipart, {limits: {fileSize: 30 * megabyte, files: 1}})
  const files = new Files(house.db, `${folder}/files`)
  if (house.isExample) await drawExamples(house, files)
  fileRoutes(server, house.db, files)
  documentRoutes(server, house, files)
  logRoutes(server, house.outbox, folder)
  // Of the printers that it plays.
  server.get<{Params: {version: string}}>('/firmware/:version.bin', ({params}, reply) =>
    reply.type('application/octet-stream').send(firmwareOf(params.version.slice(0, 8))),
  )
  const outbox = outboxRoutes(server, house)
  joinRoutes(server, house)
  await updateRoutes(server, `${folder}/updates`)
  await appRoutes(server, `${process.cwd()}/${web}`)
  const closeMessages = await openMessages(server.server, house)

  // Before the server closes: it waits for open sockets.
  server.addHook('preClose', closeMessages)
  server.addHook('onClose', async () => {
    clearInterval(forgetting)
    await answersGiven()
    await reader.close()
    house.db.close()
    if (!data) rmSync(folder, {recursive: true})
  })
  try {
    const url = await server.listen({port, host})
    return {url, outbox: url + outbox, ownerMobile: ownerOf(house.db), house, close: () => server.close()}
  } catch (error) {
    await server.close()
    throw error
  }
}

/** Answers how to wait until all that was asked by now has been done; what waits for another phone is left. */
function awaited(server: FastifyInstance) {
  const asked = new Set<FastifyRequest>()
  server.addHook('preHandler', async request => void asked.add(request))
  server.addHook('onSend', async request => void asked.delete(request))
  return async () => {
    for (const end = performance.now() + 3000; asked.size && performance.now() < end; ) await setTimeout(10)
  }
}

const gzipped = promisify<string, Buffer>(gzip)

/** A large style or a year's bills are many seconds on a factory's network, and a tenth of that packed. */
async function compressed({headers}: FastifyRequest, reply: FastifyReply, content: unknown) {
  const isWorthIt =
    typeof content === 'string' && content.length > 10_000 && /\bgzip\b/.test(String(headers['accept-encoding']))
  if (!isWorthIt) return content
  reply.header('content-encoding', 'gzip').header('vary', 'accept-encoding').removeHeader('content-length')
  return gzipped(content)
}

/** Of a form or JSON. Plain bytes have none: taken for an object, they would have a field for each byte. */
const fieldsOf = (body: unknown): Row => (isObject(body) && !Buffer.isBuffer(body) ? body : {})

/** Refusals outside the operations, and requests that can't be read. */
function answerErrors(server: FastifyInstance) {
  server.setErrorHandler<Error & {statusCode?: number}>((error, {headers}, reply) => {
    const refusal = error instanceof Refusal ? error : troubleOf(error)
    // Somebody who has opened a link reads a page, and no program's answer.
    if (headers.accept?.startsWith('text/html')) {
      if (!refusal) console.error(error)
      const text = refusal?.message ?? '服务器出错，请稍后再试'
      return reply.code(500).type('text/html; charset=utf-8').send(textPage('现在打不开', text))
    }
    if (refusal) return reply.code(200).send({code: -1, msg: refusal.message, msgId: refusal.msgId})
    const status = error.statusCode ?? 500
    if (status >= 500) console.error(error)
    const messages: Record<number, string> = {413: '内容过大', 415: '不支持的内容类型', 500: '服务器出错，请稍后再试'}
    return reply.code(status).send({code: -status, msg: messages[status] ?? '请求格式有误', msgId: 'broken_request'})
  })
}
