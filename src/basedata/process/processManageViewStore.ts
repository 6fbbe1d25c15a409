import {ProcessApi} from '@/core/api'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {store} from '@/core/store'
import type {ProcessDetail} from './processDetailStore'
import {ProcessListStore} from './processListStore'

const {processManage: rights} = permissionMap.workbench.process

/** The factory's processes, to enable, disable and add. */
@store
export class ProcessManageViewStore extends ProcessListStore {
  isEdit = false

  constructor(
    protected produceApi: ProcessApi,
    private permissionSvc: PermissionSvc,
  ) {
    super()
  }
  get hasAddPermission() {
    return this.permissionSvc.hasPermission(rights.add.id)
  }
  get hasDisablePermission() {
    return this.permissionSvc.hasPermission(rights.disable.id)
  }
  get enabled() {
    return this.process?.filter(({flag}) => flag === 1) ?? []
  }
  get disabled() {
    return this.process?.filter(({flag}) => flag === 0) ?? []
  }

  toggleEdit() {
    this.isEdit = !this.isEdit
  }
  async toggleState({id, flag}: ProcessDetail) {
    await (flag === 1 ? this.produceApi.disableProcess({id}) : this.produceApi.enableProcess({id}))
  }
}
