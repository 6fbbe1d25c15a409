import {chooseRow, inputRow} from '@/component/forms/form-store'
import {EditStore, type Id, type SaveRequest} from '@/component/screens/edit-screen'
import {MasterStore} from '@/component/screens/master-list'
import {type Answered, StaffApi} from '@/core/api'
import {permissionMap} from '@/core/permissionMap'
import {store} from '@/core/store'

const {department: rights} = permissionMap.mine

export type Department = Answered<'department'>

@store
export class DepartmentManageStore extends MasterStore<Department> {
  protected rights = rights

  constructor(private staffApi: StaffApi) {
    super()
  }
  protected get operations() {
    const {fetchDepartmentList: list, enableDepartment: enable, disableDepartment: disable} = this.staffApi
    return {list, enable, disable}
  }
}

/** What the form is told of a department: the list has all there is. */
export const infoOf = ({id, ver, code, name, parentId, qzCaption}: Department) => ({
  id,
  ver,
  code,
  name,
  parentId,
  parentName: qzCaption?.parentId,
})

@store
export class DepartmentDetailStore extends EditStore<keyof Department, ReturnType<typeof infoOf>> {
  protected rights = rights

  constructor(private staffApi: StaffApi) {
    super()
  }
  protected rows(department?: ReturnType<typeof infoOf>) {
    const parent = {id: department?.parentId, name: department?.parentName}
    return [
      inputRow('name', '部门名称', department?.name, {isRequired: true, missing: '请输入部门名称'}),
      chooseRow('parentId', '上级部门', parent, {
        // The top department has none.
        isRequired: !department || !!department.parentId,
        missing: '请选择上级部门',
        dataKey: 'department',
        maskClosable: false,
        excludeIds: department && [department.id],
      }),
    ]
  }
  protected async read(id: Id) {
    const answer = await this.staffApi.fetchDepartmentList({id, wrapper: 'true'})
    return {...answer, data: answer.data.rows.map(infoOf)[0]}
  }
  protected write(request: SaveRequest) {
    return this.staffApi.updateDepartment(request)
  }
}
