import {readFileSync} from 'node:fs'
import type {FastifyInstance, FastifyReply, FastifyRequest} from 'fastify'
import type {Entry} from '../outside/outbox'
import {healthy} from '../played/printers/printer'
import {pictureOf, type Ticket} from '../played/printers/sheet'
import {placeShopOrder} from '../played/shop'
import type {House} from '../request/operation'
import {Refusal} from '../store/refusal'
import {isObject} from '../store/sent'

const page = readFileSync(new URL('outbox.html', import.meta.url), 'utf8')

/** Tickets of a job that are seen without asking for more. */
const seenAtOnce = 4

/** What would have left the building, one-time codes included, and the simulated printers: on this machine only. */
export function outboxRoutes(server: FastifyInstance, house: House) {
  const {outbox, printers} = house
  const here = {
    onRequest: async (request: FastifyRequest, reply: FastifyReply) =>
      isFromHere(request) ? undefined : reply.code(403).send({code: -403, msg: '只能在本机查看'}),
  }
  const ticketsOf = ({params}: FastifyRequest) => {
    const {id} = params as {id: string}
    return outbox.entries.find(entry => String(entry.id) === id)?.tickets ?? []
  }

  server.get('/outbox', here, (_request, reply) => reply.type('text/html').send(page))
  server.get('/outbox/entries', here, () => outbox.entries.map(summaryOf))
  server.get('/outbox/entries/:id/tickets', here, request => ticketsOf(request).map(factsOf))
  server.get('/outbox/entries/:id/tickets/:number', here, (request, reply) => {
    const ticket = ticketsOf(request)[Number((request.params as {number: string}).number)]
    if (!ticket) return reply.code(404).send({code: -404, msg: '这张单据已经不在了'})
    return reply.type('image/svg+xml').header('cache-control', 'max-age=86400, immutable').send(pictureOf(ticket))
  })

  server.get('/outbox/printers', here, () =>
    printers.all.map(({model, condition, isConnected, isLocked}) => ({...model, condition, isConnected, isLocked})),
  )
  server.patch('/outbox/printers/:id', here, ({params, body}) => {
    printers.find((params as {id: string}).id).set(changesIn(healthy, body))
    return {code: 0}
  })
  server.get('/outbox/phone', here, () => printers.phone)
  server.patch('/outbox/phone', here, ({body}) => {
    Object.assign(printers.phone, changesIn(printers.phone, body))
    return {code: 0}
  })
  // A page elsewhere can send a POST here, but no PATCH.
  server.patch('/outbox/shops', here, () => ({order: placeShopOrder(house)}))
}

export const isLocal = (ip: string) => /^(127\.|::1$|::ffff:127\.)/.test(ip)

/** The name is compared too: a page elsewhere could have its own name lead to this machine. */
function isFromHere({ip, hostname, headers}: FastifyRequest) {
  return isLocal(ip) && ['localhost', '127.0.0.1', '[::1]', '::1'].includes(hostname) && !headers['x-forwarded-for']
}

const factsOf = ({drawing: _, ...facts}: Ticket) => facts

/** The page asks for it every moment, and a job may have hundreds of tickets. */
const summaryOf = ({tickets, ...entry}: Entry) =>
  tickets
    ? {
        ...entry,
        tickets: tickets.slice(0, seenAtOnce).map(factsOf),
        ticketCount: tickets.length,
        sheetCount: tickets.reduce((sum, {copies}) => sum + copies, 0),
      }
    : entry

/** Those of the known settings that are sent, each of its own kind. */
function changesIn<Known extends object>(known: Known, body: unknown): Partial<Known> {
  const changes = isObject(body) ? Object.entries(body) : []
  for (const [name, value] of changes) {
    const usual = Object.entries(known).find(([key]) => key === name)?.[1]
    const isRight = typeof value === typeof usual && (typeof value === 'boolean' || Number.isSafeInteger(value))
    if (!isRight || Number(value) < 0) throw new Refusal(`打印机没有这个设置：${name}`)
  }
  return Object.fromEntries(changes) as Partial<Known>
}
