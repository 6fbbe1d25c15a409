import {inputRow} from '@/component/forms/form-store'
import {EditStore, type Id, type SaveRequest} from '@/component/screens/edit-screen'
import {type Answered, ProcessApi} from '@/core/api'
import {permissionMap} from '@/core/permissionMap'
import {store} from '@/core/store'

/** One of the factory's own processes. */
export type ProcessDetail = Answered<'process'>

@store
export class ProcessDetailStore extends EditStore<keyof ProcessDetail, ProcessDetail> {
  protected rights = permissionMap.workbench.process.processManage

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
