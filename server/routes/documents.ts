import {readFileSync} from 'node:fs'
import type {FastifyInstance, FastifyReply} from 'fastify'
import {contentOf} from '../docs/bills'
import {published, type Sheet} from '../docs/document'
import {labelPdf} from '../docs/labelPdf'
import {endedPage, sheetPage} from '../docs/sheetPage'
import {sheetPdf} from '../docs/sheetPdf'
import {techSheet} from '../docs/techSheet'
import {sheetXlsx} from '../docs/xlsx'
import type {Files} from '../outside/files'
import {serverOf} from '../people/sessions'
import type {House} from '../request/operation'
import {Books} from '../store/books'
import {picture} from '../store/captions'
import {sql} from '../store/db'
import {signatureHtml, signingRoute} from './signing'

const templates = readFileSync(new URL('templates.html', import.meta.url))

/** The pictures that a sheet shows, each once. */
async function picturesOf({picture, tables, sign}: Sheet, factoryId: number, files: Files) {
  const ids = new Set([picture, sign?.picture, ...tables.map(table => table.picture)].filter(id => !!id))
  const found = await Promise.all(
    [...ids].map(async (id = '') => [id, await files.read(id, {factoryId}, 400)] as const),
  )
  return new Map(found.flatMap(([id, file]) => (file?.type.startsWith('image/') ? [[id, file.bytes] as const] : [])))
}

/** Published documents. Their names can't be guessed, so whoever has one needs no session. */
export function documentRoutes(server: FastifyInstance, house: House, files: Files) {
  const {db} = house
  /** As it is now; whoever comes too late is told so. */
  const find = (token: string) => {
    const found = published(db, token)
    const content = found && contentOf(house, found)
    return content && {...found, content}
  }
  const hasEnded = (reply: FastifyReply) => reply.code(404).type('text/html; charset=utf-8').send(endedPage)

  server.get<{Params: {token: string}}>('/document/:token.pdf', async ({params}, reply) => {
    const found = find(params.token)
    if (!found) return hasEnded(reply)
    const {content, factoryId, at} = found
    const pdf =
      content.kind === 'sheet' ? sheetPdf(content, at, await picturesOf(content, factoryId, files)) : labelPdf(content)
    return reply.type('application/pdf').send(pdf)
  })

  /** What the workshop must know of a style, from the style as it is now. */
  server.get<{Params: {id: string; word: string}}>('/style/:id/:word.xlsx', ({params}, reply) => {
    const {id, factoryId} =
      db.get(sql`select id, factoryId from style
      where id = ${Number(params.id) || 0} and processSheetDocId = ${params.word} and processSheetDocId <> ''`) ?? {}
    if (!id) return hasEnded(reply)
    const sheet = techSheet(new Books(house, serverOf(factoryId)), id)
    reply.type('application/vnd.openxmlformats-officedocument.spreadsheetml.sheet')
    return reply.send(Buffer.from(sheetXlsx(sheet)))
  })

  /** How labels look that printers beside phones print. */
  for (const path of ['/cloudprint', '/cloudprint/'])
    server.get(path, (_request, reply) => reply.type('text/html').send(templates))

  /** The same as a page. */
  server.get<{Params: {token: string}}>('/document/:token', ({params}, reply) => {
    const found = find(params.token)
    if (found?.content.kind !== 'sheet') return hasEnded(reply)
    const {content, document, factoryId} = found
    const {epid = ''} = db.get(sql`select epid from factory where id = ${factoryId}`) ?? {}
    const addressOf = (file: string) => picture(file, {address: '../', epid}).org[0] ?? ''
    const more = signatureHtml(content, document, addressOf)
    return reply
      .type('text/html; charset=utf-8')
      .send(sheetPage(content, {pdf: `${params.token}.pdf`, addressOf, more}))
  })

  /** Links of before. */
  server.get<{Params: {word: string}}>('/work/:id/:word', ({params}, reply) =>
    reply.redirect(`../../document/${encodeURIComponent(params.word)}`),
  )

  signingRoute(server, house, files)
}
