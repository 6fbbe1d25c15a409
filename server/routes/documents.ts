import {readFileSync} from 'node:fs'
import type {FastifyInstance} from 'fastify'
import {published} from '../docs/document'
import {labelPdf} from '../docs/labelPdf'
import {sheetPage} from '../docs/sheetPage'
import {sheetPdf} from '../docs/sheetPdf'
import type {Files} from '../outside/files'
import type {Db} from '../store/db'

const templates = readFileSync(new URL('templates.html', import.meta.url))

const missing = {code: -404, msg: '文件不存在'}

/** Published documents. Their names can't be guessed, so whoever has one needs no session. */
export function documentRoutes(server: FastifyInstance, db: Db, files: Files) {
  server.get<{Params: {token: string}}>('/document/:token.pdf', async ({params}, reply) => {
    const found = published(db, params.token)
    if (!found) return reply.code(404).send(missing)
    const {document, factoryId, at} = found
    const picture = document.kind === 'sheet' && document.picture
    const file = picture ? await files.read(picture, {factoryId}, 400) : undefined
    const shown = file?.type.startsWith('image/') ? file.bytes : undefined
    const pdf = document.kind === 'sheet' ? sheetPdf(document, at, shown) : labelPdf(document)
    return reply.type('application/pdf').send(pdf)
  })

  /** How labels look that printers beside phones print. */
  for (const path of ['/cloudprint', '/cloudprint/'])
    server.get(path, (_request, reply) => reply.type('text/html').send(templates))

  /** The same as a page. */
  server.get<{Params: {token: string}}>('/document/:token', ({params}, reply) => {
    const document = published(db, params.token)?.document
    if (document?.kind !== 'sheet') return reply.code(404).send(missing)
    return reply.type('text/html').send(sheetPage(document, `${params.token}.pdf`))
  })
}
