import {reads} from './reads'

/** Defective garments that go out to be repaired and come back. */
export const repairOperations = {
  ...reads({
    findDefectiveRepairBillList: 'qz-fact-erp-defectiveRepairBill-findBill',
    findDefectiveReceiveBillList: 'qz-fact-erp-defectiveRepairReceiveBill-findBill',
    getDefectiveRepairBill: 'qz-fact-erp-defectiveRepairBill-getFull',
    getDefectiveReceiveBill: 'qz-fact-erp-defectiveRepairReceiveBill-getFull',
  }),
  saveDefectiveRepairBill: 'qz-fact-erp-defectiveRepairBill-saveFull',
  saveDefectiveReceiveBill: 'qz-fact-erp-defectiveRepairReceiveBill-saveFull',
  deleteDefectiveRepairBill: 'qz-fact-erp-defectiveRepairBill-deleteBill',
  deleteDefectiveReceiveBill: 'qz-fact-erp-defectiveRepairReceiveBill-deleteBill',
} as const
