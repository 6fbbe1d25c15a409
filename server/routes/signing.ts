import {readFileSync} from 'node:fs'
import type {FastifyInstance} from 'fastify'
import sharp from 'sharp'
import {contentOf} from '../docs/bills'
import {type Document, published, type Sheet} from '../docs/document'
import {escaped, markOf} from '../docs/sheetPage'
import type {Files} from '../outside/files'
import {serverOf} from '../people/sessions'
import {cameOf, keepWhatCame} from '../request/once'
import type {House} from '../request/operation'
import {Books} from '../store/books'
import {whenFree} from '../store/db'
import {Refusal} from '../store/refusal'
import {Sent} from '../store/sent'

const pad = readFileSync(new URL('signing.html', import.meta.url), 'utf8')

/** A factory signs for its work on the page that was shared with it. */
const isSigned = (document: Document) =>
  document.kind === 'bill' && document.bill === 'processOutBill' && !!document.partner

/** What stands below a bill: a field to sign in, or the signature. */
export function signatureHtml({sign, isVoid}: Sheet, document: Document, addressOf: (file: string) => string) {
  const {title = '', picture, at = ''} = sign ?? {}
  if (picture)
    return `<h2>${title}</h2><img alt="签名" style="max-width: min(100%, 300px)" src="${escaped(addressOf(picture))}"><p>日期：${at}</p>`
  return isSigned(document) && !isVoid ? pad.replace('加工厂签名', title) : ''
}

const isPng = async (bytes: Buffer) => {
  try {
    return (await sharp(bytes).metadata()).format === 'png'
  } catch {
    return false
  }
}

/**
 * Nothing that a stranger sends is kept for a bill that he can't sign. The page then shows what has become of it. Who has
 * lost the answer signs over his own signature, by the `mark` of his page.
 */
function findUnsigned(house: House, token: string, seen = '', mark = '') {
  const found = published(house.db, token)
  const content = found && isSigned(found.document) ? contentOf(house, found) : undefined
  if (found?.document.kind !== 'bill' || content?.kind !== 'sheet')
    throw new Refusal('链接已失效，请联系发给您的工厂，重新分享一次', 'stale')
  if (content.isVoid) throw new Refusal('这张加工单已作废', 'stale')
  const before = content.sign?.picture
  if (before && before !== cameOf(house.db, mark)) throw new Refusal('这张加工单已经签过名了', 'stale')
  // A signature is for what was on the page.
  if (markOf(content) !== seen) throw new Refusal('加工单刚刚有修改，请核对后重新签名', 'stale')
  return {id: found.document.id, factoryId: found.factoryId, signedSheet: content, before}
}

export function signingRoute(server: FastifyInstance, house: House, files: Files) {
  type Signed = {Params: {token: string}; Querystring: {seen?: string; mark?: string}}
  server.post<Signed>('/document/:token', {bodyLimit: 500_000}, async ({params, query, body}) => {
    const mark = new Sent(query).text('mark')
    const find = () => findUnsigned(house, params.token, query.seen, mark)
    const {id, factoryId} = find()
    if (!Buffer.isBuffer(body) || !(await isPng(body))) throw new Refusal('没有收到签名，请重新签写')
    const proFactSignDocId = await files.save(factoryId, '签名.png', body)
    const sign = () => {
      const {signedSheet, before} = find()
      new Books(house, serverOf(factoryId)).change('processOutBill', id, {
        proFactSignDocId,
        signedSheet,
        isSignatureLost: 0,
      })
      keepWhatCame(house.db, mark, proFactSignDocId)
      return before
    }
    const before = await whenFree(() => house.db.transaction(sign)).catch(async error => {
      // Signed, changed or made void meanwhile.
      await files.drop(proFactSignDocId)
      throw error
    })
    if (before) await files.drop(before)
    return {code: 0, msg: ''}
  })
}
