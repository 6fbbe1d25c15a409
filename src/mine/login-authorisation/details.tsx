import {TextButton} from '@/component/basics/text-button'
import {DefaultTheme} from '@/component/basics/theme'
import {ifSure} from '@/component/dialogs/busy'
import {DetailStore, detailScreen, type Id} from '@/component/screens/detail-screen'
import {StaffApi} from '@/core/api'
import {signOut} from '@/core/session/signOut'
import {UserStore} from '@/core/session/userStore'
import {store} from '@/core/store'
import type {AuthcodeItem} from './authcodeStores'

/** One number that may sign in, and who does. */
@store
export class AuthcodeDetailsStore extends DetailStore<AuthcodeItem> {
  constructor(
    private staffApi: StaffApi,
    private userStore: UserStore,
  ) {
    super()
  }
  protected async read(phone: Id) {
    const answer = await this.staffApi.findAuthList({searchToken: phone})
    return {...answer, data: answer.data?.details?.find((item: AuthcodeItem) => item.phone === phone)}
  }
  get isOwn() {
    return this.record?.phone === this.userStore.user.mobile
  }
  async delAuth() {
    await this.staffApi.delAuth({staffId: this.record?.staffId})
  }
}

export const AuthcodeDetailsScreen = detailScreen(AuthcodeDetailsStore, {
  title: '授权详情',
  idAt: 'phone',
  facts: () => [
    {type: 'normal', title: '手机号', key: 'phone'},
    {type: 'normal', title: '员工', key: 'staffName'},
    {type: 'normal', title: '工号', key: 'staffId'},
  ],
  right: ({store, close}) => (
    <TextButton
      title="取消授权"
      color={DefaultTheme.colors.redColor}
      onPress={async () => {
        const question = store.isOwn ? '取消授权后，将自动退出登录' : '确认取消授权?'
        if (!(await ifSure(question, store.delAuth, {success: '操作成功', closes: true}))) return
        if (store.isOwn) signOut()
        else close()
      }}
    />
  ),
})
