import {inputRow} from '@/component/forms/form-store'
import {EditStore, type Id, type SaveRequest} from '@/component/screens/edit-screen'
import {type Answered, ProcessApi} from '@/core/api'
import {useGlobalData} from '@/core/inject'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {store} from '@/core/store'

/** One of the factory's own processes. */
export type ProcessDetail = Answered<'process'>

const rights = permissionMap.workbench.process.processManage

/** Without it the form of a process, also of a new one, is only read. */
export const mayEnterProcesses = () => useGlobalData(PermissionSvc).hasPermission(rights.update.id)

@store
export class ProcessDetailStore extends EditStore<keyof ProcessDetail, ProcessDetail> {
  protected rights = rights

  constructor(private produceApi: ProcessApi) {
    super()
  }
  get canSave() {
    return this.canUpdate
  }
  protected rows(process?: ProcessDetail) {
    return [inputRow('name', '工序名称', process?.name, {isRequired: true, missing: '请填写名称'})]
  }
  protected read(id: Id) {
    return this.produceApi.processDetail({id})
  }
  protected content() {
    const {code, consumerMatTypeBit = 0} = this.record ?? {}
    return {code, consumerMatTypeBit, ...this.params}
  }
  protected write(request: SaveRequest) {
    return this.produceApi.updateProcess(request)
  }
}
