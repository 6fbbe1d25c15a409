import {Worker} from 'node:worker_threads'
import type {Row} from '../store/db'
import type {Caller} from './operation'

/** To the thread, and back: the answer as it is sent, none where the thread can't know it. */
export type Question = {id: number; fields: Row; caller: Caller}
export type Reply = {id: number; answer?: string}

type Waiting = {isReport: boolean; answered: (answer?: string) => void; failed: (error: Error) => void}

/**
 * Answers who only reads in a thread of its own with its own view of the file, so that nobody who saves waits for them,
 * nor they for him. It starts with the first question; until it is there the server answers by itself.
 */
export class Reader {
  private thread?: Worker
  private isReady = false
  private lastId = 0
  private waiting = new Map<number, Waiting>()

  constructor(private file: string) {}

  /** Nothing while there is no thread to ask. Only a report waits until the thread has added up another one. */
  answer(fields: Row, caller: Caller, isReport = false): Promise<string | undefined> | undefined {
    this.thread ??= this.start()
    if (!this.isReady || (!isReport && this.waiting.values().some(other => other.isReport))) return
    const id = ++this.lastId
    this.thread.postMessage({id, fields, caller} satisfies Question)
    return new Promise((answered, failed) => this.waiting.set(id, {isReport, answered, failed}))
  }

  async close() {
    this.waiting.clear() // their connections end with the server
    await this.thread?.terminate()
  }

  private start(): Worker {
    const thread = new Worker(new URL('readerThread.ts', import.meta.url), {
      workerData: this.file,
      execArgv: ['--import', 'tsx', '--no-warnings'],
    })
    thread.unref()
    thread.on('message', (reply: Reply | 'ready') => {
      if (reply === 'ready') this.isReady = true
      else {
        this.waiting.get(reply.id)?.answered(reply.answer)
        this.waiting.delete(reply.id)
      }
    })
    thread.on('error', console.error)
    thread.on('exit', () => {
      this.isReady = false
      this.thread = undefined
      for (const {failed} of this.waiting.values()) failed(new Error('the thread that reads has ended'))
      this.waiting.clear()
    })
    return thread
  }
}
