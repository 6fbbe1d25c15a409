import {messageOf} from '@/component/dialogs/busy'
import {LoginApi, StaffApi, UserApi} from '@/core/api'
import {signOut} from '@/core/session/signOut'
import {UserStore} from '@/core/session/userStore'
import {store} from '@/core/store'
import {type UpgradeBean, upgradeHere} from '../upgrade'

@store
export class SettingStore {
  /** The newer version that the server offers. */
  upgradeBean?: UpgradeBean
  /** The server has answered; after a failure nobody knows whether there is a newer version. */
  isChecked = false

  constructor(
    public userStore: UserStore,
    private logInApi: LoginApi,
    private userApi: UserApi,
    private staffApi: StaffApi,
  ) {}

  async loadAppUpgradeInfo() {
    const {data} = await this.userApi.fetchAppUpgrade()
    this.setUpgrade(data?.upgradeBean)
    return data
  }
  private setUpgrade(bean?: UpgradeBean) {
    this.upgradeBean = upgradeHere(bean)
    this.isChecked = true
  }

  /** The server ends the session if it can be reached; this phone forgets it in any case. */
  async logout() {
    try {
      await this.logInApi.logout()
    } catch (error) {
      qxlog(messageOf(error))
    }
    signOut()
  }

  /** The number can't sign in any more until a general manager lets it. */
  async closeAccount() {
    const {mobile} = this.userStore.user
    const {data} = await this.staffApi.findAuthList({searchToken: mobile})
    const own = data?.details?.find(({phone}: {phone: string}) => phone === mobile)
    if (own) await this.staffApi.delAuth({staffId: own.staffId})
    signOut()
  }
}
