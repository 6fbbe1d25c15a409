import {ProcessApi} from '@/core/api'
import {store} from '@/core/store'
import {GroupChoiceStore} from '../groupChoiceStore'
import type {ProcessDetail} from './processDetailStore'

type Flow = {id: number; name?: string; flag?: number; processList?: ProcessDetail[]}

/** The process flows, one of them chosen with all or some of its processes. */
@store
export class FlowChoiceStore extends GroupChoiceStore<ProcessDetail> {
  constructor(private processApi: ProcessApi) {
    super()
  }
  protected async fetchGroups(query: object) {
    const {data} = await this.processApi.processFlowList(query)
    return (data?.rows ?? []).map(({id, name = '', flag, processList = []}: Flow) => ({
      id: String(id),
      name,
      flag,
      members: processList,
    }))
  }
}
