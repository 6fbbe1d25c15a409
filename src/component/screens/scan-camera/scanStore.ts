import {when} from 'mobx'
import {messageOf} from '@/component/dialogs/busy'
import {isUnanswered} from '@/core/request/errors'
import {store} from '@/core/store'
import type {CodeRead} from '@/platform/code-camera'
import {SpeechSynthesizer} from '@/platform/speech'

export type ScanAnswer = {
  text: string
  isGood: boolean
  /** Where the voice says it in other words. */
  spoken?: string
  /** Of the row that is there already: nothing else stays of what was read. */
  code?: string
  /** What stands on the ticket that is refused, for whoever looks for it among others. */
  title?: string
}

export type ScanOptions = {
  /**
   * Looks up what a code stands for, puts that into the screen's list and says what came of it; nothing where the screen
   * itself shows that. Called again until the server has answered. Why it is refused stays in sight beside the code.
   * `inTurn` waits for those that were read before, and fails where the code is no longer wanted.
   */
  read: (code: string, inTurn: () => Promise<void>) => Promise<ScanAnswer | undefined>
  /** Codes whose rows are there: the answer is 重复扫码. */
  isRepeat?: (code: string) => boolean
  /** The list is left as it is meanwhile, as while the screen saves. Reads a store. */
  isHeld?: () => boolean
  /** Said when `read` fails; the reason is shown. */
  failed?: string
  /** What the log keeps of a read. */
  logLine?: (read: CodeRead) => string
}

/** A code that is not in the screen's list: the server has still to say what it is, or it was refused. */
export type ReadCode = {
  key: number
  code: string
  /** Why it is not to be had. */
  refusal?: string
  title?: string
  /** What was asked first has got lost. */
  isRepeated?: boolean
}

export const repeated = (code: string): ScanAnswer => ({text: '重复扫码', isGood: false, code})

const oneSecond = 1000
/** Between two different codes: a ticket beside the one that is aimed at would be read as well. */
const betweenTickets = 500
/** By then whoever scans without looking wants to hear that it was read. */
const untilNoted = 700
const longestPause = 8000

const isSoonAfter = (time: number, milliseconds: number) =>
  // A clock that was put back meanwhile must not stop it.
  Math.abs(Date.now() - time) < milliseconds

/** Codes that are read one after another. None is lost, whatever becomes of the network. */
@store
export class ScanStore {
  /** Stands for a second, with the code that it belongs to. */
  answer?: ScanAnswer & {code: string}
  /** The newest first. */
  codes: ReadCode[] = []
  /** Another screen lies over it: what is found meanwhile waits. */
  private isAway = false
  private lastKey = 0
  private lastRead = Number.NEGATIVE_INFINITY
  /** When the camera has last seen a code. */
  private inSight = new Map<string, number>()
  private forgetting?: ReturnType<typeof setTimeout>

  /** Asked at each read: a screen may draw itself anew with other options. */
  constructor(private options: () => ScanOptions) {}

  /** How many the server has still to answer. */
  get openCount() {
    return this.codes.filter(({refusal}) => !refusal).length
  }
  setAway(isAway: boolean) {
    this.isAway = isAway
  }

  /** The camera sees a code many times a second. It is read anew once it has been out of sight. */
  see(read: CodeRead) {
    const {text} = read
    const isStill = isSoonAfter(this.inSight.get(text) ?? Number.NEGATIVE_INFINITY, oneSecond)
    if (!isStill && isSoonAfter(this.lastRead, betweenTickets)) return
    this.inSight.set(text, Date.now())
    if (!isStill) {
      this.lastRead = Date.now()
      this.take(read)
    } else if (!this.answer && this.options().isRepeat?.(text)) this.say(text, repeated(text))
  }
  /** Typed by hand, or by a scanner whose user looks elsewhere. */
  type(text: string) {
    const code = text.trim()
    if (code) this.take({text: code, type: 'typed'})
  }

  private take(read: CodeRead) {
    const {isRepeat, logLine = ({text, type}) => `scanresult ${text} type: ${type}`} = this.options()
    qxlog(logLine(read))
    const {text: code} = read
    if (isRepeat?.(code)) return this.say(code, repeated(code))
    const before = this.codes.find(read => read.code === code)
    if (before && !before.refusal) return
    const key = ++this.lastKey
    this.codes = [{key, code}, ...this.codes.filter(read => read !== before)]
    void this.settle(key, code)
  }

  private isOpen(key: number) {
    return this.codes.some(read => read.key === key && !read.refusal)
  }
  private openBefore(key: number) {
    return this.codes.filter(read => read.key < key && !read.refusal).length
  }
  private async turnOf(key: number) {
    await when(() => !this.isOpen(key) || !(this.openBefore(key) || this.isAway || this.options().isHeld?.()))
    if (!this.isOpen(key)) throw new Error('taken away')
  }

  /** Asks until the server has answered, or the code is no longer wanted. */
  private async settle(key: number, code: string) {
    let isNoted = false
    const note = () => {
      if (!this.isOpen(key)) return
      isNoted = true
      this.say(code, {text: '已读取，正在查询', spoken: '已读取', isGood: true})
    }
    setTimeout(note, untilNoted)
    for (let pause = oneSecond; this.isOpen(key); pause = Math.min(2 * pause, longestPause)) {
      try {
        const answer = await this.options().read(code, () => this.turnOf(key))
        if (answer && !answer.isGood && !answer.code) return this.refuse(key, code, answer)
        this.remove(key)
        // Of one that was noted before, its row is enough: others were read since.
        if (answer && !(answer.isGood && isNoted)) this.say(code, answer)
      } catch (error) {
        if (!this.isOpen(key)) return
        if (!isUnanswered(error))
          return this.refuse(key, code, {
            text: messageOf(error) || '扫码失败',
            spoken: this.options().failed,
            isGood: false,
          })
        this.change(key, {isRepeated: true})
        await new Promise(resolve => setTimeout(resolve, pause))
      }
    }
  }
  private refuse(key: number, code: string, answer: ScanAnswer) {
    this.change(key, {refusal: answer.text, title: answer.title})
    this.say(code, answer)
  }
  private change(key: number, changes: Partial<ReadCode>) {
    this.codes = this.codes.map(read => (read.key === key ? {...read, ...changes} : read))
  }
  /** Rows of the screen's list that its save was refused for: they stand here, and the others can be saved. */
  setAside(codes: Omit<ReadCode, 'key'>[]) {
    this.codes = [...codes.map(code => ({...code, key: ++this.lastKey})), ...this.codes]
  }
  remove(key: number) {
    this.codes = this.codes.filter(read => read.key !== key)
  }
  /** Whoever has left the screen wants none of them. */
  clear() {
    this.codes = []
  }

  private say(code: string, answer: ScanAnswer) {
    const {text, spoken = text} = answer
    this.answer = {...answer, code: answer.code ?? code}
    SpeechSynthesizer.startSpeech(spoken)
    clearTimeout(this.forgetting)
    this.forgetting = setTimeout(this.forget, oneSecond)
  }
  private forget() {
    this.answer = undefined
  }
}
