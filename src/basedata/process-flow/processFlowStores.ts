import {inputRow} from '@/component/forms/form-store'
import {BillStore} from '@/component/screens/bill-screen'
import type {Id, SaveRequest} from '@/component/screens/edit-screen'
import {MasterStore} from '@/component/screens/master-list'
import {ProcessApi} from '@/core/api'
import {permissionMap} from '@/core/permissionMap'
import {store} from '@/core/store'

const {processFlow: rights} = permissionMap.workbench.process

type Process = {id: number; name?: string}

export type ProcessFlow = {id: number; name?: string; flag: number; processList?: Process[]}

@store
export class ProcessFlowListStore extends MasterStore<ProcessFlow> {
  protected rights = rights
  pageSize = 15

  constructor(private produceApi: ProcessApi) {
    super()
  }
  protected get operations() {
    const {processFlowList: list, enableProcessFlow: enable, disableProcessFlow: disable} = this.produceApi
    return {list, enable, disable}
  }
}

/** A name, and the processes in their order. */
@store
export class ProcessFlowStore extends BillStore<'name', Process> {
  protected rights = rights
  // The server says what a flow needs.
  protected noLines = ''
  protected hasKeyInHeader = false

  constructor(private produceApi: ProcessApi) {
    super()
  }
  get canSave() {
    return this.canUpdate
  }
  protected rows(flow?: {name?: string}) {
    return [inputRow('name', '路径名称', flow?.name)]
  }
  protected lineOf({processId, qzCaption}: {processId: number; qzCaption?: {processId?: string}}) {
    return {id: processId, name: qzCaption?.processId}
  }
  protected nameOf({name = ''}: Process) {
    return name
  }
  protected lineToSend({id}: Process, showOrder: number) {
    return {processId: id, showOrder}
  }
  protected read(id: Id) {
    return this.produceApi.processFlowDetail({id, wrapper: true})
  }
  protected write(request: SaveRequest) {
    return this.produceApi.updateProcessFlow(request)
  }
}
