import {reads} from './reads'

/** Payables, payments, accounts, advance receipts, balances, piece-rate prices. */
export const finOperations = {
  ...reads({
    fetchPayableList: 'qz-fact-erp-fin-provider-payable-invoice',
    payBillDetail: 'qz-fact-erp-fin-provider-pay-bill-getFull',
    payBillList: 'qz-fact-erp-fin-provider-pay-bill-list',
    getBillPdf: 'qz-fact-erp-fin-report-trader-statement-pdf-get',
    finAccountDetail: 'qz-fact-erp-fin-account-get',
    finAccountList: 'qz-fact-erp-fin-account-list',
    finAccountFlow: 'qz-fact-erp-fin-account-flow-list',
    prePaymentList: 'qz-fact-erp-advance-receipt-bill-list',
    prePaymentDetail: 'qz-fact-erp-advance-receipt-bill-get',
    finTraderAcctList: 'qz-fact-erp-fin-trader-acct-list',
    balanceAdjustList: 'qz-fact-erp-fin-trader-balance-adjust-list',
    balaceAdjustDetail: 'qz-fact-erp-fin-trader-balance-adjust-get',
    matProcessPriceList: 'qz-fact-erp-fin-mat-process-price-findProcessPrice',
    matProcessPriceDetail: 'qz-fact-erp-fin-mat-process-price-getByProductId',
  }),
  savePayBill: 'qz-fact-erp-fin-provider-pay-bill-saveFull',
  disablePayBill: 'qz-fact-erp-fin-provider-pay-bill-deleteBill',
  updateFinAccount: 'qz-fact-erp-fin-account-save',
  disableFinAccount: 'qz-fact-erp-fin-account-delete',
  enableFinAccount: 'qz-fact-erp-fin-account-enable',
  updatePrePayment: 'qz-fact-erp-advance-receipt-bill-saveBill',
  disablePrePayment: 'qz-fact-erp-advance-receipt-bill-deleteBill',
  updateBalanceAdjust: 'qz-fact-erp-fin-trader-balance-adjust-save',
  deleteBalanceAdjust: 'qz-fact-erp-fin-trader-balance-adjust-delete',
  updateMatProcessPrice: 'qz-fact-erp-fin-mat-process-price-set',
} as const
