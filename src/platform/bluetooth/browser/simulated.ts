/*
 * Talks with the server's simulated printers in JSON over one WebSocket. Each call gets a number
 * and waits under it until the answer with the same number settles it; events carry no number and
 * go to `heard`. The first call opens the socket, and so does the next one after a close. A close
 * rejects what still waits and reports the connected printers as dropped, so that nobody waits for
 * an answer that can't come.
 */
import {fromBase64, toBase64} from 'print-module/engine/bytes'
import type {PrinterDevice} from 'print-module/engine/types'
import type {PrinterCall, PrinterNews, SimulatedPhone, SimulatedPrinter} from '../messages'
import type {Heard, Links} from './links'

/**
 * The conditional type applies `Omit` to each kind of call separately. On the whole union it would
 * keep only the fields that all share, and lose `id` and `data`.
 */
type Action<Call = PrinterCall> = Call extends PrinterCall ? Omit<Call, 'call'> : never
type Answer = {printers?: SimulatedPrinter[]; phone?: SimulatedPhone}
type Waiting = {resolve: (answer: Answer) => void; reject: (error: Error) => void}

const unreachable = () => new Error('连接不上服务器，请检查网络后重试')

/** The printers that the server plays, through a socket that is opened whenever one is needed. */
export class SimulatedPrinters implements Links {
  private opening?: Promise<WebSocket>
  private hasOpened = false
  private isOffered?: boolean
  private waiting = new Map<number, Waiting>()
  private lastCall = 0
  private known = new Map<string, PrinterDevice>()
  private connected = new Set<string>()

  constructor(
    /** Its base address. */
    private server: string,
    private heard: Heard,
  ) {}

  /** Whether this server plays any. Rejects when there is no server to ask. */
  async areOffered(): Promise<boolean> {
    // A rejection leaves this undefined, so the next call asks again; true and false are both
    // kept.
    this.isOffered ??= await this.askForThem()
    return this.isOffered
  }
  private async askForThem() {
    try {
      await this.open()
      return true
    } catch (error) {
      if (this.hasOpened) throw error
      // A browser doesn't tell a server that refuses from one that is away.
      await fetch(this.server, {method: 'HEAD', mode: 'no-cors'}).catch(() => Promise.reject(unreachable()))
      // Without CORS any HTTP answer fulfils the fetch, even a 404: the server is there but plays
      // no printers.
      return false
    }
  }

  async phone() {
    return (await this.ask({do: 'phone'})).phone
  }
  async search() {
    const {printers = []} = await this.ask({do: 'search'})
    this.known = new Map(printers.map(printer => [printer.id, printer]))
    return printers
  }
  async connect(id: string) {
    // An id may stem from before a reload. The search fetches its record, so that the answer can
    // carry the name; if it isn't found, the bare id is returned.
    if (!this.known.has(id)) await this.search()
    await this.ask({do: 'connect', id})
    this.connected.add(id)
    return this.known.get(id) ?? {id}
  }
  async write(id: string, bytes: Uint8Array) {
    await this.ask({do: 'write', id, data: toBase64(bytes)})
  }
  async disconnect(id: string) {
    await this.ask({do: 'disconnect', id})
    this.connected.delete(id)
  }

  private async ask(action: Action): Promise<Answer> {
    const socket = await this.open()
    const call = ++this.lastCall
    return new Promise((resolve, reject) => {
      // Entered before sending, so that the answer finds it.
      this.waiting.set(call, {resolve, reject})
      socket.send(JSON.stringify({call, ...action}))
    })
  }

  private open(): Promise<WebSocket> {
    // Set before the socket is open, so calls made meanwhile share it instead of opening more.
    this.opening ??= new Promise((resolve, reject) => {
      // Only the first four letters change, so `https` becomes `wss`. The base address has to end
      // with a slash.
      const socket = new WebSocket(`${this.server.replace(/^http/, 'ws')}printers`)
      socket.onopen = () => {
        this.hasOpened = true
        resolve(socket)
      }
      socket.onmessage = ({data}) => this.hear(JSON.parse(data))
      // Also runs when opening fails; after a successful opening the rejection has no effect.
      // `opening` is cleared first, so that whoever reconnects on hearing of a drop gets a new
      // socket.
      socket.onclose = () => {
        this.opening = undefined
        reject(unreachable())
        this.loseAll()
      }
    })
    return this.opening
  }

  private hear(news: PrinterNews) {
    if ('event' in news) {
      if (news.event === 'data') this.heard.data(news.id, fromBase64(news.data))
      else this.lose(news.id)
      return
    }
    const waiting = this.waiting.get(news.call)
    this.waiting.delete(news.call)
    if ('error' in news) waiting?.reject(new Error(news.error))
    else waiting?.resolve(news)
  }

  private lose(id: string) {
    // `delete` answers whether the id was there, so one connection is reported as dropped only
    // once.
    if (this.connected.delete(id)) this.heard.dropped(id)
  }

  private loseAll() {
    const calls = [...this.waiting.values()]
    this.waiting.clear()
    for (const {reject} of calls) reject(unreachable())
    for (const id of [...this.connected]) this.lose(id)
  }
}
