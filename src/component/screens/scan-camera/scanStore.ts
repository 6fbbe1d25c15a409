import {when} from 'mobx'
import {alert} from '@/component/dialogs/alert'
import {messageOf} from '@/component/dialogs/busy'
import {Toast} from '@/component/dialogs/toast'
import {store} from '@/core/store'
import type {CodeRead} from '@/platform/code-camera'
import {SpeechSynthesizer} from '@/platform/speech'

export type ScanAnswer = {
  text: string
  isGood: boolean
  /** Where the voice says it in other words. */
  spoken?: string
}

export type ScanOptions = {
  /** Looks up what a code stands for and says what came of it; nothing where the screen itself shows that. */
  read: (code: string) => Promise<ScanAnswer | undefined>
  /** Codes that need not be looked up again: the answer is 重复扫码. */
  isRepeat?: (code: string) => boolean
  /** Nothing is read meanwhile, as while the screen saves. Reads a store. */
  isHeld?: () => boolean
  /** Said when `read` fails; the reason is shown. */
  failed?: string
  /** Shows the reason in a dialog. */
  alerts?: boolean
  /** What the log keeps of a read. */
  logLine?: (read: CodeRead) => string
  /** Takes the next code while the last one is still being looked up. */
  isParallel?: boolean
}

const oneSecond = 1000

/** Codes that are read one after another, and what came of the newest. */
@store
export class ScanStore {
  /** Stands for a second, with the code that it belongs to. */
  answer?: ScanAnswer & {code: string}
  /** How many refusals stand in dialogs. */
  private told = 0
  private running = 0
  private lastSeen = Number.NEGATIVE_INFINITY
  private typed = Promise.resolve()

  private forgetting?: ReturnType<typeof setTimeout>

  /** Asked at each read: a screen may draw itself anew with other options. */
  constructor(private options: () => ScanOptions) {}

  private get isBusy() {
    const {isHeld, isParallel} = this.options()
    return !!isHeld?.() || (this.running > 0 && !isParallel)
  }

  get isTelling() {
    return this.told > 0
  }

  /** The camera sees a code many times a second: one read a second counts, and none is kept for later. */
  see(read: CodeRead) {
    // A clock that was put back meanwhile must not stop it.
    if (Math.abs(Date.now() - this.lastSeen) < oneSecond) return
    this.lastSeen = Date.now()
    this.log(read)
    if (!this.isBusy) this.take(read.text)
  }

  /** Typed by hand, or by a scanner whose user looks elsewhere: each waits for its turn, and none is lost. */
  type(text: string) {
    const code = text.trim()
    if (!code) return
    this.log({text: code, type: 'typed'})
    this.typed = this.typed.then(async () => {
      await when(() => !this.isBusy)
      const taken = this.take(code)
      if (!this.options().isParallel) await taken
    })
  }

  private log(read: CodeRead) {
    const {logLine = ({text, type}) => `scanresult ${text} type: ${type}`} = this.options()
    qxlog(logLine(read))
  }

  private async take(code: string) {
    const {isRepeat, read, failed, alerts} = this.options()
    if (isRepeat?.(code)) return this.say(code, {text: '重复扫码', isGood: false})
    const done = Toast.loading()
    this.setRunning(1)
    try {
      const answer = await read(code)
      done()
      if (answer) this.say(code, answer)
    } catch (error) {
      done()
      const reason = messageOf(error)
      const text = alerts ? failed : reason
      if (text) this.say(code, {text, isGood: false, spoken: failed ?? ''})
      if (alerts) void this.tell(reason)
    } finally {
      this.setRunning(-1)
    }
  }
  private async tell(reason: string) {
    this.setTold(1)
    await alert(reason)
    this.setTold(-1)
  }
  private setTold(change: number) {
    this.told += change
  }
  private setRunning(change: number) {
    this.running += change
  }

  private say(code: string, answer: ScanAnswer) {
    const {text, spoken = text} = answer
    this.answer = {...answer, code}
    if (spoken) SpeechSynthesizer.startSpeech(spoken)
    clearTimeout(this.forgetting)
    this.forgetting = setTimeout(this.forget, oneSecond)
  }
  private forget() {
    this.answer = undefined
  }
}
