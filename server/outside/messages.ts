import type {Server} from 'node:http'
import {Aedes, type Client} from 'aedes'
import {createWebSocketStream, WebSocketServer} from 'ws'
import {isOwnName, userOf} from '../people/sessions'
import {servePhone} from '../played/printers/phone'
import type {House} from '../request/operation'
import {topicsOf} from './phones'

/** A part of the broker that its types leave out. */
type Subscriptions = {cleanSubscriptions: (client: Client) => Promise<unknown>}

/** So long the subscriptions of a phone that has gone are kept. It makes them anew where they aren't there any more. */
const keptMilliseconds = 24 * 3_600_000

/**
 * The message broker under /mqtt, and where the house `plays` printers those under /printers. Answers how to close them.
 *
 * A phone signs in to the broker with its session id as password, and as name and client id with what it was given
 * (`newWindow`) or its `deviceOf`. It reads and writes only the topics under that name, and nothing any more once its
 * session has ended.
 */
export async function openMessages(server: Server, {db, printers, phones, plays}: House) {
  const sessions = new WeakMap<Client, string>()
  const isOwn = (client: Client, topic: string) => {
    const sessionId = sessions.get(client) ?? ''
    return topic.startsWith(topicsOf(client.id)) && !!userOf(db, sessionId)
  }
  const broker = await Aedes.createBroker({
    authenticate(client, name, password, done) {
      const sessionId = String(password ?? '')
      // Under another's client id it would take over his subscriptions.
      const isDevice = isOwnName(name, sessionId) && client.id === name
      if (isDevice) sessions.set(client, sessionId)
      done(null, isDevice && !!userOf(db, sessionId))
    },
    authorizeSubscribe: (client, subscription, done) =>
      done(null, isOwn(client, subscription.topic) ? subscription : null),
    authorizePublish(client, {topic, retain}, done) {
      const isAllowed = client && isOwn(client, topic) && !retain
      done(isAllowed ? null : new Error('not authorized'))
    },
    authorizeForward: (client, packet) => (isOwn(client, packet.topic) ? packet : null),
  })
  const {persistence: subscriptions} = broker as unknown as {persistence: Subscriptions}
  phones.send = (topic, payload) =>
    broker.publish({cmd: 'publish', topic, payload, qos: 0, retain: false, dup: false}, error => {
      if (error) console.error(error)
    })
  /** The phones that have ever subscribed, each with the connection that counts. */
  const connections = new Map<string, Client | undefined>()
  const listen = (client: Client) => {
    connections.set(client.id, client)
    phones.listening.add(client.id)
  }
  broker.on('subscribe', (_subscriptions, client) => listen(client))
  // One that comes back has its subscriptions still, and doesn't ask for them again.
  broker.on('client', client => {
    if (!client.clean && connections.has(client.id)) listen(client)
  })
  broker.on('clientDisconnect', client => {
    if (connections.get(client.id) !== client) return // it is back already
    connections.set(client.id, undefined)
    phones.listening.delete(client.id)
    // Each window that is opened has a name of its own.
    setTimeout(() => {
      if (connections.get(client.id)) return
      connections.delete(client.id)
      subscriptions.cleanSubscriptions(client).catch(console.error)
    }, keptMilliseconds).unref()
  })
  broker.on('publish', ({topic, payload}, client) => {
    if (client) phones.hear(client.id, topic, String(payload))
  })
  const sockets = new WebSocketServer({noServer: true, maxPayload: 5_000_000})
  server.on('upgrade', (request, socket, head) => {
    const [, , place] = /^\/+(dadurad\/+)?(mqtt|printers)(\?|$)/.exec(request.url ?? '') ?? []
    if (!place || (place === 'printers' && !plays)) return socket.destroy()
    sockets.handleUpgrade(request, socket, head, client => {
      if (place === 'printers') return servePhone(client, printers)
      const stream = createWebSocketStream(client)
      // A phone that leaves the network breaks its socket off; the broker notices by itself.
      stream.on('error', () => stream.destroy())
      broker.handle(stream, request)
    })
  })
  return async () => {
    for (const client of sockets.clients) client.terminate()
    await new Promise<void>(resolve => broker.close(resolve))
  }
}
