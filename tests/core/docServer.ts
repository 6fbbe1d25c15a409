import {createServer, type IncomingMessage} from 'node:http'
import type {AddressInfo} from 'node:net'
import {Window} from 'happy-dom'

// A browser's requests. Taken from a window of its own, because the test environment's one prints each failed request.
const {XMLHttpRequest, FormData, File, fetch} = new Window({url: 'http://localhost'})
Object.assign(globalThis, {XMLHttpRequest, FormData, File, fetch})

type Received = {path: string; headers: IncomingMessage['headers']; body: string}
type Reply = {status?: number; text: string}

/** A server on a port of its own that answers what the test says and remembers what it was sent. */
export async function startServer(reply: (path: string) => Reply) {
  const received: Received[] = []
  const server = createServer(async (request, response) => {
    response.setHeader('Access-Control-Allow-Origin', '*')
    response.setHeader('Access-Control-Allow-Headers', '*')
    if (request.method === 'OPTIONS') return response.end()
    const path = request.url ?? ''
    received.push({path, headers: request.headers, body: Buffer.concat(await request.toArray()).toString()})
    const {status = 200, text} = reply(path)
    response.statusCode = status
    response.end(text)
  })
  await new Promise<void>(listening => server.listen(0, '127.0.0.1', listening))
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  return {address, received, stop: () => new Promise(stopped => server.close(stopped))}
}
