/*
 * Declares orders and purchase-ins for fabric and for accessories, building both from the same
 * field, line and rule makers, with the material as the parameter. Orders come first, because the
 * lines of purchase-ins refer to the order kinds themselves. Orders book nothing; purchase-ins
 * post stock and money, and those for an order write its receipt state back to it.
 */
import {ServerBillType} from '@/core/enums'
import {permissionMap} from '@/core/permissionMap'
import {lineRef, ref} from '../../store/fields'
import {bill} from '../../store/kind'
import {goods} from './goods'
import {orderFields, orderLine, orderRules} from './order'
import {purchaseInFields, purchaseInLine, purchaseInRules} from './purchaseIn'

/** The form of purchases sends a day that only orders show. */
const hiddenRows = ['deliveryDate']
const forOrder = {title: '订货单', once: true} as const

const {fabrics, accessorieser} = permissionMap.workbench
/**
 * One kind is saved under either type: its rules choose `returned` when `srcType` is 4, which
 * `work` sets for a negative sum, or for a negative quantity when the sum is 0.
 */
const fabricTypes = {
  bought: ServerBillType.BILL_TYPE_FABRIC_PUR_BILL,
  returned: ServerBillType.BILL_TYPE_FABRIC_PUR_BILL_RETURN,
}
const accessoryTypes = {
  bought: ServerBillType.BILL_TYPE_ACCESSORIES_PUR_BILL,
  returned: ServerBillType.BILL_TYPE_ACCESSORIES_PUR_BILL_RETURN,
}

export const fabricPurOrder = bill({
  title: '面料采购订货',
  type: ServerBillType.BILL_TYPE_FABRIC_PUR_ORDER,
  prefix: 'MD',
  fields: orderFields('fabric'),
  lines: {details: {...goods.fabric, ...orderLine('fabric')}},
  ignores: ['seen'],
})
// An order that has ended refuses higher quantities, and one with receipts keeps its supplier.
fabricPurOrder.rules = orderRules('fabric')

export const accessoriesPurOrder = bill({
  title: '辅料采购订货',
  type: ServerBillType.BILL_TYPE_ACCESSORIES_PUR_ORDER,
  prefix: 'FD',
  fields: orderFields('accessories'),
  lines: {details: {...goods.accessories, ...orderLine('accessories')}},
  ignores: ['seen', 'accessoriesTakenStrategy'],
})
accessoriesPurOrder.rules = orderRules('accessories')

export const fabricPurBill = bill({
  title: '面料采购入库',
  type: ServerBillType.BILL_TYPE_FABRIC_PUR_BILL,
  moves: {1: Object.values(fabricTypes)},
  takenBy: [fabrics],
  prefix: 'MR',
  ignores: hiddenRows,
  fields: {...purchaseInFields('fabric'), relBillId: ref('fabricPurOrder', forOrder)},
  lines: {
    details: {
      ...goods.fabric,
      ...purchaseInLine('fabric'),
      relBillDetId: lineRef(fabricPurOrder, 'details', forOrder),
    },
  },
})
// Only fabric looks up the air gap of an earlier receipt for a new line that goes back without
// one.
fabricPurBill.rules = purchaseInRules('fabric', fabricTypes)

export const accessoriesPurBill = bill({
  title: '辅料采购入库',
  type: ServerBillType.BILL_TYPE_ACCESSORIES_PUR_BILL,
  moves: {2: Object.values(accessoryTypes)},
  takenBy: [accessorieser],
  prefix: 'FR',
  ignores: hiddenRows,
  fields: {...purchaseInFields('accessories'), relBillId: ref('accessoriesPurOrder', forOrder)},
  lines: {
    details: {
      ...goods.accessories,
      ...purchaseInLine('accessories'),
      relBillDetId: lineRef(accessoriesPurOrder, 'details', forOrder),
    },
  },
})
// A line that names its unit is converted by that unit rather than by the current setting, if the
// material has a purchase unit.
accessoriesPurBill.rules = purchaseInRules('accessories', accessoryTypes)
