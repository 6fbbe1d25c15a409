/*
 * Takes in files from users with a session and gives them out again by id. An upload is stored for
 * the user's factory and answered with its id and the addresses of its picture. A file is read for
 * an owner: the factory of the session or, without a user, the `epid` in the address.
 */
import type {FastifyInstance, FastifyRequest} from 'fastify'
import type {Files} from '../outside/files'
import {findUser, userOf} from '../people/sessions'
import {anyFunction} from '../request/operation'
import {picture} from '../store/captions'
import type {Db, Row} from '../store/db'
import {Refusal} from '../store/refusal'
import {sentBy} from '../store/sent'

/** The server as the user reaches it, also from a phone in the same network. */
export const addressOf = ({protocol, host}: FastifyRequest) => `${protocol}://${host}/`

/**
 * Another `thumbType` finds no height here, and the file is then read without one.
 */
const heights = new Map([
  ['h120', 120],
  ['h240', 240],
])

/** The field is named after the file. What phones say of the file itself is written as in an address, or made up. */
const nameOf = ({filename = '', fieldname = ''} = {}) => (/\.\w+$/.test(fieldname) ? fieldname : filename)

export function fileRoutes(server: FastifyInstance, db: Db, files: Files) {
  // Fastify refuses a content type for which it has no parser. This one hands the raw bytes on as
  // a Buffer.
  server.addContentTypeParser('application/octet-stream', {parseAs: 'buffer'}, (_request, body, done) =>
    done(null, body),
  )

  server.post('/v3/upload.do', {bodyLimit: 30_000_000}, async request => {
    const sent = sentBy(request.query as Row)
    const who = findUser(db, sent.text('sessionid') || sent.text('sessionId'), addressOf(request))
    if (!who.may(anyFunction)) throw new Refusal('您没有上传文件的权限，请联系管理员', 'no_right')
    const part = request.isMultipart() ? await request.file() : undefined
    // Without a form the body itself is the file. It then has no name, and `nameOf` gives an empty
    // one.
    const bytes = part ? await part.toBuffer() : request.body
    if (!Buffer.isBuffer(bytes) || !bytes.length) throw new Refusal('没有收到文件')
    const id = await files.save(who.factoryId, nameOf(part), bytes)
    return {code: 0, msg: '', data: {id, ...picture(id, who)}}
  })

  server.get('/readFile.do', async ({query}, reply) => {
    const sent = sentBy(query as Row)
    const user = sent.is('nosession') ? undefined : userOf(db, sent.text('sessionid'))
    // With `nosession` the session isn't even looked at, and `epid` decides.
    const owner = user ? {factoryId: user.factoryId as number} : {epid: sent.text('epid')}
    const height = sent.is('thumbFlag') ? heights.get(sent.text('thumbType')) : undefined
    const file = await files.read(sent.text('fileid'), owner, height)
    if (!file) return reply.code(404).send({code: -404, msg: '文件不存在'})
    // A file of unknown type is offered for download instead of being opened in the browser.
    const isShown = file.type !== 'application/octet-stream'
    return reply
      .type(file.type)
      .headers({
        'cache-control': 'private, max-age=31536000, immutable',
        'x-content-type-options': 'nosniff',
        'content-disposition': `${isShown ? 'inline' : 'attachment'}; filename*=UTF-8''${encodeURIComponent(file.name)}`,
      })
      .send(file.bytes)
  })
}
