import {LoginApi, UserApi} from '@/core/api'
import {DocSvc} from '@/core/doc/docSvc'
import {envConfig} from '@/core/env'
import {PermissionSvc} from '@/core/permissionSvc'
import {request} from '@/core/request/client'
import {codeKey} from '@/core/session/codeKey'
import {codePauseSeconds, countDown} from '@/core/session/countdown'
import {kLoginDataKey, type LoginInfo, UserStore} from '@/core/session/userStore'
import {appStorage} from '@/core/storage'
import {store} from '@/core/store'
import {beginVisit} from '@/platform/back'
import {enterSession} from '@/shell/enterSession'
import {MessageSvc} from '@/shell/push/messageSvc'
import {deviceRecord} from './deviceRecord'
import {filterSpaceChar, mobileFormat} from './mobile'
import {keep, kLastLoginMobile, kLoginMode, kServerInput, kServiceIsRead, storedValue} from './storedValues'

type Changeable = 'mobile' | 'verifyCode' | 'pwd' | 'passwordIsSecure' | 'serviceIsRead' | 'showServerInput'

@store
export class LoginStore {
  /** By a code that is sent to the phone, or else by password. */
  loginByPhone = true
  passwordIsSecure = true
  serviceIsRead = false
  /** Until another code may be asked for. */
  reSendSeconds = 0
  mobile = ''
  verifyCode = ''
  pwd = ''
  /** Hidden where the app knows its server. */
  showServerInput = !envConfig.entranceServerUrl
  private countdown?: () => void
  private readonly phoneKey = codeKey()

  constructor(
    readonly userStore: UserStore,
    private loginApi: LoginApi,
    private messageSvc: MessageSvc,
    readonly permissionSvc: PermissionSvc,
    readonly userApi: UserApi,
    readonly docSvc: DocSvc,
  ) {}

  onCreate() {
    storedValue<boolean>(kServiceIsRead).then(isRead => isRead && this.change({serviceIsRead: true}))
  }

  change(values: Partial<Pick<LoginStore, Changeable>>) {
    Object.assign(this, values)
  }

  /** The typed server address. */
  get server() {
    return this.userStore.server
  }
  get canLogin() {
    return this.mobile !== ''
  }

  /** As it was left at the last login. */
  async setup() {
    const [byPhone, mobile, server] = await Promise.all([
      storedValue<boolean>(kLoginMode),
      storedValue<string>(kLastLoginMobile),
      storedValue<string>(kServerInput),
    ])
    this.restore(byPhone, mobile, server)
  }

  private restore(byPhone = this.loginByPhone, mobile = '', server = '') {
    this.loginByPhone = byPhone
    // Whoever was quicker than the storage keeps what was typed.
    this.mobile ||= mobileFormat(mobile)
    if (!server) return
    this.userStore.setServer(server)
    this.showServerInput = true
  }

  updateLoginType(byPhone: boolean) {
    this.loginByPhone = byPhone
    keep(kLoginMode, byPhone)
  }

  updateServer(server: string) {
    this.userStore.setServer(server)
    keep(kServerInput, server)
    // A login that was kept is another server's: this one must not hear of it.
    appStorage.remove({key: kLoginDataKey}).catch(error => qxlog(`updateServer: ${error.message}`))
  }

  async getSMSCode() {
    request.setRequestConfig(this.userStore.serverConfig)
    await this.loginApi.fetchVerifyCode({mobile: filterSpaceChar(this.mobile)})
    this.startCountdown()
  }

  private startCountdown() {
    this.stopCountdown()
    this.setReSendSeconds(codePauseSeconds)
    this.countdown = countDown(this.setReSendSeconds)
  }
  private setReSendSeconds(seconds: number) {
    this.reSendSeconds = seconds
  }
  stopCountdown() {
    this.countdown?.()
  }

  /** What a code or a login still needs, in words for the user. */
  get missingServer() {
    return this.userStore.serverConfig.baseURL ? undefined : '请输入服务器地址'
  }
  get missingInput() {
    if (this.missingServer) return this.missingServer
    if (this.loginByPhone) return this.verifyCode ? undefined : '请输入验证码'
    return this.mobile && this.pwd ? undefined : '请输入密码'
  }

  async doLogin() {
    request.setRequestConfig(this.userStore.serverConfig)
    const mobile = filterSpaceChar(this.mobile)
    const {data} = this.loginByPhone
      ? await this.loginApi.loginByVerifyCode({mobile, captcha: this.verifyCode, hashKey: this.phoneKey})
      : await this.loginApi.loginByPwd({mobile, pwd: this.pwd})
    keep(kLastLoginMobile, this.mobile)
    keep(kLoginDataKey, data)
    keep(kServiceIsRead, true)
    beginVisit(true)
    await enterSession(this, data as LoginInfo)
  }

  /** Tells the server where to send this phone's notices, once the push service has given it an id. */
  async saveDeviceInfo() {
    const cid = this.messageSvc.clientId
    if (cid) await this.loginApi.saveDeviceInfo({cid, jsonParam: deviceRecord()})
  }
}
