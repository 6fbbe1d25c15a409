import type {FastifyInstance, FastifyRequest} from 'fastify'
import type {Files} from '../files'
import {findUser, userOf} from '../sessions'
import {picture} from '../store/captions'
import type {Db} from '../store/db'
import {Refusal} from '../store/refusal'

/** The server as the user reaches it, also from a phone in the same network. */
export const addressOf = ({protocol, host}: FastifyRequest) => `${protocol}://${host}/`

type Query = Record<string, string | undefined>

export function fileRoutes(server: FastifyInstance, db: Db, files: Files) {
  server.addContentTypeParser('application/octet-stream', {parseAs: 'buffer'}, (_request, body, done) =>
    done(null, body),
  )

  server.post<{Querystring: Query}>('/v3/upload.do', {bodyLimit: 30_000_000}, async request => {
    try {
      const who = findUser(db, request.query.sessionid ?? request.query.sessionId ?? '', addressOf(request))
      // The field is named after the file, so whatever comes first is meant.
      const part = request.isMultipart() ? await request.file() : undefined
      const bytes = part ? await part.toBuffer() : request.body
      if (!Buffer.isBuffer(bytes) || !bytes.length) throw new Refusal('没有收到文件')
      const id = await files.save(who.factoryId, part?.filename ?? '', bytes)
      return {code: 0, msg: '', data: {id, ...picture(id, who)}}
    } catch (error) {
      if (error instanceof Refusal) return {code: -1, msg: error.message, msgId: error.msgId}
      throw error
    }
  })

  server.get<{Querystring: Query}>('/readFile.do', async ({query}, reply) => {
    const user = query.nosession === '1' ? undefined : userOf(db, query.sessionid ?? '')
    const owner = user ? {factoryId: user.factoryId as number} : {epid: query.epid ?? ''}
    const height = query.thumbFlag === '1' ? {h120: 120, h240: 240}[query.thumbType ?? ''] : undefined
    const file = await files.read(query.fileid ?? '', owner, height)
    if (!file) return reply.code(404).send({code: -404, msg: '文件不存在'})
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
