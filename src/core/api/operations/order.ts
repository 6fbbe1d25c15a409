import {reads} from './reads'

/** Sales orders and deliveries. */
export const orderOperations = {
  ...reads({
    orderList: 'qz-fact-erp-trade-sales-order-findBill',
    orderDetail: 'qz-fact-erp-trade-sales-order-getFull',
    lastPrice: 'qz-fact-erp-trade-sales-order-getLastPrice',
    waitDeliverBySpu: 'qz-fact-erp-trade-sales-order-det-listWaitDeliverBySpu',
    waitDeliverByClient: 'qz-fact-erp-trade-sales-order-det-listWaitDeliverByClient',
    waitDeliverDetail: 'qz-fact-erp-trade-sales-order-det-waitDeliverDetailByClientAndSpu',
    clientByOrderSpu: 'qz-fact-erp-trade-sales-order-det-listClientBySpu',
    orderSpuByClient: 'qz-fact-erp-trade-sales-order-det-listSpuByClient',
    deliverList: 'qz-fact-erp-trade-sales-deliver-findBill',
    deliverDetail: 'qz-fact-erp-trade-sales-deliver-getFull',
    clientOrderByProduct: 'qz-fact-erp-client-order-demand-findProductList',
  }),
  updateSalesOrder: 'qz-fact-erp-trade-sales-order-saveFull',
  orderBalance: 'qz-fact-erp-fin-client-pay-bill-save-by-salesOrder',
  deleteOrder: 'qz-fact-erp-trade-sales-order-deleteBill',
  updateSalesDeliver: 'qz-fact-erp-trade-sales-deliver-saveFull',
  invalidSalesDeliver: 'qz-fact-erp-trade-sales-deliver-deleteBill',
  deliverSalesShare: 'qz-fact-ero-trade-sales-deliver-share',
  salesOrderShare: 'qz-fact-erp-trade-sales-order-shareOrder',
} as const
