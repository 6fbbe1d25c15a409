import {inputRow} from '@/component/forms/form-store'
import {EditStore, type Id, type SaveRequest} from '@/component/screens/edit-screen'
import {ProcessApi} from '@/core/api'
import {permissionMap} from '@/core/permissionMap'
import {store} from '@/core/store'

/** One of the factory's own processes. */
export type ProcessDetail = {
  id: number
  /** Never shown. */
  code?: string
  name?: string
  flag?: number
  /** The materials it uses up: 1 fabric, 2 accessories, 3 both. */
  consumerMatTypeBit?: number
  /** Above 0 where it was copied from a built-in process. */
  templateId?: number
}

@store
export class ProcessDetailStore extends EditStore<'name', ProcessDetail> {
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
