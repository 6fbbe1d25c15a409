import {reads} from './reads'

/** Receivables and receipts. */
export const recOperations = {
  ...reads({
    fetchRecBillList: 'qz-fact-erp-fin-client-receivable-invoice',
    fetchClientPayBillList: 'qz-fact-erp-fin-client-pay-bill-list',
    fetchRecBillDetail: 'qz-fact-erp-fin-client-pay-bill-getFull',
    payBillDetail: 'qz-fact-erp-fin-client-pay-bill-getFull',
    payBillList: 'qz-fact-erp-fin-provider-pay-bill-list',
  }),
  saveRecBill: 'qz-fact-erp-fin-client-pay-bill-saveFull',
  disableRecBill: 'qz-fact-erp-fin-client-pay-bill-deleteBill',
  savePayBill: 'qz-fact-erp-fin-provider-pay-bill-saveFull',
} as const
