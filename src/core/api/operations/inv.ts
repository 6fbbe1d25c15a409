import {reads} from './reads'

/** Stock adjustment, stock in and out by reason, stock held by processing factories. */
export const invOperations = {
  ...reads({
    invAdjustDataPrepare: 'qz-fact-erp-inv-adjust-prepareFormData',
    invAdjustDetail: 'qz-fact-erp-inv-adjust-getFull',
    invAdjustList: 'qz-fact-erp-inv-adjust-findBill',
    getFabricInvNum: 'qz-fact-erp-inv-pro-fact-invSkuRealTime-getFabricInvNum',
    getAccessoriesInvNum: 'qz-fact-erp-inv-pro-fact-invSkuRealTime-getAccessoriesInvNum',
    invInOutList: 'qz-fact-erp-inv-in-out-adjust-findBill',
    invInOutDetail: 'qz-fact-erp-inv-in-out-adjust-getFull',
  }),
  saveInvAdjust: 'qz-fact-erp-inv-adjust-saveFull',
  invalidInvAdjust: 'qz-fact-erp-inv-adjust-deleteBill',
  saveInvInOut: 'qz-fact-erp-inv-in-out-adjust-saveFull',
  invalidInvInOut: 'qz-fact-erp-inv-in-out-adjust-deleteBill',
} as const
