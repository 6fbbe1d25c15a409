import type {Server} from 'node:http'
import {Aedes} from 'aedes'
import {createWebSocketStream, WebSocketServer} from 'ws'
import {userOf} from './sessions'
import type {Db} from './store/db'

/** The message broker under /mqtt. A client's password is its session id. Answers how to close it. */
export async function openMessages(server: Server, db: Db) {
  const broker = await Aedes.createBroker({
    authenticate: (_client, _name, password, done) => done(null, !!userOf(db, String(password ?? ''))),
  })
  const sockets = new WebSocketServer({noServer: true, maxPayload: 5_000_000})
  server.on('upgrade', (request, socket, head) => {
    if (!/^\/+(dadurad\/+)?mqtt(\?|$)/.test(request.url ?? '')) return socket.destroy()
    sockets.handleUpgrade(request, socket, head, client => {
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
