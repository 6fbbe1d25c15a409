import {ServerBillType as Bill} from '@/core/enums'
import {billTypeName} from '../../fixed/billTypes'
import {states} from '../../fixed/states'
import {inventory} from '../../kinds/partner/inventory'
import {provider} from '../../kinds/partner/provider'

type Names = Record<number, string>

const fabricPurchases = [Bill.BILL_TYPE_FABRIC_PUR_BILL, Bill.BILL_TYPE_FABRIC_PUR_BILL_RETURN]
const fabricIssues = [Bill.BILL_TYPE_FABRIC_TAKEN_BILL, Bill.BILL_TYPE_FABRIC_TAKEN_BILL_REFUND]
const accessoryPurchases = [Bill.BILL_TYPE_ACCESSORIES_PUR_BILL, Bill.BILL_TYPE_ACCESSORIES_PUR_BILL_RETURN]
const accessoryIssues = [Bill.BILL_TYPE_ACCESSORIES_TAKEN_BILL, Bill.BILL_TYPE_ACCESSORIES_TAKEN_BILL_REFUND]
const garmentMoves = [
  Bill.BILL_TYPE_MAT_PRODUCT_PUR_BILL,
  Bill.BILL_TYPE_PRODUCE_PLAN_INV_BILL,
  Bill.BILL_TYPE_SALES_DELIVER_BILL,
  Bill.BILL_TYPE_DEFECTIVE_REPAIR_BILL,
  Bill.BILL_TYPE_DEFECTIVE_REPAIR_RECEIVE_BILL,
]
/** Of any material. */
const commonMoves = [
  Bill.BILL_TYPE_INV_MOVE_OUT_BILL,
  Bill.BILL_TYPE_INV_MOVE_IN_BILL,
  Bill.BILL_TYPE_INV_ADJUST_BILL,
  Bill.BILL_TYPE_INV_IN_OUT_BILL,
]
const adjustment = Bill.BILL_TYPE_FIN_TRADER_BALANCE_ADJUST_BILL

const named = (...types: Bill[]): Names => Object.fromEntries(types.map(type => [type, billTypeName(type)]))

const lists: Record<string, Names | undefined> = {
  // Added up: 3 is both.
  domainMatTypeBit: {1: '面料', 2: '辅料'},
  domainInventoryType: inventory.fields.typeId.names,
  domainProviderType: provider.fields.typeId.names,
  domainReceiptFlag: states.receiptFlag,
  domainReceiveFlag: states.receiveFlag,
  domainProduceCroppingFlag: states.croppingFlag,
  domainProducePlanFlag: states.producePlanFlag,
  domainProduceProduceFlag: states.produceFlag,
  domainInvBillType: named(
    ...[fabricPurchases, fabricIssues, accessoryPurchases, accessoryIssues, garmentMoves, commonMoves].flat(),
  ),
  domainBillTypeForFabric: named(...fabricPurchases, ...fabricIssues, ...commonMoves),
  domainBillTypeForAccessories: named(...accessoryPurchases, ...accessoryIssues, ...commonMoves),
  domainBillTypeForMatProduct: named(...garmentMoves, ...commonMoves),
  domainBillTypeForFinFabricProvider: named(...fabricPurchases, adjustment),
  domainBillTypeForFinAccessoriesProvider: named(...accessoryPurchases, adjustment),
  domainBillTypeForFinMatProductProvider: named(Bill.BILL_TYPE_MAT_PRODUCT_PUR_BILL, adjustment),
  domainBillTypeForFinProcessVuzavad: named(Bill.BILL_TYPE_PROCESS_RECEIVE_BILL, adjustment),
}

/** What the app's filters offer, by domain. */
export const codeLists = new Map(
  Object.entries(lists).map(([domain, names = {}]) => [
    domain,
    Object.entries(names).map(([code, value]) => ({code: Number(code), value})),
  ]),
)
