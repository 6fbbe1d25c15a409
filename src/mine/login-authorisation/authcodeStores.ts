import {chooseRow, inputRow} from '@/component/forms/form-store'
import {PagedStore} from '@/component/lists/paged-store'
import {EditStore, type SaveRequest} from '@/component/screens/edit-screen'
import {StaffApi} from '@/core/api'
import {UserStore} from '@/core/session/userStore'
import {store} from '@/core/store'
import validUtil from '@/core/validUtil'

export type AuthcodeItem = {phone: string; staffId: number; staffName: string; flag?: number}
type Page = {details: AuthcodeItem[]}

/** Who may sign in, with which number. */
@store
export class AuthcodeStore extends PagedStore<AuthcodeItem, Page> {
  pageSize = 0

  constructor(
    private staffApi: StaffApi,
    private userStore: UserStore,
  ) {
    super()
  }
  protected request({searchToken}: {searchToken?: string}) {
    return this.staffApi.findAuthList({searchToken})
  }
  protected rowsOf(data?: Page) {
    return data?.details
  }
  isOwn({phone}: AuthcodeItem) {
    return phone === this.userStore.user.mobile
  }
  async delAuth({staffId}: AuthcodeItem) {
    await this.staffApi.delAuth({staffId})
  }
}

/** Lets one of the staff sign in; where the route brings who may already, with another number. */
@store
export class BindStaffStore extends EditStore<'staff' | 'mobile', AuthcodeItem> {
  constructor(
    private staffApi: StaffApi,
    private userStore: UserStore,
  ) {
    super()
  }
  protected rows(item?: AuthcodeItem) {
    const staff = {id: item?.staffId, name: item?.staffName}
    return [
      chooseRow('staff', '员工', staff, {
        isRequired: true,
        placeholder: '选择员工',
        ...(item ? {disabled: true} : {handler: this.chooseStaff}),
      }),
      inputRow('mobile', '手机号', item?.phone, {
        placeholder: '输入手机号',
        keyboardType: 'phone-pad',
        maxLength: 11,
        refuse: phone => (validUtil.isPhoneNumber(phone) ? undefined : '请输入有效的手机号'),
      }),
    ]
  }
  /** Only those without a number are offered; theirs is taken over, and can be changed. */
  private chooseStaff = () =>
    this.navigation?.push('StaffListScreen', {
      type: 'select',
      completeHandler: ({id, name, phone = ''}: {id: number; name: string; phone?: string}) => {
        this.updateItemPropsForKey('staff', {value: name, paramValue: id})
        this.updateItemPropsForKey('mobile', {value: phone, paramValue: phone})
      },
    })

  get canEdit() {
    return !!this.itemPropsForKey('staff', 'paramValue') && !!this.itemPropsForKey('mobile', 'value')
  }
  /** Who gets another number signs in anew, and by code: his password goes with the old one. */
  get isOtherNumber() {
    return !!this.record && this.record.phone !== this.itemPropsForKey('mobile', 'value')
  }
  protected content() {
    const {staff, mobile} = this.params
    return {phone: mobile, staffId: staff}
  }
  protected async write({jsonParam}: SaveRequest) {
    const answer = await this.staffApi.addAuth(jsonParam)
    if (String(jsonParam.staffId) === String(this.userStore.user.userId)) this.userStore.updatePhone(jsonParam.phone)
    return answer
  }
}
