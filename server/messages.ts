import type {Server} from 'node:http'
import {Aedes} from 'aedes'
import {createWebSocketStream, WebSocketServer} from 'ws'
import type {House} from './operation'
import {servePhone} from './printers/phone'
import {userOf} from './sessions'

/**
 * The message broker under /mqtt, where a client's password is its session id, and the simulated printers under
 * /printers. Answers how to close them.
 */
export async function openMessages(server: Server, {db, printers}: House) {
  const broker = await Aedes.createBroker({
    authenticate: (_client, _name, password, done) => done(null, !!userOf(db, String(password ?? ''))),
  })
  const sockets = new WebSocketServer({noServer: true, maxPayload: 5_000_000})
  server.on('upgrade', (request, socket, head) => {
    const [, , place] = /^\/+(dadurad\/+)?(mqtt|printers)(\?|$)/.exec(request.url ?? '') ?? []
    if (!place) return socket.destroy()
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
