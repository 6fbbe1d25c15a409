import {randomInt} from 'node:crypto'
import {Refusal} from './store/refusal'

const seconds = 1000
const pause = 60 * seconds
const valid = 5 * 60 * seconds
const codeTries = 5
const passwordTries = 5
const passwordPause = 15 * 60 * seconds

type Code = {text: string; sentAt: number; triesLeft: number; isUsed: boolean}

/** One-time codes and the count of wrong passwords. In memory only: a restart forgets them. */
export class Codes {
  private codes = new Map<string, Code>()
  private failures = new Map<string, {count: number; at: number}>()

  constructor(private clock = Date.now) {}

  make(mobile: string): string {
    const last = this.codes.get(mobile)
    const wait = last ? last.sentAt + pause - this.clock() : 0
    if (wait > 0) throw new Refusal(`请${Math.ceil(wait / seconds)}秒后再获取验证码`)
    const text = String(randomInt(1_000_000)).padStart(6, '0')
    this.codes.set(mobile, {text, sentAt: this.clock(), triesLeft: codeTries, isUsed: false})
    return text
  }

  /** Refuses anything but the newest code, in time and for the first time. */
  use(mobile: string, text: string) {
    const code = this.codes.get(mobile)
    if (!code || code.isUsed || code.sentAt + valid < this.clock() || code.triesLeft < 1)
      throw new Refusal('验证码已失效，请重新获取')
    code.triesLeft--
    if (text !== code.text) throw new Refusal('验证码错误')
    code.isUsed = true
  }

  /** Counts wrong passwords by mobile number and refuses more tries for a while. */
  tryPassword(mobile: string, isRight: () => boolean) {
    const failed = this.failures.get(mobile)
    const isOld = !failed || failed.at + passwordPause < this.clock()
    if (!isOld && failed.count >= passwordTries) throw new Refusal('密码错误次数过多，请15分钟后再试或用验证码登录')
    if (isRight()) {
      this.failures.delete(mobile)
      return
    }
    this.failures.set(mobile, {count: isOld ? 1 : failed.count + 1, at: this.clock()})
    throw new Refusal('手机号或密码错误')
  }
}
