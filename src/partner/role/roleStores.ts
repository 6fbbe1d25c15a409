import {inputRow} from '@/component/forms/form-store'
import {EditStore, type Id, type SaveRequest} from '@/component/screens/edit-screen'
import {MasterStore} from '@/component/screens/master-list'
import {type Answered, StaffApi} from '@/core/api'
import {permissionMap} from '@/core/permissionMap'
import {store} from '@/core/store'

const {roleManger} = permissionMap.mine

/** A group of staff with the same rights. */
export type Role = Answered<'role'>

@store
export class RoleManageStore extends MasterStore<Role> {
  protected rights = roleManger
  readonly hasDisabledSwitch = true

  constructor(private staffApi: StaffApi) {
    super()
  }
  async lossBy({id}: Role) {
    const {data} = await this.staffApi.roleDetail({id})
    return data?.staffNames && `${data.staffNames}将失去这个岗位的功能`
  }
  protected get operations() {
    const {fetchRoleList: list, enableRole: enable, disableRole: disable} = this.staffApi
    return {list, enable, disable}
  }
}

@store
export class RoleManageDetailStore extends EditStore<keyof Role, Role> {
  protected rights = roleManger

  constructor(private staffApi: StaffApi) {
    super()
  }
  protected rows(role?: Role) {
    return [inputRow('name', '岗位名称', role?.name, {isRequired: true, missing: '请输入岗位名称'})]
  }
  protected read(id: Id) {
    return this.staffApi.roleDetail({id})
  }
  protected write(request: SaveRequest) {
    return this.staffApi.updateRole(request)
  }
}
