import {randomBytes} from 'node:crypto'
import {readFileSync} from 'node:fs'
import type {FastifyInstance, FastifyRequest} from 'fastify'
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

/**
 * What would have left the building, one-time codes included, and what the server plays. Nobody knows the address but who
 * has read it at the start: behind a proxy everybody seems to be on this machine. Answers that address.
 */
export function outboxRoutes(server: FastifyInstance, house: House): string {
  const place = `/outbox/${randomBytes(12).toString('base64url')}`
  server.get('/outbox', (_request, reply) =>
    reply.code(404).type('text/plain; charset=utf-8').send('发件箱的地址在服务器启动时显示。'),
  )
  server.register(async routes => entryRoutes(routes, house), {prefix: place})
  return place
}

function entryRoutes(server: FastifyInstance, house: House) {
  const {outbox, printers, plays} = house
  const ticketsOf = ({params}: FastifyRequest) => {
    const {id} = params as {id: string}
    return outbox.entries.find(entry => String(entry.id) === id)?.tickets ?? []
  }

  server.get('/', (_request, reply) => reply.type('text/html').send(page))
  server.get('/entries', () => outbox.entries.map(summaryOf))
  server.get('/entries/:id/tickets', request => ticketsOf(request).map(factsOf))
  server.get('/entries/:id/tickets/:number', (request, reply) => {
    const ticket = ticketsOf(request)[Number((request.params as {number: string}).number)]
    if (!ticket) return reply.code(404).send({code: -404, msg: '这张单据已经不在了'})
    return reply.type('image/svg+xml').header('cache-control', 'max-age=86400, immutable').send(pictureOf(ticket))
  })

  const played = plays ? printers.all : []
  server.get('/printers', () =>
    played.map(({model, condition, isConnected, isLocked}) => ({...model, condition, isConnected, isLocked})),
  )
  if (!plays) return
  server.patch('/printers/:id', ({params, body}) => {
    printers.find((params as {id: string}).id).set(changesIn(healthy, body))
    return {code: 0}
  })
  server.get('/phone', () => printers.phone)
  server.patch('/phone', ({body}) => {
    Object.assign(printers.phone, changesIn(printers.phone, body))
    return {code: 0}
  })
  server.patch('/shops', () => ({order: placeShopOrder(house)}))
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
