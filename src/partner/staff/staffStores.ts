import {chooseRow, inputRow} from '@/component/forms/form-store'
import {EditStore, type Id, type SaveRequest} from '@/component/screens/edit-screen'
import {MasterStore} from '@/component/screens/master-list'
import {type Answered, StaffApi} from '@/core/api'
import {permissionMap} from '@/core/permissionMap'
import {store} from '@/core/store'
import validUtil from '@/core/validUtil'

const {staffManger} = permissionMap.mine

/** Somebody of a department, with one or more roles. */
export type Staff = Answered<'staff'>

@store
export class StaffListStore extends MasterStore<Staff> {
  protected rights = staffManger
  hasDisabledSwitch = true
  /** One of the staff is chosen to sign in; those who do already aren't offered. */
  isForAuth = false

  constructor(private staffApi: StaffApi) {
    super()
  }
  chooseForAuth() {
    this.isForAuth = true
    this.hasDisabledSwitch = false
  }
  get canDisable() {
    return !this.isForAuth && super.canDisable
  }
  protected params() {
    return {...super.params(), ...(this.isForAuth && {flagGte: 1, authFlag: 0})}
  }
  protected get operations() {
    const {fetchStaffList: list, enableStaff: enable, disableStaff: disable} = this.staffApi
    return {list, enable, disable}
  }
}

const withoutSpaces = (text: string) => text.replace(/\s/g, '')

@store
export class StaffDetailStore extends EditStore<keyof Staff, Staff> {
  protected rights = staffManger

  constructor(private staffApi: StaffApi) {
    super()
  }
  protected rows(person?: Staff) {
    const roles = {id: person?.roleIds, name: person?.qzCaption?.roleIds}
    const department = {id: person?.depId, name: person?.qzCaption?.depId}
    const required = (missing: string) => ({isRequired: true, missing})
    const stays = {maskClosable: false}
    return [
      inputRow('name', '姓名', person?.name, required('请输入姓名')),
      inputRow('code', '工号', person?.code, required('请输入工号')),
      inputRow('phone', '手机号', person?.phone, {
        ...required('请输入手机号'),
        keyboardType: 'phone-pad',
        refuse: phone => (validUtil.isPhoneNumber(withoutSpaces(phone)) ? undefined : '请输入有效的手机号'),
      }),
      chooseRow('roleIds', '岗位', roles, {...required('请选择岗位'), ...stays, dataKey: 'role', isMultiple: true}),
      chooseRow('depId', '部门', department, {
        ...required('请选择部门'),
        ...stays,
        dataKey: 'department',
        chosenFirst: true,
      }),
    ]
  }
  protected read(id: Id) {
    return this.staffApi.fetchStaffDetail({id, wrapper: 'true'})
  }
  get isOtherNumber() {
    return !!this.record?.phone && this.record.phone !== withoutSpaces(this.itemPropsForKey('phone', 'value') ?? '')
  }
  protected content() {
    const {phone, ...params} = this.params
    return {...params, phone: withoutSpaces(phone), staffType: '1'}
  }
  protected write(request: SaveRequest) {
    return this.staffApi.updateStaff(request)
  }
}
