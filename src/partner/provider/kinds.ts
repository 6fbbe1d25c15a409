import type {Answered, DwxxApi, Either} from '@/core/api'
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
export type Provider = Either<Answered<'provider'>, Answered<'processingFactory'>>
