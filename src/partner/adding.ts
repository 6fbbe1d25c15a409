import type {Named} from '@/component/forms/form-store'
import {useGlobalData} from '@/core/inject'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'

const {supplier, processingFactor, client} = permissionMap.workbench.provider
const {fabric, accessories} = permissionMap.workbench.basic
const {worker} = permissionMap.mine

const may = ({id}: {id: string}) => useGlobalData(PermissionSvc).hasPermission(id)

// For rows and choosers: who may add what is lacking does it there, and leaves nothing that was entered.

/** Of the kind that is chosen there. Who enters materials may add whoever sells them. */
export const canAddSupplier = (providerType: 'fabricprovider' | 'accessoriesprovider' | 'ProductProvider') =>
  [supplier.add, fabric.add, fabric.update, accessories.add, accessories.update].some(may) && {
    add: {
      screen: 'ProviderDetailScreen' as const,
      params: {providerListType: 'Provider', quickAddHandler: {providerType}},
    },
  }
export const canAddFactory = () =>
  may(processingFactor.add) && {
    add: {screen: 'ProviderDetailScreen' as const, params: {providerListType: 'ProcessingVuzavad'}},
  }
export const canAddClient = () => may(client.add) && {add: {screen: 'AddClientScreen' as const}}
/** The form of a worker is saved by who may change workers. */
export const canAddWorker = (processItem: Named) =>
  [worker.add, worker.update].every(may) && {add: {screen: 'WorkerDetailScreen' as const, params: {processItem}}}
