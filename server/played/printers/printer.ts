import {setTimeout as pause} from 'node:timers/promises'
import type {Outbox} from '../../outside/outbox'
import {delivered} from './firmware'
import {Job} from './job'

/** What a phone learns from the printer that it is connected to. */
export type Link = {
  heard: (bytes: Uint8Array) => void
  lost: () => void
}

export const healthy = {
  isOff: false,
  /** Takes no connection. */
  refuses: false,
  /** Stays connected, but neither takes nor prints anything. */
  stalls: false,
  isOpen: false,
  isOutOfPaper: false,
  isBroken: false,
  isTooHot: false,
  /** Loses the connection once, after so many more bytes. 0 is never. */
  dropsAfter: 0,
  /** Doesn't notice that a connection ends: whoever comes next goes on with half a command. */
  readsOn: false,
}
export type Condition = typeof healthy

export type Model = {
  /** Its Bluetooth address. */
  id: string
  name: string
  model: string
  /** In dots, eight of them a millimetre. */
  paperWidth: number
  /** In bytes. */
  bufferSize?: number
}

const statusQuery = Buffer.from('10084A56', 'hex')
const nothing = Buffer.alloc(0)
const mostWrites = 16

export class Printer {
  readonly condition: Condition = {...healthy}
  /** Bytes a second. A test that doesn't want to wait sets it to Infinity. */
  speed = 20_000
  /** After so many milliseconds without data a receipt is finished. */
  patience = 1000
  version = delivered
  private link?: Link
  private writes: {bytes: Uint8Array; taken: () => void; failed: (error: Error) => void}[] = []
  private buffer = nothing
  /** So many bytes of it are of an earlier connection, which ended while the printer couldn't print. */
  private leftOver = 0
  private job?: Job
  private isBusy = false
  private silence?: NodeJS.Timeout
  /** What it waits for before it prints, and what it has heard in its place. */
  private awaited = ''
  private heard = ''

  constructor(
    readonly model: Model,
    private outbox: Outbox,
    private password: () => string,
  ) {}

  get isConnected() {
    return !!this.link
  }
  get isLocked() {
    return !!this.awaited
  }

  /** What an app reads from its answer to a status query. */
  get status() {
    const {isOpen, isOutOfPaper, isBroken, isTooHot} = this.condition
    return (isOpen ? 1 : 0) + (isOutOfPaper ? 2 : 0) + (isBroken ? 4 : 0) + (isTooHot ? 8 : 0)
  }

  set(changes: Partial<Condition>) {
    Object.assign(this.condition, changes)
    if (this.condition.isOff) {
      this.buffer = nothing
      this.leftOver = 0
      this.drop()
      this.endJob()
    }
    this.fill()
  }

  connect(link: Link) {
    if (this.condition.isOff) throw new Error('打印机没有响应，请确认它已经开机')
    if (this.condition.refuses) throw new Error('打印机拒绝了连接')
    if (this.link === link) return
    if (this.link) throw new Error('打印机正在被其他手机使用')
    this.link = link
    this.leftOver = this.buffer.length
    if (!this.leftOver) this.endJob()
    this.awaited = this.password()
    this.heard = ''
  }

  /** Resolves when the buffer has taken the last byte. */
  async write(link: Link, bytes: Uint8Array): Promise<void> {
    if (this.link !== link) throw new Error('数据传输失败')
    if (this.writes.length === mostWrites) throw new Error('打印机还没有收完前面的数据')
    // Answered at once, whatever the printer is busy with.
    const asks = !this.condition.stalls && statusQuery.equals(bytes.subarray(0, 4))
    if (asks) link.heard(Buffer.of(this.status))
    return new Promise((taken, failed) => {
      this.writes.push({bytes: asks ? bytes.subarray(4) : bytes, taken, failed})
      this.fill()
    })
  }

  disconnect(link: Link) {
    if (this.link !== link) return
    this.link = undefined
    for (const {failed} of this.writes.splice(0)) failed(new Error('数据传输失败'))
    if (this.isStuck) return
    // At once: the next phone may already be connecting.
    while (this.buffer.length) this.print(this.buffer.length)
    this.endJob()
  }

  /** As if somebody had carried the phone away. */
  drop() {
    const {link} = this
    if (!link) return
    this.disconnect(link)
    link.lost()
  }

  private get isStuck() {
    return this.condition.isOff || this.condition.stalls || this.status > 0
  }

  private fill() {
    const {condition} = this
    for (let write = this.writes[0]; write && !condition.stalls; write = this.writes[0]) {
      const room = (this.model.bufferSize ?? 4096) - this.buffer.length
      const part = write.bytes.subarray(0, Math.min(room, condition.dropsAfter || room))
      write.bytes = write.bytes.subarray(part.length)
      this.buffer = Buffer.concat([this.buffer, this.unlocked(part)])
      if (condition.dropsAfter) {
        condition.dropsAfter -= part.length
        if (!condition.dropsAfter) return this.drop()
      }
      if (write.bytes.length) break
      this.writes.shift()
      write.taken()
    }
    void this.work()
  }

  /** Until the password has come, nothing gets through. */
  private unlocked(bytes: Uint8Array): Uint8Array {
    if (!this.awaited) return bytes
    const password = Buffer.from(this.awaited)
    const heard = Buffer.concat([Buffer.from(this.heard, 'latin1'), bytes])
    const start = heard.indexOf(password)
    this.heard = heard.toString('latin1').slice(-password.length)
    if (start < 0) return nothing
    this.awaited = ''
    return heard.subarray(start + password.length)
  }

  private async work() {
    if (this.isBusy) return
    this.isBusy = true
    clearTimeout(this.silence)
    while (this.buffer.length && !this.isStuck) {
      const count = Math.min(this.buffer.length, Math.ceil(this.speed / 20))
      if (this.speed < Infinity) await pause((1000 * count) / this.speed, undefined, {ref: false})
      if (!this.isStuck) this.print(count)
      this.fill()
    }
    this.isBusy = false
    if (this.buffer.length) return
    if (this.link) this.silence = setTimeout(() => this.endJob(), this.patience).unref()
    else this.endJob()
  }

  private print(count: number) {
    if (!this.buffer.length) return
    const part = this.buffer.subarray(0, Math.min(count, this.leftOver || count))
    this.buffer = this.buffer.subarray(part.length)
    this.job ??= this.newJob()
    this.job.read(part)
    if (!this.leftOver) return
    this.leftOver -= part.length
    if (!this.leftOver) this.endJob()
  }

  private newJob() {
    const {name, paperWidth} = this.model
    const answer = (bytes: Uint8Array) => this.link?.heard(bytes)
    const install = (version: string) => {
      this.version = version
      setImmediate(() => this.drop()) // it starts anew
    }
    return new Job(this.outbox, name, {
      paperWidth,
      answer,
      status: () => this.status,
      version: () => this.version,
      install,
    })
  }

  private endJob() {
    const {isOff, readsOn} = this.condition
    const isKept = this.job?.isUpgrading ? this.isConnected : readsOn && this.job?.isMidway
    if (isKept && !isOff) return
    this.job?.end()
    this.job = undefined
  }
}
