/** Suppliers and processing factories. */
export const dwxxOperations = {
  fetchProviderList: 'qz-fact-erp-provider-list',
  providerDetail: 'qz-fact-erp-provider-get',
  updateProvider: 'qz-fact-erp-provider-save',
  disableProvider: 'qz-fact-erp-provider-disable',
  enableProvider: 'qz-fact-erp-provider-enable',
  fetchProcessingVuzavadList: 'qz-fact-erp-processing-factory-list',
  processingVuzavadDetail: 'qz-fact-erp-processing-factory-get',
  updateProcessingVuzavad: 'qz-fact-erp-processing-factory-save',
  disableProcessingVuzavad: 'qz-fact-erp-processing-factory-disable',
  enableProcessingVuzavad: 'qz-fact-erp-processing-factory-enable',
  updateVuzavadProcess: 'qz-fact-erp-produce-process-factory-appendRelation',
  vuzavadProcessList: 'qz-fact-erp-produce-process-factory-list',
  vuzavadListWithProcess: 'qz-fact-erp-product-process-factory-findWithVuzavad',
  createInviteCode: 'qz-fact-erp-processing-factory-inviterProFactMpAppCode',
  inviteVuzavadShareParam: 'qz-fact-erp-processing-factory-inviterProFactMpParams',
  unbindProcessVuzavad: 'qz-fact-erp-processing-factory-unbindProcessVuzavad',
} as const
