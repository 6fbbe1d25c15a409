import {randomUUID} from 'node:crypto'
import {outcomeUnknown} from 'print-module/engine/constants'
import {deviceOf, isOwnName, userOf, type Who} from '../people/sessions'
import type {Db} from '../store/db'

/** Phones tell which printers they hold so often. One that doesn't any more is taken to hold none. */
export const loopSeconds = 30
const forgottenAfter = 3 * loopSeconds * 1000

/** A phone that hears of a job later than this refuses it. */
const takeMilliseconds = 6000
/** So often it is asked whether it is at a job, after that time. */
const askMilliseconds = 10_000
/** Hundreds of tickets take longer than a connection stays open without a word. */
export const printMilliseconds = 40_000
const day = 24 * 3_600_000
/** So long whoever has lost the answer that a job has failed may ask for it again. */
const failedMilliseconds = 2 * 60_000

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
type Job = {device: string; answer: (outcome: Outcome) => unknown}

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

  /** Replaces what the phone, or this one of a browser's windows, has told before. */
  update({sessionId, factoryId}: Who, mobile: string, printers: Printer[], name?: string) {
    for (const device of this.phones.keys()) if (!this.isHeardOf(device)) this.phones.delete(device)
    // Older versions of the app don't say under which name they listen.
    const told = name || [...this.listening].findLast(listening => isOwnName(listening, sessionId))
    const device = told && isOwnName(told, sessionId) ? told : deviceOf(sessionId)
    this.phones.set(device, {sessionId, factoryId, mobile, printers, at: performance.now()})
  }
  release({sessionId}: Who) {
    for (const phone of this.of(sessionId)) phone.printers = []
  }
  private of(sessionId: string) {
    return [...this.phones.values()].filter(phone => phone.sessionId === sessionId)
  }
  private isHeardOf(device: string) {
    return performance.now() - (this.phones.get(device)?.at ?? Number.NEGATIVE_INFINITY) < forgottenAfter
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
        this.isHeardOf(device) &&
        phone.printers.some(({id, name, mac}) => [id, name, mac].some(isWanted)) &&
        !!userOf(this.db, phone.sessionId),
    )?.[0]
  }

  /** The same of a job that was handed over before. The server may have begun anew since, and know nothing of it. */
  async waitFor({factoryId}: Who, globalId: string): Promise<Outcome> {
    const known = this.outcomes.get(`${factoryId} ${globalId}`)
    return known ? soon(known) : {result: false, error: outcomeUnknown}
  }

  /** Answers whether it came out of the printer that another phone of the factory holds. */
  async print(who: Who, job: RelayedJob): Promise<Outcome> {
    const key = `${who.factoryId} ${job.globalId}`
    const known = this.outcomes.get(key)
    if (known) return soon(known)
    const device = this.holderOf(who, job.macOrName)
    if (!device) return {result: false}
    const outcome = this.sendTo(device, key, job, this.of(who.sessionId)[0]?.mobile)
    this.outcomes.set(key, outcome)
    const forget = () => void (this.outcomes.get(key) === outcome && this.outcomes.delete(key))
    // What was refused may be tried again at once. The rest is kept until long after the last phone has stopped asking.
    outcome.then(({result, error}) => {
      if (result || error) setTimeout(forget, result ? day : failedMilliseconds).unref()
      else forget()
    })
    return soon(outcome)
  }

  /**
   * Settles when the phone has told what became of the job. An answer may be lost, and the app there be closed: asked
   * again, a phone says the same as long as it is at it, and refuses what it hears of only now.
   */
  private sendTo(device: string, key: string, job: RelayedJob, fromClientDeviceNo?: string) {
    const id = randomUUID()
    const times = {time: Date.now(), requireTimes: takeMilliseconds, checkTime: true}
    const send = (content: string) => {
      const told = {...job, content, ...times, reTry: false, fromClientDeviceNo}
      const command = {command_name: 'PRINT', paras: {globalId: id, content: told}}
      // Phones read a pair of backslashes as one.
      this.send(`${topicsOf(device)}sys/messages/down`, JSON.stringify(command).replaceAll('\\', '\\\\'))
    }
    return new Promise<Outcome>(resolve => {
      const end = (outcome: Outcome) => {
        clearInterval(asking)
        this.jobs.delete(id)
        this.jobs.delete(key)
        resolve(outcome)
      }
      let refused: Outcome = {result: false}
      const asking = setInterval(() => {
        refused = {result: false, error: outcomeUnknown}
        if (this.isHeardOf(device)) send('')
        else end(refused)
      }, askMilliseconds).unref()
      this.jobs.set(id, {device, answer: ({result}) => result || end(refused)})
      this.jobs.set(key, {device, answer: end})
      send(job.content)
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
    if (isOwnName(job?.device, sessionId)) job?.answer(outcome)
  }
}

const soon = (outcome: Promise<Outcome>) =>
  new Promise<Outcome>(resolve => {
    const timer = setTimeout(() => resolve({result: false, isPrinting: true}), printMilliseconds).unref()
    outcome.then(known => {
      clearTimeout(timer)
      resolve(known)
    })
  })
