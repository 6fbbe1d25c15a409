import {LoginApi, UserApi} from '@/core/api'
import {DocSvc} from '@/core/doc/docSvc'
import {PermissionSvc} from '@/core/permissionSvc'
import {request} from '@/core/request/client'
import {isUnanswered} from '@/core/request/errors'
import {AppLaunchState, kLoginDataKey, type LoginInfo, UserStore} from '@/core/session/userStore'
import {appStorage} from '@/core/storage'
import {store} from '@/core/store'
import {enterSession} from '@/shell/enterSession'
import {kServerInput, storedValue} from '@/shell/login/storedValues'

/** Decides at every start whether the user is still signed in. */
@store
export class LaunchStore {
  /** Why nobody could be asked: the user may try again. */
  failure = ''
  private serverIsSet?: Promise<void>

  constructor(
    readonly userStore: UserStore,
    private loginApi: LoginApi,
    readonly permissionSvc: PermissionSvc,
    readonly userApi: UserApi,
    readonly docSvc: DocSvc,
  ) {}

  onCreate() {
    this.serverIsSet = this.useTypedServer()
  }

  /** An address that was typed at an earlier login serves from the first request on. */
  private async useTypedServer() {
    const server = await storedValue<string>(kServerInput)
    if (server === undefined) return
    this.userStore.setServer(server)
    request.setRequestConfig(this.userStore.serverConfig)
  }

  /** Any refusal leads to the login screen; the stored record stays for the next start. */
  async checkSession() {
    this.setFailure('')
    try {
      await this.serverIsSet
      const {sessionId} = await appStorage.load<LoginInfo>({key: kLoginDataKey})
      // Both at once: phones in the workshop wait long for each answer.
      const check = this.loginApi.checkSession({sessionId})
      const rights = this.permissionSvc.askPermissionIds({sessionId})
      rights.catch(() => {}) // told below, if they are needed at all
      const {data} = await check
      if (data?.validFlag !== 1) throw new Error('会话过期')
      await enterSession(this, data.sessionBean, rights)
    } catch (error) {
      // No answer says nothing of the session.
      if (isUnanswered(error)) this.setFailure(error.message)
      else this.leaveToLogin()
      throw error
    }
  }
  private setFailure(failure: string) {
    this.failure = failure
  }
  leaveToLogin() {
    this.userStore.setLaunchState(AppLaunchState.AppLaunchStateLogOut)
  }
}
