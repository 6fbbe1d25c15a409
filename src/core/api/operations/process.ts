import {reads} from './reads'

/** Processes and their flows; what is sent out to factories and received back. */
export const processOperations = {
  ...reads({
    processList: 'qz-fact-erp-produce-process-list',
    processDetail: 'qz-fact-erp-produce-process-get',
    processFlowList: 'qz-fact-erp-produce-process-flow-findList',
    processFlowDetail: 'qz-fact-erp-produce-process-flow-getFull',
    outBillList: 'qz-fact-erp-process-out-bill-list',
    outBillDetail: 'qz-fact-erp-process-out-bill-getFull',
    purInBillList: 'qz-fact-erp-process-receive-bill-list',
    purInBillDetail: 'qz-fact-erp-process-receive-bill-getFull',
    purInBillByProduce: 'qz-fact-erp-process-receive-bill-detail-getShouldOutNumForProcess',
    templateProcessList: 'qz-fact-erp-process-template-list',
  }),
  updateProcess: 'qz-fact-erp-produce-process-save',
  disableProcess: 'qz-fact-erp-produce-process-disable',
  enableProcess: 'qz-fact-erp-produce-process-enable',
  updateProcessFlow: 'qz-fact-erp-produce-process-flow-saveFull',
  disableProcessFlow: 'qz-fact-erp-produce-process-flow-disable',
  enableProcessFlow: 'qz-fact-erp-produce-process-flow-enable',
  updateOutBill: 'qz-fact-erp-process-out-bill-saveFull',
  batchUpdateOutBill: 'qz-fact-erp-process-out-bill-batchSave',
  invalidateOutBill: 'qz-fact-erp-process-out-bill-deleteBill',
  updatePurInBill: 'qz-fact-erp-process-receive-bill-saveFull',
  invalidatePurInBill: 'qz-fact-erp-process-receive-bill-deleteBill',
  batchSetProcessMatTypeList: 'qz-fact-erp-mat-process-batchSetConsumerMatTypeBit',
  copyProcessFromTemplate: 'qz-fact-erp-mat-process-copyProcessFromTemplate',
  processOutBillTransmit: 'qz-fact-erp-process-out-bill-transmit',
} as const
