/*
 * Serves shared documents as a page or a PDF, and a style's sheet as a workbook. The token in the
 * address is looked up on each request and its content built afresh by `contentOf`, so the same
 * link can show something else later. A token or word that leads to nothing gets the same 404
 * page. Pictures are read beforehand and handed to the PDF and the workbook as bytes, while the
 * page links to them. The signature sent from the page goes to the route added at the end.
 */
import {readFileSync} from 'node:fs'
import type {FastifyInstance, FastifyReply} from 'fastify'
import sharp from 'sharp'
import {fileNameOf} from '@/platform/share-file/sharedFile'
import {contentOf} from '../docs/bills'
import {published, type Sheet} from '../docs/document'
import {labelPdf} from '../docs/labelPdf'
import {endedPage, markOf, sheetPage} from '../docs/sheetPage'
import {sheetPdf} from '../docs/sheetPdf'
import {isTechSheetWord, techSheet} from '../docs/techSheet'
import {sheetXlsx} from '../docs/xlsx'
import type {Files} from '../outside/files'
import {serverOf} from '../people/sessions'
import type {House} from '../request/operation'
import {Books} from '../store/books'
import {picture, smallPicture} from '../store/captions'
import {sql} from '../store/db'
import {now} from '../time'
import {addressOf} from './files'
import {signatureHtml, signingRoute} from './signing'

const templates = readFileSync(new URL('templates.html', import.meta.url))

/** The pictures that a sheet shows, each once. */
async function picturesOf({picture, tables, sign}: Sheet, factoryId: number, files: Files) {
  // A sheet without a picture or signature gives undefined here, which is dropped before anything
  // is read.
  const ids = new Set([picture, sign?.picture, ...tables.map(table => table.picture)].filter(id => !!id))
  // Read together, at height 400, and as the factory that owns the sheet, since the reader has no
  // session of his own.
  const found = await Promise.all(
    [...ids].map(async (id = '') => [id, await files.read(id, {factoryId}, 400)] as const),
  )
  // A file that isn't found or is no picture is left out, so whoever looks up its id in the map
  // gets undefined.
  return new Map(found.flatMap(([id, file]) => (file?.type.startsWith('image/') ? [[id, file.bytes] as const] : [])))
}

/** Published documents. Their names can't be guessed, so whoever has one needs no session. */
export function documentRoutes(server: FastifyInstance, house: House, files: Files) {
  const {db} = house
  /** As it is now; whoever comes too late is told so. */
  const find = (token: string) => {
    // Falsy if either the token or its content is gone, so callers need one check for both.
    const found = published(db, token)
    const content = found && contentOf(house, found)
    return content && {...found, content}
  }
  const page = (reply: FastifyReply) => reply.type('text/html; charset=utf-8')
  const hasEnded = (reply: FastifyReply) => page(reply).code(404).send(endedPage)

  server.get<{Params: {token: string}}>('/document/:token.pdf', async ({params}, reply) => {
    const found = find(params.token)
    if (!found) return hasEnded(reply)
    const {content, document, factoryId, at} = found
    const isSheet = content.kind === 'sheet'
    // A bill's PDF is dated at the moment it is asked for; any other kind keeps the time found
    // with its token.
    const madeAt = document.kind === 'bill' ? now() : at
    const pdf = isSheet ? sheetPdf(content, madeAt, await picturesOf(content, factoryId, files)) : labelPdf(content)
    // Title and number with a space between, so "Bill" and "17" give "Bill 17". A label, or a
    // sheet without a number, has the title alone.
    const name = fileNameOf([content.title, isSheet && content.no].filter(Boolean).join(' '), 'pdf')
    return reply
      .type('application/pdf')
      .headers({
        'cache-control': 'no-store',
        'content-disposition': `inline; filename*=UTF-8''${encodeURIComponent(name)}`,
      })
      .send(pdf)
  })

  /** What the workshop must know of a style, from the style as it is now. */
  server.get<{Params: {id: string; word: string}}>('/style/:id/:word.xlsx', async ({params}, reply) => {
    // An id that is no number would become NaN; it is looked up as 0 instead.
    const style = db.get(sql`select id, factoryId, processSheetDocId from style where id = ${Number(params.id) || 0}`)
    // The id alone opens nothing: the word must also fit the style's `processSheetDocId`.
    if (!style || !isTechSheetWord(params.word, style.processSheetDocId)) return hasEnded(reply)
    const sheet = techSheet(new Books(house, serverOf(style.factoryId)), style.id)
    const bytes = (await picturesOf(sheet, style.factoryId, files)).get(sheet.picture ?? '')
    // Measured from the bytes that go into the workbook, after they were reduced. The 1 by 1 is
    // never used: without bytes no picture is passed on.
    const {width = 1, height = 1} = bytes ? await sharp(bytes).metadata() : {}
    reply.type('application/vnd.openxmlformats-officedocument.spreadsheetml.sheet')
    return reply.send(Buffer.from(sheetXlsx(sheet, bytes && {bytes, width, height})))
  })

  /** How labels look that printers beside phones print. */
  for (const path of ['/cloudprint', '/cloudprint/'])
    server.get(path, (_request, reply) => reply.type('text/html').send(templates))

  /** The same as a page. `seen` is what its reader has read of it before. */
  server.get<{Params: {token: string}; Querystring: {seen?: string; late?: string}}>(
    '/document/:token',
    (request, reply) => {
      // A label has no page: its token is answered here as ended, though its PDF can still be had.
      const {params, query} = request
      const found = find(params.token)
      if (found?.content.kind !== 'sheet') return hasEnded(reply)
      const {content, document, factoryId} = found
      const {epid = '', headImgId} = db.get(sql`select epid, headImgId from factory where id = ${factoryId}`) ?? {}
      // Seen from /document/abc, `../` is the root of the server, so these links hold under
      // whatever address the reader came by.
      const here = {address: '../', epid}
      const around = {
        pdf: `${params.token}.pdf`,
        logo: headImgId && smallPicture(headImgId, {address: addressOf(request), epid}),
        seen: query.seen,
        isLate: !!query.late,
        addressOf: (file: string) => smallPicture(file, here),
        more: signatureHtml(content, document, file => picture(file, here).org[0] ?? ''),
      }
      // `x-seen` marks the content as it was shown. Signing compares such a mark with the bill as
      // it is by then, and refuses if they differ.
      return page(reply)
        .headers({'cache-control': 'no-store', 'x-seen': markOf(content)})
        .send(sheetPage(content, around))
    },
  )
  // Behind a slash the page's relative links would start one folder too deep: from /document/abc/
  // this leads to /document/abc.
  server.get<{Params: {token: string}}>('/document/:token/', ({params}, reply) =>
    reply.redirect(`../${encodeURIComponent(params.token)}`),
  )
  /** Whatever else is written behind a link, it leads a client to no app. */
  server.get('/document/*', (_request, reply) => hasEnded(reply))

  /** Links of before. */
  server.get<{Params: {word: string}}>('/work/:id/:word', ({params}, reply) =>
    reply.redirect(`../../document/${encodeURIComponent(params.word)}`),
  )

  signingRoute(server, house, files)
}
