import {useGlobalData} from '@/core/inject'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'

/** For a row that chooses a factory: who may add factories can do it there, such as his own cutting room on the first day. */
export const canAddFactory = () =>
  useGlobalData(PermissionSvc).hasPermission(permissionMap.workbench.provider.processingFactor.add.id) && {
    add: {screen: 'ProviderDetailScreen' as const, params: {providerListType: 'ProcessingVuzavad'}},
  }
