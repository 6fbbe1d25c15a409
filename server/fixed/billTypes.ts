import type {ServerBillType} from '@/core/enums'

export const billTypeNames: Record<ServerBillType, string> = {
  1000: '面料采购订货',
  1100: '辅料采购订货',
  2000: '面料采购入库',
  2100: '辅料采购入库',
  2200: '成衣采购入库',
  2300: '面料采购退货',
  2400: '辅料采购退货',
  3000: '生产计划',
  3200: '裁剪记录',
  3300: '生产入库',
  4000: '面料领料',
  4100: '辅料领料',
  4200: '面料退料',
  4300: '辅料退料',
  5000: '应付单',
  5100: '付款单',
  5200: '应收单',
  5300: '收款单',
  6100: '委外加工',
  6200: '委外接收',
  7100: '调拨出库',
  7200: '调拨入库',
  7300: '库存调整',
  7400: '出入库',
  8100: '客户订单',
  9100: '销售发货',
  9200: '预付款',
  10100: '返修出库',
  10200: '返修入库',
  10300: '账款调整',
}

/** The name of a type of bill, as flows, statements and filters show it. */
export const billTypeName = (type: number) => billTypeNames[type as ServerBillType] ?? ''
