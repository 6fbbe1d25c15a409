import {reads, unseen} from './reads'

/** Accessories, their purchase and stock. */
export const accessoriesOperations = {
  ...reads({
    fetchAccessoriesList: 'qz-fact-erp-mat-accessories-list',
    accessoriesDetail: 'qz-fact-erp-mat-accessories-getFull',
    fetchAccessoriesPurOrderList: 'qz-fact-erp-accessories-pur-order-list',
    fetchAccessoriesPurOrderDetail: 'qz-fact-erp-accessories-pur-order-getFull',
    fetchAccessoriesPurBillList: 'qz-fact-erp-accessories-pur-bill-list',
    fetchAccessoriesPurBillDetail: 'qz-fact-erp-accessories-pur-bill-getFull',
    accessoriesInv: 'qz-fact-erp-inv-accessoriesInvSkuRealTime',
    invFlow: 'qz-fact-erp-inv-listForAccessoriesSpu',
    skuInoutFlow: 'qz-fact-erp-inv-accessoriesInvSkuInoutFlow',
    prepareAccessoriesTakenData: 'qz-fact-erp-produce-plan-prepareAccessoriesTakenData',
    accessoriesChanged: 'qz-fact-erp-produce-plan-accessoriesChanged',
    lastPurOrderPrice: 'qz-fact-erp-accessories-pur-order-getBatchLastPrice',
    lastPurInPrice: 'qz-fact-erp-accessories-pur-bill-detail-getBatchLastPrice',
  }),
  ...unseen({
    printPurOrder: 'qz-fact-erp-trade-printAccessoriesPurOrder',
  }),
  updateAccessories: 'qz-fact-erp-mat-accessories-saveFull',
  enableAccessories: 'qz-fact-erp-mat-accessories-enable',
  disableAccessories: 'qz-fact-erp-mat-accessories-disable',
  batchEnable: 'qz-fact-erp-mat-accessories-batchEnable',
  batchDisable: 'qz-fact-erp-mat-accessories-batchDisable',
  saveAccessoriesPurOrder: 'qz-fact-erp-accessories-pur-order-saveBill',
  terminalAccessoriesPurOrder: 'qz-fact-erp-accessories-pur-order-terminalBill',
  invalideAccessoriesPurOrder: 'qz-fact-erp-accessories-pur-order-deleteBill',
  saveAccessoriesPurBill: 'qz-fact-erp-accessories-pur-bill-saveBill',
  invalideAccessoriesPurBill: 'qz-fact-erp-accessories-pur-bill-deleteBill',
  sharePurOrder: 'qz-fact-erp-accessories-pur-order-sharePurOrder',
  appendAccessoriesColor: 'qz-fact-erp-mat-appendColorNum',
  appendAccessoriesSpec1: 'qz-fact-erp-mat-appendSpec1',
  refreshAccessoriesData: 'qz-fact-erp-produce-plan-refreshAccessoriesData',
} as const
