import {randomUUID} from 'node:crypto'
import {deviceOf, userOf, type Who} from './sessions'
import type {Db} from './store/db'

/** Phones tell which printers they hold so often. One that doesn't any more is taken to hold none. */
export const loopSeconds = 30
const forgottenAfter = 3 * loopSeconds * 1000

/** A phone answers at once whether it prints a job. What comes later than this it refuses. */
const answerMilliseconds = 8000
/** A long bill takes its time. */
const printMilliseconds = 60_000

type Printer = {id?: unknown; name?: unknown; mac?: unknown}
type Phone = {sessionId: string; factoryId: number; mobile: string; printers: Printer[]; at: number}

/** What is printed on another phone's printer. */
export type RelayedJob = {globalId: string; macOrName: string; sceneType: number; content: string}

type Job = {device: string; accept: (isAccepted: boolean) => void; end: (isPrinted: boolean) => void}

export const topicsOf = (device: string) => `$oc/devices/${device}/`

/** The phones in a factory and the printers that they hold, in memory: after a start they tell it anew. */
export class Phones {
  private phones = new Map<string, Phone>()
  private jobs = new Map<string, Job>()
  /** A job is printed once, however often it is asked for. */
  private outcomes = new Map<string, Promise<boolean>>()
  /** Those that the broker reaches. */
  readonly listening = new Set<string>()
  /** The broker's. */
  send: (topic: string, message: string) => void = () => {}

  constructor(private db: Db) {}

  /** Replaces what the phone has told before. */
  update({sessionId, factoryId}: Who, mobile: string, printers: Printer[]) {
    this.phones.set(deviceOf(sessionId), {sessionId, factoryId, mobile, printers, at: Date.now()})
  }
  release({sessionId}: Who) {
    this.phones.delete(deviceOf(sessionId))
  }

  /** The names of all printers that phones hold. */
  get held() {
    return [...this.phones.values()].flatMap(({printers}) => printers.map(({name}) => name))
  }

  private holderOf({factoryId, sessionId}: Who, macOrName: string) {
    const wanted = macOrName.toLowerCase()
    const isWanted = (text: unknown) => typeof text === 'string' && text.toLowerCase() === wanted
    return [...this.phones].find(
      ([device, phone]) =>
        this.listening.has(device) &&
        phone.factoryId === factoryId &&
        phone.sessionId !== sessionId &&
        Date.now() - phone.at < forgottenAfter &&
        phone.printers.some(({id, name, mac}) => [id, name, mac].some(isWanted)) &&
        !!userOf(this.db, phone.sessionId),
    )?.[0]
  }

  /** Answers whether it came out of the printer that another phone of the factory holds. */
  print(who: Who, job: RelayedJob): Promise<boolean> {
    const key = `${who.factoryId} ${job.globalId}`
    const known = this.outcomes.get(key)
    if (known) return known
    const device = this.holderOf(who, job.macOrName)
    if (!device) return Promise.resolve(false)
    const outcome = this.sendTo(device, key, job, this.phones.get(deviceOf(who.sessionId))?.mobile)
    this.outcomes.set(key, outcome)
    // Long after the last phone has stopped asking.
    setTimeout(() => this.outcomes.delete(key), 24 * 3_600_000).unref()
    return outcome
  }

  private async sendTo(device: string, key: string, job: RelayedJob, fromClientDeviceNo?: string) {
    const id = randomUUID()
    const times = {time: Date.now(), requireTimes: answerMilliseconds, checkTime: true}
    const command = {
      command_name: 'PRINT',
      paras: {globalId: id, content: {...job, ...times, reTry: false, fromClientDeviceNo}},
    }
    const isAccepted = within(answerMilliseconds, accept => {
      this.jobs.set(id, {device, accept, end: () => {}})
    })
    const isPrinted = within(answerMilliseconds + printMilliseconds, end => {
      this.jobs.set(key, {device, accept: () => {}, end})
    })
    // Phones read a pair of backslashes as one.
    this.send(`${topicsOf(device)}sys/messages/down`, JSON.stringify(command).replaceAll('\\', '\\\\'))
    const wasAccepted = await isAccepted
    // It won't be printed any more: another phone may try.
    if (!wasAccepted) this.outcomes.delete(key)
    const outcome = wasAccepted && (await isPrinted)
    this.jobs.delete(id)
    this.jobs.delete(key)
    return outcome
  }

  /** What a phone sends to the broker: whether it takes a job. */
  hear(device: string, topic: string, message: string) {
    if (!topic.startsWith(`${topicsOf(device)}sys/commands/response/`)) return
    try {
      const {globalId, printResult} = JSON.parse(message).paras
      const job = this.jobs.get(globalId)
      if (job?.device === device) job.accept(printResult.exec === 1)
    } catch {} // no answer
  }

  /** What became of a job, as the phone that has printed it tells. */
  report({factoryId, sessionId}: Who, globalId: string, isPrinted: boolean) {
    const job = this.jobs.get(`${factoryId} ${globalId}`)
    if (job?.device === deviceOf(sessionId)) job.end(isPrinted)
  }
}

/** False where nothing comes in time. */
const within = (milliseconds: number, begin: (end: (answer: boolean) => void) => void) =>
  new Promise<boolean>(resolve => {
    const timer = setTimeout(() => resolve(false), milliseconds).unref()
    begin(answer => {
      clearTimeout(timer)
      resolve(answer)
    })
  })
