/** Receivables and receipts. */
export const recOperations = {
  fetchRecBillList: 'qz-fact-erp-fin-client-receivable-invoice',
  fetchClientPayBillList: 'qz-fact-erp-fin-client-pay-bill-list',
  fetchRecBillDetail: 'qz-fact-erp-fin-client-pay-bill-getFull',
  saveRecBill: 'qz-fact-erp-fin-client-pay-bill-saveFull',
  disableRecBill: 'qz-fact-erp-fin-client-pay-bill-deleteBill',
  savePayBill: 'qz-fact-erp-fin-provider-pay-bill-saveFull',
  payBillDetail: 'qz-fact-erp-fin-client-pay-bill-getFull',
  payBillList: 'qz-fact-erp-fin-provider-pay-bill-list',
} as const
