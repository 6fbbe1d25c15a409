import type {Named} from '@/component/forms/form-store'
import {useGlobalData} from '@/core/inject'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'

const {add, update} = permissionMap.mine.worker

/** For a chooser of who does a process: who may enter workers does it there, with the bundles already scanned. */
export const canAddWorker = (processItem: Named) =>
  [add, update].every(({id}) => useGlobalData(PermissionSvc).hasPermission(id)) && {
    add: {screen: 'WorkerDetailScreen' as const, params: {processItem}},
  }
