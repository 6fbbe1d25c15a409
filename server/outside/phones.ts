import {randomUUID} from 'node:crypto'
import {deviceOf, userOf, type Who} from '../people/sessions'
import type {Db} from '../store/db'

/** Phones tell which printers they hold so often. One that doesn't any more is taken to hold none. */
export const loopSeconds = 30
const forgottenAfter = 3 * loopSeconds * 1000

/** A phone answers at once whether it prints a job. What reaches it too late for an answer it refuses. */
const [takeMilliseconds, answerMilliseconds] = [6000, 8000]
/** Hundreds of tickets take longer than a connection stays open without a word. */
export const printMilliseconds = 40_000
const day = 24 * 3_600_000

type Printer = {id?: unknown; name?: unknown; mac?: unknown}
type Phone = {sessionId: string; factoryId: number; mobile: string; printers: Printer[]; at: number}

/** What is printed on another phone's printer. */
export type RelayedJob = {globalId: string; macOrName: string; sceneType: number; content: string}

export type Outcome = {
  result: boolean
  /** The other phone is still at it. */
  isPrinting?: true
  /** What the other phone has told its user. */
  error?: string
}
type Job = {device: string; answer: (outcome: Outcome) => void}

export const topicsOf = (device: string) => `$oc/devices/${device}/`

/** The phones in a factory and the printers that they hold, in memory: after a start they tell it anew. */
export class Phones {
  private phones = new Map<string, Phone>()
  private jobs = new Map<string, Job>()
  /** A job is printed once, however often it is asked for. */
  private outcomes = new Map<string, Promise<Outcome>>()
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
  async print(who: Who, job: RelayedJob): Promise<Outcome> {
    const key = `${who.factoryId} ${job.globalId}`
    const known = this.outcomes.get(key)
    if (known) return soon(known)
    const device = this.holderOf(who, job.macOrName)
    if (!device) return {result: false}
    const outcome = this.sendTo(device, key, job, this.phones.get(deviceOf(who.sessionId))?.mobile)
    this.outcomes.set(key, outcome)
    // What has failed may be tried again. The others are kept until long after the last phone has stopped asking.
    outcome.then(({result}) => result || this.outcomes.delete(key))
    setTimeout(() => this.forget(key), day).unref()
    return soon(outcome)
  }
  private forget(key: string) {
    this.outcomes.delete(key)
    this.jobs.delete(key)
  }

  private async sendTo(device: string, key: string, job: RelayedJob, fromClientDeviceNo?: string) {
    const id = randomUUID()
    const times = {time: Date.now(), requireTimes: takeMilliseconds, checkTime: true}
    const command = {
      command_name: 'PRINT',
      paras: {globalId: id, content: {...job, ...times, reTry: false, fromClientDeviceNo}},
    }
    const [isAccepted, isPrinted] = [this.answerTo(id, device), this.answerTo(key, device)]
    // Phones read a pair of backslashes as one.
    this.send(`${topicsOf(device)}sys/messages/down`, JSON.stringify(command).replaceAll('\\', '\\\\'))
    // Its answer may be lost, and be it only that: nobody knows then whether the job comes out.
    const answer = await within(answerMilliseconds, Promise.race([isAccepted, isPrinted]), {
      result: false,
      isPrinting: true,
    })
    const outcome = answer.result ? await isPrinted : answer
    this.jobs.delete(id)
    this.jobs.delete(key)
    return outcome
  }
  private answerTo(key: string, device: string) {
    return new Promise<Outcome>(answer => {
      this.jobs.set(key, {device, answer})
    })
  }

  /** What a phone sends to the broker: whether it takes a job. */
  hear(device: string, topic: string, message: string) {
    if (!topic.startsWith(`${topicsOf(device)}sys/commands/response/`)) return
    try {
      const {globalId, printResult} = JSON.parse(message).paras
      const job = this.jobs.get(globalId)
      if (job?.device === device) job.answer({result: printResult.exec === 1})
    } catch {} // no answer
  }

  /** What became of a job, as the phone that has printed it tells. */
  report({factoryId, sessionId}: Who, globalId: string, outcome: Outcome) {
    const job = this.jobs.get(`${factoryId} ${globalId}`)
    if (job?.device === deviceOf(sessionId)) job.answer(outcome)
  }
}

const within = (milliseconds: number, answer: Promise<Outcome>, otherwise: Outcome) =>
  new Promise<Outcome>(resolve => {
    const timer = setTimeout(() => resolve(otherwise), milliseconds).unref()
    answer.then(outcome => {
      clearTimeout(timer)
      resolve(outcome)
    })
  })

const soon = (outcome: Promise<Outcome>) => within(printMilliseconds, outcome, {result: false, isPrinting: true})
