import {readFileSync} from 'node:fs'
import type {FastifyInstance} from 'fastify'
import sharp from 'sharp'
import {publish} from '../docs/document'
import {escaped, sheetPage} from '../docs/sheetPage'
import {outBillSheet} from '../docs/workSheets'
import type {Files} from '../outside/files'
import {serverOf} from '../people/sessions'
import type {House} from '../request/operation'
import {Books} from '../store/books'
import {picture} from '../store/captions'
import {sql, whenFree} from '../store/db'
import {Refusal} from '../store/refusal'
import {addressOf} from './files'

const pad = readFileSync(new URL('signing.html', import.meta.url), 'utf8')
const missing = '没有这张加工单，请联系发给您的工厂'

type Shared = {Params: {id: string; word: string}}

/** The bill behind a shared link, with the books of the factory that sent it. */
function find(house: House, {id, word}: Shared['Params'], address = '') {
  const bill = house.db.get(sql`select processOutBill.*, epid from processOutBill join factory on factory.id = factoryId
    where processOutBill.id = ${Number(id) || 0} and shareWord = ${word} and shareWord <> ''`)
  return bill && {bill, books: new Books(house, {...serverOf(bill.factoryId), epid: bill.epid, address})}
}

/** Nothing that a stranger sends is kept for any other. */
function findUnsigned(house: House, shared: Shared['Params']) {
  const found = find(house, shared)
  if (!found) throw new Refusal(missing)
  if (found.bill.flag < 0) throw new Refusal('这张加工单已作废')
  if (found.bill.proFactSignDocId) throw new Refusal('这张加工单已经签过名了')
  return found
}

/** What stands below the bill: a field to sign in, or what became of that. */
function signatureHtml({flag, proFactSignDocId}: {[field: string]: any}, {who}: Books) {
  if (flag < 0) return '<h2>这张加工单已作废</h2>'
  if (!proFactSignDocId) return pad
  const [address = ''] = picture(proFactSignDocId, who).org
  return `<h2>加工厂签名</h2><img alt="签名" style="max-width: 100%" src="${escaped(address)}">`
}

const isPng = async (bytes: Buffer) => {
  try {
    return (await sharp(bytes).metadata()).format === 'png'
  } catch {
    return false
  }
}

/** Where the links of shared outsourcing bills lead: whoever has one sees the bill as it is now, and can sign for it. */
export function signingRoutes(server: FastifyInstance, house: House, files: Files) {
  server.get<Shared>('/work/:id/:word', async (request, reply) => {
    const found = find(house, request.params, addressOf(request))
    reply.type('text/html; charset=utf-8')
    if (!found) return reply.code(404).send(`<!doctype html><title>加工单</title><p>${missing}</p>`)
    const {bill, books} = found
    const sheet = outBillSheet(books, bill.id)
    const pdf = await whenFree(() => publish(books, sheet))
    return reply.send(sheetPage(sheet, pdf, signatureHtml(bill, books)))
  })

  server.post<Shared>('/work/:id/:word', {bodyLimit: 500_000}, async ({params, body}) => {
    const {bill} = findUnsigned(house, params)
    if (!Buffer.isBuffer(body) || !(await isPng(body))) throw new Refusal('没有收到签名，请重新签写')
    const proFactSignDocId = await files.save(bill.factoryId, '签名.png', body)
    const sign = () => findUnsigned(house, params).books.change('processOutBill', bill.id, {proFactSignDocId})
    try {
      await whenFree(() => house.db.transaction(sign))
    } catch (error) {
      // Signed, or made void, meanwhile.
      await files.drop(proFactSignDocId)
      throw error
    }
    return {code: 0, msg: ''}
  })
}
