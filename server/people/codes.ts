import {randomInt} from 'node:crypto'
import {Refusal} from '../store/refusal'
import {Tries} from './tries'

const seconds = 1000
const pause = 60 * seconds
const valid = 5 * 60 * seconds
const codeTries = 5
const passwordTries = 5
/** Wrong passwords from one address, and as many wrong codes: a whole factory may share one. */
const addressTries = 30

type Code = {text: string; sentAt: number; triesLeft: number; isUsed: boolean}

/** One-time codes and the count of wrong tries. In memory only: a restart forgets them. */
export class Codes {
  private codes = new Map<string, Code>()
  private passwordsByMobile: Tries
  private passwordsByAddress: Tries
  /** Counted apart: whoever is told to take a code instead must be able to. */
  private codesByAddress: Tries

  constructor(private clock = Date.now) {
    this.passwordsByMobile = new Tries(passwordTries, clock)
    this.passwordsByAddress = new Tries(addressTries, clock)
    this.codesByAddress = new Tries(addressTries, clock)
  }

  make(mobile: string): string {
    const last = this.codes.get(mobile)
    const wait = last ? last.sentAt + pause - this.clock() : 0
    if (wait > 0) throw new Refusal(`请${Math.ceil(wait / seconds)}秒后再获取验证码`)
    const text = String(randomInt(1_000_000)).padStart(6, '0')
    this.codes.set(mobile, {text, sentAt: this.clock(), triesLeft: codeTries, isUsed: false})
    return text
  }

  /** Refuses anything but the newest code, in time and for the first time. Wrong ones of strangers count by address. */
  use(mobile: string, text: string, ip?: string) {
    if (ip && !this.codesByAddress.count(ip)) throw new Refusal('验证码错误次数过多，请15分钟后再试')
    const code = this.codes.get(mobile)
    if (!code || code.isUsed || code.sentAt + valid < this.clock() || code.triesLeft < 1)
      throw new Refusal('验证码已失效，请重新获取')
    code.triesLeft--
    if (text !== code.text) throw new Refusal('验证码错误')
    code.isUsed = true
    if (ip) this.codesByAddress.takeBack(ip)
  }

  /** Counts wrong passwords by mobile number and by address, and refuses more tries for a while. */
  async tryPassword(mobile: string, ip: string, isRight: () => Promise<boolean>) {
    // Counted before the answer is known: many tries may come at once.
    if (!this.passwordsByAddress.count(ip) || !this.passwordsByMobile.count(mobile))
      throw new Refusal('密码错误次数过多，请15分钟后再试或用验证码登录')
    if (!(await isRight())) throw new Refusal('手机号或密码错误')
    this.passwordsByMobile.forget(mobile)
    this.passwordsByAddress.takeBack(ip)
  }
}
