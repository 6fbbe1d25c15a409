import {randomInt} from 'node:crypto'
import {Refusal} from '../store/refusal'
import {Tries} from './tries'

const seconds = 1000
const minutes = 60 * seconds
const pause = minutes
const valid = 5 * minutes
const codeTries = 5
const passwordTries = 5
/** Wrong passwords from one address, and as many wrong codes: a whole factory may share one. */
const addressTries = 30

/** So long the phone that has used a code may send it again: the answer may have been lost on the way. */
const repeatable = minutes

type Code = {text: string; sentAt: number; used?: {at: number; by: string}; wrongFrom: Map<string, number>}

/**
 * One-time codes and the count of wrong tries. Those for a number count by address too, or a stranger could lock its owner
 * out. In memory only: a restart forgets them.
 */
export class Codes {
  private codes = new Map<string, Code[]>()
  private passwords: Tries
  private passwordsByAddress: Tries
  /** Counted apart: whoever is told to take a code instead must be able to. */
  private codesByAddress: Tries

  /** The machine's own time may be set right meanwhile. */
  constructor(private clock = () => performance.now()) {
    this.passwords = new Tries(passwordTries, 3 * minutes, clock)
    this.passwordsByAddress = new Tries(addressTries, minutes / 2, clock)
    this.codesByAddress = new Tries(addressTries, minutes / 2, clock)
  }

  make(mobile: string): string {
    const recent = this.recent(mobile)
    const wait = (recent.at(-1)?.sentAt ?? Number.NEGATIVE_INFINITY) + pause - this.clock()
    if (wait > 0) throw new Refusal(`请${Math.ceil(wait / seconds)}秒后再获取验证码`)
    const text = String(randomInt(1_000_000)).padStart(6, '0')
    this.codes.set(mobile, [...recent, {text, sentAt: this.clock(), wrongFrom: new Map()}])
    return text
  }

  /** A stranger's wish for another code doesn't end the one that was sent before. */
  private recent = (mobile: string) =>
    (this.codes.get(mobile) ?? []).filter(({sentAt}) => sentAt + valid >= this.clock())

  /**
   * Refuses anything but a code that was sent there, in time and for the first time. `phone` is a word of the phone that
   * sends it: from there it may come again. Answers how to take it back, where what the code was for has failed.
   */
  use(mobile: string, text: string, ip: string, phone = '') {
    refuseEarly('验证码', this.codesByAddress.count(ip))
    const recent = this.recent(mobile)
    const by = phone && `${ip} ${phone}`
    const isOpen = ({used}: Code) => !used || (!!by && used.by === by && used.at + repeatable >= this.clock())
    const open = recent.filter(code => isOpen(code) && (code.wrongFrom.get(ip) ?? 0) < codeTries)
    if (!open.length) throw new Refusal('验证码已失效，请重新获取')
    if (!open.some(code => code.text === text)) {
      for (const {wrongFrom} of open) wrongFrom.set(ip, (wrongFrom.get(ip) ?? 0) + 1)
      throw new Refusal('验证码错误')
    }
    const unused = recent.filter(({used}) => !used)
    for (const code of unused) code.used = {at: this.clock(), by}
    this.codesByAddress.takeBack(ip)
    return () => {
      for (const code of unused) code.used = undefined
    }
  }

  async tryPassword(mobile: string, ip: string, isRight: () => Promise<boolean>) {
    const mine = `${mobile} ${ip}`
    // Counted before the answer is known: many tries may come at once.
    refuseEarly('密码', this.passwordsByAddress.count(ip) || this.passwords.count(mine), '或用验证码登录')
    if (!(await isRight())) throw new Refusal('手机号或密码错误')
    this.passwords.forget(mine)
    this.passwordsByAddress.takeBack(ip)
  }
}

function refuseEarly(what: string, wait: number, instead = '') {
  if (wait > 0) throw new Refusal(`${what}错误次数过多，请${Math.ceil(wait / minutes)}分钟后再试${instead}`)
}
