import {reads, unseen} from './reads'

/** Styles, finished goods in stock, transfers and purchase-ins. */
export const productOperations = {
  ...reads({
    fetchProductList: 'qz-fact-erp-mat-product-list',
    productDetail: 'qz-fact-erp-mat-product-getFull',
    productInv: 'qz-fact-erp-inv-matProductInvSkuRealTime',
    productInvNew: 'qz-fact-erp-inv-listFullForMatProduct',
    productInvBySpu: 'qz-fact-erp-inv-real-time-listByMatProduct',
    productInvBySku: 'qz-fact-erp-inv-real-time-listSkuByMatProduct',
    productInvSpuDetail: 'qz-fact-erp-inv-real-time-getSkuByMatProduct',
    moveOutList: 'qz-fact-erp-inv-move-out-list',
    moveOutDetail: 'qz-fact-erp-inv-move-out-getFull',
    productPurInList: 'qz-fact-erp-mat-product-pur-bill-list',
    productPurInDetail: 'qz-fact-erp-mat-product-pur-bill-getFull',
    invFlow: 'qz-fact-erp-inv-listForMatProductSpu',
    skuInoutFlow: 'qz-fact-erp-inv-matProductInvSkuInoutFlow',
    produceBatchPurInDetail: 'qz-fact-erp-trade-inv-produce-plan-getFull',
    productLastPrice: 'qz-fact-erp-mat-product-pur-bill-detail-getBatchLastPrice',
    waitHandleSpuCount: 'qz-fact-erp-client-order-demand-getWaitHandleSpuCount',
  }),
  ...unseen({
    printBarCode: 'qz-fact-erp-mat-print-printMatProductSkuBarcode',
    exportCostPdf: 'qz-fact-erp-mat-product-exportCostPdf',
  }),
  updateProduct: 'qz-fact-erp-mat-product-saveFull',
  enableProduct: 'qz-fact-erp-mat-product-enable',
  disableProduct: 'qz-fact-erp-mat-product-disable',
  batchEnable: 'qz-fact-erp-mat-product-batchEnable',
  batchDisable: 'qz-fact-erp-mat-product-batchDisable',
  updateMoveOut: 'qz-fact-erp-inv-move-out-saveFull',
  invalidateMoveOut: 'qz-fact-erp-inv-move-out-delete',
  updateProductPurIn: 'qz-fact-erp-mat-product-pur-bill-saveFull',
  invalidateProductPurIn: 'qz-fact-erp-mat-product-pur-bill-deleteBill',
  produceBatchPurIn: 'qz-fact-erp-trade-inv-produce-plan-batchSaveFull',
} as const
