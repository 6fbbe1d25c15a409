import {reads} from './reads'

/** Suppliers and processing factories. */
export const dwxxOperations = {
  ...reads({
    fetchProviderList: 'qz-fact-erp-provider-list',
    providerDetail: 'qz-fact-erp-provider-get',
    fetchProcessingVuzavadList: 'qz-fact-erp-processing-factory-list',
    processingVuzavadDetail: 'qz-fact-erp-processing-factory-get',
    vuzavadProcessList: 'qz-fact-erp-produce-process-factory-list',
    vuzavadListWithProcess: 'qz-fact-erp-product-process-factory-findWithVuzavad',
  }),
  updateProvider: 'qz-fact-erp-provider-save',
  disableProvider: 'qz-fact-erp-provider-disable',
  enableProvider: 'qz-fact-erp-provider-enable',
  updateProcessingVuzavad: 'qz-fact-erp-processing-factory-save',
  disableProcessingVuzavad: 'qz-fact-erp-processing-factory-disable',
  enableProcessingVuzavad: 'qz-fact-erp-processing-factory-enable',
  updateVuzavadProcess: 'qz-fact-erp-produce-process-factory-appendRelation',
  createInviteCode: 'qz-fact-erp-processing-factory-inviterProFactMpAppCode',
  inviteVuzavadShareParam: 'qz-fact-erp-processing-factory-inviterProFactMpParams',
  unbindProcessVuzavad: 'qz-fact-erp-processing-factory-unbindProcessVuzavad',
} as const
