import {messageOf} from '@/component/dialogs/busy'
import {LoginApi} from '@/core/api'
import {isUnanswered} from '@/core/request/errors'
import {codeKey} from '@/core/session/codeKey'
import {countDown} from '@/core/session/countdown'
import {UserStore} from '@/core/session/userStore'
import {store} from '@/core/store'

const perhapsSaved = '刚才的提交可能已经生效，请先用新密码登录试试'

/** The code that came to the phone, and the new password twice. */
export type PasswordModifyData = {captcha: string; pwd1: string; pwd2: string}

@store
export class PasswordModifyStore {
  data: PasswordModifyData = {captcha: '', pwd1: '', pwd2: ''}
  /** Seconds until another code may be asked for. */
  countDownDuration = 0
  /** From the request for a code until another one may be asked for. */
  isSendingSMS = false
  private countdown?: () => void

  constructor(
    public userStore: UserStore,
    private logInApi: LoginApi,
  ) {}

  get canSave() {
    const {captcha, pwd1, pwd2} = this.data
    return captcha !== '' && pwd1 !== '' && pwd1.length === pwd2.length
  }
  updateValueForKey(key: keyof PasswordModifyData, value: string) {
    this.data = {...this.data, [key]: value}
  }
  setDuration(seconds: number) {
    this.countDownDuration = seconds
    if (!seconds) this.setSending(false)
  }
  private setSending(isSending: boolean) {
    this.isSendingSMS = isSending
  }

  async loadSMSCode() {
    this.setSending(true)
    try {
      await this.logInApi.fetchVerifyCode({mobile: this.userStore.user.mobile})
      this.startCountdown()
    } catch (error) {
      this.setSending(false)
      throw error
    }
  }
  private startCountdown() {
    this.countdown = countDown(this.setDuration)
  }
  stopCountdown() {
    this.countdown?.()
  }

  async save() {
    const {pwd1: pwd, captcha} = this.data
    try {
      await this.logInApi.savePwd({pwd, captcha, hashKey: this.phoneKey})
    } catch (error) {
      // A code works for a minute more: then it is refused because the password is changed already.
      if (this.isUnsure && !isUnanswered(error)) throw new Error(`${messageOf(error)}\n${perhapsSaved}`, {cause: error})
      this.isUnsure ||= isUnanswered(error)
      throw error
    }
  }
  private isUnsure = false
  private readonly phoneKey = codeKey()
}
