import type {DwxxApi} from '@/core/api'
import {permissionMap} from '@/core/permissionMap'

/** Whom the factory buys from, or whom it gives work to. */
export type ProviderListType = 'Provider' | 'ProcessingVuzavad'

const {supplier, processingFactor} = permissionMap.workbench.provider

/** What suppliers and processing factories differ in, on their list and in their form. */
export const kinds = {
  Provider: {
    noun: '供应商',
    rights: supplier,
    operations: (api: DwxxApi) => ({
      list: api.fetchProviderList,
      detail: api.providerDetail,
      save: api.updateProvider,
      enable: api.enableProvider,
      disable: api.disableProvider,
    }),
  },
  ProcessingVuzavad: {
    noun: '加工厂',
    rights: processingFactor,
    operations: (api: DwxxApi) => ({
      list: api.vuzavadListWithProcess,
      detail: api.processingVuzavadDetail,
      save: api.updateProcessingVuzavad,
      enable: api.enableProcessingVuzavad,
      disable: api.disableProcessingVuzavad,
    }),
  },
}

/** A supplier or, with `needleTypes` and `relTenantId`, a processing factory. */
export type Provider = {
  id: number
  name: string
  code?: string
  level?: number
  typeId: number
  needleTypes?: string
  phone?: string
  addressDetail?: string
  remark?: string
  bankCard?: string
  bankName?: string
  flag: number
  /** The factory's own account, once it has accepted an invitation; 0 before. */
  relTenantId?: number
  qzCaption?: {typeId?: string; level?: string; needleTypes?: string}
}
