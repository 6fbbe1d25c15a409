import {readFileSync} from 'node:fs'
import type {FastifyInstance, FastifyRequest} from 'fastify'
import type {Outbox} from '../outbox'

const page = readFileSync(new URL('outbox.html', import.meta.url), 'utf8')

/** What would have left the building, one-time codes included: shown on this machine only. */
export function outboxRoutes(server: FastifyInstance, outbox: Outbox) {
  server.get('/outbox', (request, reply) =>
    isFromHere(request)
      ? reply.type('text/html').send(page)
      : reply.code(403).send({code: -403, msg: '只能在本机查看'}),
  )
  server.get('/outbox/entries', (request, reply) =>
    isFromHere(request) ? outbox.entries : reply.code(403).send({code: -403, msg: '只能在本机查看'}),
  )
}

/** The name is compared too: a page elsewhere could have its own name lead to this machine. */
function isFromHere({ip, hostname, headers}: FastifyRequest) {
  const isLocal = /^(127\.|::1$|::ffff:127\.)/.test(ip)
  return isLocal && ['localhost', '127.0.0.1', '[::1]', '::1'].includes(hostname) && !headers['x-forwarded-for']
}
