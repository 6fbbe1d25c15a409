import {store} from '@/core/store'
import {FlowChoiceStore} from './flowChoiceStore'
import {ProcessChoiceStore} from './processChoiceStore'
import type {ProcessDetail} from './processDetailStore'

export type ProcessType = 'chooseProcessFlow' | 'chooseProcess'

/** What a record gets for its processes. */
export type ProcessFlowSelection = {
  /** Of the flow; empty where the processes were chosen one by one. */
  id: string
  name: string
  data: ProcessDetail[]
}

/** A record's processes: those of a flow, or some chosen one by one. Both choices stay while the other is looked at. */
@store
export class ChooseProcessStore {
  processType: ProcessType = 'chooseProcessFlow'

  constructor(
    readonly flows: FlowChoiceStore,
    readonly processes: ProcessChoiceStore,
  ) {}

  setProcessType(type: ProcessType) {
    this.processType = type
  }
  /** Until the factory's processes have come, those that the record has would be missing. */
  get isReady() {
    return this.processType !== 'chooseProcess' || !!this.processes.process
  }
  /** By the kind that is looked at. */
  get selection(): ProcessFlowSelection {
    if (this.processType === 'chooseProcess') {
      const {selectedProcess} = this.processes
      if (!selectedProcess.length) throw new Error('请选择工序')
      return {id: '', name: '', data: [...selectedProcess]}
    }
    const {selectedGroup} = this.flows
    if (!selectedGroup?.members.length) throw new Error('请选择工序流')
    const {id, name, members} = selectedGroup
    return {id, name, data: members}
  }
}
