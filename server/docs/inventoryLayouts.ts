/*
 * Says how bills of material issues and garment purchases are laid out: titles, captions of fields
 * and columns. A caption that depends on the bill is a function of it. The two issue layouts share
 * one base, whose hook fills in the bill and its lines in place.
 */
import {titleOf} from '@/core/names'
import {addUnitNames} from '../figures/goodsFacts'
import {isReturn} from '../kinds/inventory/materialIssue'
import {addAddress} from './addresses'
import type {Layout, PartialLayout} from './billSheet'
import {addCodes} from './materialCodes'

const issue: PartialLayout<'materialIssue'> = {
  title: ({qzCaption}) => `${qzCaption.matType}${qzCaption.invInoutType}单`,
  facts: {
    producePlanId: '生产计划',
    styleName: '款号',
    providerId: '加工厂',
    invId: '仓库',
    receiverId: bill => (isReturn(bill) ? '接收人' : '领料人'),
    createdBy: '录单人',
    billTime: '时间',
    phone: '联系电话',
    addressDetail: '收货地址',
    remark: '备注',
  },
  sign: '收货人签字',
  more(bill, lines, books) {
    const {matType, providerId, producePlanId} = bill
    // A bill without a plan gets no style name here; with one, the way goes from plan to product
    // to the style's title.
    if (producePlanId) bill.styleName = titleOf(books.find('style', books.find('producePlan', producePlanId).productId))
    if (!isReturn(bill)) addAddress('processingFactory', bill, providerId, books)
    addUnitNames(lines, matType, books)
    // Type 1 is looked up among fabrics, any other among accessories.
    addCodes(lines, matType === 1 ? 'fabric' : 'accessories', 'matId', books)
  },
}

export const fabricIssueLayout: Layout<'materialIssue'> = {
  ...issue,
  columns: {matId: '面料', spec1Id: '色号', batchNo: '批次', unitName: '单位', num: '数量'},
  texts: 4,
}
/**
 * Here the colour is in spec2Id and the size in spec1Id, while for fabrics spec1Id holds the
 * colour number.
 */
export const accessoriesIssueLayout: Layout<'materialIssue'> = {
  ...issue,
  columns: {matId: '辅料', spec2Id: '颜色', spec1Id: '规格', unitName: '单位', num: '数量'},
  texts: 4,
}

export const garmentPurBillLayout: Layout<'garmentPurBill'> = {
  // What somebody makes for a plan isn't bought.
  title: ({providerId}) => (providerId ? '成衣采购入库单' : '成衣入库单'),
  facts: {
    providerId: '供应商',
    relBillId: '待入库单',
    invId: '仓库',
    recorderId: '入库人',
    purTime: '入库日期',
    remark: '备注',
  },
  garments: {isPriced: true},
  sign: '收货人签字',
}
