/*
 * Takes JSON calls from one socket, runs them on the printers and answers each under the same
 * `call` number, so answers may come back out of order while a write still waits. What a printer
 * says by itself goes through the link kept for it and carries an event and the printer's `id`
 * instead.
 */
import {fromBase64} from '@exodus/bytes/base64.js'
import type {WebSocket} from 'ws'
import type {PrinterNews} from '@/platform/bluetooth/messages'
import type {Row} from '../../store/db'
import {isObject} from '../../store/sent'
import type {Link, Printer} from './printer'
import type {Printers} from './printers'

/** Lets a phone use the printers, for as long as the socket is open. */
export function servePhone(socket: WebSocket, printers: Printers) {
  const links = new Map<Printer, Link>()
  const tell = (news: PrinterNews) => socket.readyState === socket.OPEN && socket.send(JSON.stringify(news))

  const linkTo = (printer: Printer): Link => {
    const {id} = printer.model
    // A printer compares links by identity: a new object for the same phone would be refused by
    // `write` and ignored by `disconnect`.
    const link = links.get(printer) ?? {
      heard: bytes => tell({event: 'data', id, data: Buffer.from(bytes).toString('base64')}),
      lost: () => tell({event: 'disconnected', id}),
    }
    links.set(printer, link)
    return link
  }

  const answer = async ({do: action, id, data}: Row) => {
    if (action === 'search') return {printers: printers.search()}
    if (action === 'phone') return {phone: printers.phone}
    const printer = printers.find(id)
    const link = linkTo(printer)
    if (action === 'connect') printer.connect(link)
    else if (action === 'write') await printer.write(link, fromBase64(String(data)))
    else if (action === 'disconnect') printer.disconnect(link)
    else throw new Error('没有这个操作')
    return {}
  }

  socket.on('message', async message => {
    const sent = read(String(message))
    // Without a usable `call` number there is nothing to answer under, so the socket is closed.
    if (!sent) return socket.close(1007, 'not a call')
    const {call} = sent
    try {
      tell({call, ...(await answer(sent))})
    } catch (error) {
      tell({call, error: (error as Error).message})
    }
  })
  // A phone that leaves the network breaks its socket off.
  socket.on('error', () => socket.terminate())
  socket.on('close', () => {
    // A printer that another phone holds ignores this, since its link is a different one. Writes
    // still waiting here fail, and `tell` drops their answers.
    for (const [printer, link] of links) printer.disconnect(link)
  })
}

function read(text: string): (Row & {call: number}) | undefined {
  try {
    const sent = JSON.parse(text)
    return isObject(sent) && Number.isSafeInteger(sent.call) ? (sent as Row & {call: number}) : undefined
  } catch {
    return undefined
  }
}
